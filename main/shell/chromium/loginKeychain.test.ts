/*
 * Runs the key's reading and keeping against a shell script in place of the system's tool. The
 * script shares a temporary folder with the test: its command lines, the kept password and a lock
 * are files there.
 */
import { chmodSync, mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { loginKey } from "./loginKeychain.ts";

/** Keeps one password as the system's tool does, and notes its command lines. */
function keychain(): { readonly tool: string; readonly lines: () => string } {
  const folder = mkdtempSync(join(tmpdir(), "mivo-keychain-"));
  const tool = join(folder, "security");
  // With `-i` it keeps what follows "-w " on its input. Otherwise it reads: exit code 36 while
  // locked, 44 when nothing is kept, and only 44 leads to a new key.
  writeFileSync(
    tool,
    `#!/bin/sh
    echo "$@" >> '${folder}/lines'
    if [ "$1" = -i ]; then sed 's/.* -w //' > '${folder}/kept'; exit 0; fi
    [ -f '${folder}/locked' ] && exit 36
    cat '${folder}/kept' 2>/dev/null || exit 44`,
  );
  chmodSync(tool, 0o755);
  return { tool, lines: () => readFileSync(join(folder, "lines"), "utf8") };
}

test("a key is kept once, read ever after, and never on a command line", async () => {
  const { tool, lines } = keychain();
  const key = Uint8Array.from({ length: 32 }, (_, i) => i * 7);
  expect(await loginKey(() => key, tool)).toEqual(Buffer.from(key));
  // The first read finds the key, so this draw is not called.
  expect(await loginKey(() => new Uint8Array(32), tool)).toEqual(Buffer.from(key));
  expect(lines()).not.toContain(Buffer.from(key).toString("base64"));
});

test("a keychain that stays closed gives no key and takes none", async () => {
  const { tool, lines } = keychain();
  writeFileSync(join(tool, "..", "locked"), "");
  expect(await loginKey(() => new Uint8Array(32), tool)).toBeNull();
  // Any failure but 44 returns before a key is drawn or written.
  expect(lines()).not.toContain("-i");
});

import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";

/** Shell scripts that stand in for the native helper. */

const folder = mkdtempSync(join(tmpdir(), "mivo-apple-test-"));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

let count = 0;

/** Answers the path of a helper that runs the script in the test's own folder. */
export function helper(script: string): string {
  const path = join(folder, `helper-${++count}`);
  writeFileSync(path, `#!/bin/sh\ncd "${folder}"\n${script}\n`, { mode: 0o755 });
  return path;
}

export const noHelper = join(folder, "none");

export const print = (...lines: unknown[]): string =>
  lines
    .map((line) => (typeof line === "string" ? line : JSON.stringify(line)))
    .map((line) => `printf '%s\\n' '${line}'`)
    .join("\n");

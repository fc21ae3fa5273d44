/*
 * Tests the vault on real files in a temporary folder, with a fake shell in place of the system's
 * encryption. `open` makes a new vault on the same folder and shell. A new one has no key in
 * memory and must read the file, so comparing it with an older one tells what was stored from what
 * was merely remembered.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { createVault } from "./vault.ts";

const KEY = "sk-or-v1-0123456789abcdef";

let folder: string;
let file: string;
let shell: ReturnType<typeof createFakeShell>;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "mivo-vault-test-"));
  file = join(folder, "Mivo", "vault.json");
  shell = createFakeShell();
});
afterEach(() => rmSync(folder, { recursive: true }));

const open = () => createVault(join(folder, "Mivo"), shell);

test("a key comes back trimmed at the next start, from a private file that doesn't show it", () => {
  open().set("openrouter", ` ${KEY}\n`, "oauth");
  const vault = open();
  expect(vault.get("openrouter")).toBe(KEY);
  expect(vault.meta("openrouter")).toEqual({
    origin: "oauth",
    hint: "cdef",
    updatedAt: expect.any(String),
  });
  expect(readFileSync(file, "utf8")).not.toContain(KEY);
  // The mode also holds the file's type, so the mask keeps the permission bits: 0o600 lets the
  // owner alone read and write.
  expect(statSync(file).mode & 0o777).toBe(0o600);
});

// The two sides of the limit: eight characters are hidden whole, nine show their last four.
test.each([
  ["12345678", "••••"],
  ["123456789", "6789"],
])("the hint of %s is %s", (key, hint) => {
  const vault = open();
  vault.set("openai", key, "pasted");
  expect(vault.meta("openai")?.hint).toBe(hint);
});

test("a key is replaced and removed without touching the others", () => {
  const vault = open();
  vault.set("openrouter", KEY, "oauth");
  vault.set("openai", "the first key", "pasted");
  vault.set("openai", "the second key", "pasted");
  expect(open().get("openai")).toBe("the second key");
  vault.remove("openai");
  for (const each of [vault, open()]) {
    expect([each.get("openai"), each.meta("openai")]).toEqual([null, null]);
    expect(each.get("openrouter")).toBe(KEY);
  }
});

test("without secure storage nothing is saved, and stored keys read as none", () => {
  open().set("openrouter", KEY, "oauth");
  shell.canEncrypt.mockReturnValue(false);
  // A new vault is needed here, since one that had already decrypted the key would answer from
  // memory.
  const vault = open();
  expect(() => vault.set("openai", KEY, "pasted")).toThrow(/^keychain_unavailable$/);
  // The key is trimmed and checked before the storage is asked, so a blank one is called empty
  // even now.
  expect(() => vault.set("openai", " \n", "pasted")).toThrow(/^empty_key$/);
  expect([vault.available(), vault.get("openrouter")]).toEqual([false, null]);
  shell.canEncrypt.mockReturnValue(true);
  // The same vault finds the key now, because the earlier null was not remembered.
  expect(vault.get("openrouter")).toBe(KEY);
});

test("a key of another Mac reads as none and stays until it is replaced", () => {
  open().set("openrouter", KEY, "oauth");
  const vault = createVault(join(folder, "Mivo"), {
    ...shell,
    // Only decrypting fails, so `set` still works and must carry the unreadable entry over as it
    // stands.
    decrypt() {
      throw new Error("not encrypted here");
    },
  });
  expect(vault.get("openrouter")).toBeNull();
  vault.set("openai", "another key", "pasted");
  expect(open().get("openrouter")).toBe(KEY);
});

test("a damaged file holds nothing; one that can't be read is never written over", () => {
  mkdirSync(join(folder, "Mivo"));
  writeFileSync(file, '{ "openrouter": ');
  open().set("openai", KEY, "pasted");
  expect(open().get("openai")).toBe(KEY);

  rmSync(file);
  // A folder under the file's name makes reading itself fail, unlike the broken JSON above, which
  // counts as empty. `set` and `remove` read before they write and so stop there, while `get` and
  // `meta` turn the failure into null.
  mkdirSync(file);
  const vault = open();
  expect([vault.get("openai"), vault.meta("openai")]).toEqual([null, null]);
  expect(() => vault.set("openai", KEY, "pasted")).toThrow("could not be read");
  expect(() => vault.remove("openai")).toThrow("could not be read");
  // Still null: `set` remembers a key only after it is written.
  expect(vault.get("openai")).toBeNull();
  expect(statSync(file).isDirectory()).toBe(true);
});

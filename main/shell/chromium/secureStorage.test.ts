/*
 * Runs the storage on real temporary folders, mostly with the mock keychain. Opening one folder
 * twice plays a restart, since the second storage has only the key file to go by.
 */
import { mkdtempSync, readFileSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createSecureStorage } from "./secureStorage.ts";

async function open(userData: string, mock = true) {
  const storage = createSecureStorage({
    paths: { userData },
    isMock: () => mock,
    platform: "linux",
    env: {},
  });
  await storage.open();
  return storage;
}

/**
 * The last folder does not exist yet, so opening has to create it.
 */
const newProfile = () => join(mkdtempSync(join(tmpdir(), "mivo-keys-")), "profile");

test("a text comes back after a restart, and from no other profile", async () => {
  const profile = newProfile();
  const bytes = (await open(profile)).encrypt("sk-or-é");
  expect((await open(profile)).decrypt(bytes)).toBe("sk-or-é");
  const other = await open(newProfile());
  expect(() => other.decrypt(bytes)).toThrow();
  const touched = Uint8Array.from(bytes);
  // Flips one bit of the encrypted text, which the authentication tag must reveal.
  touched[touched.length - 1] = (touched.at(-1) ?? 0) ^ 1;
  const storage = await open(profile);
  expect(() => storage.decrypt(touched)).toThrow();
  // Too short to carry a tag, so it is refused before any decryption.
  expect(() => storage.decrypt(new Uint8Array())).toThrow("not encrypted by Mivo");
});

test("the mock says that it is one, and is this user's alone", async () => {
  const profile = newProfile();
  await open(profile);
  const file = join(profile, "mock-keychain.json");
  expect(readFileSync(file, "utf8")).toContain("mock");
  // The mask removes the file type bits and leaves the permissions.
  expect(statSync(file).mode & 0o777).toBe(0o600);
});

test("without a key ring nothing is encrypted", async () => {
  const storage = await open(newProfile(), false);
  expect(storage.canEncrypt()).toBe(false);
  expect(() => storage.encrypt("key")).toThrow("nothing was encrypted");
});

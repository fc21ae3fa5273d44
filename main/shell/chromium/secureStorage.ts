/** Encrypts with one master key that the desktop keeps; without such a keeper it encrypts nothing. */
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Facts, Paths, SecureStorage } from "../types.ts";
import { loginKey } from "./loginKeychain.ts";
import { masterKey } from "./secretService.ts";

export interface SecureStorageHost extends SecureStorage {
  /** Fetches the master key: before ready, since the key ring may ask the person to open it. */
  open(): Promise<void>;
}

export interface SecureStorageDeps {
  readonly paths: Pick<Paths, "userData">;
  /** Whether a mock keychain stands in for the desktop's. */
  isMock(): boolean;
  readonly platform: Facts["platform"];
  readonly env: NodeJS.ProcessEnv;
}

const CIPHER = "aes-256-gcm";
const KEY_BYTES = 32;
/**
 * The first byte of every result; decrypt refuses any other value, so a new layout needs a new
 * number.
 */
const FORM = 1;
const NONCE_BYTES = 12;
const TAG_BYTES = 16;
/**
 * One form byte and 12 nonce bytes: the tag starts at offset 13 and the text at 29.
 */
const HEAD = 1 + NONCE_BYTES;

export function createSecureStorage(deps: SecureStorageDeps): SecureStorageHost {
  const { paths, isMock, platform, env } = deps;
  // Stays null until open has finished, and afterwards if no usable key was found.
  let key: Uint8Array | null = null;

  function needKey(): Uint8Array {
    if (key) return key;
    throw new Error("The desktop's key ring is not open: nothing was encrypted or read.");
  }

  function find(draw: () => Uint8Array) {
    // Comes first, so that a run with the mock does not touch the desktop's keychain on any
    // platform.
    if (isMock()) return mockKey(paths.userData, draw);
    return platform === "darwin" ? loginKey(draw) : masterKey(env, draw);
  }

  return {
    async open() {
      const draw = () => randomBytes(KEY_BYTES);
      const found = await find(draw);
      // A key of another length counts as none, so the failure shows in canEncrypt and not as a
      // cipher error later.
      key = found?.length === KEY_BYTES ? found : null;
    },
    canEncrypt: () => key !== null,
    encrypt(text) {
      // Fresh for each text, because GCM loses its protection when a nonce repeats under one key.
      const nonce = randomBytes(NONCE_BYTES);
      const cipher = createCipheriv(CIPHER, needKey(), nonce);
      const body = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
      // The tag exists only once final has run. For "key" the result has 1 + 12 + 16 + 3 = 32
      // bytes.
      return Buffer.concat([Buffer.of(FORM), nonce, cipher.getAuthTag(), body]);
    },
    decrypt(bytes) {
      const own = needKey();
      // An encrypted empty text has exactly 29 bytes and passes.
      if (bytes[0] !== FORM || bytes.length < HEAD + TAG_BYTES) {
        throw new Error("These bytes were not encrypted by Mivo.");
      }
      const decipher = createDecipheriv(CIPHER, own, bytes.subarray(1, HEAD));
      decipher.setAuthTag(bytes.subarray(HEAD, HEAD + TAG_BYTES));
      const body = decipher.update(bytes.subarray(HEAD + TAG_BYTES));
      // final throws if the tag does not match, so altered bytes or another key yield no text.
      return Buffer.concat([body, decipher.final()]).toString("utf8");
    },
  };
}

/** For tests and development: it hides nothing, and its file says so. */
function mockKey(profile: string, draw: () => Uint8Array): Uint8Array {
  const file = join(profile, "mock-keychain.json");
  try {
    // A missing file, broken JSON or an absent key all lead to the catch, which draws and writes a
    // new key.
    return Buffer.from(JSON.parse(readFileSync(file, "utf8")).key, "base64");
  } catch {
    const key = draw();
    const note = "A mock keychain for tests and development. It protects nothing.";
    const text = JSON.stringify({ note, key: Buffer.from(key).toString("base64") }, null, 2);
    mkdirSync(profile, { recursive: true, mode: 0o700 });
    writeFileSync(file, `${text}\n`, { mode: 0o600 });
    return key;
  }
}

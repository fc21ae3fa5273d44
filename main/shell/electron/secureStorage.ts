/** The Mac's Keychain, by the key that Electron keeps in it. */
import { safeStorage } from "electron";
import type { SecureStorage } from "../types.ts";

export const secureStorage: SecureStorage = {
  canEncrypt: () => safeStorage.isEncryptionAvailable(),
  encrypt: (text) => safeStorage.encryptString(text),
  decrypt: (bytes) => safeStorage.decryptString(Buffer.from(bytes)),
};

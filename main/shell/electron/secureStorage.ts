/** The Mac's Keychain, by the key that Electron keeps in it. */
import { app, safeStorage } from "electron";
import type { SecureStorage } from "../types.ts";

export function createSecureStorage(): SecureStorage {
  // Whoever starts Mivo can't make it keep its keys in the open: only the application asks for that, later.
  app.commandLine.removeSwitch("use-mock-keychain");
  return {
    canEncrypt: () => safeStorage.isEncryptionAvailable(),
    encrypt: (text) => safeStorage.encryptString(text),
    decrypt: (bytes) => safeStorage.decryptString(Buffer.from(bytes)),
  };
}

import { join } from "node:path";
import type { KeyOrigin } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { isRecord, own } from "../../shared/values.ts";
import type { SecureStorage } from "../shell/types.ts";
import { membersIn, now, PRIVATE, recordText, writeWhole } from "../store/recordFiles.ts";

/**
 * The creator's keys at rest, each encrypted by the system's secure storage. The address of their own server is
 * kept as a key too.
 */

interface KeyFacts {
  origin: KeyOrigin;
  updatedAt: string;
  /** By which the creator recognises the key. */
  hint: string;
}

interface VaultEntry extends KeyFacts {
  /** The encrypted key, in base64. */
  blob: string;
}

export interface Vault {
  /** Whether a key can be saved now. */
  available(): boolean;
  /** Null too for a key that can't be decrypted here. */
  get(provider: ProviderId): string | null;
  /** Fails with the code "empty_key" or "keychain_unavailable", which the window words. */
  set(provider: ProviderId, key: string, origin: KeyOrigin): void;
  remove(provider: ProviderId): void;
  meta(provider: ProviderId): KeyFacts | null;
}

export const VAULT_FILE = "vault.json";
const HINT_LENGTH = 4;
/** Up to here the end of a key would give away half of it. */
const HIDDEN_LENGTH = 8;

export const hintOf = (key: string): string =>
  key.length > HIDDEN_LENGTH ? key.slice(-HINT_LENGTH) : "••••";

const isEntry = (value: unknown): value is VaultEntry =>
  isRecord(value) &&
  [value.blob, value.updatedAt, value.hint].every((member) => typeof member === "string") &&
  (value.origin === "oauth" || value.origin === "pasted");

export function createVault(profile: string, storage: SecureStorage): Vault {
  const file = join(profile, VAULT_FILE);
  const opened = new Map<ProviderId, string>();

  function find(provider: ProviderId): VaultEntry | null {
    try {
      const entry = own(membersIn(file), provider);
      return isEntry(entry) ? entry : null;
    } catch {
      return null;
    }
  }

  const write = (content: Record<string, unknown>) =>
    writeWhole(file, recordText(content), PRIVATE);

  return {
    available: () => storage.canEncrypt(),

    get(provider) {
      const known = opened.get(provider);
      if (known !== undefined) return known;
      const entry = find(provider);
      if (!entry || !storage.canEncrypt()) return null;
      try {
        const key = storage.decrypt(Buffer.from(entry.blob, "base64"));
        opened.set(provider, key);
        return key;
      } catch {
        return null;
      }
    },

    set(provider, pasted, origin) {
      const key = pasted.trim();
      if (key === "") throw new Error("empty_key");
      if (!storage.canEncrypt()) throw new Error("keychain_unavailable");
      const blob = Buffer.from(storage.encrypt(key)).toString("base64");
      const entry: VaultEntry = { blob, origin, updatedAt: now(), hint: hintOf(key) };
      write({ ...membersIn(file), [provider]: entry });
      opened.set(provider, key);
    },

    remove(provider) {
      const { [provider]: _removed, ...others } = membersIn(file);
      write(others);
      opened.delete(provider);
    },

    meta(provider) {
      const entry = find(provider);
      if (!entry) return null;
      const { blob, ...facts } = entry;
      return facts;
    },
  };
}

import { existsSync } from "node:fs";
import { join } from "node:path";
import { isLoopback, originOf, parseAddress } from "../providers/addresses.ts";
import { guardRequests } from "../providers/transport.ts";
import { hintOf, VAULT_FILE, type Vault } from "../providers/vault.ts";
import type { Application } from "../shell/types.ts";

/** A desk whose providers are stand-ins works at once, and reaches nobody else. Development only. */

declare global {
  /** The requests that were refused. There is no such list where no guard is. */
  var mivoRefused: { url: string; method: string }[] | undefined;
}

/** Main's requests go to these origins alone, and the window's to this machine alone. */
export function guardNetwork(
  shell: Pick<Application, "blockRequests">,
  origins: readonly string[],
): void {
  const refused: NonNullable<typeof globalThis.mivoRefused> = [];
  globalThis.mivoRefused = refused;

  function noted(passes: boolean, url: string, method: string): boolean {
    if (!passes) refused.push({ url, method });
    return passes;
  }

  guardRequests((url, method) => noted(origins.includes(originOf(url)), url, method));
  shell.blockRequests(({ url, method, session }) => {
    const address = parseAddress(url);
    const leavesPage = address !== undefined && /^(http|ws)s?:$/.test(address.protocol);
    const staysHere = session === "window" && isLoopback(address?.hostname ?? "");
    return noted(!leavesPage || staysHere, url, method);
  });
}

const FIRST_KEY = "sk-or-v1-stand-in";

/** Only into a new profile, since a key that was removed stays removed; or where another host of the shell gave it. */
export function giveFirstKey(profile: string, vault: Vault): void {
  const isOurs = vault.meta("openrouter")?.hint === hintOf(FIRST_KEY);
  const isUnreadable = isOurs && vault.get("openrouter") === null;
  if (existsSync(join(profile, VAULT_FILE)) && !isUnreadable) return;
  try {
    vault.set("openrouter", FIRST_KEY, "pasted");
  } catch (error) {
    console.error("The stand-in's key could not be saved:", error);
  }
}

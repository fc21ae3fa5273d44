/*
 * Answers the window's calls about provider accounts by passing them to the vault, the connections
 * and the catalog. A pasted key goes into the vault first, then takes are resumed, then the
 * connection is tested, so both later steps find the new key. Signing in is built once, and its
 * start and its cancelling share that one instance.
 */
import { CHANNELS } from "../../../shared/bridge.ts";
import { findProvider } from "../../../shared/catalog/providers.ts";
import type { Desk } from "../../agent/desk.ts";
import type { Writer } from "../../agent/writer.ts";
import { CREDITS_PAGE } from "../../providers/openrouter/account.ts";
import type { Handle } from "../gate/gate.ts";
import { createSigningIn, type SigningInDeps } from "../signIn.ts";

/** The window's calls about the creator's accounts with the providers, and what they offer. */

export interface AccountCalls extends SigningInDeps {
  desk: SigningInDeps["desk"] & Pick<Desk, "catalog" | "smoke">;
  writer: SigningInDeps["writer"] & Pick<Writer, "creditOpened">;
}

export function answerAccounts(handle: Handle, calls: AccountCalls): void {
  const { shell, desk, folders, writer } = calls;
  const { signIn, cancel } = createSigningIn(calls);
  const { vault, connections, catalog, smoke } = desk;

  handle(CHANNELS.providers, connections.list);
  handle(CHANNELS.openCredits, () => {
    writer.creditOpened();
    return shell.openExternal(CREDITS_PAGE);
  });
  handle(CHANNELS.openKeysPage, async (id) => {
    const page = findProvider(id)?.keysPage;
    if (page) await shell.openExternal(page);
  });
  handle(CHANNELS.setKey, (id, key) => {
    // A provider with "system" access has no key to store, so the call then comes down to the
    // connection test below.
    if (findProvider(id)?.access !== "system") {
      vault.set(id, key, "pasted");
      // Takes on their way may have waited for it.
      folders.resumeTakes();
    }
    return connections.test(id);
  });
  handle(CHANNELS.removeKey, (id) => {
    connections.forget(id);
    return connections.list();
  });
  handle(CHANNELS.signInOpenRouter, signIn);
  handle(CHANNELS.cancelSignIn, cancel);
  // A smoke run answers with the catalog it already holds and leaves `refresh` unused.
  handle(CHANNELS.catalog, (refresh) => (smoke ? catalog().get() : catalog().load(refresh)));
}

import { EVENTS } from "../../shared/bridge.ts";
import type { SignInEnd } from "../../shared/connections.ts";
import type { Desk } from "../agent/desk.ts";
import type { Writer } from "../agent/writer.ts";
import { AUTH_URL, exchangeCode } from "../providers/openrouter/authorization.ts";
import { type CallbackMessage, type SignIn, signInWithOpenRouter } from "../providers/signIn.ts";
import { html } from "../shell/html.ts";
import type { Application } from "../shell/types.ts";
import { mainLanguage, tm } from "../strings/lookup.ts";
import type { Folders } from "./folders/opening.ts";

/** The creator's sign-in with OpenRouter, of which one at most is under way. */

export interface SigningInDeps {
  shell: Pick<Application, "openExternal">;
  desk: Pick<Desk, "vault" | "connections" | "endpoints" | "send">;
  folders: Pick<Folders, "resumeTakes">;
  writer: Pick<Writer, "balanceRead">;
}

export interface SigningIn {
  /** Starts anew: one that is under way ends as cancelled. */
  signIn(): Promise<{ ok: true } | { ok: false; error: SignInEnd }>;
  cancel(): void;
}

export function createSigningIn({ shell, desk, folders, writer }: SigningInDeps): SigningIn {
  const { vault, connections, endpoints, send } = desk;
  // Stand-in services have a page of their own there.
  const authPage = new URL("../auth", endpoints.openrouter).href;
  let underWay: SignIn | undefined;

  return {
    async signIn() {
      underWay?.cancel();
      // Else the account would have a key that can't be kept here.
      if (!vault.available()) throw new Error("keychain_unavailable");
      const attempt = signInWithOpenRouter({
        label: "Mivo",
        openBrowser: (url) => shell.openExternal(url.replace(AUTH_URL, authPage)),
        page: callbackPage,
        exchange: exchangeCode(endpoints.openrouter),
      });
      underWay = attempt;
      const outcome = await attempt.done;
      if (underWay === attempt) underWay = undefined;
      if (!outcome.ok) return { ok: false, error: outcome.code };
      vault.set("openrouter", outcome.key, "oauth");
      folders.resumeTakes();
      writer.balanceRead();
      await connections.test("openrouter");
      send(EVENTS.onProviders, connections.list());
      return { ok: true };
    },
    cancel: () => underWay?.cancel(),
  };
}

/** What the browser shows when the creator comes back from OpenRouter. */
const callbackPage = (message: CallbackMessage): string =>
  html`<!doctype html>
<html lang="${mainLanguage()}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Mivo</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-items: center }
  body { background: #0e1310; color: #f3efe6; font: 16px/1.5 system-ui, sans-serif }
  p { max-width: 36ch }
</style>
<p>${tm(`callback.${message}`)}</p>
</html>`.text;

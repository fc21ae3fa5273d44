/*
 * Asks for an OpenRouter account and lets the waiting press go on once there is a sound one. The
 * phase of useOpenRouterSignIn decides what is drawn: both ways to connect, the wait for the
 * browser, or the key form. Success isn't taken from that hook but from the store's list of
 * providers: when the account there turns sound, onConnected is called. Where a key is kept but
 * its try ended in a problem, a press lets the creator go on all the same.
 */
import { useEffect, useEffectEvent, useMemo, useRef } from "react";
import type { ProviderInfo } from "../../../shared/connections.ts";
import { providerConnected } from "../../app/connection.ts";
import { marked } from "../../app/marks.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { typicalVerticalPrice } from "../../takes/crewPrices.ts";
import { Dialog } from "../../ui/Dialog.tsx";
import { isFocusLost } from "../../ui/focus.ts";
import { formatUsd } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import { Presses } from "../Presses.tsx";
import { BrowserWait } from "./BrowserWait.tsx";
import { OpenRouterKey } from "./OpenRouterKey.tsx";
import { useOpenRouterSignIn } from "./openRouterSignIn.ts";
import { Problem } from "./Problem.tsx";
import "./ConnectSheet.css";

/** A key that was pasted has to be tried once before anything relies on it; OpenRouter has just made the other. */
const isSound = (account: ProviderInfo | undefined): boolean =>
  providerConnected(account) &&
  (account.origin === "oauth" || (account.checkedAt !== undefined && account.error === undefined));

/** What is made is paid through the creator's own account: a press that needs it asks for it here. */
export function ConnectSheet({
  onClose,
  onConnected,
}: {
  onClose: () => void;
  /** The press may go on. */
  onConnected: () => void;
}) {
  const { providers, catalog } = useStore();
  const t = useWords();
  const signIn = useOpenRouterSignIn();
  const { phase, problem } = signIn;

  const account = providers.find(({ id }) => id === "openrouter");
  // An account from the browser sign-in is sound as soon as it is connected. A pasted key without
  // checkedAt, or with an error, isn't, even where providerConnected accepts it.
  const isConnected = isSound(account);
  // Begins with what holds when the sheet opens, so onConnected follows only a change from not
  // sound to sound. An account that was sound from the start doesn't set it off.
  const wasConnected = useRef(isConnected);
  // Calls the newest onConnected without being a dependency of the effect, which therefore runs
  // for a change of the account and not for a new function.
  const connected = useEffectEvent(onConnected);
  useEffect(() => {
    if (isConnected && !wasConnected.current) connected();
    wasConnected.current = isConnected;
  }, [isConnected]);

  // The press that was there before went with the wait for the browser.
  const start = useRef<HTMLButtonElement>(null);
  // Only a lost focus is moved; an element that holds it keeps it. After Cancel or Escape in the
  // browser phase the sign-in press is back, and Enter works on it again.
  useEffect(() => {
    if (phase === "idle" && isFocusLost()) start.current?.focus();
  }, [phase]);

  // The store holds null where there is no catalog, and the price function is given undefined for
  // it. If no price comes back, the line about credit uses words without an amount.
  const usd = useMemo(() => typicalVerticalPrice(catalog ?? undefined), [catalog]);
  const amount = formatUsd(usd, 0);

  // Not now ends a wait for the browser and closes the sheet in one go. Escape takes two steps
  // there, as the dialog's onCancel is only the sign-in's cancel during that phase. A key that is
  // being checked isn't stopped by either.
  function leave(): void {
    if (phase === "browser") signIn.cancel();
    onClose();
  }

  return (
    <Dialog
      className="connectSheet"
      labelledBy="connect-title"
      onCancel={phase === "browser" ? signIn.cancel : onClose}
    >
      <header>
        <h2 id="connect-title">{t("show:connect.title")}</h2>
      </header>
      <div>
        <p>{t("show:connect.body")}</p>
        <p>
          {usd === undefined ? (
            t("show:connect.creditUnpriced")
          ) : (
            <WithAmount text={t("show:connect.credit", { amount })} amount={amount} />
          )}
        </p>
        {phase === "browser" && <BrowserWait signIn={signIn} />}
        {(phase === "key" || phase === "checking") && <OpenRouterKey signIn={signIn} />}
        {problem && <Problem>{problem}</Problem>}
        {phase === "key" && problem && providerConnected(account) && (
          <Presses>
            <Press onClick={onConnected}>{t("show:connect.tryAgain")}</Press>
          </Presses>
        )}
      </div>
      <footer>
        <Press look="quiet" onClick={leave}>
          {t("show:connect.notNow")}
        </Press>
        {phase === "idle" && (
          <Press look="quiet" onClick={signIn.askKey}>
            {t("show:connect.haveKey")}
          </Press>
        )}
        {phase !== "browser" && (
          <Press
            ref={start}
            look={phase === "idle" ? "go" : "plain"}
            disabled={phase === "checking"}
            onClick={signIn.signIn}
            {...marked("autofocus")}
          >
            {t("show:connect.signIn")}
          </Press>
        )}
      </footer>
    </Dialog>
  );
}

/*
 * Lets the creator connect OpenRouter in the settings, and shows what the account holds once it is
 * connected. The store's list of providers decides which half is drawn: balance, key line, credit
 * and signing out, or the ways to sign in. A sign-in runs through the phases of
 * useOpenRouterSignIn, and this section changes when the list does. The choice to hide the account
 * is handed to the balance, the key line and the words for trouble alike.
 */
import type { ProviderInfo } from "../../../shared/connections.ts";
import { purseOf } from "../../../shared/takes/purse.ts";
import { useAttempt } from "../../app/attempt.ts";
import { connectionProblemWords, providerConnected } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { joinWithDots, tidyDots } from "../../ui/dots.ts";
import { formatUsd } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { SettingsSection } from "../../ui/SettingsSection.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import { Presses } from "../Presses.tsx";
import { Account } from "./Account.tsx";
import { BrowserWait } from "./BrowserWait.tsx";
import { OpenRouterKey } from "./OpenRouterKey.tsx";
import { useOpenRouterSignIn } from "./openRouterSignIn.ts";
import { Problem } from "./Problem.tsx";
import { RemoveKey } from "./RemoveKey.tsx";

/** OpenRouter's smallest fee on credit. */
const FEE_MIN_USD = 0.8;

/** The account that makes everything, unless a crew names another. */
export function AiAccountSection() {
  const { info, providers, chooseHideAccount } = useStore();
  const { attempt } = useAttempt();
  const t = useWords();
  const account = providers.find(({ id }) => id === "openrouter");
  // This can be false while the account's own connected flag is set. Then neither the key line nor
  // the words for "not connected" are drawn, and the trouble, if there is an error, stands there
  // alone.
  const isConnected = providerConnected(account);
  const hidden = info.hideAccount;
  // An error counts only where the account is flagged as connected. The same words go to SignIn as
  // the refusal, unless the account passes as connected.
  const trouble =
    account?.connected && account.error ? connectionProblemWords(account, hidden) : undefined;
  return (
    <SettingsSection title={t("show:settings.ai.title")}>
      <p>{t("show:settings.ai.intro")}</p>
      <Account
        id="openrouter"
        name="OpenRouter"
        connected={isConnected}
        right={isConnected && <Balance account={account} hidden={hidden} />}
        about={
          <>
            {isConnected && <KeyLine account={account} hidden={hidden} />}
            {!account?.connected && <p>{t("show:settings.ai.notConnected")}</p>}
            {trouble && <Problem>{trouble}</Problem>}
          </>
        }
      >
        {isConnected ? <Credit /> : <SignIn refusal={trouble} />}
      </Account>
      <CheckBox
        checked={hidden}
        hint={t("show:settings.ai.hideHint")}
        onChange={(on) => attempt(() => chooseHideAccount(on))}
      >
        {t("show:settings.ai.hide")}
      </CheckBox>
    </SettingsSection>
  );
}

interface ConnectedProps {
  account: ProviderInfo;
  hidden: boolean;
}

/**
 * Hidden is asked before the purse, so a hidden balance reads the same whether it could be read or
 * not. Without a purse there is no amount to format, and the words say so.
 */
function Balance({ account, hidden }: ConnectedProps) {
  const t = useWords();
  const purse = purseOf(account);
  if (hidden) return t("show:settings.ai.balanceHidden");
  if (!purse) return t("show:settings.ai.balanceUnread");
  const amount = formatUsd(purse.usd);
  // The amount is the same in both cases; a purse that isn't complete only changes the words
  // around it.
  const key = purse.complete ? "show:settings.ai.balance" : "show:settings.ai.balanceUpTo";
  return <WithAmount text={t(key, { amount })} amount={amount} />;
}

/**
 * With the hint "8f2c" the words get "8f2c" and WithAmount gets "···8f2c" as its amount. A missing
 * hint counts as empty. While the account is hidden, the words are made without the hint.
 */
function KeyLine({ account: { hint = "", origin }, hidden }: ConnectedProps) {
  const t = useWords();
  const key = hidden
    ? t("show:settings.ai.connectedHidden")
    : tidyDots(t("show:settings.ai.connected", { hint }));
  // The origin is part of the word key: "oauth" asks for show:settings.ai.oauth. Each origin
  // therefore needs words under its own name, and an account without one adds nothing here.
  const how = origin && t(`show:settings.ai.${origin}`);
  return (
    <p>
      <WithAmount text={joinWithDots([key, how])} amount={`···${hint}`} />
    </p>
  );
}

function Credit() {
  const { info } = useStore();
  const { attempt } = useAttempt();
  const t = useWords();
  return (
    <>
      <Presses>
        {!info.standIn && (
          <Press onClick={() => attempt(mivo.openCredits)}>{t("show:settings.ai.addCredit")}</Press>
        )}
        <RemoveKey id="openrouter">{t("show:settings.ai.signOut")}</RemoveKey>
      </Presses>
      {!info.standIn && (
        <small>{t("show:settings.ai.fee", { amount: formatUsd(FEE_MIN_USD) })}</small>
      )}
    </>
  );
}

/** Beside the refusal of a key that is still kept. */
function SignIn({ refusal }: { refusal: string | undefined }) {
  // The refusal already stands in the account's own lines. Here it adds the press that removes the
  // kept key, and it keeps a problem with the very same words from being shown twice.
  const t = useWords();
  const signIn = useOpenRouterSignIn();
  // In "idle" both ways are offered and the sign-in stands out. In "key" the form is open and the
  // sign-in turns plain, in "checking" it is disabled as well, and in "browser" the wait takes the
  // place of all presses.
  const { phase, problem } = signIn;
  return (
    <>
      {phase === "browser" ? (
        <BrowserWait signIn={signIn} />
      ) : (
        <Presses>
          <Press
            look={phase === "idle" ? "go" : "plain"}
            disabled={phase === "checking"}
            onClick={signIn.signIn}
          >
            {t("show:connect.signIn")}
          </Press>
          {phase === "idle" && (
            <Press look="quiet" onClick={signIn.askKey}>
              {t("show:connect.haveKey")}
            </Press>
          )}
          {refusal && <RemoveKey id="openrouter">{t("show:settings.optional.remove")}</RemoveKey>}
        </Presses>
      )}
      {(phase === "key" || phase === "checking") && (
        <OpenRouterKey signIn={signIn} onLeave={signIn.leaveKey} />
      )}
      {problem && problem !== refusal && <Problem>{problem}</Problem>}
    </>
  );
}

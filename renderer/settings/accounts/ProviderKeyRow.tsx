/*
 * Draws one provider's account, from adding a key to removing it. Whether it is connected, refused
 * or in error is read from the store's list of providers; the row itself keeps only whether the
 * form is open, whether a key is being tried, and what the last try threw. A key goes from the
 * form to save and on to keepKey, and the account that comes back decides whether the form closes.
 */
import { useState } from "react";
import { providerSpec } from "../../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { ProviderId } from "../../../shared/records.ts";
import { purseOf } from "../../../shared/takes/purse.ts";
import { useAttempt } from "../../app/attempt.ts";
import { connectionProblemWords, providerConnected } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { isWordKey, useWords } from "../../app/words.ts";
import { joinWithDots, tidyDots } from "../../ui/dots.ts";
import { formatUsd } from "../../ui/money.ts";
import { NoWrap } from "../../ui/NoWrap.tsx";
import { Press } from "../../ui/Press.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import { hideAccountWords } from "../../ui/wording/account.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { Presses } from "../Presses.tsx";
import { Account } from "./Account.tsx";
import { KeyForm } from "./KeyForm.tsx";
import { useKeepKey } from "./keepKey.ts";
import { Problem } from "./Problem.tsx";
import { RemoveKey } from "./RemoveKey.tsx";

/** An account that a creator may connect beside OpenRouter's. */
export function ProviderKeyRow({ id, preview = false }: { id: ProviderId; preview?: boolean }) {
  const { info, providers } = useStore();
  const keepKey = useKeepKey(id);
  const { attempt } = useAttempt();
  const t = useWords();
  const [adding, setAdding] = useState(false);
  const [checking, setChecking] = useState(false);
  // Wrapped in an object, so that a thrown null or undefined still counts as a problem.
  const [problem, setProblem] = useState<{ error: unknown }>();
  const { name, format, keysPage } = providerSpec(id);
  const account = providers.find((one) => one.id === id);
  const isConnected = providerConnected(account);
  const hidden = info.hideAccount;
  // Not every provider needs such words: isWordKey is asked below, and without them the line is
  // left out.
  const adds = `show:settings.optional.adds.${id}` as const;

  async function save(key: string): Promise<void> {
    setChecking(true);
    setProblem(undefined);
    // A try can fail in two ways. Where the account that comes back isn't connected, the form
    // stays open and the reason is read from account.error in the list. Where keepKey throws, the
    // reason is kept in problem. The check ends in both cases, or the form would stay busy.
    try {
      // What the test found stands in the list.
      if (providerConnected(await keepKey(key))) setAdding(false);
    } catch (error) {
      setProblem({ error });
    } finally {
      setChecking(false);
    }
  }

  // The form calls this on Escape, but not while a key is being tried, so no check is under way
  // here.
  function leave(): void {
    setAdding(false);
    setProblem(undefined);
  }

  const remove = <RemoveKey id={id}>{t("show:settings.optional.remove")}</RemoveKey>;
  const add = <Press onClick={() => setAdding(true)}>{t("show:settings.optional.add")}</Press>;
  // The key is kept, but it doesn't pass as connected. Both presses then stand below the account
  // and not at its right: one to add another key, gone while the form is open, and one to remove
  // the kept key.
  const isRefused = account?.connected && !isConnected;
  return (
    <Account
      id={id}
      name={name}
      tag={preview ? t("show:settings.optional.previewTag") : undefined}
      connected={isConnected}
      right={isConnected ? remove : !adding && !isRefused && add}
      about={
        <>
          {isWordKey(adds) && <p>{t(adds)}</p>}
          {isConnected && <Connected account={account} hidden={hidden} />}
          {account?.error && <Problem>{connectionProblemWords(account, hidden)}</Problem>}
        </>
      }
    >
      {adding && !isConnected && (
        <>
          {keysPage && (
            <Press look="text" onClick={() => attempt(() => mivo.openKeysPage(id))}>
              {t("show:settings.optional.makeKey", { name })}
            </Press>
          )}
          <KeyForm
            label={t("show:settings.optional.keyLabel", { name })}
            placeholder={format}
            press={t("show:settings.optional.save")}
            pressing={t("show:connect.checking")}
            checking={checking}
            onSave={save}
            onLeave={leave}
          />
        </>
      )}
      {problem && !isConnected && (
        <Problem>{hideAccountWords(bridgeErrorText(problem.error), hidden)}</Problem>
      )}
      {isRefused && (
        <Presses>
          {!adding && add}
          {remove}
        </Presses>
      )}
    </Account>
  );
}

/**
 * With the hint "8f2c" the key is shown as "···8f2c", followed by the balance where there is a
 * purse.
 */
function Connected({ account, hidden }: { account: ProviderInfo; hidden: boolean }) {
  const t = useWords();
  const { hint = "" } = account;
  const purse = purseOf(account);
  // Without a purse this formats undefined, but the result is used only where there is one.
  const amount = formatUsd(purse?.usd);
  // The words for a hidden account carry neither hint nor amount. That there is a balance is still
  // said, but only where one was read.
  if (hidden) {
    const balance = purse && t("show:settings.ai.balanceHidden");
    return <p>{joinWithDots([t("show:settings.optional.connectedHidden"), balance])}</p>;
  }
  return (
    <p>
      <WithAmount
        text={tidyDots(t("show:settings.optional.connected", { hint }))}
        amount={`···${hint}`}
      />
      {purse && (
        <NoWrap>
          <WithAmount text={t("show:settings.ai.balance", { amount })} amount={amount} />
        </NoWrap>
      )}
    </p>
  );
}

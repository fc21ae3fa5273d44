import { useRef, useState } from "react";
import type { ProviderInfo, SignInEnd } from "../../../shared/connections.ts";
import { connectionProblemWords, providerConnected, type Tested } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import { useIsShown } from "../../ui/useIsShown.ts";
import { hideAccountWords } from "../../ui/wording/account.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { useKeepKey } from "./keepKey.ts";

/** The two ways to connect OpenRouter: a sign-in in the browser, and a key that the creator pastes. */

type Problem = { end: SignInEnd } | { tested: Tested } | { error: unknown };

/** Worded when it is drawn: the creator may change the language, or hide the account's details. */
function problemWords(problem: Problem, hidden: boolean): string {
  if ("end" in problem) return translate(`connections:signInEnd.${problem.end}`);
  if ("tested" in problem) return connectionProblemWords(problem.tested, hidden);
  return hideAccountWords(bridgeErrorText(problem.error), hidden);
}

/** Whoever closed the sheet and then did not sign in waits for no answer. */
const isAwaited = (problem: Problem): boolean =>
  !("end" in problem && (problem.end === "cancelled" || problem.end === "timeout"));

/** Waiting for the browser, asking for a key, trying one. */
export type SignInPhase = "idle" | "browser" | "key" | "checking";

export interface OpenRouterSignIn {
  phase: SignInPhase;
  /** Why the last attempt failed. */
  problem: string | undefined;
  signIn(): Promise<void>;
  cancel(): void;
  askKey(): void;
  leaveKey(): void;
  saveKey(key: string): Promise<void>;
}

/** Answers what went wrong, which may be the first test of the new key. */
async function signInByBrowser(
  setProviders: (list: ProviderInfo[]) => void,
): Promise<Problem | undefined> {
  const answer = await mivo.signInOpenRouter();
  if (!answer.ok) return { end: answer.error };
  const accounts = await mivo.providers();
  setProviders(accounts);
  const tested = accounts.find(({ id }) => id === "openrouter");
  return tested && !providerConnected(tested) ? { tested } : undefined;
}

export function useOpenRouterSignIn(): OpenRouterSignIn {
  const { info, setProviders, toast } = useStore();
  const keepKey = useKeepKey("openrouter");
  const isShown = useIsShown();
  const [phase, setPhase] = useState<SignInPhase>("idle");
  const [problem, setProblem] = useState<Problem>();
  const attempts = useRef(0);

  /** What an attempt ends with is dropped once another has begun, or the creator has given it up. */
  function begin(next: SignInPhase) {
    const attempt = ++attempts.current;
    setPhase(next);
    setProblem(undefined);
    return (after: SignInPhase, found?: Problem) => {
      if (attempt !== attempts.current) return;
      setPhase(after);
      setProblem(found);
    };
  }

  return {
    phase,
    problem: problem && problemWords(problem, info.hideAccount),
    async signIn() {
      const end = begin("browser");
      const found = await signInByBrowser(setProviders).catch((error: unknown) => ({ error }));
      end("idle", found);
      if (found && !isShown() && isAwaited(found)) {
        toast(problemWords(found, info.hideAccount), "caution");
      }
    },
    cancel() {
      begin("idle");
      // It ends as cancelled, whatever becomes of this call.
      mivo.cancelSignIn().catch(() => {});
    },
    askKey: () => void begin("key"),
    leaveKey: () => void begin("idle"),
    async saveKey(key) {
      const end = begin("checking");
      try {
        const tested = await keepKey(key);
        if (tested.error === undefined) end("idle");
        else end("key", { tested });
      } catch (error) {
        end("key", { error });
      }
    },
  };
}

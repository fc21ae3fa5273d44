import { useRef, useState } from "react";
import type { SignInEnd } from "../../../shared/connections.ts";
import { connectionProblemWords, type Tested } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import { hideAccountWords } from "../../ui/wording/account.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { useKeepKey } from "./keepKey.ts";

/** The two ways to connect OpenRouter: a sign-in in the browser, and a key that the creator pastes. */

type Problem = { end: SignInEnd } | { tested: Tested } | { error: unknown };

/** Worded when it is drawn: the creator may change the language, or hide the account's details. */
function problemWords(problem: Problem, hidden: boolean): string | undefined {
  if ("end" in problem) return translate(`connections:signInEnd.${problem.end}`);
  if ("tested" in problem) return connectionProblemWords(problem.tested, hidden);
  return hideAccountWords(bridgeErrorText(problem.error), hidden);
}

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

export function useOpenRouterSignIn(): OpenRouterSignIn {
  const { info, refreshProviders } = useStore();
  const keepKey = useKeepKey("openrouter");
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
      try {
        const answer = await mivo.signInOpenRouter();
        if (answer.ok) await refreshProviders();
        end("idle", answer.ok ? undefined : { end: answer.error });
      } catch (error) {
        end("idle", { error });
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

/*
 * Stands in for the sign-in presses while the browser is open: a status line, and a press that is
 * handed to focusNow when it appears and calls the sign-in's own cancel, which ends the wait.
 */
import { useWords } from "../../app/words.ts";
import { Alive } from "../../ui/Alive.tsx";
import { focusNow } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import type { OpenRouterSignIn } from "./openRouterSignIn.ts";
import "./BrowserWait.css";

/** While the creator is asked in the browser. */
export function BrowserWait({ signIn }: { signIn: OpenRouterSignIn }) {
  const t = useWords();
  return (
    <div className="browserWait">
      <Alive />
      <p role="status">{t("show:connect.waiting")}</p>
      <Press small ref={focusNow} onClick={signIn.cancel}>
        {t("show:connect.cancel")}
      </Press>
    </div>
  );
}

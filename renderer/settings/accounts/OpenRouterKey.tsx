/*
 * Fits the key form to an OpenRouter sign-in: the phase tells it when a key is being checked, and
 * saveKey receives what was typed.
 */
import { providerSpec } from "../../../shared/catalog/providers.ts";
import { useWords } from "../../app/words.ts";
import { KeyForm } from "./KeyForm.tsx";
import type { OpenRouterSignIn } from "./openRouterSignIn.ts";

/** For creators who have a key already. */
export function OpenRouterKey({
  signIn: { phase, saveKey },
  onLeave,
}: {
  signIn: OpenRouterSignIn;
  /**
   * Left out in the connect sheet, where Escape belongs to the dialog around the form.
   */
  onLeave?: () => void;
}) {
  const t = useWords();
  return (
    <KeyForm
      label={t("show:connect.keyLabel")}
      placeholder={providerSpec("openrouter").format}
      press={t("show:connect.connect")}
      pressing={t("show:connect.checking")}
      checking={phase === "checking"}
      look="go"
      onSave={saveKey}
      onLeave={onLeave}
    />
  );
}

/*
 * Lists the providers beside OpenRouter that work with a key and make more than text, one row
 * each. The candidates and their order are fixed when the module loads; the store's accounts and
 * the choice about previews decide which of them are drawn.
 */
import { PROVIDERS, providerOffered } from "../../../shared/catalog/providers.ts";
import { useAttempt } from "../../app/attempt.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { SettingsSection } from "../../ui/SettingsSection.tsx";
import { ProviderKeyRow } from "./ProviderKeyRow.tsx";

/** Those that make pictures, clips or voices with a key of the creator's. */
const OPTIONAL_PROVIDERS = PROVIDERS.filter(
  ({ id, access, capabilities }) =>
    id !== "openrouter" && access === "key" && capabilities.some((kind) => kind !== "text"),
);

/** Accounts beside OpenRouter, for creators who have one. */
export function MoreAccountsSection() {
  const { info, providers, choosePreviews } = useStore();
  const { attempt } = useAttempt();
  const t = useWords();
  // A connected account gives its id and any other an empty list, which flatMap drops. A provider
  // in this set keeps its row even where it isn't offered, for instance once previews are switched
  // off, so its key can still be removed. The plain flag is asked, so a refused key that is still
  // kept counts too.
  const connected = new Set(providers.flatMap((account) => (account.connected ? account.id : [])));
  return (
    <SettingsSection title={t("show:settings.optional.title")}>
      <p>{t("show:settings.optional.intro")}</p>
      {OPTIONAL_PROVIDERS.filter(
        ({ id }) => providerOffered(id, info.previews) || connected.has(id),
      ).map(({ id, stage }) => (
        <ProviderKeyRow key={id} id={id} preview={stage === "preview"} />
      ))}
      {OPTIONAL_PROVIDERS.some(({ stage }) => stage === "preview") && (
        <CheckBox
          checked={info.previews}
          hint={t("show:settings.optional.previewsHint")}
          onChange={(on) => attempt(() => choosePreviews(on))}
        >
          {t("show:settings.optional.previews")}
        </CheckBox>
      )}
    </SettingsSection>
  );
}

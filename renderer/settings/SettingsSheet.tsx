/*
 * Puts all sections of the settings into one dialog, in a fixed order, and can bring one account
 * into view when it opens. Each section gets its own data, so this component passes them nothing
 * and holds no state but a reference to the body. Closing is left to the owner: Escape and the
 * close press both go through onClose.
 */
import { useEffect, useRef } from "react";
import type { ProviderId } from "../../shared/records.ts";
import { byMark, inRoom } from "../app/marks.ts";
import { useWords } from "../app/words.ts";
import { Dialog } from "../ui/Dialog.tsx";
import { IconButton } from "../ui/IconButton.tsx";
import { CloseIcon } from "../ui/icons.ts";
import { AiAccountSection } from "./accounts/AiAccountSection.tsx";
import { MoreAccountsSection } from "./accounts/MoreAccountsSection.tsx";
import { CountsSection } from "./counts/CountsSection.tsx";
import { FeedbackSection } from "./FeedbackSection.tsx";
import { LanguageSection } from "./LanguageSection.tsx";
import { ShowsHomeSection } from "./ShowsHomeSection.tsx";
import { UpdatesSection } from "./UpdatesSection.tsx";
import "./SettingsSheet.css";

/** The one place for accounts and for how Mivo is set up. It may open at an account. */
export function SettingsSheet({ at, onClose }: { at?: ProviderId; onClose: () => void }) {
  const t = useWords();
  const body = useRef<HTMLDivElement>(null);
  // Effects of children run before those of their parent, so this focus comes after any that the
  // dialog sets in its own effects on mount. It runs again if another account is asked for while
  // the sheet is open.
  useEffect(() => {
    const account = at && body.current?.querySelector<HTMLElement>(byMark("account", at));
    // Without an account, or with one that has no row in the sheet, the focus stays where the
    // dialog put it.
    if (!account) return;
    account.scrollIntoView({ block: "center" });
    // The row has just been centred; a plain focus call could scroll it again.
    account.focus({ preventScroll: true });
  }, [at]);
  return (
    <Dialog
      className="settingsSheet"
      labelledBy="settings-title"
      onCancel={onClose}
      {...inRoom("settings")}
    >
      <header>
        <h2 id="settings-title">{t("show:settings.title")}</h2>
        <IconButton label={t("show:settings.close")} onClick={onClose}>
          <CloseIcon />
        </IconButton>
      </header>
      <div ref={body}>
        <AiAccountSection />
        <MoreAccountsSection />
        <CountsSection />
        <LanguageSection />
        <ShowsHomeSection />
        <UpdatesSection />
        <FeedbackSection />
      </div>
    </Dialog>
  );
}

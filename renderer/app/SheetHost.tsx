/*
 * Lays the open sheets over the window's screen, and turns menu commands and a window event into
 * openings of sheets. Two stores feed it, one for the ordinary sheets and one for the counts
 * sheet, so both can be drawn at once. Each sheet has its own SheetBoundary, and closing goes back
 * through the store that the sheet came from.
 */
import { type ReactNode, useEffect } from "react";
import type { MenuCommand } from "../../shared/bridge.ts";
import { Dialog } from "../ui/Dialog.tsx";
import { openCountsSheet, useCountsSheet } from "./counts.ts";
import { FeedbackNews } from "./FeedbackNews.tsx";
import { late } from "./late.tsx";
import { ScreenBoundary } from "./ScreenBoundary.tsx";
import {
  closeSheet,
  type OpenSheet,
  openFeedback,
  openSettings,
  SETTINGS_EVENT,
  useSheet,
} from "./sheets.ts";
import { useWords } from "./words.ts";

const ConnectSheet = late(
  async () => (await import("../settings/accounts/ConnectSheet.tsx")).ConnectSheet,
);
const SettingsSheet = late(
  async () => (await import("../settings/SettingsSheet.tsx")).SettingsSheet,
);
const CountsSheet = late(
  async () => (await import("../settings/counts/CountsSheet.tsx")).CountsSheet,
);
const FeedbackSheet = late(async () => (await import("../show/FeedbackSheet.tsx")).FeedbackSheet);

const closeCounts = () => openCountsSheet(null);

const MENU: Record<MenuCommand, () => void> = {
  "go:connections": () => openSettings(),
  "go:feedback": () => openFeedback(),
  "go:feedback-notes": () => openFeedback({ from: "menu", notes: true }),
};

/** Shows the sheet that is open over the window's screen, and opens those that the menu asks for. */
export function SheetHost() {
  const sheet = useSheet();
  const counts = useCountsSheet();
  // The arrow returns what `onMenu` returns, which makes it the effect's clean-up.
  useEffect(() => mivo.onMenu((command) => MENU[command]()), []);
  useEffect(() => {
    const open = ({ detail }: WindowEventMap[typeof SETTINGS_EVENT]) =>
      openSettings(detail.account);
    addEventListener(SETTINGS_EVENT, open);
    // Needs the very function that was added, which is why `open` has a name.
    return () => removeEventListener(SETTINGS_EVENT, open);
  }, []);
  // The keys mount a new boundary when the sheet becomes one of another kind, so a failure does
  // not carry over.
  return (
    <>
      <FeedbackNews isSheetOpen={sheet !== null} />
      {sheet && (
        <SheetBoundary key={sheet.kind} onClose={closeSheet}>
          <CurrentSheet sheet={sheet} />
        </SheetBoundary>
      )}
      {counts && (
        <SheetBoundary
          key={counts.kind === "offer" ? counts.kind : counts.id}
          onClose={closeCounts}
        >
          <CountsSheet sheet={counts} onClose={closeCounts} />
        </SheetBoundary>
      )}
    </>
  );
}

/**
 * Children that render are drawn as they are. The Dialog comes only with a failure, and cancelling
 * it runs the same `onClose` that the sheet would have used.
 */
export function SheetBoundary({ children, onClose }: { children: ReactNode; onClose: () => void }) {
  const t = useWords();
  return (
    <ScreenBoundary
      within={(errorPage) => (
        <Dialog label={t("common:boundary.title")} onCancel={onClose}>
          {errorPage}
        </Dialog>
      )}
    >
      {children}
    </ScreenBoundary>
  );
}

function CurrentSheet({ sheet }: { sheet: OpenSheet }) {
  switch (sheet.kind) {
    case "feedback":
      return <FeedbackSheet opening={sheet} onClose={closeSheet} />;
    case "connect":
      return (
        <ConnectSheet
          onClose={closeSheet}
          onConnected={() => {
            // Closes first: if `whenConnected` opens another sheet, a close after it would take
            // that one away.
            closeSheet();
            sheet.whenConnected?.();
          }}
        />
      );
    case "settings":
      // An unset `at` is left out altogether instead of being passed as undefined.
      return <SettingsSheet {...(sheet.at && { at: sheet.at })} onClose={closeSheet} />;
  }
}

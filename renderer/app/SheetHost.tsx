import { type ReactNode, useEffect } from "react";
import type { MenuCommand } from "../../shared/bridge.ts";
import { Dialog } from "../ui/Dialog.tsx";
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

const FeedbackSheet = late(async () => (await import("../show/FeedbackSheet.tsx")).FeedbackSheet);

const MENU: Record<MenuCommand, () => void> = {
  "go:connections": () => openSettings(),
  "go:feedback": () => openFeedback(),
  "go:feedback-notes": () => openFeedback({ from: "menu", notes: true }),
};

/** Shows the sheet that is open over the window's screen, and opens those that the menu asks for. */
export function SheetHost() {
  const sheet = useSheet();
  useEffect(() => mivo.onMenu((command) => MENU[command]()), []);
  useEffect(() => {
    const open = ({ detail }: WindowEventMap[typeof SETTINGS_EVENT]) =>
      openSettings(detail.account);
    addEventListener(SETTINGS_EVENT, open);
    return () => removeEventListener(SETTINGS_EVENT, open);
  }, []);
  return (
    <>
      <FeedbackNews isSheetOpen={sheet !== null} />
      {sheet && (
        <ScreenBoundary key={sheet.kind} within={(errorPage) => <Tripped>{errorPage}</Tripped>}>
          <CurrentSheet sheet={sheet} />
        </ScreenBoundary>
      )}
    </>
  );
}

function Tripped({ children }: { children: ReactNode }) {
  const t = useWords();
  return (
    <Dialog label={t("common:boundary.title")} onCancel={closeSheet}>
      {children}
    </Dialog>
  );
}

function CurrentSheet({ sheet }: { sheet: OpenSheet }) {
  switch (sheet.kind) {
    case "feedback": {
      const { kind, ...opening } = sheet;
      return <FeedbackSheet {...opening} onClose={closeSheet} />;
    }
    case "connect":
    case "settings":
      return null;
  }
}

/*
 * Draws the feedback part of the settings: a press to write, and, once there are notes, a quieter
 * press to read them. It reads the shared feedback state and changes nothing itself; both presses
 * open the feedback sheet and pass on that they came from the settings.
 */
import { useFeedbackState } from "../app/feedback.ts";
import { openFeedback } from "../app/sheets.ts";
import { useWords } from "../app/words.ts";
import { Press } from "../ui/Press.tsx";
import { SettingsSection } from "../ui/SettingsSection.tsx";
import { Presses } from "./Presses.tsx";

export function FeedbackSection() {
  const t = useWords();
  const [feedback] = useFeedbackState();
  // Without a feedback state both numbers fall to 0, so the section shows just the press for
  // sending. With two notes, one of them unseen, the second press and the line about 1 new answer
  // appear too.
  const count = feedback?.notes.length ?? 0;
  const unseen = feedback?.unseen ?? 0;
  return (
    <SettingsSection title={t("show:settings.feedback.title")}>
      <p>{t("show:settings.feedback.intro")}</p>
      <Presses>
        <Press onClick={() => openFeedback({ from: "settings" })}>
          {t("show:settings.feedback.send")}
        </Press>
        {count > 0 && (
          <Press look="quiet" onClick={() => openFeedback({ from: "settings", notes: true })}>
            {t("show:feedback.yourNotesCount", { count })}
          </Press>
        )}
        {unseen > 0 && <small>{t("show:settings.feedback.new", { count: unseen })}</small>}
      </Presses>
    </SettingsSection>
  );
}

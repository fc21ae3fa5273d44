/*
 * Looks through the project's drafts for one that may be read again for what is wanted, and draws
 * nothing without one. A press has that draft reread and hands it to the owner through `onLanded`,
 * along with the intent that comes back as its inverse, which may be null.
 */
import type { WindowIntent } from "../../shared/intents.ts";
import type { Draft } from "../../shared/records.ts";
import { type KeptFor, mayRereadDraft } from "../../shared/writer/keptAnswers.ts";
import { useAttempt } from "../app/attempt.ts";
import { finishChanges } from "../app/changeLine.ts";
import { useProject, useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Press } from "./Press.tsx";
import "./KeptAnswer.css";

/** Offers the newest answer that was paid for and that this Mivo may be able to land there, if there is one. */
export function KeptAnswer({
  wanted,
  onLanded,
}: {
  wanted: KeptFor;
  onLanded(answer: Draft, inverse: WindowIntent | null): void;
}) {
  const t = useWords();
  const { drafts } = useProject();
  const { info, toast } = useStore();
  const { attempt, busy } = useAttempt();
  const kept = drafts.find((draft) => mayRereadDraft(draft, wanted, info.version));
  if (!kept) return null;

  const hint = wanted.what === "rewrite" ? "hintRewrite" : "hint";
  const land = () =>
    attempt(async () => {
      // Changes still under way come first. If they do not finish, nothing is reread and the press
      // ends here without a toast.
      if (!(await finishChanges())) return;
      const answer = await mivo.rereadDraft({ draftId: kept.id, ...wanted });
      if (answer.ok) {
        onLanded(kept, answer.inverse);
        // A refusal leaves `onLanded` uncalled and only shows its message.
        toast(t("show:writing.kept.landed"), "ok");
      } else toast(answer.message, answer.code === "unreadable" ? "caution" : "error");
    });

  return (
    <div className="keptAnswer">
      <Press busy={busy} onClick={land}>
        {t("show:writing.kept.press")}
      </Press>
      <p>{t(`show:writing.kept.${hint}`)}</p>
    </div>
  );
}

import type { Take } from "../../../shared/records.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { asProviderPut, knownErrorText, takeErrorText } from "../../ui/wording/takes.ts";
import { MaybeBilledNote } from "./MaybeBilledNote.tsx";
import "./MissedNote.css";

/** Why a line's read or the last piece of music did not come, and what became of its money. */
export function MissedNote({ take }: { take: Take }) {
  const t = useWords();
  const { info } = useStore();
  if (take.status === "uncertain") return <MaybeBilledNote take={take} />;
  const worded = info.hideAccount ? takeErrorText(take) : knownErrorText(take);
  const why = asProviderPut(take.error ?? "").replace(/^OpenRouter:\s*/i, "");
  const told = take.kind === "music" ? "episode:cut.musicFailed" : "episode:board.notRead";
  return <p className="missedNote">{worded ?? t(told, { why })}</p>;
}

import type { Take } from "../../../shared/records.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { knownErrorText, takeErrorText } from "../../ui/wording/takes.ts";
import { lastFailure } from "../rules/failure.ts";
import "./FailedPictureNote.css";

/** Why a picture did not come. */
export function FailedPictureNote({ take }: { take: Take }) {
  const t = useWords();
  const { info } = useStore();
  const why = lastFailure([take])?.words;
  const told = info.hideAccount ? takeErrorText(take) : knownErrorText(take);
  const recorded = why ? t("episode:board.failedWhy", { why }) : t("episode:board.failed");
  return <p className="failedPictureNote">{told ?? recorded}</p>;
}

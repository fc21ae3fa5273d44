import type { Take } from "../../../shared/records.ts";
import { useStore } from "../../app/store.tsx";
import { pictureFailureWords } from "./pictureFailureWords.ts";
import "./FailedPictureNote.css";

/** Why a picture did not come, and what to do about it. */
export function FailedPictureNote({ take }: { take: Take }) {
  const { info } = useStore();
  return <p className="failedPictureNote">{pictureFailureWords(take, info.hideAccount)}</p>;
}

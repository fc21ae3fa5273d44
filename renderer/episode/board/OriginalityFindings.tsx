import { useEffect, useEffectEvent, useRef, useState } from "react";
import { type DesignPicture, originalitySources } from "../../../shared/writer/originality.ts";
import { type Translate, useWords } from "../../app/words.ts";
import { originalityState } from "../rules/originality.ts";
import type { EpisodeData } from "../state/data.ts";
import { scrollMotion } from "../ui/motion.ts";
import "./OriginalityFindings.css";

/** What came of the check, under the pictures that it looked at. */
export function OriginalityFindings({
  data,
  onNothingFound,
}: {
  data: Pick<EpisodeData, "showRecord" | "characters">;
  /** A check has just ended without anything to read. */
  onNothingFound(): void;
}) {
  const t = useWords();
  const { showRecord, characters } = data;
  const isChecked = originalityState(data);

  // What was paid for is not found below the board by chance.
  const list = useRef<HTMLDivElement>(null);
  const checkedAt = showRecord.originality?.at;
  const [seenAt] = useState(checkedAt);
  const goOn = useEffectEvent(onNothingFound);
  useEffect(() => {
    if (checkedAt === seenAt) return;
    if (list.current) {
      list.current.scrollIntoView({ block: "nearest", behavior: scrollMotion() });
    } else goOn();
  }, [checkedAt, seenAt]);

  if (!showRecord.originality || isChecked === undefined) return null;
  if (!isChecked) {
    return (
      <p className="originalityFindings originalityFindings-stale">
        {t("episode:board.originalityStale")}
      </p>
    );
  }

  const { findings } = showRecord.originality;
  if (findings.length === 0) {
    return <p className="originalityFindings">{t("episode:board.originalityClear")}</p>;
  }
  const pictures = originalitySources(showRecord, characters);
  return (
    <div className="originalityFindings" ref={list}>
      <p>{t("episode:board.originalityFound", { count: findings.length })}</p>
      <ul>
        {findings.map(({ key, like, change }) => (
          <li key={key}>
            {t("episode:board.originalityFinding", {
              name: nameOf(
                t,
                pictures.find((picture) => picture.key === key),
              ),
              like,
              change,
            })}
          </li>
        ))}
      </ul>
    </div>
  );
}

function nameOf(t: Translate, picture: DesignPicture | undefined): string {
  if (!picture) return "";
  const { kind, name } = picture;
  if (kind === "look") return t("episode:board.look");
  return kind === "place" ? name : t(`episode:board.${kind}`, { name });
}

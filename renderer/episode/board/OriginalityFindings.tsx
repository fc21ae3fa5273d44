import { useEffect, useEffectEvent, useRef, useState } from "react";
import { type DesignPicture, originalitySources } from "../../../shared/writer/originality.ts";
import { type Translate, useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { JobNews } from "../../ui/JobNews.tsx";
import { originalityState } from "../rules/originality.ts";
import type { EpisodeData } from "../state/data.ts";
import { scrollMotion } from "../ui/motion.ts";
import "./OriginalityFindings.css";

/** What came of the check, under the pictures that it looked at. */
export function OriginalityFindings({
  data,
  isChecking,
  onNothingFound,
}: {
  data: Pick<EpisodeData, "showRecord" | "characters">;
  isChecking: boolean;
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

  const findings = (isChecked && showRecord.originality?.findings) || [];
  const pictures = originalitySources(showRecord, characters);
  const found = findings.map(({ key, like, change }) => {
    const picture = pictures.find((one) => one.key === key);
    return {
      key,
      words: t("episode:board.originalityFinding", { name: nameOf(t, picture), like, change }),
    };
  });
  const sentence = !isChecked
    ? t("episode:board.originalityStale")
    : found.length > 0
      ? t("episode:board.originalityFound", { count: found.length })
      : t("episode:board.originalityClear");
  return (
    <>
      <JobNews running={isChecking} result={checkedAt}>
        {[sentence, ...found.map(({ words }) => words)].join(" ")}
      </JobNews>
      {checkedAt !== undefined && isChecked !== undefined && (
        <div
          className={joinClasses("originalityFindings", !isChecked && "originalityFindings-stale")}
          ref={found.length > 0 ? list : undefined}
        >
          <p>{sentence}</p>
          {found.length > 0 && (
            <ul>
              {found.map(({ key, words }) => (
                <li key={key}>{words}</li>
              ))}
            </ul>
          )}
        </div>
      )}
    </>
  );
}

function nameOf(t: Translate, picture: DesignPicture | undefined): string {
  if (!picture) return "";
  const { kind, name } = picture;
  if (kind === "look") return t("episode:board.look");
  return kind === "place" ? name : t(`episode:board.${kind}`, { name });
}

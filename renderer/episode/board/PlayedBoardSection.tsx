import { useWords } from "../../app/words.ts";
import { Press } from "../../ui/Press.tsx";
import type { RenderState } from "../state/render.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { ProgressBar } from "../ui/ProgressBar.tsx";

/** The board's movie. */
export interface PlayedBoard
  extends Pick<RenderState, "running" | "done" | "path" | "current" | "durationSec"> {
  /** It is on the stage. */
  watching: boolean;
  onWatch(): void;
}

export function PlayedBoardSection({
  running,
  done,
  path,
  current,
  durationSec,
  watching,
  onWatch,
}: PlayedBoard) {
  const t = useWords();
  if (!running && !path) return null;
  const length = durationSec && t("episode:units.sec", { n: Math.round(durationSec) });
  return (
    <InspectorSection title={t("episode:board.animatic")}>
      {running ? (
        <ProgressBar words={t("episode:board.rendering")} done={done} />
      ) : (
        <p className={current ? "voicesInspector-note" : "voicesInspector-behind"}>
          {!current && t("episode:board.behind")}
          {current &&
            (length ? t("episode:board.playedLength", { length }) : t("episode:board.played"))}
        </p>
      )}
      {!watching && <Press onClick={onWatch}>{t("episode:board.watch")}</Press>}
    </InspectorSection>
  );
}

/*
 * Draws the stage for a shot from its facts: the picture or a placeholder in the frame, an overlay
 * while a take runs, and a caption below. PosterImage reports a file that is gone through setGone,
 * and the next render compares that path with the picture's own to decide which caption fits. The
 * caption depends on the shot's state, except where a missing file has to be explained first.
 */
import type { FormatId } from "../../../shared/records.ts";
import { useProject } from "../../app/store.tsx";
import { type Translate, useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { useFailedFile } from "../../ui/failedFile.ts";
import { Press } from "../../ui/Press.tsx";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { formatSeconds } from "../rules/seconds.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import { PosterImage } from "../ui/PosterImage.tsx";
import { FilmingOverlay } from "./FilmingOverlay.tsx";
import "./StagePicture.css";

/** A shot without a clip to show: its picture, or where the picture will be. */
export function StagePicture({
  facts,
  format,
  onBoard,
  onNext,
}: {
  facts: FilmShotFacts;
  format: FormatId;
  onBoard: (() => void) | undefined;
  onNext: (() => void) | undefined;
}) {
  const t = useWords();
  const { away } = useProject();
  const { n, picture, running } = facts;
  const [gone, setGone] = useFailedFile();
  // Compared by path, so a failure noted for an earlier picture does not count against a new one
  // at another path. A shot without a picture is never gone.
  const isGone = picture !== undefined && picture.output.path === gone;
  // A project that is away explains the missing file by itself, so its words come before captionOf
  // in every state, running included, and without the caution style.
  const caption =
    isGone && away ? { words: t("episode:film.fileAway") } : captionOf(t, facts, isGone);
  return (
    <div className="stagePicture">
      <FrameBox format={format}>
        {picture ? (
          <PosterImage
            path={picture.output.path}
            label={t("episode:film.shot", { n })}
            onGone={setGone}
          />
        ) : (
          <div className="stagePicture-none">
            <b>{t("episode:film.noPicture")}</b>
            <p>{t("episode:film.stageNoPicture")}</p>
            {onBoard && (
              <Press small onClick={onBoard}>
                {t("episode:film.toBoard")}
              </Press>
            )}
          </div>
        )}
        {running && <FilmingOverlay n={n} take={running} onNext={onNext} />}
      </FrameBox>
      <p
        className={joinClasses(
          "stagePicture-caption",
          caption?.isCaution && "stagePicture-caution",
        )}
      >
        {caption?.words}
      </p>
    </div>
  );
}

/** Under the frame; nothing where the frame says it all. */
function captionOf(
  t: Translate,
  { state, shot, picture }: FilmShotFacts,
  isGone: boolean,
): { words: string; isCaution?: boolean } | undefined {
  // Another picture would put the clip on its way out of date.
  if (isGone && state !== "running") {
    return { words: t("episode:film.pictureBroken"), isCaution: true };
  }
  // A running shot whose picture is gone also comes this far, and gets no caption.
  switch (state) {
    case "held":
      return { words: t("episode:film.stageHeld", { sec: formatSeconds(shot.durationSec) }) };
    case "voiceFirst":
      return { words: t("episode:film.stageVoiceFirst") };
    case "failed":
      return { words: t("episode:film.reelFailed"), isCaution: true };
    case "uncertain":
      return { words: t("episode:film.reelUncertain"), isCaution: true };
    case "running":
    case "chosen":
      return undefined;
    default:
      // The other states get the plain words for a picture. Without a picture the result is
      // undefined, as the placeholder in the frame has already said so.
      return picture && { words: t("episode:film.stagePicture") };
  }
}

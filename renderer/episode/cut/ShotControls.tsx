/*
 * Draws the inspector of one shot in the cut: its picture, place and line, and, when the data is
 * writable, the controls that edit it. Changes to the shot's cut are written as functions from a
 * shot and its clip to a patch. They run on the newest folder view, laid out afresh, and not on
 * the values last drawn. Which controls appear follows from the block's clip and hearing. Takes
 * are picked through chooseTake, and the level of the shot's own sound goes through the level
 * writer.
 */
import type { PlacedClip } from "../../../shared/cut/layout.ts";
import { ownSoundOf } from "../../../shared/cut/sound.ts";
import { FPS } from "../../../shared/cut/timing.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import type { Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { same } from "../../../shared/values.ts";
import { useToldFailure } from "../../app/attempt.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { useWords } from "../../app/words.ts";
import { shotIn, speakerAmong } from "../../takes/requests/pieces.ts";
import { type FinishedTake, productionIn, slotView, type TakeSlot } from "../../takes/slots.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { IconButton } from "../../ui/IconButton.tsx";
import { CloseIcon } from "../../ui/icons.ts";
import { Poster } from "../../ui/Poster.tsx";
import {
  setFastFrom,
  setFastTo,
  setHoldFrames,
  setLineDelay,
  setLineUnderNext,
  setOwnSound,
  setSpeed,
  setTrimIn,
  setTrimOut,
  type shotEditPatch,
  stepFrames,
} from "../rules/cutEdit.ts";
import { layoutCut, type PictureBlock } from "../rules/cutLayout.ts";
import { formatSeconds } from "../rules/seconds.ts";
import type { EpisodeEdits } from "../state/changes.ts";
import { chooseTake } from "../state/choices.ts";
import type { EpisodeData } from "../state/data.ts";
import { type LevelTarget, useLevelWriter } from "../state/levels.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import { LevelSlider } from "../ui/LevelSlider.tsx";
import { FrameStepField } from "./FrameStepField.tsx";
import { OtherTakeMenu } from "./OtherTakeMenu.tsx";
import { timeLabel } from "./ruler.ts";
import { SpeedChoice } from "./SpeedChoice.tsx";
import "./ShotControls.css";

interface ShotControlsProps {
  data: EpisodeData;
  shot: Shot;
  block: PictureBlock;
  edits: EpisodeEdits;
  /**
   * Left out, the header has no close button.
   */
  onClose?: () => void;
}

/** How the shot in hand is cut. */
export function ShotControls(props: ShotControlsProps) {
  const { data, shot, block, onClose } = props;
  const t = useWords();
  const { format } = data.show;
  const { n, startSec, lengthSec, poster } = block;
  const text = lineText(shot);
  const speaker = speakerAmong(shot, data.characters);
  return (
    <section className="shotControls" aria-label={t("episode:cut.controlsOf", { n })}>
      <header>
        <FrameBox format={format} style={{ width: isUpright(format) ? 36 : 72 }}>
          <Poster path={poster} />
        </FrameBox>
        <div>
          <h2>{t("episode:cut.controlsOf", { n })}</h2>
          <p>
            {t("episode:cut.shotAt", {
              sec: formatSeconds(lengthSec),
              at: timeLabel(startSec, true),
            })}
          </p>
          {text && (
            <p className="shotControls-line">
              {speaker ? t("episode:cut.shotLine", { name: speaker.name, text }) : text}
            </p>
          )}
        </div>
        {onClose && (
          <IconButton label={t("episode:cut.close", { n })} onClick={onClose}>
            <CloseIcon />
          </IconButton>
        )}
      </header>
      {data.writable && <Controls {...props} />}
    </section>
  );
}

/** The shot, and the clip that it plays. */
interface CutShot {
  shot: Shot;
  /**
   * Missing when the shot has no block in the picture or its block plays no clip. The trim fields
   * then fall back on the clip they were drawn with.
   */
  clip: PlacedClip | undefined;
}

/**
 * Gives a patch for whatever state it is handed and holds no finished one, because act runs it
 * twice: once to see whether anything would change, and again on the view the intent is built
 * from.
 */
type EditOf = (now: CutShot) => ReturnType<typeof shotEditPatch>;

function Controls({ data, shot, block: { clip, hearing }, edits }: ShotControlsProps) {
  const t = useWords();
  const told = useToldFailure();
  const writeLevel = useLevelWriter(edits);
  const productionId = data.production.id;
  const shotId = shot.id;
  const { driven, revoiced, inClip, read, clipSound } = hearing;
  // Either of the two withholds the speed choice and the line's delay. Trims and hold are offered
  // regardless.
  const isAligned = driven || revoiced;

  /** Of the newest records at its turn, so that quick presses add up. */
  const changed =
    (editOf: EditOf) =>
    (view: ProjectView): WindowIntent => {
      // If the view no longer has the shot, the patch is made from the shot and clip as drawn.
      const patch = editOf(newestOf(view, data, shotId) ?? { shot, clip });
      return { type: "editShowShot", productionId, shotId, patch };
    };
  /** A press that finds its end reached changes nothing, and leaves nothing to undo. */
  const act = (editOf: EditOf) =>
    void told(
      edits.change(async (apply) => {
        // Read inside the change and not at the press, so the comparison sees what the view holds
        // by then.
        const view = currentFolderSnapshot();
        const now = view && newestOf(view, data, shotId);
        // A shot without an edit counts as an empty one. Without a view, or without the shot in
        // it, there is nothing to compare with, and the change is applied.
        if (now && same(editOf(now).edit, now.shot.edit ?? {})) return;
        await apply(changed(editOf));
      }),
    ).catch(() => {});

  // Builds a field from a way to read its seconds and a way to set them. The same reader serves
  // the drawn value and the step: a step starts from the newest value, so a second quick press
  // goes on from where the first arrived, even if the field still shows the old number. Typed
  // seconds replace the value outright.
  const seconds = (
    label: string,
    secOf: (now: CutShot) => number,
    set: (now: CutShot, sec: number) => ReturnType<EditOf>,
    min?: number,
  ) => (
    <FrameStepField
      label={label}
      value={secOf({ shot, clip })}
      unit="sec"
      {...(min !== undefined && { min })}
      onStep={(step) => act((now) => set(now, stepFrames(secOf(now), step)))}
      onType={(sec) => act((now) => set(now, sec))}
    />
  );
  // Without a stretch both of its end fields are absent, and the speed choice shows 1 even if the
  // edit still names a rate.
  const fast = withStretch(clip);

  // The key names production and shot, so that the sliders of two shots never share one.
  const ownSound: LevelTarget = {
    key: `ownSound:${productionId}:${shotId}`,
    read(view) {
      const now = newestOf(view, data, shotId);
      // NaN equals no number, itself included, so a shot that is gone can't be mistaken for one
      // that already has the level.
      return now ? ownSoundOf(now.shot) : Number.NaN;
    },
    // Goes through changed like the other edits, so the patch is made from the view handed in
    // here.
    intentOf: (view, level) => changed((now) => setOwnSound(now.shot, level))(view),
  };

  // Gives the menu its takes, its test for the held one and its pick, all for the same slot. The
  // clip and the read each get their own.
  const menuOf = (slot: TakeSlot) => {
    const { takes, held } = slotView(data, slot);
    const onPick = (take: FinishedTake) => chooseTake(data, edits, slot, take);
    return { takes, held, onPick };
  };

  return (
    <>
      <div className="shotControls-fields">
        {clip &&
          seconds(
            t("episode:cut.trimIn"),
            (now) => (now.clip ?? clip).range.inSec,
            (now, sec) => setTrimIn(now.shot, sec, now.clip ?? clip),
          )}
        {clip &&
          seconds(
            t("episode:cut.trimOut"),
            (now) => (now.clip ?? clip).range.outSec,
            (now, sec) => setTrimOut(now.shot, sec, now.clip ?? clip),
          )}
        <FrameStepField
          label={t("episode:cut.hold")}
          value={holdOf(shot)}
          unit="frames"
          onStep={(step) => act((now) => setHoldFrames(now.shot, holdOf(now.shot) + step))}
          onType={(frames) => act((now) => setHoldFrames(now.shot, frames))}
        />
        {clip && !isAligned && !inClip && (
          <SpeedChoice
            rate={(fast && shot.edit?.speed?.rate) ?? 1}
            onChange={(rate) =>
              told(edits.edit(changed((now) => setSpeed(now.shot, rate, now.clip ?? clip))))
            }
          />
        )}
        {fast &&
          seconds(
            t("episode:cut.fastFrom"),
            (now) => (withStretch(now.clip) ?? fast).fast.fromSec,
            (now, sec) => setFastFrom(now.shot, sec, withStretch(now.clip) ?? fast),
            fast.range.inSec,
          )}
        {fast &&
          seconds(
            t("episode:cut.fastTo"),
            (now) => (withStretch(now.clip) ?? fast).fast.toSec,
            (now, sec) => setFastTo(now.shot, sec, withStretch(now.clip) ?? fast),
          )}
        {read &&
          !isAligned &&
          seconds(
            t("episode:cut.delay"),
            (now) => now.shot.edit?.lineDelaySec ?? 0,
            (now, sec) => setLineDelay(now.shot, sec),
          )}
      </div>
      {clipSound && (
        <LevelSlider
          label={t("episode:cut.ownSound")}
          value={ownSoundOf(shot)}
          writable
          onLevel={(level) => writeLevel(ownSound, level)}
        />
      )}
      {read && (
        <CheckBox
          checked={Boolean(shot.edit?.lineUnderNext)}
          onChange={(on) => act((now) => setLineUnderNext(now.shot, on))}
        >
          {t("episode:cut.underNext")}
        </CheckBox>
      )}
      <div className="shotControls-takes">
        {/* Held on its picture, it plays none. */}
        {!shot.still && (
          <OtherTakeMenu
            label={t("episode:cut.otherTake")}
            {...menuOf({ kind: "clip", productionId, shotId })}
          />
        )}
        <OtherTakeMenu
          label={t("episode:cut.otherRead")}
          {...menuOf({ kind: "read", productionId, shotId })}
        />
      </div>
      <p>{t("episode:cut.frameRate", { fps: FPS })}</p>
    </>
  );
}

/**
 * Counted in frames, not seconds. A shot without the setting holds for 0, so its first step
 * forward asks for 1.
 */
const holdOf = (shot: Shot): number => shot.edit?.holdFrames ?? 0;

/**
 * Returns a copy of the clip whose stretch is known to be there, or nothing. Callers can then read
 * both ends of the stretch without checking again.
 */
const withStretch = (clip: PlacedClip | undefined) => clip?.fast && { ...clip, fast: clip.fast };

/**
 * Finds the shot in the given view, along with the clip it plays there. Only the production comes
 * from that view: the show, the takes and the measured lengths are those of the data last drawn.
 * The result is undefined when the production or the shot is gone.
 */
function newestOf(
  view: ProjectView,
  { production: { id }, show, state, lengths }: EpisodeData,
  shotId: string,
): CutShot | undefined {
  const production = productionIn(view, id);
  const shot = production && shotIn(production, shotId);
  if (!shot) return undefined;
  // The whole cut is laid out to get one clip, because a clip's range and stretch are read from
  // its placed form and not from the shot's record.
  const { picture } = layoutCut(production, { show, takes: state.generations, lengths });
  return { shot, clip: picture.find((block) => block.shotId === shotId)?.clip };
}

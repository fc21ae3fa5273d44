/*
 * Draws the sound part of the episode's inspector: how the music stands, the buttons to hear,
 * compose, swap, import or drop it, the levels and the choice of captions. What is shown is
 * derived from the episode data at each render. Levels, captions and dropping the music go out as
 * editEpisodeSound patches, composing goes through the take sender, and an import goes through the
 * main process, which hands back its own inverse for the undo.
 */
import { useId } from "react";
import { crewOf } from "../../../shared/crews/reading.ts";
import { CLIP_LEVEL, clipSoundOf } from "../../../shared/cut/sound.ts";
import { burnsCaptions } from "../../../shared/show/formats.ts";
import { own } from "../../../shared/values.ts";
import { useAttempt } from "../../app/attempt.ts";
import { useWords } from "../../app/words.ts";
import { itemPrices } from "../../takes/plan.ts";
import { productionIn, runningTake, slotView } from "../../takes/slots.ts";
import { Choice } from "../../ui/Choice.tsx";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { keepFocus } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { musicStatus } from "../rules/musicStatus.ts";
import { chooseTake, keepChoice } from "../state/choices.ts";
import { type LevelTarget, useLevelWriter } from "../state/levels.ts";
import { useTakeSender } from "../state/sender.ts";
import { pushUndo } from "../state/undo.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { CeilingNotice } from "../ui/CeilingNotice.tsx";
import { goneWords } from "../ui/goneWords.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { LevelSlider } from "../ui/LevelSlider.tsx";
import { MissedNote } from "../ui/MissedNote.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { MusicListenButton } from "./MusicListenButton.tsx";
import { OtherTakeMenu } from "./OtherTakeMenu.tsx";
import "./SoundSection.css";

interface SoundSectionProps extends StepProps {
  money: EpisodeMoney;
}

/** What the episode sounds like, and where its lines can be read. */
export function SoundSection({ data, edits, money }: SoundSectionProps) {
  const t = useWords();
  const { production, state, lengths, writable } = data;
  // Turns every falsy value into undefined, so the drawing below knows only a path or none.
  // MusicPresses reads the raw field instead, because there undefined has a meaning of its own.
  const music = production.sound?.music || undefined;
  // A running composition takes precedence: its words replace those about the present piece, an
  // earlier miss is not shown, and composing isn't offered a second time. The present piece can
  // still be heard meanwhile.
  const composing = runningTake({ kind: "music", productionId: production.id }, state.generations);
  const status = musicStatus(production, state.generations);

  // The order of the tests matters. A running composition is told first, even over a piece already
  // in place; then the lack of music, worded by whether the reader may change it; then a piece of
  // the user's own; and last the model that composed it.
  function sentence(): string {
    if (composing) return t("episode:cut.musicComposing", { model: composing.modelLabel });
    if (!music || !status) return t(writable ? "episode:cut.musicNone" : "episode:cut.noMusic");
    if (status.own) return t("episode:cut.musicOwn");
    return t("episode:cut.musicComposed", { model: status.by ?? "" });
  }
  return (
    <InspectorSection title={t("episode:cut.soundTitle")} sentence={sentence()}>
      <div ref={keepFocus} tabIndex={-1} className="soundSection">
        {status?.missed && !composing && <MissedNote take={status.missed} />}
        {(music || composing) && (
          <div className="soundSection-row">
            {music && <MusicListenButton key={music} path={music} sec={own(lengths, music)} />}
            {composing && <RunningTakeStatus take={composing} />}
          </div>
        )}
        {writable && (
          <MusicPresses data={data} edits={edits} money={money} isComposing={Boolean(composing)} />
        )}
        <Levels data={data} edits={edits} />
        <Captions data={data} edits={edits} />
      </div>
    </InspectorSection>
  );
}

function MusicPresses({
  data,
  edits,
  money,
  isComposing,
}: SoundSectionProps & { isComposing: boolean }) {
  const t = useWords();
  const noticeId = useId();
  const sender = useTakeSender(data);
  // Covers the import alone. The compose button takes its waiting state from the sender and the
  // item.
  const { attempt, busy } = useAttempt();
  const { production, work } = data;
  const music = production.sound?.music;
  const hasMusic = Boolean(music);
  // Dropped while a piece is being composed, which removes the priced button and leaves nothing to
  // price or to find missing.
  const item = isComposing ? undefined : work?.music;
  const { usd } = itemPrices(data, item, undefined);
  // Over the ceiling the button stays visible but disabled, and the notice below gives the reason.
  const isOver = money.over(usd);
  const gone = goneWords(t, data, item ? [item] : []);
  // Kept as a constant so that kind has the literal type "music" and not just string, which lets
  // the slot be passed on as a typed slot.
  const slot = { kind: "music", productionId: production.id } as const;
  const { takes, held } = slotView(data, slot);

  // Writes a value and doesn't remove the field, so music is not undefined afterwards and the menu
  // of other pieces stays available.
  function silence(): void {
    keepChoice(data, "music");
    void edits.act({
      type: "editEpisodeSound",
      productionId: production.id,
      patch: { music: "" },
    });
  }
  return (
    <>
      {item && (
        <PricedButton
          small
          usd={usd}
          waiting={sender.busy || item.running}
          disabled={isOver}
          aria-describedby={isOver || gone ? noticeId : undefined}
          // The first piece takes nothing's place: an Undo of it would only offer it for sale again.
          onPress={() => void sender.send([item], { replace: music !== undefined })}
        >
          {t(hasMusic ? "episode:cut.composeAgain" : "episode:cut.compose")}
        </PricedButton>
      )}
      {/* The first piece is chosen by itself. */}
      {music !== undefined && (
        <OtherTakeMenu
          label={t("episode:cut.otherPiece")}
          takes={takes}
          held={held}
          onPick={(take) => chooseTake(data, edits, slot, take)}
        />
      )}
      <p>
        <Press
          look="text"
          busy={busy}
          onClick={() =>
            attempt(async () => {
              // Without a result neither the choice nor the undo is touched. An import doesn't
              // pass through edits, so the inverse that comes with it has to be pushed here for an
              // Undo to reach it.
              const imported = await mivo.importMusic(production.id);
              if (!imported) return;
              keepChoice(data, "music");
              pushUndo(data.key, imported.inverse);
            })
          }
        >
          {t("episode:cut.ownMusic")}
        </Press>
        {DOT_SEPARATOR}
        <Press look="text" disabled={!hasMusic} onClick={silence}>
          {t("episode:cut.noMusicPress")}
        </Press>
      </p>
      {isOver && <CeilingNotice id={noticeId} money={money} />}
      {gone && <p id={noticeId}>{gone}</p>}
    </>
  );
}

/** Where the episode sets none. */
const LEVELS = { dialogue: 1, musicLevel: 0.25, clips: CLIP_LEVEL };

/**
 * Shows the dialogue, music and clip levels. The music slider can be moved only while the episode
 * has music, and the one for clips appears only where they may sound.
 */
function Levels({ data, edits }: StepProps) {
  const t = useWords();
  const write = useLevelWriter(edits);
  const { production, show, shots, state, lengths, writable } = data;
  const { id: productionId, sound } = production;

  // Makes the value and the writer of one slider from a field's name, ready to be spread onto it.
  const level = (field: keyof typeof LEVELS) => {
    const target: LevelTarget = {
      key: `sound:${productionId}:${field}`,
      // Reads the view it is given, with the same default as the slider. An episode that sets no
      // musicLevel thus gives 0.25 in both places.
      read: (view) => productionIn(view, productionId)?.sound?.[field] ?? LEVELS[field],
      intentOf: (_, value) => ({
        type: "editEpisodeSound",
        productionId,
        patch: { [field]: value },
      }),
    };
    return {
      value: sound?.[field] ?? LEVELS[field],
      // Hands over the target along with the value, so the writer can read the level and build the
      // intent itself.
      onLevel: (value: number) => write(target, value),
    };
  };
  // A crew with sound is enough by itself, even before there is a clip. Otherwise one shot whose
  // clip has sound brings the slider up.
  const hasClipSound =
    crewOf(show).sound || shots.some((shot) => clipSoundOf(shot, state.generations, lengths));
  return (
    <div className="soundSection-levels">
      <LevelSlider
        label={t("episode:cut.dialogueLevel")}
        writable={writable}
        {...level("dialogue")}
      />
      <LevelSlider
        label={t("episode:cut.musicLevel")}
        writable={writable && Boolean(sound?.music)}
        {...level("musicLevel")}
      />
      {hasClipSound && (
        <LevelSlider label={t("episode:cut.clipsLevel")} writable={writable} {...level("clips")} />
      )}
    </div>
  );
}

function Captions({ data: { production, show, writable }, edits }: StepProps) {
  const t = useWords();
  const labelId = useId();
  const isBurned = burnsCaptions(show, production);
  // Used both for the two options and for the plain text shown to a reader who can't change them,
  // so the two can't drift apart.
  const words = { burned: t("episode:cut.burned"), srt: t("episode:cut.srt") };
  const chosen = isBurned ? "burned" : "srt";

  function choose(next: keyof typeof words): void {
    // Pressing the option already chosen sends no edit.
    if (next === chosen) return;
    // Both options write an explicit true or false; choosing the separate file doesn't clear the
    // setting.
    const patch = { burnCaptions: next === "burned" };
    void edits.act({ type: "editEpisodeSound", productionId: production.id, patch });
  }
  return (
    <div className="soundSection-captions">
      <span id={labelId}>{t("episode:cut.captions")}</span>
      {writable ? (
        <Choice
          look="chips"
          labelledBy={labelId}
          options={[
            { value: "burned", words: words.burned },
            { value: "srt", words: words.srt },
          ]}
          value={chosen}
          onChange={choose}
        />
      ) : (
        <p>{words[chosen]}</p>
      )}
    </div>
  );
}

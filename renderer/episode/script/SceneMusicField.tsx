/*
 * Edits the music cue of one film scene, by typing or by pressing ready-made phrases. Both ways
 * work on the same draft, which is bound to the scene's cue and sent through the episode's edits.
 * While the field is empty, its placeholder says what the music does in this scene without a cue,
 * worked out from all the film's scenes.
 */
import { useId } from "react";
import { uncuedMusic } from "../../../shared/cut/music.ts";
import type { Production, Sequence } from "../../../shared/records.ts";
import { filmScenes } from "../../../shared/show/scenes.ts";
import { useWords } from "../../app/words.ts";
import { onOneLine, useDraftField } from "../../ui/draftField.ts";
import { DraftText } from "../../ui/EditableText.tsx";
import { keepFocus } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import type { EpisodeEdits } from "../state/changes.ts";
import { cueWithWord, MUSIC_WORDS, type MusicWord } from "./musicWords.ts";
import { cueText } from "./texts.ts";
import "./SceneMusicField.css";

/** What the music does in a scene of a film. Presses put in words that the cut understands. */
export function SceneMusicField({
  production,
  scene,
  n,
  edits,
}: {
  production: Production;
  scene: Sequence;
  n: number;
  edits: EpisodeEdits;
}) {
  const t = useWords();
  const [fieldId, hintId] = [useId(), useId()];
  const written = useDraftField(cueText(production.id, scene.id), onOneLine, edits.change);
  const phrase = (word: MusicWord): string => t(`episode:script.musicSay.${word}`);

  const isFirst = n === 1;
  // The first scene has nothing before it, so "before" and "back" are not offered there. In scene
  // 3 with an empty field "back" is offered but "before" is not, until something is written.
  const offered = MUSIC_WORDS.filter((word) => {
    if (word === "before") return !isFirst && written.now.trim() !== "";
    return word !== "back" || !isFirst;
  });
  // Keyed by what the cut does with an uncued scene. That lookup counts scenes from 0, hence n - 1
  // for scene 1.
  const unsaid = {
    before: phrase("before"),
    none: phrase("none"),
    everywhere: t("episode:script.musicEverywhere"),
  };

  // The phrase is worked into the current draft, then the field is blurred by hand: the buttons
  // prevent the default of a mouse press, so the browser does not move the focus off the text
  // itself.
  function say(word: MusicWord): void {
    written.setDraft(cueWithWord(written.draft, word, phrase(word)));
    written.blur();
  }

  return (
    <div className="sceneMusicField">
      <label htmlFor={fieldId}>{t("episode:script.music")}</label>
      <DraftText
        id={fieldId}
        written={written}
        label={t("episode:script.musicLabel", { n })}
        aria-describedby={hintId}
        placeholder={unsaid[uncuedMusic(filmScenes(production), n - 1)]}
        inPlace={false}
        wrap
        staysOnEscape
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset's name would be drawn. */}
      <div
        role="group"
        ref={keepFocus}
        tabIndex={-1}
        aria-label={t("episode:script.musicWords", { n })}
      >
        {offered.map((word) => (
          <Press
            key={word}
            small
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => say(word)}
          >
            {phrase(word)}
          </Press>
        ))}
      </div>
      <p id={hintId}>{t("episode:script.musicHint")}</p>
    </div>
  );
}

import { showFor } from "../../../shared/crews/copies.ts";
import { cardOf, cutToPlan } from "../../../shared/cut/crew.ts";
import type { CutForm } from "../../../shared/cut/movieFile.ts";
import { musicScenes } from "../../../shared/cut/music.ts";
import { fnv } from "../../../shared/fingerprint.ts";
import type { Production, Shot, Show } from "../../../shared/records.ts";
import { edited } from "../../../shared/shots/edit.ts";
import { letterboxOf } from "../../../shared/show/formats.ts";
import { shotsOf } from "../../takes/slots.ts";

/** Whatever changes a movie, as a print: where it differs, the movie shows an earlier episode. */

/** Each music scene's cue, and how many shots it plays under. */
export function sceneMusicCues({
  sound,
  sequences,
}: Pick<Production, "sound" | "sequences">): [cue: string, shots: number][] | undefined {
  if (!sound?.music) return undefined;
  const { scenes, of } = musicScenes(sequences);
  return scenes.map(({ music = "" }, scene) => {
    const heard = sequences.filter((_, place) => of[place] === scene);
    return [music.trim(), heard.reduce((sum, { shots }) => sum + shots.length, 0)];
  });
}

const boardPart = (shot: Shot) => [
  ...[shot.id, shot.durationSec, shot.picture, shot.read, shot.line?.text],
  shot.edit?.lineDelaySec,
];

const cutPart = (shot: Shot) => [
  ...[shot.id, shot.durationSec, shot.picture, shot.read, shot.selectedTake],
  ...[shot.still, shot.lips, edited(shot.edit), shot.line?.text],
];

/** With what the show and the episode's crew ask of the movie. */
export function moviePrint(show: Show, production: Production, form: CutForm): string {
  const made = showFor(show, production);
  const print = renderFingerprint(production, form, letterboxOf(made));
  if (form === "board") return print;
  const card = cardOf(made);
  return JSON.stringify([print, cutToPlan(made), card && { ...card, title: made.title }]);
}

export function renderFingerprint(
  production: Production,
  form: CutForm = "cut",
  letterbox?: number,
): string {
  const shots = shotsOf(production).map(form === "board" ? boardPart : cutPart);
  const made = [shots, production.sound, sceneMusicCues(production)];
  return fnv(JSON.stringify([letterbox, made]));
}

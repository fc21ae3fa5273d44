import { showFor } from "../../../shared/crews/copies.ts";
import { cardOf, cutToPlan } from "../../../shared/cut/crew.ts";
import { frameSize } from "../../../shared/cut/frame.ts";
import type { CutForm } from "../../../shared/cut/movieFile.ts";
import { musicScenes } from "../../../shared/cut/music.ts";
import { canonical, fnv } from "../../../shared/fingerprint.ts";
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

/** Nobody's line is not heard as it was read for somebody. */
const readPart = ({ read, line }: Shot): unknown =>
  read && !line?.characterId ? { nobodys: read } : read;

/** On the board a shot is its picture and its read: a clip that is filmed meanwhile changes nothing there. */
const boardPart = (shot: Shot): unknown => [
  shot.id,
  shot.durationSec,
  shot.picture,
  readPart(shot),
  shot.line?.text,
  shot.line?.through,
  shot.edit?.lineDelaySec,
  shot.attached?.kind === "image" ? shot.attached.path : undefined,
];

/** What takes are made from, and what became of them: no movie shows it. */
const UNSEEN = {
  description: undefined,
  prompt: undefined,
  camera: undefined,
  size: undefined,
  sound: undefined,
  characters: undefined,
  place: undefined,
  model: undefined,
  lastPicture: undefined,
  pictureOf: undefined,
  readOf: undefined,
  takes: undefined,
  status: undefined,
} satisfies { [Member in keyof Shot]?: undefined };

const cutPart = (shot: Shot): unknown => ({
  ...shot,
  ...UNSEEN,
  read: readPart(shot),
  line: shot.line && { ...shot.line, characterId: undefined, delivery: undefined },
  edit: edited(shot.edit),
});

/** With what the show and the episode's crew ask of the movie. */
export function moviePrint(show: Show, production: Production, form: CutForm): string {
  const made = showFor(show, production);
  const print = [renderFingerprint(production, form, letterboxOf(made)), frameSize(made)];
  if (form === "board") return canonical(print);
  const card = cardOf(made);
  const { title, language } = made;
  return canonical([print, cutToPlan(made), card && { ...card, title, language }]);
}

export function renderFingerprint(
  production: Production,
  form: CutForm = "cut",
  letterbox?: number,
): string {
  const shots = shotsOf(production).map(form === "board" ? boardPart : cutPart);
  const made = [shots, production.sound, sceneMusicCues(production)];
  return fnv(canonical([letterbox, made]));
}

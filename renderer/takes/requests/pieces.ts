import { styleDirection } from "../../../shared/crews/direction.ts";
import type {
  Character,
  Production,
  ReferenceRole,
  Sequence,
  Shot,
  ShotSize,
  Show,
  ShowPlace,
  Take,
} from "../../../shared/records.ts";
import { lineText, saidInSync } from "../../../shared/shots/freshness.ts";
import { formerNamesIn, isCalled } from "../../../shared/show/called.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { landedPath } from "../../../shared/takes/landed.ts";
import { own } from "../../../shared/values.ts";
import { wholeWords } from "../../../shared/words.ts";
import { type Lettering, letteringIn, unbracketed } from "./lettering.ts";
import type { RequestContext } from "./models.ts";

/** What the prompts of pictures and clips are put together from. */

/*
 * Sentences. The creator's texts end as they please: each is held to one stop where another sentence follows. Brackets
 * around lettering would be drawn.
 */

/** The parts of a prompt in a row; what doesn't apply is left out. */
export const inRow = (...parts: (string | false | undefined)[]): string =>
  parts.filter(Boolean).join(" ");

/** The text without the stop at its end. */
export const unended = (text: string): string =>
  unbracketed(text)
    .trim()
    .replace(/(?<![\s.。])[\s.。]+$/u, "");

const ENDED = /[.!?…。！？][»”"’')\]」』）]*$/u;

export function sentence(text: string): string {
  const told = unbracketed(text).trim();
  return told === "" || ENDED.test(told) ? told : `${told}.`;
}

/** Somebody or something by name, with their look. */
export const described = ({ name, look }: Pick<ShowPlace, "name" | "look">): string =>
  [name, unended(look)].filter(Boolean).join(" — ");

/** Stands behind a name where the words of a request still have earlier ones: "Ruth, called Nora here". */
export const calledHere = (names: readonly string[] = []): string =>
  names.length > 0 ? `, called ${names.join(" and ")} here` : "";

/** Everybody with their look, beside the other words of a request. */
export function castWords(
  cast: readonly Character[],
  words: string,
  characters: readonly Character[],
): string {
  const told = [words, ...cast.map(({ look }) => look)].join("\n");
  const former = formerNamesIn(told, characters);
  return cast
    .map((one) => described({ ...one, name: one.name + calledHere(former.get(one.id)) }))
    .join("; ");
}

export const namesOf = (cast: readonly Character[]): string =>
  cast.map(({ name }) => name).join(" and ");

/* The look */

export const styleText = ({ show }: Pick<RequestContext, "show">): string =>
  inRow(styleDirection(show), sentence(show.styleNote ?? ""));

export const STYLE_MATCH =
  "Match the rendering style, light and palette of the first reference picture; draw none of its people, poses, props or action. Keep every character exactly as in their own reference pictures: face, hair, build, clothes and colours.";
/** For a picture drawn from its place alone, which it shows. */
export const LIGHT_MATCH =
  "Match the rendering style, light and palette of the first reference picture.";
/** For a design, drawn from the look alone. */
export const LOOK_MATCH =
  "Match the rendering style, light and palette of the reference picture without copying its content.";
export const BODY_MATCH =
  "The same character as in the reference picture: face, colours and clothes unchanged.";

/** How much of the room and of the people in it a size shows. */
export const FRAMING_PROMPTS: Readonly<Record<ShotSize, string>> = {
  wide: "Framing: a wide shot — the whole space, the people small in it.",
  medium: "Framing: a medium shot — the person from the waist up, the room around them.",
  close: "Framing: a close-up — the face fills most of the frame.",
  insert:
    "Framing: an insert — the object alone fills the frame; no person, only a hand where one touches it.",
};

export const placeFirstLooks = (look: string): string =>
  `${unended(look)}. That is how the place first looks: where this shot has moved, lit or changed something in it, the shot is right`;

const LANGUAGES = new Intl.DisplayNames(["en"], { type: "language" });

/** The language's English name; the code itself where it has none. */
export function languageName(code: string): string {
  try {
    return LANGUAGES.of(code) ?? code;
  } catch {
    return code;
  }
}

/* Records */

export const sequenceOfShot = ({ sequences }: Production, shotId: string): Sequence | undefined =>
  sequences.find(({ shots }) => shots.some(({ id }) => id === shotId));

export const shotIn = (production: Production, shotId: string): Shot | undefined =>
  sequenceOfShot(production, shotId)?.shots.find(({ id }) => id === shotId);

export function shotOf(production: Production, shotId: string): Shot {
  const shot = shotIn(production, shotId);
  if (!shot) throw new Error(`Unknown shot: ${shotId}`);
  return shot;
}

export function characterOf(characters: readonly Character[], id: string): Character {
  const character = characters.find((one) => one.id === id);
  if (!character) throw new Error(`Unknown character: ${id}`);
  return character;
}

/** Not who left the show, nor who is only heard: they have no look. */
export const isToBeSeen = ({ status, look }: Character): boolean =>
  status !== "retired" && look.trim() !== "";

/** The file that a record names, by the take that made it or by its path. */
export const takePath = (
  takes: readonly Take[],
  reference: string | undefined,
): string | undefined =>
  landedPath(takes, reference) ?? (reference?.includes("/") ? reference : undefined);

/** The file that a take is made from in one of its roles. */
export const referencePath = (
  { references }: Pick<TakeRequest, "references">,
  role: ReferenceRole,
): string | undefined => references.find((reference) => reference.role === role)?.path;

/* How a shot frames the one who speaks */

/** The line is laid over the picture, so that no mouth may be seen saying other words. */
const speakerFromBehind = (shot: Shot, cast: readonly Character[]): Character | undefined =>
  lineText(shot) && !shot.line?.offScreen && !shot.lips ? speakerAmong(shot, cast) : undefined;

export const speakerOnCamera = (shot: Shot, cast: readonly Character[]): Character | undefined =>
  saidInSync(shot) ? speakerAmong(shot, cast) : undefined;

export const speakerAmong = (shot: Shot, cast: readonly Character[]): Character | undefined =>
  cast.find(({ id }) => id === shot.line?.characterId);

/**
 * How a camera is told that sees somebody from behind, in the languages that shows are written in. Only where it is
 * about them: "back" is also where a camera moves to, and a shoulder what it is carried on or where a frame ends.
 */
const FROM_BEHIND: Readonly<Record<string, RegExp>> = {
  en: inWords("behind|shoulder|back of|from the back"),
  fr: inWords("derrière|dessus [^,.;]{0,80}épaules?|épaule d[eu]?|dos"),
  es: inWords("detrás|desde atrás|(?:sobre|encima) [^,.;]{0,80}hombros?|hombro del?|espaldas?"),
  de: inWords("hinter|von hinten|über [^,.;]{0,80}schultern?|schulterblick|rücken|rückenansicht"),
  pt: inWords("atrás|(?:por|de) trás|(?:sobre|cima) [^,.;]{0,80}ombros?|ombro d[aeo]|costas"),
  it: inWords("dietro|(?:sopra|oltre) [^,.;]{0,80}spalla|spalla di|spalle|schiena|nuca"),
  // Without blanks, or with endings on each word.
  ja: /背後|の後ろ|後ろから|後ろ姿|背中|肩(?:越|ごし|なめ|ナメ)/u,
  ko: /뒤에서|등 ?뒤|뒷모습|어깨 ?(?:너머|걸)/u,
  zh: /背[后後影对對]|身[后後]|[后後][面方]|(?<![并並])肩(?!扛|部以)/u,
};

function inWords(words: string): RegExp {
  return new RegExp(wholeWords(words), "iu");
}

/** The camera for a speaker whose mouth has to be seen, where the shot's own would hide it. */
function onCameraStaging(
  { camera }: Pick<Shot, "camera">,
  speaker: Character | undefined,
  language: string,
): string | undefined {
  const isFromBehind = ["en", language].some((one) => own(FROM_BEHIND, one)?.test(camera));
  return speaker && isFromBehind
    ? `medium close-up of ${speaker.name}, three-quarter toward the camera`
    : undefined;
}

/** The shot's camera, turned round where it names the speaker whose face has to stay hidden. */
function cameraForSpeaker(
  { camera }: Pick<Shot, "camera">,
  speaker: Character | undefined,
  others: readonly Character[],
  characters: readonly Character[],
): string {
  const isNamed =
    speaker &&
    (isCalled(camera, speaker.name, others) || formerNamesIn(camera, characters).has(speaker.id));
  if (!isNamed) return camera;
  return others.length > 0
    ? `over ${speaker.name}'s shoulder onto ${namesOf(others)}`
    : `from behind ${speaker.name}`;
}

/* All that a picture and a clip of one shot rest on */

export interface StagedShot {
  shot: Shot;
  scene: Sequence | undefined;
  place: ShowPlace | undefined;
  /** Who is in the shot, in its order. Somebody whose record is gone is in none. */
  cast: Character[];
  /** The one who speaks unseen, and everybody else. */
  hidden: Character | undefined;
  others: Character[];
  /** The camera, as the shot's picture frames it: its clip starts there. */
  camera: string;
  /** The shot's own camera would hide a mouth that has to be seen. */
  isRestaged: boolean;
  lettering: Lettering;
}

export function stagedShot(
  { show, characters }: RequestContext,
  production: Production,
  shotId: string,
): StagedShot {
  const shot = shotOf(production, shotId);
  const cast = shot.characters.flatMap((id) => characters.find((one) => one.id === id) ?? []);
  const hidden = speakerFromBehind(shot, cast);
  const others = cast.filter((one) => one !== hidden);
  const place = show.places.find(({ id }) => id === shot.place);
  const restaged = onCameraStaging(shot, speakerOnCamera(shot, cast), show.language);
  return {
    shot,
    scene: sequenceOfShot(production, shotId),
    place,
    cast,
    hidden,
    others,
    camera: restaged ?? cameraForSpeaker(shot, hidden, others, characters),
    isRestaged: restaged !== undefined,
    lettering: letteringOf(show, shot, place, characters),
  };
}

function letteringOf(
  show: Show,
  { description, characters: seen, line }: Shot,
  place: ShowPlace | undefined,
  characters: readonly Character[],
): Lettering {
  // Scripts write those who act in capitals.
  const mayAct = (id: string) => show.pasted || seen.includes(id) || id === line?.characterId;
  const names = characters.flatMap(({ id, name, formerNames = [] }) =>
    [name, ...formerNames].filter((called) => mayAct(id) || !/\p{Ll}/u.test(called)),
  );
  const { exact, isInDoubt } = letteringIn(description, names, show.language);
  return { exact, isInDoubt: isInDoubt || (place !== undefined && hasLettering(place, show)) };
}

/** Whether something may be there to be read wherever the place is seen. */
export function hasLettering({ look }: ShowPlace, { language }: Show): boolean {
  const { exact, isInDoubt } = letteringIn(look, [], language);
  return exact.length > 0 || isInDoubt;
}

import type { Character, Shot, SpokenLine, Take } from "../../../shared/records.ts";
import { isVoiceOver, lineText, readCounts } from "../../../shared/shots/freshness.ts";
import type { Patch } from "../../../shared/values.ts";
import type { Translate } from "../../app/words.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { joinWithDots } from "../../ui/dots.ts";

/** Who says a shot's line: the narrator, where it is nobody of the cast. */
export const speakerName = (t: Translate, shot: Shot, characters: readonly Character[]): string =>
  speakerAmong(shot, characters)?.name ?? t("episode:script.narrator");

/** In the languages that shows are written in. */
const NARRATOR = /(?<!\p{L})(?:narra[dnt]|erzähler)|ナレー|語り手|내레이|나레이|旁白|叙述者/iu;

/** The narrator in the cast, whose lines have a voice. A line of nobody's goes by the same name, and has none. */
export const narratorIn = (characters: readonly Character[]): Character | undefined =>
  characters.find(({ name }) => NARRATOR.test(name));

/**
 * Who isn't seen in the shot speaks off screen: else a face there would be filmed saying their line. A voice-over stays
 * one where somebody else who is seen there has it.
 */
export function spokenBy(
  id: string | undefined,
  shot: Shot,
  seen: readonly string[] = shot.characters,
): Pick<Patch<SpokenLine>, "characterId" | "offScreen"> {
  const isSeen = id !== undefined && seen.includes(id);
  return { characterId: id, offScreen: !isSeen || isVoiceOver(shot) || undefined };
}

/** Who says it, and how it reaches us. */
export const speakerWords = (t: Translate, shot: Shot, characters: readonly Character[]): string =>
  joinWithDots([
    speakerName(t, shot, characters),
    shot.line?.offScreen && t("episode:script.offScreen"),
    shot.line?.through && t(`episode:script.through.${shot.line.through}`),
  ]);

/** Nobody says a line that has no words yet. */
const speakerId = (shot: Shot): string | undefined =>
  lineText(shot) ? shot.line?.characterId : undefined;

/** Whether somebody is seen or heard in the shot. */
export const isIn = (shot: Shot, id: string): boolean =>
  shot.characters.includes(id) || speakerId(shot) === id;

/** Who says the lines, each once, in the order in which they first speak. */
export function speakersOf(shots: readonly Shot[], characters: readonly Character[]): Character[] {
  const ids = new Set(shots.map(speakerId));
  return [...ids].flatMap((id) => characters.find((character) => character.id === id) ?? []);
}

/** The shots whose line nobody can read yet. */
export function unvoicedLines(shots: readonly Shot[], characters: readonly Character[]): Shot[] {
  const mute = new Set(speakersOf(shots, characters).flatMap(({ id, voice }) => (voice ? [] : id)));
  return shots.filter((shot) => mute.has(speakerId(shot) ?? ""));
}

/** The shots whose line is nobody's of the cast, so that no voice reads it, and that no recording lets be heard. */
export const narratedLines = (
  shots: readonly Shot[],
  characters: readonly Character[],
  takes: readonly Take[],
): Shot[] =>
  shots.filter(
    (shot) =>
      lineText(shot) && !(shot.read && readCounts(shot, takes)) && !speakerAmong(shot, characters),
  );

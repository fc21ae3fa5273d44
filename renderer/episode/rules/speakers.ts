import type { Character, Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";

/** Nobody says a line that has no words yet. */
const speakerId = (shot: Shot): string | undefined =>
  lineText(shot) ? shot.line?.characterId : undefined;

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

import type { Production } from "../../shared/records.ts";
import type { Shot, Story } from "./stories.ts";

/** What a note makes of a single shot. */

type Written = Production["sequences"][number]["shots"][number];

const SECONDS = 3;

/** People and places by the ids under which the records hold them. */
export type NameOf = (id: string) => string | undefined;

/** The shot without its line, then a silent one in the same light. */
export function shotAgain(
  { rewrites, usual }: Story,
  { description, camera, size = "medium", characters, place, sound = "", line }: Written,
  nameOf: NameOf,
): Omit<Shot, "still">[] {
  if (line?.text === rewrites.shot.line) return rewrites.shot.shots;
  const silent = usual.filter(({ lines, ...shot }) => !lines && shot.description !== description);
  const light = /at (?:first light|dusk|night)/u.exec(description)?.[0] ?? "at night";
  const next = silent.find((shot) => shot.description.includes(light)) ?? silent[0];
  const unspoken = {
    description,
    camera,
    size,
    seconds: SECONDS,
    characters: characters.flatMap((id) => nameOf(id) ?? []),
    place: (place && nameOf(place)) ?? "",
    sound,
  };
  return next ? [unspoken, { ...next, seconds: SECONDS }] : [unspoken];
}

import { CREW_SCHEMA } from "../crews/crews.ts";
import { crewOf } from "../crews/reading.ts";
import { byCodeUnits, fnv } from "../fingerprint.ts";
import type { Character, Show, TakeLinks } from "../records.ts";
import type { TakeRequest } from "../takeRequest.ts";

/**
 * Before a show's shots are drawn from its design pictures, the writer checks that those are its own. Until there is
 * a verdict on the pictures of today, none is drawn for a shot and none is put on one.
 */

export interface DesignPicture {
  key: string;
  kind: "look" | "portrait" | "body" | "place";
  name: string;
  path: string;
  characterId?: string;
}

const CHARACTER_PICTURES = ["portrait", "body"] as const;

function picturesOf({ id, name, images }: Character): DesignPicture[] {
  return CHARACTER_PICTURES.flatMap((kind, slot) => {
    const path = images?.[slot];
    return path ? [{ key: `${kind}:${id}`, kind, name, path, characterId: id }] : [];
  });
}

export function originalitySources(show: Show, characters: readonly Character[]): DesignPicture[] {
  const { look, title, places = [] } = show;
  return [
    ...(look ? [{ key: "look", kind: "look", name: title, path: look } as const] : []),
    ...characters
      .filter(({ status, realPerson }) => status !== "retired" && !realPerson)
      .flatMap(picturesOf),
    ...places.flatMap(({ id, name, picture }) =>
      picture ? [{ key: `place:${id}`, kind: "place", name, path: picture } as const] : [],
    ),
  ];
}

/** The fingerprint of the design pictures, none when there are none. */
export function originalityOf(show: Show, characters: readonly Character[]): string | undefined {
  const pictures = originalitySources(show, characters);
  if (pictures.length === 0) return undefined;
  const byKey = pictures
    .map(({ key, path }) => [key, path] as const)
    .sort(([a], [b]) => byCodeUnits(a, b));
  return fnv(JSON.stringify(byKey));
}

export function originalityCurrent(show: Show, characters: readonly Character[]): boolean {
  const now = originalityOf(show, characters);
  return now !== undefined && now === show.originality?.of;
}

/** Whether the show's pictures wait for the check. Without design pictures there is no verdict either. */
export const heldForCheck = (show: Show, characters: readonly Character[]): boolean =>
  crewOf(show).schema >= CREW_SCHEMA && !originalityCurrent(show, characters);

/** Whether a picture for this place draws one of the show's designs. */
function drawsDesign(
  show: Show,
  characters: readonly Character[],
  links: TakeLinks | undefined,
): boolean {
  const { productionId, shotId, characterId, placeId, role } = links ?? {};
  if (productionId !== undefined || shotId !== undefined) return false;
  switch (role) {
    case "look":
      return characterId === undefined && placeId === undefined;
    case "portrait":
    case "body":
      return placeId === undefined && characters.some(({ id }) => id === characterId);
    case "place":
      return characterId === undefined && show.places.some(({ id }) => id === placeId);
    default:
      return false;
  }
}

/** Whether the check comes before this take. */
export const waitsForCheck = (
  show: Show,
  characters: readonly Character[],
  { kind, links }: TakeRequest,
): boolean =>
  kind === "image" && !drawsDesign(show, characters, links) && heldForCheck(show, characters);

import type { Character, Show, Take, TakeLinks } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";

/**
 * The show's designs as a picture was drawn from them, for one whose record has no print: a design may have been
 * redrawn while the picture was made.
 */

interface Designs {
  show: Show;
  characters: Character[];
}

export function drawnFrom(
  { references }: Take,
  { show, characters }: Designs,
  takes: readonly Take[],
): Designs {
  const seen = new Set(references?.map(({ path }) => path));
  const designs = takes.filter(({ output }) => output && seen.has(output.path));

  /** A model takes only so many pictures: of a design that is not among them, today's stands. */
  function then(now: string | undefined, { role, characterId, placeId }: TakeLinks) {
    if (now && seen.has(now)) return now;
    const earlier = designs.find(
      ({ links }) =>
        links?.role === role && links?.characterId === characterId && links?.placeId === placeId,
    );
    return earlier?.output?.path ?? now;
  }

  function inCast(character: Character): Character {
    const images = [...(character.images ?? [])];
    for (const [slot, role] of (["portrait", "body"] as const).entries()) {
      const path = then(images[slot], { role, characterId: character.id });
      if (path) images[slot] = path;
    }
    return { ...character, images };
  }
  const places = show.places.map((place) =>
    patched(place, { picture: then(place.picture, { role: "place", placeId: place.id }) }),
  );
  return {
    show: patched(show, { places, look: then(show.look, { role: "look" }) }),
    characters: characters.map(inCast),
  };
}

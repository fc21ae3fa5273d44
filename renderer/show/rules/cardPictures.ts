import type { FormatId, Production } from "../../../shared/records.ts";
import { shotsOf } from "../../takes/slots.ts";

/** A vertical episode shows three pictures side by side, a wide one its first. */
export const picturesOnCard = (format: FormatId): number => (format === "vertical" ? 3 : 1);

/** An episode's first pictures; the poster of its cut where nothing was drawn. `outputs` by the ids of landed takes. */
export function cardPictures(
  production: Production,
  outputs: ReadonlyMap<string, string>,
  count: number,
): string[] {
  const pictures = shotsOf(production).flatMap(({ picture, attached }) => {
    if (picture) return outputs.get(picture) ?? [];
    return attached?.kind === "image" ? attached.path : [];
  });
  if (pictures.length === 0 && production.cut) return [production.cut];
  return pictures.slice(0, count);
}

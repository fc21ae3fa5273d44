import { ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { DIRECT_PRICES, MUSIC_PRICES } from "../../shared/catalog/prices.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import { own } from "../../shared/values.ts";

/** The model that a take is asked of, and how old its price is. */

export const findModel = (catalog: Catalog, key: string): MediaModel | undefined =>
  [
    ...catalog.image,
    ...catalog.video,
    ...catalog.voice,
    ...catalog.music,
    // Offered nowhere: only re-voicing a clip uses it.
    ELEVEN_STS_MODEL,
  ].find((model) => model.key === key);

/** When the model's price was read. Undefined when nobody knows. */
export function catalogDateOf(catalog: Catalog, model: MediaModel): string | undefined {
  if (model.provider !== "openrouter") return own(DIRECT_PRICES, model.key)?.read;
  const listed = own(MUSIC_PRICES, model.id)?.read;
  if (listed !== undefined) return listed;
  return Date.parse(catalog.fetchedAt) > 0 ? catalog.fetchedAt : undefined;
}

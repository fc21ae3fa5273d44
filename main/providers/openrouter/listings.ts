import { shortLabel, vendorOf } from "../../../shared/catalog/names.ts";
import { type Fields, fieldsOf, objects, text } from "../fields.ts";
import { APP_HEADERS } from "../hosts.ts";
import { getJson } from "../http.ts";
import { OPENROUTER } from "./access.ts";

/** Reading OpenRouter's public lists of models. They cost nothing and need no key. */

export type Listing = Fields & { readonly id: string };

const ENDPOINTS_MS = 10_000;

const isListing = (listed: Fields): listed is Listing => text(listed.id) !== undefined;

/** `isWanted`: which of the listed models the caller can use. */
export async function readListings(
  api: string,
  path: string,
  isWanted: (listing: Listing) => boolean = () => true,
): Promise<Listing[]> {
  const { data } = await getJson(api + path, APP_HEADERS, OPENROUTER);
  const listings = objects(data).filter(isListing).filter(isWanted);
  // Without any, every model would be taken away from the creator until the next list is read.
  if (listings.length === 0) throw new Error("OpenRouter answered without a list of models.");
  return listings;
}

/** The providers that serve a model, each at prices of its own. */
export async function readEndpoints(api: string, models: string, id: string): Promise<Fields[]> {
  const address = `${api}${models}/${id}/endpoints`;
  const answer = await getJson(address, APP_HEADERS, OPENROUTER, ENDPOINTS_MS);
  const { endpoints } = fieldsOf(answer.data ?? answer);
  if (!Array.isArray(endpoints)) {
    throw new Error("OpenRouter answered without a list of endpoints.");
  }
  return objects(endpoints);
}

/** What every entry says of its model. */
export function identityOf({ id, name }: Listing) {
  const listed = text(name) ?? id;
  return {
    key: `openrouter:${id}`,
    provider: "openrouter",
    id,
    label: shortLabel(listed),
    vendor: vendorOf(id, listed),
  } as const;
}

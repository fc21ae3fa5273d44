import {
  highestRates,
  readableTextModel,
  searchesEveryRequest,
  textRates,
} from "../../../shared/catalog/textRates.ts";
import type { TextModel, TextRates } from "../../../shared/catalog/types.ts";
import { type Fields, fieldsOf, num, text, texts } from "../fields.ts";
import { identityOf, type Listing, readEndpoints, readListings } from "./listings.ts";

/** OpenRouter's writers, and what the dearest of a model's providers may charge. */

/** A model that also answers with pictures or sound is no writer. */
const writes = ({ id, architecture }: Listing): boolean =>
  !id.endsWith(":batch") &&
  (texts(fieldsOf(architecture).output_modalities) ?? []).every((kind) => kind === "text");

function textModelOf(listing: Listing): TextModel {
  const { id } = listing;
  const context = num(listing.context_length);
  const aliasOf = text(fieldsOf(listing.alias_target).slug);
  const routed = { id, ...(aliasOf !== undefined && { aliasOf }) };
  return readableTextModel({
    ...identityOf(listing),
    ...routed,
    ...(context !== undefined && { context }),
    ...(!searchesEveryRequest(routed) && textRates(listing.pricing)),
    pricedBy: "list",
  });
}

export const textCatalog = async (api: string): Promise<TextModel[]> =>
  (await readListings(api, "/models", writes)).map(textModelOf);

/** Charges for each search, which its token rates don't show. */
const searchingProvider = ({ tag, provider_name: name }: Fields): boolean =>
  /^perplexity\b/i.test(text(tag) ?? text(name) ?? "");

/** Null when the price can't be known: OpenRouter may route a run to any of the model's providers. */
export async function readTextProviders(
  model: Pick<TextModel, "id" | "aliasOf">,
  api: string,
): Promise<TextRates | null> {
  if (searchesEveryRequest(model)) return null;
  const providers = await readEndpoints(api, "/models", model.aliasOf ?? model.id);
  return highestRates(
    providers.map((provider) => (searchingProvider(provider) ? null : textRates(provider.pricing))),
  );
}

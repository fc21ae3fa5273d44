import { readablePrice } from "../price.ts";
import { isRecord } from "../values.ts";
import { modelRef } from "./names.ts";
import { findProvider } from "./providers.ts";
import type { PriceTier, TextModel, TextRates } from "./types.ts";

/** What a writer's model charges. Where anything in a price does not read, there is no price: null. */

/** The rates as entries carry them, without those that change no price. */
const lean = ({
  priceIn,
  priceOut,
  priceCached,
  priceRequest,
  priceTiers,
}: Required<TextRates>): TextRates => ({
  priceIn,
  priceOut,
  ...(priceCached > priceIn && { priceCached }),
  ...(priceRequest > 0 && { priceRequest }),
  ...(priceTiers.length > 0 && { priceTiers }),
});

/** The four rates of an OpenRouter pricing object. A missing one is free, one that does not read spoils them all. */
function listedRates(pricing: Record<string, unknown>) {
  const rate = (field: string): number => {
    const price = pricing[field];
    return price == null ? 0 : (readablePrice(price) ?? Number.NaN);
  };
  const rates = {
    priceIn: rate("prompt"),
    priceOut: Math.max(rate("completion"), rate("internal_reasoning")),
    priceCached: Math.max(
      rate("input_cache_read"),
      rate("input_cache_write"),
      rate("input_cache_write_1h"),
    ),
    priceRequest: rate("request"),
  };
  return Object.values(rates).some(Number.isNaN) ? null : rates;
}

/** The rates of an OpenRouter pricing object, its overrides read over the base and counted at their dearest. */
export function textRates(pricing: unknown): TextRates | null {
  if (!isRecord(pricing)) return null;
  const { overrides, ...base } = pricing;
  const unpriced = [base.prompt, base.completion].some((p) => readablePrice(p) === undefined);
  const rates = listedRates(base);
  const changes: unknown = overrides ?? [];
  if (unpriced || !rates || !Array.isArray(changes)) return null;

  const priceTiers: PriceTier[] = [];
  for (const change of changes as unknown[]) {
    const changed = isRecord(change) ? listedRates({ ...base, ...change }) : null;
    if (!isRecord(change) || !changed) return null;
    const fromTokens = change.min_prompt_tokens;
    rates.priceRequest = Math.max(rates.priceRequest, changed.priceRequest);
    if (fromTokens === undefined) {
      rates.priceIn = Math.max(rates.priceIn, changed.priceIn);
      rates.priceOut = Math.max(rates.priceOut, changed.priceOut);
      rates.priceCached = Math.max(rates.priceCached, changed.priceCached);
    } else if (typeof fromTokens === "number" && Number.isFinite(fromTokens) && fromTokens >= 0) {
      const priceIn = Math.max(changed.priceIn, changed.priceCached);
      priceTiers.push({ fromTokens, priceIn, priceOut: changed.priceOut });
    } else return null;
  }
  return lean({ ...rates, priceTiers });
}

/** What the dearest of a model's providers may charge. One without readable rates leaves the model without. */
export function highestRates(providers: readonly (TextRates | null)[]): TextRates | null {
  const rates = providers.filter((provider) => provider !== null);
  if (rates.length === 0 || rates.length < providers.length) return null;
  const highest = (rateOf: (rates: TextRates) => number | undefined): number =>
    Math.max(0, ...rates.map((provider) => rateOf(provider) ?? 0));
  return lean({
    priceIn: highest((r) => r.priceIn),
    priceOut: highest((r) => r.priceOut),
    priceCached: highest((r) => r.priceCached),
    priceRequest: highest((r) => r.priceRequest),
    priceTiers: rates.flatMap((provider) => provider.priceTiers ?? []),
  });
}

/** An entry's rates as numbers: a listing or a cached file may give them as texts. */
function ratesOf(model: TextModel): TextRates | null {
  const priceIn = readablePrice(model.priceIn);
  const priceOut = readablePrice(model.priceOut);
  const priceCached = readablePrice(model.priceCached ?? 0);
  const priceRequest = readablePrice(model.priceRequest ?? 0);
  const steps = model.priceTiers ?? [];
  const priceTiers = steps.flatMap(({ fromTokens, ...step }) => {
    const [stepIn, stepOut] = [readablePrice(step.priceIn), readablePrice(step.priceOut)];
    const reads = Number.isFinite(fromTokens) && stepIn !== undefined && stepOut !== undefined;
    return reads ? [{ fromTokens, priceIn: stepIn, priceOut: stepOut }] : [];
  });
  if (
    priceIn === undefined ||
    priceOut === undefined ||
    priceCached === undefined ||
    priceRequest === undefined ||
    priceTiers.length < steps.length
  ) {
    return null;
  }
  return lean({ priceIn, priceOut, priceCached, priceRequest, priceTiers });
}

/** The entry at these rates and no others: without a price when there are none. */
function pricedAt(model: TextModel, rates: TextRates | null): TextModel {
  const { priceIn, priceOut, priceCached, priceRequest, priceTiers, ...unpriced } = model;
  return { ...unpriced, ...rates };
}

/** The entry with prices that can be reckoned with. One that reads only in part counts as unpriced. */
export const readableTextModel = (model: TextModel): TextModel => pricedAt(model, ratesOf(model));

export const withProviderRates = (model: TextModel, rates: TextRates | null): TextModel => ({
  ...pricedAt(model, rates),
  pricedBy: "providers",
});

const onOpenRouter = (models: readonly TextModel[], id: string): TextModel | undefined =>
  models.find(({ key }) => key === `openrouter:${id}`);

/** The declared models, those without a price of their own at the rates of the same model on OpenRouter. */
export const withTwinPrices = (
  declared: readonly TextModel[],
  live: readonly TextModel[],
): TextModel[] =>
  declared.map((model) => {
    const priced = model.priceIn !== undefined && model.priceOut !== undefined;
    const twin = priced || !model.twin ? undefined : onOpenRouter(live, model.twin);
    return twin ? pricedAt(model, ratesOf(twin)) : model;
  });

/** Such a model charges for each search, which its token rates don't show. */
export const searchesEveryRequest = ({ id, aliasOf }: Pick<TextModel, "id" | "aliasOf">): boolean =>
  [id, aliasOf ?? ""].some((name) => /^~?perplexity\//.test(name));

/** The OpenRouter id of a model that a provider serves itself. */
export const twinOf = (provider: string, model: string): string =>
  provider === "anthropic"
    ? `anthropic/${model.replace(/-(\d+)-(\d+)$/, "-$1.$2")}`
    : `${provider}/${model}`;

/** The rates that a run on this model is priced at. */
export function textPrice(models: readonly TextModel[], key: string): TextRates | null {
  const ref = modelRef(key);
  const provider = findProvider(ref.provider);
  const listed = models.find((model) => model.key === key);
  if (!provider) return null;
  if (provider.id === "openrouter") {
    // What the listing names is one provider's price, and any of them may serve the run.
    const trusted = listed?.pricedBy === "providers" && !searchesEveryRequest(listed);
    return trusted ? ratesOf(listed) : null;
  }
  const charged = listed && ratesOf(listed);
  if (charged) return charged;
  if (provider.local) return { priceIn: 0, priceOut: 0 };
  if (provider.access !== "key") return null;
  const twinId = listed ? listed.twin : twinOf(ref.provider, ref.model);
  const twin = twinId === undefined ? undefined : onOpenRouter(models, twinId);
  return twin ? ratesOf(twin) : null;
}

import { takeUsd } from "../../shared/catalog/takePrice.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { catalogEntryOf } from "./requests/models.ts";

/** What requests cost, in the sums that presses show. Null: one of them has no readable price. */

export function requestUsd(request: TakeRequest, catalog: Catalog): number | null {
  const model = catalogEntryOf({ catalog }, request.kind, request.modelKey);
  const usd = model ? takeUsd(model, request) : null;
  return usd !== null && Number.isFinite(usd) && usd >= 0 ? usd : null;
}

export interface RequestsPrice {
  each: (number | null)[];
  usd: number | null;
}

export const sumUsd = (amounts: readonly (number | null)[]): number | null =>
  amounts.reduce((sum, usd) => (sum === null || usd === null ? null : sum + usd), 0);

export function requestsUsd(requests: readonly TakeRequest[], catalog: Catalog): RequestsPrice {
  const each = requests.map((request) => requestUsd(request, catalog));
  return { each, usd: sumUsd(each) };
}

/** Null: none of them has a readable price. */
export function cheapestUsd(requests: readonly TakeRequest[], catalog: Catalog): number | null {
  const known = requestsUsd(requests, catalog).each.filter((usd) => usd !== null);
  return known.length > 0 ? Math.min(...known) : null;
}

const CLIPS_PER_RETAKE = 3;

/** One retake for every three clips, at their average price. */
export const retakesOf = (clipsUsd: number | null, clips: number): number | null =>
  clips === 0 || clipsUsd === null
    ? clipsUsd
    : (clipsUsd / clips) * Math.ceil(clips / CLIPS_PER_RETAKE);

export const retakesUsd = (clips: readonly TakeRequest[], catalog: Catalog): number | null =>
  retakesOf(requestsUsd(clips, catalog).usd, clips.length);

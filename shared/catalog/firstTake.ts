/*
 * Chooses a model, its settings and its price for a creator's first picture or clip. The models
 * are narrowed to the accounts within reach, given default settings, priced by the estimators and
 * sorted by cost; budget and preferred account then decide among them. A model without a price
 * drops out on the way, so a result carries an amount that can be shown.
 */
import { upToCents } from "../money.ts";
import type { ProviderId, TakeParams } from "../records.ts";
import { FEATURED_IMAGE, FEATURED_VIDEO } from "./entries.ts";
import { estimateImage, estimateVideo } from "./estimates.ts";
import { clipParams, pictureParams } from "./params.ts";
import type { Catalog, MediaModel } from "./types.ts";

/** The cheapest good picture or clip to begin with, on the accounts that the creator has. */

export interface FirstTake {
  model: MediaModel;
  params: TakeParams;
  usd: number;
}

/**
 * Both are wishes, not conditions: when nothing fits the budget or the preferred account has
 * nothing that fits, a take is still returned.
 */
export interface FirstTakeChoice {
  budgetUsd?: number;
  prefer?: ProviderId;
}

type Connected = (provider: ProviderId) => boolean;

/** Whose models are considered while nothing is connected. */
const FIRST_DOOR: ProviderId = "openrouter";

/**
 * The order of the preferred values decides, not that of the options. Without a match the first
 * option is taken, and an empty list gives undefined.
 */
const prefer = <T>(options: readonly T[], preferred: readonly T[]): T | undefined =>
  preferred.find((option) => options.includes(option)) ?? options[0];

export function firstTakeParams(model: MediaModel): TakeParams {
  if (model.kind === "voice") return {};
  const isVideo = model.kind === "video";
  const ratio = prefer(model.ratios, ["16:9", "1:1"]);
  const resolution = prefer(model.resolutions, isVideo ? ["720p", "768p"] : ["1K", "2K"]);
  // A model that lists no lengths is asked for 5 seconds. An empty list gives no length at all.
  const durationSec = prefer(model.durations ?? [5], [5, 6, 4]);
  return {
    ...(ratio !== undefined && { ratio }),
    ...(resolution !== undefined && { resolution }),
    ...(isVideo && durationSec !== undefined && { durationSec }),
    ...(isVideo && { audio: model.audio === true }),
  };
}

export function firstTakeQuote(
  model: MediaModel,
  asked: TakeParams = firstTakeParams(model),
): number | null {
  // Priced without references or a first frame, since a first take starts from words. Kinds other
  // than image and video get null.
  const usd =
    model.kind === "image"
      ? estimateImage(model, pictureParams(model, asked).resolution, 0)
      : model.kind === "video"
        ? estimateVideo(model, { ...clipParams(model, asked), hasFrame: false })
        : null;
  return usd !== null && Number.isFinite(usd) && usd >= 0 ? usd : null;
}

export function cheapestGood(
  models: readonly MediaModel[],
  kind: "image" | "video",
  connected: Connected,
  choice: FirstTakeChoice = {},
): FirstTake | undefined {
  const featured = kind === "image" ? FEATURED_IMAGE : FEATURED_VIDEO;
  // An id that is not featured ranks behind the last featured one.
  const rankOf = ({ id }: MediaModel): number =>
    featured.includes(id) ? featured.indexOf(id) : featured.length;
  // The featured list screens OpenRouter's models alone; those of other providers pass unseen.
  const isGood = (model: MediaModel): boolean =>
    model.provider !== "openrouter" || featured.includes(model.id);

  const onAccounts = models.filter(({ provider }) => connected(provider));
  const reachable =
    onAccounts.length > 0 ? onAccounts : models.filter(({ provider }) => provider === FIRST_DOOR);

  const priced = (pool: readonly MediaModel[]): FirstTake[] =>
    pool
      .flatMap((model) => {
        const params = firstTakeParams(model);
        const usd = firstTakeQuote(model, params);
        return usd === null ? [] : [{ model, params, usd }];
      })
      .sort(
        (a, b) =>
          a.usd - b.usd ||
          rankOf(a.model) - rankOf(b.model) ||
          a.model.key.localeCompare(b.model.key, "en"),
      );

  const { budgetUsd = Number.POSITIVE_INFINITY } = choice;
  // The price is compared in whole cents, and the tiny margin keeps a rounding error in the
  // fractions from turning away a price equal to the budget. An infinite or NaN budget sets no
  // limit.
  const fits = ({ usd }: FirstTake): boolean =>
    !Number.isFinite(budgetUsd) || upToCents(usd) <= budgetUsd + 1e-9;
  // The takes must come sorted by price, because the first that matches is taken as the cheapest.
  const chosen = (takes: readonly FirstTake[]): FirstTake | undefined => {
    const fitting = takes.filter(fits);
    const preferred = fitting.find(
      ({ model }) => model.provider === choice.prefer && connected(model.provider),
    );
    return preferred ?? fitting[0] ?? takes[0];
  };
  // The second pass runs when no good model has a price, not when the good ones exceed the budget:
  // the first pass then still returns its cheapest.
  return chosen(priced(reachable.filter(isGood))) ?? chosen(priced(reachable));
}

export const firstTakeModel = (
  catalog: Catalog,
  connected: Connected,
  kind: "image" | "video" = "image",
  choice: FirstTakeChoice = {},
): FirstTake | undefined => cheapestGood(catalog[kind], kind, connected, choice);

import type { Catalog, MediaModel } from "../../../shared/catalog/types.ts";
import { showFor } from "../../../shared/crews/copies.ts";
import { DEFAULT_MODELS } from "../../../shared/crews/crews.ts";
import { crewModels, crewOf } from "../../../shared/crews/reading.ts";
import { effectiveRoutes } from "../../../shared/crews/roles.ts";
import type {
  Character,
  Production,
  Shot,
  ShotSize,
  Show,
  Take,
  TakeKind,
} from "../../../shared/records.ts";
import { saidInSync } from "../../../shared/shots/freshness.ts";

/** Which model each request goes to. */

/** What every request is made from. */
export interface RequestContext {
  show: Show;
  characters: readonly Character[];
  catalog: Catalog;
}

/** Shots name the takes that they are made from: these find them. */
export interface FilmContext extends RequestContext {
  generations: readonly Take[];
}

/** Draws lettering as it is written, where a crew doesn't say otherwise. */
const LETTERING_MODEL = "openrouter:google/gemini-3.1-flash-image";
/** Films lines in sync for the shows from before crews. */
export const LIPS_MODEL = "openrouter:alibaba/wan-3.0-prime";

/** The context as one production is made: an episode keeps its own crew. */
export const withEpisodeCrew = <Context extends RequestContext>(
  context: Context,
  production: Production,
): Context => ({ ...context, show: showFor(context.show, production) });

/* The show's models, by what is made */

type Made = Pick<Show, "format" | "crew" | "models">;

const routesOf = (show: Made) => effectiveRoutes(crewModels(show), show.models);

/** A show's writer is `textModelOf`: no take is made with it. */
export function showModel(show: Made, kind: TakeKind): string {
  const isCrews = kind === "image" || kind === "video";
  return (isCrews ? routesOf(show)[kind] : show.models?.[kind]) || DEFAULT_MODELS[kind];
}

/** Draws the look, the cast and the places. */
export const referencesModelOf = (show: Made): string =>
  routesOf(show).references ?? showModel(show, "image");

function clipModelOf(show: Made, size: ShotSize | undefined, inSync = false): string {
  const { lines, wides } = routesOf(show);
  return (inSync ? lines : size === "wide" ? wides : undefined) ?? showModel(show, "video");
}

/* In the catalog */

export const catalogEntryOf = (
  { catalog }: Pick<RequestContext, "catalog">,
  kind: TakeKind,
  key: string,
): MediaModel | undefined => catalog[kind].find((model) => model.key === key);

/** How many pictures may go along where the catalog doesn't say. */
const MOST_REFERENCES = 14;

export const mostReferences = (
  context: Pick<RequestContext, "catalog">,
  imageModel: string,
): number => catalogEntryOf(context, "image", imageModel)?.maxReferences ?? MOST_REFERENCES;

/** The model that a shot with lettering is drawn with, where that is another than the show's. */
export function letteringModel(context: RequestContext): string | undefined {
  const { show } = context;
  const own = show.models?.image;
  const serves = own ? own === DEFAULT_MODELS.image : crewOf(show).lettering === "lettering-model";
  return serves ? catalogEntryOf(context, "image", LETTERING_MODEL)?.key : undefined;
}

/* Of one shot's clip */

export function clipModelForShot(context: RequestContext, shot: Shot): string {
  if (shot.model) return shot.model;
  const { show } = context;
  const inSync = saidInSync(shot);
  const onLips = inSync && crewOf(show).lips === "lips-model";
  if (onLips && catalogEntryOf(context, "video", LIPS_MODEL)) return LIPS_MODEL;
  return clipModelOf(show, shot.lips ? undefined : shot.size, inSync);
}

/** The mouth follows the recorded read, so that the read comes first. */
export const readDrivesClip = (context: RequestContext, shot: Shot): boolean =>
  saidInSync(shot) &&
  catalogEntryOf(context, "video", clipModelForShot(context, shot))?.audioIn === true;

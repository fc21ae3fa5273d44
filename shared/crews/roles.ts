import { billedFloor, estimateImage, estimateVideo } from "../catalog/estimates.ts";
import { modelRef } from "../catalog/names.ts";
import { fitResolution } from "../catalog/params.ts";
import { soundAlways, soundOf } from "../catalog/sound.ts";
import type { Catalog, MediaModel, TextModel } from "../catalog/types.ts";
import type { RefusalRecord } from "../intents.ts";
import type { Crew, CrewRole, ProviderId, Show, ShowModels } from "../records.ts";
import { FORMATS } from "../show/formats.ts";
import { CREW_ROLES } from "./crews.ts";
import { readable } from "./reading.ts";

/** Which models may take a crew's roles, and which one serves each role. */

/** The roles that always have a model of their own. */
export const OWN_ROLES = ["text", "image", "video"] as const satisfies readonly CrewRole[];

export type RoleShow = Pick<Show, "format" | "resolution">;

type RoleLimit = "references" | "silent" | "scaled" | "floor";

/** One model that a role may take. */
export interface RoleModel {
  key: string;
  label: string;
  vendor: string;
  provider: ProviderId;
  /** The price of one typical picture or clip. */
  unitUsd?: number;
  limits: RoleLimit[];
  /** The shortest clip, as made or as billed, where that is a limit. */
  floorSec?: number;
  /** The largest resolution, where clips are scaled up from it. */
  largest?: string;
}

const named = ({ key, label, vendor, provider }: MediaModel | TextModel) => ({
  key,
  label,
  vendor,
  provider,
});

const writerOffered = (model: TextModel): boolean =>
  modelRef(model.key).provider === "openrouter" && model.priceIn != null && model.priceOut != null;

export const ratioFits = ({ ratios }: MediaModel, ratio: string): boolean =>
  ratios.length === 0 || ratios.includes(ratio);

/** Resolutions as they compare, lowest first. Any other ranks below all of them. */
const SIZE_RANK: readonly string[] = ["480p", "720p", "768p", "1080p", "2K", "4K"];
const rankOf = (resolution: string): number => SIZE_RANK.indexOf(resolution);

/** Whether the model's clips have to be scaled up to the resolution. */
const scaledUp = ({ resolutions }: MediaModel, resolution: string): boolean =>
  SIZE_RANK.includes(resolution) &&
  resolutions.length > 0 &&
  resolutions.every((offered) => rankOf(offered) < rankOf(resolution));

const largestSize = (resolutions: readonly string[]): string | undefined =>
  resolutions.toSorted((a, b) => rankOf(b) - rankOf(a))[0];

/** With fewer, a shot's cast and place do not all reach the model. */
const ENOUGH_REFERENCES = 3;
const TYPICAL_REFERENCES = 2;

function pictureModel(model: MediaModel, show: RoleShow): RoleModel | null {
  const references = model.maxReferences ?? 0;
  if (references < 1 || !ratioFits(model, FORMATS[show.format].ratio)) return null;
  const unitUsd = estimateImage(model, show.resolution, TYPICAL_REFERENCES);
  if (unitUsd === null) return null;
  return { ...named(model), unitUsd, limits: references < ENOUGH_REFERENCES ? ["references"] : [] };
}

const TYPICAL_CLIP_SEC = 5;
/** A shorter clip than this is rarely asked for. */
const FREE_FLOOR_SEC = 2;

export const makesSound = (model: MediaModel): boolean =>
  model.audio === true || model.audioIn === true || soundAlways(model);

function shortestClip(model: MediaModel): number {
  const { durations = [] } = model;
  return Math.max(billedFloor(model), durations.length > 0 ? Math.min(...durations) : 0);
}

function clipModel(model: MediaModel, show: RoleShow, audio: boolean): RoleModel | null {
  const { ratio } = FORMATS[show.format];
  if (!model.frames?.includes("first_frame") || !ratioFits(model, ratio)) return null;
  const unitUsd = estimateVideo(model, {
    resolution: fitResolution(show.resolution, model.resolutions, show.resolution),
    ratio,
    durationSec: TYPICAL_CLIP_SEC,
    audio: soundOf(model, audio),
    hasFrame: true,
  });
  if (unitUsd === null) return null;

  const option: RoleModel = { ...named(model), unitUsd, limits: [] };
  if (!makesSound(model)) option.limits.push("silent");
  const largest = largestSize(model.resolutions);
  if (largest !== undefined && scaledUp(model, show.resolution)) {
    option.limits.push("scaled");
    option.largest = largest;
  }
  const floorSec = shortestClip(model);
  if (floorSec > FREE_FLOOR_SEC) {
    option.limits.push("floor");
    option.floorSec = floorSec;
  }
  return option;
}

/** The models that the role may take in such a show, whose clips have sound or not. */
export function roleModels(
  catalog: Catalog | undefined,
  role: CrewRole,
  show: RoleShow,
  sound: boolean,
): RoleModel[] {
  if (!catalog) return [];
  switch (role) {
    case "text":
      return catalog.text.filter(writerOffered).map((model) => ({ ...named(model), limits: [] }));
    case "image":
    case "references":
      return catalog.image.flatMap((model) => pictureModel(model, show) ?? []);
    case "video":
    case "wides":
      return catalog.video.flatMap((model) => clipModel(model, show, sound) ?? []);
    case "lines":
      return catalog.video
        .filter(makesSound)
        .flatMap((model) => clipModel(model, show, true) ?? []);
  }
}

type Chosen = Partial<Record<CrewRole, string | null>>;

/** The model that serves each role, once the show's own choices are counted. */
export type Routes = Record<CrewRole, string | undefined>;

export function effectiveRoutes(
  models: Chosen,
  over: Pick<ShowModels, (typeof OWN_ROLES)[number]> = {},
): Routes {
  const image = over.image || models.image || undefined;
  const video = over.video || models.video || undefined;
  return {
    text: over.text || models.text || undefined,
    image,
    references: over.image || models.references || image,
    video,
    lines: over.video || models.lines || video,
    wides: over.video || models.wides || video,
  };
}

export const offersRole = (
  catalog: Catalog | undefined,
  role: CrewRole,
  show: RoleShow,
  sound: boolean,
  key: string | undefined,
): boolean => roleModels(catalog, role, show, sound).some((model) => model.key === key);

export type UnfitModel = Extract<RefusalRecord, { code: "model_unfit" }>;

/** The first role that the crew gives to a model which cannot take it, or to none. */
export function unoffered(
  catalog: Catalog | undefined,
  show: RoleShow,
  crew: Crew,
): UnfitModel | undefined {
  const routes = effectiveRoutes(readable(crew).models);
  const role = CREW_ROLES.find((one) => !offersRole(catalog, one, show, crew.sound, routes[one]));
  return role && { code: "model_unfit", role };
}

/*
 * Turns the chosen model, the creator's request and the caller's facts into the first record of a
 * take, which is returned and not saved here. What doesn't fit the kind of the model is dropped on
 * the way.
 */
import { normalizeParams } from "../../shared/catalog/params.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import type { Take } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { newId } from "../store/recordFiles.ts";
import { catalogDateOf } from "./models.ts";

/** The record of a take before anything of it leaves the Mac. */

export interface NewTakeFacts {
  catalog: Catalog;
  estimateUsd: number;
  createdAt: string;
  /** Where its provider takes the desk's own id for a task. */
  intent: Take["intent"];
}

export function newTake(model: MediaModel, request: TakeRequest, facts: NewTakeFacts): Take {
  const { catalog, estimateUsd, createdAt, intent } = facts;
  const { prompt, presets, params, references, links, madeOf } = request;
  const { camera, look } = presets;
  // Undefined when nobody knows how old the price is; the record then has no such member at all,
  // rather than an undefined one.
  const catalogAt = catalogDateOf(catalog, model);
  const isVoice = model.kind === "voice";
  // A voice take loses its references even when the request names some, unless it re-voices a
  // clip.
  const isHeard = isVoice && links?.role !== "revoice";
  return {
    id: newId("gen"),
    kind: model.kind,
    provider: model.provider,
    model: model.id,
    modelLabel: model.label,
    ...(catalogAt !== undefined && { catalogAt }),
    prompt,
    presets: isVoice
      ? {}
      : { ...(camera !== undefined && { camera }), ...(look !== undefined && { look }) },
    params: normalizeParams(model, params),
    references: isHeard ? [] : references,
    ...(madeOf !== undefined && { madeOf }),
    status: "submitting",
    estimateUsd,
    ...(links && { links }),
    origin: "lab",
    createdAt,
    ...(intent && { intent }),
  };
}

import { isRecord } from "../values.ts";
import { soundAlways } from "./sound.ts";
import type { MediaModel } from "./types.ts";

/** The entry as it is priced: a negative amount stands for "it depends", which is no price. */
export function readableMediaModel(model: MediaModel): MediaModel {
  const amounts = Object.values(model.pricing).flatMap((field) =>
    isRecord(field) ? Object.values(field) : [field],
  );
  return {
    ...model,
    ...(model.kind === "video" && soundAlways(model) && { audio: true }),
    ...(amounts.some((amount) => Number(amount) < 0) && { pricing: { kind: "unknown" } }),
  };
}

/*
 * Hands each counts channel straight to a method of the stats service. The methods are passed
 * without their object, so they have to work without `this`.
 */
import { CHANNELS } from "../../../shared/bridge.ts";
import type { Stats } from "../../services/counts/service.ts";
import type { Handle } from "../gate/gate.ts";

/** The window's calls about the monthly usage counts. */
export function answerCounts(handle: Handle, stats: Stats): void {
  handle(CHANNELS.stats, stats.view);
  handle(CHANNELS.statsPreview, stats.preview);
  handle(CHANNELS.statsChoose, stats.choose);
  handle(CHANNELS.statsMode, stats.setMode);
  handle(CHANNELS.statsNewId, stats.newId);
  handle(CHANNELS.statsReview, stats.review);
  handle(CHANNELS.statsBytes, stats.bytes);
}

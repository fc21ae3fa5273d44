import { type SlotView, slotView } from "../../takes/slots.ts";
import type { EpisodeData } from "../state/data.ts";

/** How a shot's line was read. */
export const readView = (data: EpisodeData, shotId = ""): SlotView =>
  slotView(data, { kind: "read", productionId: data.production.id, shotId });

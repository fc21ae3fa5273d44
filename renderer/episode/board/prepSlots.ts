import type { WorkItem } from "../../takes/plan.ts";
import type { TakeSlot } from "../../takes/slots.ts";

/** The pictures that all shots are drawn from: the look, the cast and the places. */

export type PrepSlot = Extract<TakeSlot, { kind: "look" | "portrait" | "body" | "place" }>;

export function prepSlotOf({ request: { links = {} } }: WorkItem): PrepSlot {
  const { role, placeId, characterId } = links;
  if (placeId !== undefined) return { kind: "place", placeId };
  if (characterId === undefined) return { kind: "look" };
  return { kind: role === "body" ? "body" : "portrait", characterId };
}

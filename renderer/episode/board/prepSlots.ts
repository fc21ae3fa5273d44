import type { Show } from "../../../shared/records.ts";
import type { Translate } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import type { TakeSlot } from "../../takes/slots.ts";
import type { EpisodeData } from "../state/data.ts";

/** The pictures that all shots are drawn from: the look, the cast and the places. */

export type PrepSlot = Extract<TakeSlot, { kind: "look" | "portrait" | "body" | "place" }>;

export function prepSlotOf({ request: { links = {} } }: WorkItem): PrepSlot {
  const { role, placeId, characterId } = links;
  if (placeId !== undefined) return { kind: "place", placeId };
  if (characterId === undefined) return { kind: "look" };
  return { kind: role === "body" ? "body" : "portrait", characterId };
}

/** What a creator calls such a picture. */
export function prepLabel(
  t: Translate,
  slot: PrepSlot,
  { show, characters }: Pick<EpisodeData, "characters"> & { show: Pick<Show, "places"> },
): string {
  switch (slot.kind) {
    case "look":
      return t("episode:board.look");
    case "place":
      return show.places.find(({ id }) => id === slot.placeId)?.name ?? "";
    default: {
      const name = characters.find(({ id }) => id === slot.characterId)?.name ?? "";
      return t(`episode:board.${slot.kind}`, { name });
    }
  }
}

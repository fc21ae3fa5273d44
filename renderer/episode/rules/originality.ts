import { CREW_SCHEMA } from "../../../shared/crews/crews.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import type { Character, Show } from "../../../shared/records.ts";
import { originalityCurrent } from "../../../shared/writer/originality.ts";

/** Whether today's designs were checked; nothing where the show's crew asks for no check. */
export const originalityState = ({
  showRecord,
  characters,
}: {
  showRecord: Show;
  characters: readonly Character[];
}): boolean | undefined =>
  crewOf(showRecord).schema < CREW_SCHEMA ? undefined : originalityCurrent(showRecord, characters);

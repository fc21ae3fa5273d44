import type { Show } from "../records.ts";
import { STYLES } from "../show/looks.ts";
import { own } from "../values.ts";
import { CREW_SCHEMA } from "./crews.ts";
import { crewOf } from "./reading.ts";

/** The look of a show, as the writer and the picture models are told of it. Of an unknown one they are told nothing. */
export function styleDirection(show: Pick<Show, "format" | "style" | "crew">): string {
  const look = own(STYLES, show.style);
  if (!look) return "";
  const { direction, designed } = look;
  return crewOf(show).schema >= CREW_SCHEMA ? (designed ?? direction) : direction;
}

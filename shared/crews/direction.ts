import type { Show } from "../records.ts";
import { STYLES } from "../show/looks.ts";
import { CREW_SCHEMA } from "./crews.ts";
import { crewOf } from "./reading.ts";

/** The look of a show, as the writer and the picture models are told of it. */
export function styleDirection(show: Pick<Show, "format" | "style" | "crew">): string {
  const { direction, designed } = STYLES[show.style];
  return crewOf(show).schema >= CREW_SCHEMA ? (designed ?? direction) : direction;
}

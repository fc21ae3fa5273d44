import { crewOf } from "../crews/reading.ts";
import type { Show } from "../records.ts";
import { filmTemplate } from "../show/film.ts";

/** What a show's crew asks of its cut. */

/** Whether clips are trimmed to their planned length. */
export const cutToPlan = (show: Show): boolean => crewOf(show).cut.toPlan;

/** How long the closing card stands, where the crew ends on one. */
export const cardOf = (show: Show): { durationSec: number } | undefined =>
  crewOf(show).cut.card ? { durationSec: filmTemplate(show.targetSec).creditsSec } : undefined;

import type { Language } from "./bridge.ts";

/** Moments of the creator's own days, in words. */

/** French counts the first day of a month as "1er", which its formats leave out. */
export const inWords = (
  moment: Date,
  language: Language,
  style: Intl.DateTimeFormatOptions,
): string =>
  new Intl.DateTimeFormat(language, style)
    .formatToParts(moment)
    .map(({ type, value }) =>
      language === "fr" && type === "day" && value === "1" ? "1er" : value,
    )
    .join("");

export const timeOfDay = (moment: Date, language: Language): string =>
  inWords(moment, language, { timeStyle: "short" });

const sameDay = (one: Date, other: Date): boolean => one.toDateString() === other.toDateString();

/** What follows "since": the time alone when it was today. A text that is no time stays as it is. */
export function sinceWords(iso: string, now: Date, language: Language): string {
  const moment = new Date(iso);
  if (Number.isNaN(moment.getTime())) return iso;
  if (sameDay(moment, now)) return timeOfDay(moment, language);
  const day = inWords(moment, language, {
    weekday: "short",
    day: "numeric",
    month: "short",
    hour: "numeric",
    minute: "2-digit",
  });
  return language === "fr" ? `le ${day}` : day;
}

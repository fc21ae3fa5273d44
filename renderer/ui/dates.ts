import type { Language } from "../../shared/bridge.ts";
import { inWords, timeOfDay } from "../../shared/moments.ts";
import { currentLanguage } from "../app/words.ts";

/**
 * Times and dates as the window shows them. They come from records that may have been edited by
 * hand: a time that does not read stays as it is written, and none reads as nothing.
 */

type Time = string | null | undefined;

function worded(time: Time, words: (moment: Date, language: Language) => string): string {
  if (!time) return "";
  const moment = new Date(time);
  return Number.isNaN(moment.getTime()) ? time : words(moment, currentLanguage());
}

const inStyle =
  (style: Intl.DateTimeFormatOptions) =>
  (time: Time): string =>
    worded(time, (moment, language) => inWords(moment, language, style));

export const formatShortDate = inStyle({ day: "numeric", month: "short" });

export const formatLongDate = inStyle({ day: "numeric", month: "long" });

/** For a time that marks a day of the calendar, the same everywhere. */
export const formatUtcDate = inStyle({
  day: "numeric",
  month: "short",
  year: "numeric",
  timeZone: "UTC",
});

/** A date with its time. */
export const formatMoment = inStyle({ dateStyle: "medium", timeStyle: "short" });

export const formatTime = (time: Time): string => worded(time, timeOfDay);

/** How long ago, up to a day; then the date. */
export function relativeTime(time: Time, now = Date.now()): string {
  return worded(time, (moment, language) => {
    const minutes = Math.floor((now - moment.getTime()) / 60_000);
    const hours = Math.floor(minutes / 60);
    if (hours >= 24) return formatShortDate(time);
    const format = new Intl.RelativeTimeFormat(language, { numeric: "auto", style: "short" });
    if (minutes < 1) return format.format(0, "second");
    return hours < 1 ? format.format(-minutes, "minute") : format.format(-hours, "hour");
  });
}

/** A month written YYYY-MM. In French it is lower-case within a sentence. */
export function monthLabel(month: string, inSentence = false): string {
  const [, year, number] = /^(\d{4})-(\d\d)$/.exec(month) ?? [];
  if (!year) return "";
  const middle = new Date(Date.UTC(Number(year), Number(number) - 1, 15, 12));
  const style = { month: "long", year: "numeric", timeZone: "UTC" } as const;
  const words = inWords(middle, currentLanguage(), style);
  return inSentence ? words : words.charAt(0).toUpperCase() + words.slice(1);
}

/** Minutes and seconds of a film. One whose length is not known yet stands at its start. */
export function formatClock(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const twoDigits = (part: number) => String(part).padStart(2, "0");
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`;
}

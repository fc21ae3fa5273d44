import type { Caption } from "../../shared/renderSpec.ts";

/** The cut's lines as an SRT file. */
export const srt = (captions: readonly Caption[]): string =>
  captions
    .map(({ startSec, endSec, text }, n) =>
      [n + 1, `${timestamp(startSec)} --> ${timestamp(endSec)}`, block(text), ""].join("\n"),
    )
    .join("\n");

/** An empty line would end the caption there, and players would read the rest as a new one. */
const block = (text: string): string =>
  text.replace(/\r\n?/g, "\n").replace(/\n(?:[^\S\n]*\n)+/g, "\n");

export function timestamp(seconds: number): string {
  const ms = Math.max(0, Math.round(seconds * 1000));
  const digits = (value: number, least: number) => String(Math.floor(value)).padStart(least, "0");
  const clock = [ms / 3_600_000, (ms / 60_000) % 60, (ms / 1000) % 60];
  return `${clock.map((part) => digits(part, 2)).join(":")},${digits(ms % 1000, 3)}`;
}

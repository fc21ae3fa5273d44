import { viewOf } from "../../shared/bytes.ts";
import type { TakeKind } from "../../shared/records.ts";
import { sniff } from "../providers/sniff.ts";

/**
 * Services answer with the wrong thing at times, and say that all went well. Only what nothing can show or play is
 * turned away: a player forgives much, and the file is paid for.
 */

const ASKED: Record<TakeKind, string> = {
  image: "an image",
  video: "a video",
  voice: "a voice",
  music: "music",
};

/** Brands of still pictures that come in a film's container. */
const STILL = /^.{4}ftyp(?:avi[fs]|hei[cx]|mif1|msf1)/s;

/** Why nobody can use an output as the take that was asked for; undefined where somebody may. */
export function misfit(asked: TakeKind, data: Uint8Array): string | undefined {
  const came = sniff(data);
  if (!came) return "The provider returned a file that is not an image, video or audio.";
  const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
  const inPlace = (what: string) => `The provider returned ${what} in place of ${ASKED[asked]}.`;
  const broken = (what: string) => `The provider returned ${what} that is damaged or not whole.`;
  switch (came.ext) {
    case "png":
    case "jpg":
    case "webp":
      if (asked !== "image") return inPlace("an image");
      return hasItsEnd(came.ext, bytes) ? undefined : broken("an image");
    case "mp3":
    case "wav":
      return asked === "voice" || asked === "music" ? undefined : inPlace("a sound");
    case "mov":
    case "mp4":
      if (asked === "image") {
        return STILL.test(bytes.toString("latin1", 0, 12)) ? undefined : inPlace("a video");
      }
      if (asked === "video") return hasTrack("vide", bytes) ? undefined : broken("a video");
      return hasTrack("soun", bytes) ? undefined : inPlace("a video without sound");
  }
}

/** Whether a file can be shown or played to its end, as whatever it is. */
export const isWhole = (data: Uint8Array): boolean =>
  !isCutShort(data) && (["image", "video", "voice"] as const).some((kind) => !misfit(kind, data));

/** Players find nothing in a film whose index names no such track, or that has lost its index. */
function hasTrack(handler: "vide" | "soun", film: Buffer): boolean {
  let at = film.indexOf("hdlr");
  while (at >= 0 && film.toString("latin1", at + 12, at + 16) !== handler) {
    at = film.indexOf("hdlr", at + 4);
  }
  return at >= 0;
}

/** A picture that was cut short shows grey, or nothing, where the rest should be. */
function hasItsEnd(ext: "png" | "jpg" | "webp", bytes: Buffer): boolean {
  if (ext === "png") return bytes.includes("IEND");
  if (ext === "webp") return 8 + viewOf(bytes).getUint32(4, true) <= bytes.length;
  const scan = bytes.indexOf("ffda", 0, "hex");
  return scan >= 0 && bytes.includes("ffd9", scan, "hex");
}

/**
 * Whether a film ends within one of its boxes. Players show what is there of it: as a sync tool leaves a file that is
 * still on its way.
 */
export function isCutShort(film: Uint8Array): boolean {
  if (!sniff(film)?.mediaType.startsWith("video/")) return false;
  const view = viewOf(film);
  let at = 0;
  while (at + 16 <= film.length) {
    const size = view.getUint32(at);
    const length = size === 1 ? Number(view.getBigUint64(at + 8)) : size;
    // The last box may leave its length out.
    if (length < 8) return false;
    at += length;
  }
  return at > film.length;
}

import { PICTURE_MEDIA_TYPES, pictureKind } from "../../shared/pictureHeader.ts";

/** What an output is, by its first bytes: a service's own word for it is not taken. */

export interface MediaKind {
  ext: "png" | "jpg" | "webp" | "mov" | "mp4" | "mp3" | "wav";
  mediaType: string;
}

const HEAD = 16;

export function sniff(bytes: Uint8Array): MediaKind | undefined {
  const picture = pictureKind(bytes);
  if (picture) {
    return { ext: picture === "jpeg" ? "jpg" : picture, mediaType: PICTURE_MEDIA_TYPES[picture] };
  }
  const head = Buffer.from(bytes.subarray(0, HEAD)).toString("latin1");
  if (head.startsWith("ftypqt", 4)) return { ext: "mov", mediaType: "video/quicktime" };
  if (head.startsWith("ftyp", 4)) return { ext: "mp4", mediaType: "video/mp4" };
  // A tag, or the eleven set bits that begin each frame.
  if (/^(ID3|\xff[\xe0-\xff])/.test(head)) return { ext: "mp3", mediaType: "audio/mpeg" };
  if (/^RIFF.{4}WAVE/s.test(head)) return { ext: "wav", mediaType: "audio/wav" };
  return undefined;
}

/** What an output is, by its first bytes: a service's own word for it is not taken. */

export interface MediaKind {
  ext: "png" | "jpg" | "webp" | "mov" | "mp4" | "mp3" | "wav";
  mediaType: string;
}

const HEAD = 16;

/** `head` holds a character for each byte. */
function extensionOf(head: string): MediaKind["ext"] | undefined {
  const holds = (mark: string, at: number) => head.startsWith(mark, at);
  if (holds("\x89PNG\r\n\x1a\n", 0)) return "png";
  if (holds("\xff\xd8\xff", 0)) return "jpg";
  if (holds("RIFF", 0) && holds("WEBP", 8)) return "webp";
  if (holds("ftyp", 4)) return holds("qt", 8) ? "mov" : "mp4";
  // A tag, or the eleven set bits that begin each frame.
  if (holds("ID3", 0) || /^\xff[\xe0-\xff]/.test(head)) return "mp3";
  if (holds("RIFF", 0) && holds("WAVE", 8)) return "wav";
  return undefined;
}

const MEDIA_TYPES: Readonly<Record<MediaKind["ext"], string>> = {
  png: "image/png",
  jpg: "image/jpeg",
  webp: "image/webp",
  mov: "video/quicktime",
  mp4: "video/mp4",
  mp3: "audio/mpeg",
  wav: "audio/wav",
};

export function sniff(bytes: Uint8Array): MediaKind | undefined {
  const ext = extensionOf(String.fromCharCode(...bytes.subarray(0, HEAD)));
  return ext && { ext, mediaType: MEDIA_TYPES[ext] };
}

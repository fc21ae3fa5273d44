/** The addresses at which the window reads a project folder's media, and what kind a file is by its name. */

export const MEDIA_SCHEME = "tarn";

/** A lone surrogate in a file's name has no encoding: it is written as the replacement character. */
const encoded = (path: string): string =>
  path
    .split("/")
    .map((segment) => encodeURIComponent(segment.replace(/\p{Surrogate}/gu, "\ufffd")))
    .join("/");

/** A version makes the window load a file again that was written anew at the same path. */
export function projectMediaUrl(path: string | undefined, version?: number): string | undefined {
  if (!path) return undefined;
  const query = version === undefined ? "" : `?v=${version}`;
  return `${MEDIA_SCHEME}://project/${encoded(path)}${query}`;
}

/** Of a sample show that ships, which no folder has to be open for. */
export const sampleMediaUrl = (sample: string, path: string): string =>
  `${MEDIA_SCHEME}://sample/${encodeURIComponent(sample)}/${encoded(path)}`;

export const thumbUrl = (path: string | undefined): string | undefined =>
  path ? `${MEDIA_SCHEME}://thumb/${encoded(path)}` : undefined;

export const isVideoFile = (path: string | undefined): boolean =>
  /\.(?:mp4|mov|webm)$/i.test(path ?? "");

export const isAudioFile = (path: string | undefined): boolean =>
  /\.(?:mp3|wav|m4a)$/i.test(path ?? "");

import { useEffect } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";

/** Plays what was read. One line is heard at a time. */

let heard: HTMLAudioElement | undefined;

/** From its start. Where the system refuses to play it, nothing is heard. */
export function hear(path: string): void {
  heard?.pause();
  heard = new Audio(projectMediaUrl(path));
  heard.play().catch(() => {});
}

/** A line ends with the screen on which it was asked for. */
export const useHushAtEnd = (): void => useEffect(() => () => heard?.pause(), []);

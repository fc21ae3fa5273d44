import { secondsOf } from "../../../shared/show/scenes.ts";
import { shotsOf } from "../../takes/slots.ts";
import { type RenderedEpisode, useRender } from "./render.ts";

/** How long an episode is, in seconds: its movie where that is current, otherwise what its shots add up to. */
export function useCutLength(episode: RenderedEpisode): number {
  const { path, current, durationSec } = useRender(episode, "cut");
  if (path !== undefined && current && durationSec) return durationSec;
  return secondsOf(shotsOf(episode.production));
}

import { cutClip, shotHearing } from "../../../shared/cut/sound.ts";
import type { Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { landedTake } from "../../../shared/takes/landed.ts";
import { readOutOfDate } from "../../takes/plan.ts";
import { asksToSay } from "../../takes/requests/clipWording.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import type { EpisodeData } from "../state/data.ts";

/** Lines that were changed after they were read or filmed: the cut says the former words, under captions with the new. */

type Heard = Pick<EpisodeData, "state" | "characters" | "lengths">;

/** The step where the shot's line is made anew, for one that the cut lets be heard otherwise than it is written. */
export function remadeAt(
  { state: { generations }, characters, lengths }: Heard,
  shot: Shot,
): "board" | "film" | undefined {
  const clip = cutClip(shot, generations, lengths);
  const { inClip, revoiced, read } = shotHearing(shot, generations, clip?.path);
  if (inClip || revoiced) {
    const { prompt = "" } = landedTake(generations, shot.selectedTake) ?? {};
    return asksToSay(prompt, lineText(shot)) ? undefined : "film";
  }
  // Without a speaker it has no voice, and nobody could read it again.
  const isRead = read && speakerAmong(shot, characters);
  return isRead && readOutOfDate({ characters, generations }, shot) ? "board" : undefined;
}

export interface HeardOtherwise {
  shotId: string;
  at: "board" | "film";
}

export const heardOtherwise = (data: Heard & Pick<EpisodeData, "shots">): HeardOtherwise[] =>
  data.shots.flatMap((shot) => {
    const at = remadeAt(data, shot);
    return at ? [{ shotId: shot.id, at }] : [];
  });

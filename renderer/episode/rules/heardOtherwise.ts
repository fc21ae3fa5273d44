import { cutClip, shotHearing } from "../../../shared/cut/sound.ts";
import type { Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { landedTake } from "../../../shared/takes/landed.ts";
import { readOutOfDate } from "../../takes/plan.ts";
import { asksToSay } from "../../takes/requests/clipWording.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { asksForOtherVoice } from "../../takes/requests/sound.ts";
import type { EpisodeData } from "../state/data.ts";

/** Lines whose words or voice were changed after they were read or filmed: the cut plays them as they were. */

type Heard = Pick<EpisodeData, "state" | "characters" | "lengths">;

/** What of the shot's line the cut plays as it was: its read, or the words of its clip, or only the voice of these. */
export function formerIn(
  { state: { file, generations }, characters, lengths }: Heard,
  shot: Shot,
): "read" | "words" | "voice" | undefined {
  const clip = cutClip(shot, generations, lengths);
  const { inClip, revoiced, read } = shotHearing(shot, generations, clip?.path);
  const speaker = speakerAmong(shot, characters);
  if (!inClip && !revoiced) {
    // Without a speaker it has no voice, and nobody could read it again.
    return read && speaker && readOutOfDate({ characters, generations }, shot) ? "read" : undefined;
  }
  const { prompt = "" } = landedTake(generations, shot.selectedTake) ?? {};
  if (!asksToSay(prompt, lineText(shot))) return "words";
  const voice = speaker?.voice;
  if (!voice) return undefined;
  const { voiceId = voice.voiceId } = landedTake(generations, shot.read)?.params ?? {};
  const isOther = revoiced
    ? voiceId !== voice.voiceId
    : file.show && asksForOtherVoice(prompt, voice, file.show.language);
  return isOther ? "voice" : undefined;
}

export interface HeardOtherwise {
  shotId: string;
  /** The step where the line is made anew. */
  at: "board" | "film";
}

export const heardOtherwise = (data: Heard & Pick<EpisodeData, "shots">): HeardOtherwise[] =>
  data.shots.flatMap((shot) => {
    const former = formerIn(data, shot);
    return former ? [{ shotId: shot.id, at: former === "read" ? "board" : "film" }] : [];
  });

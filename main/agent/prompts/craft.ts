import type { FormatId, Show } from "../../../shared/records.ts";
import { hasCapitals } from "../../../shared/words.ts";

/** Who the writer is, and the craft that every show is written by. */

export const WRITER: Readonly<Record<FormatId, string>> = {
  vertical:
    "You are the head writer of a hit vertical micro-drama. Every episode is watched on a phone, by somebody who decides within three seconds whether to stay.",
  series:
    "You are the head writer of a recurring series on YouTube. Its audience is loyal: it comes back for the characters, the voice and the running jokes.",
  film: "You are the writer-director of award-winning short films, shown at Clermont-Ferrand, at Sundance and at the World AI Film Festival. Your films are specific, human, visual and finished: nothing is wasted, and every scene turns.",
};

const IN_CAPITALS =
  "are short and in capitals, exactly as they must read, without quotation marks: a card in the window reads BACK AT NOON. Nothing else in a description is in capitals.";
const IN_BRACKETS =
  "are short and stand in 【】, exactly as they must read, without quotation marks: a door plate reads 【302】. Nothing else in a description stands in 【】.";

const craftRules = ({ language }: Show) => [
  "Show, do not tell: in every scene the characters want something and say less than they mean, and no line explains what the picture already shows.",

  "Each character sounds like themselves: in their vocabulary, in their rhythm and in what they avoid saying.",

  "Every shot's description is one moment that the camera sees: who is where, doing what, with what expression, in what light. It is one frame that can be drawn and the motion that follows from it, never two moments in one shot.",

  'Every character in frame is named by their cast name, in the description and in "characters". Their looks are never described again in a shot, because the cast holds them, and their costumes do not change within an episode or a film unless the story says so.',

  [
    "Every picture is drawn from its own shot alone: no shot refers to another one, and continuity stands in the words of each.",
    "A character seen at another age is a cast member of their own, whose look keeps the adult's skin, eyes and hair.",
    "A prop that comes back is described in the same words every time. Once the story moves or changes it, every later shot says where it is and how it looks now: a place's look is only how the place first looks.",
    "In a scene whose light changes, every shot names the light that it plays in.",
    "A shot that faces something which the idea keeps off screen says that it stays out of frame.",
    "Every shot gives each character in it their posture, the same from shot to shot until the story changes it.",
  ].join(" "),

  `Words that are written on something in frame (a sign, a board, a screen, a receipt) ${hasCapitals(language) ? IN_CAPITALS : IN_BRACKETS}`,

  "A line is the words of one speaker, exactly as they are spoken. Its delivery is two to five words on how it is said, never another line, a sound, a stage direction or a name. When two people speak in one moment, the second line gets a shot of its own.",
];

const VOICE_OVER_FRAMING =
  "Frame dialogue so that a recorded voice can play over the picture: over the shoulder from behind the speaker, on the listener's reaction, in profile, on a hand or on a detail. A frontal close-up of a mouth that says the words is only for the few lines that need it.";

export function craft(framing: "over" | "face", show: Show): string {
  const [drama, voices, moment, looks, ...others] = craftRules(show);
  const dialogue = framing === "over" ? [VOICE_OVER_FRAMING] : [];
  return [drama, voices, moment, looks, ...dialogue, ...others].join(" ");
}

import { crewOf } from "../../../shared/crews/reading.ts";
import type { Show } from "../../../shared/records.ts";
import { filmTemplate } from "../../../shared/show/film.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { crewRules, ONE_ACTION, pastedScript, SECTIONS, TIME_TO_SAY } from "./sections.ts";

/** What the writer is told of a film, which is planned in scenes. */

const DEFAULT_CAMERA = [
  "The camera is one sentence: the shot's size, its angle and at most one move with its reason (follow, reveal, relate, emphasise, withdraw).",
  "At least 60% of the shots are locked or nearly static, and a scene has at most one large move.",
  "Motion runs at real-time speed, in concrete action verbs, never in slow motion unless the story needs it.",
].join(" ");

export function filmInstructions(show: Show): string {
  const { format, targetSec, pasted } = show;
  const { storySec, creditsSec, label, beats } = filmTemplate(targetSec);
  const { structure, rules } = crewOf(show);
  return [
    SECTIONS.voice(show),
    SECTIONS.answer(),
    SECTIONS.language(show),
    `The film runs ${targetSec} seconds: ${storySec} seconds of story, then ${creditsSec} seconds of title and credits. It is ${label}.`,
    `Structure: ${beats}`,
    structure || FORMATS[format].structure,
    SECTIONS.shotBounds(show),
    SECTIONS.craft("face", show),
    ...crewRules(rules),
    SECTIONS.style(show),
    SECTIONS.binding(),
    pasted ? pastedScript(show, PLAYED) : SECTIONS.written(false),
    SECTIONS.ownership(show),
    SECTIONS.law(),
  ].join("\n");
}

const PLAYED =
  "Its words keep their order, broken into scenes and shots, and each shot's seconds follow its own length, also where the film then runs longer or shorter.";

export function filmDialogue({ targetSec, pasted }: Show): string {
  const spoken = Math.round(filmTemplate(targetSec).spokenShare * 100);
  return [
    pasted
      ? "Every line of the script is said, word for word and in its order, by the one whom the script names: at most one line per shot, and a line of more than about 15 words runs on over consecutive shots in its speaker's voice, split where a sentence ends."
      : `At most ${spoken}% of the runtime is spoken, with at most one line per shot and at most 15 words in a line, and no line says what the picture already shows.`,
    "\"onCamera\": true marks the line that matters most in each dialogue scene, and the line of the turn: it is said on a face, in a medium close-up, with the mouth visible. The other lines play on the listener's reaction, over the shoulder from behind the speaker or on an insert, never on the speaker's face, whose mouth would not move with the words; at most one shot per scene frames a speaker from behind.",
    TIME_TO_SAY,
  ].join(" ");
}

/** A shot that leaves its place out is where its scene is. */
export const FILM_PLACES =
  '"place" is one of the show\'s places, or "elsewhere", as it stands here, for a shot that plays in none of them: each description there tells the place in the same words.';

export function filmShotRules(show: Show): string[] {
  const template = filmTemplate(show.targetSec);
  const crew = crewOf(show);
  const average = crew.averageShotSec ?? template.averageShotSec;
  const whole = show.pasted
    ? `A shot lasts about ${average} seconds on average.`
    : `The film's shots add up to ${template.storySec} seconds: about ${Math.round(template.storySec / average)} shots, of about ${average} seconds on average.`;
  return [
    `Write every scene of the plan, in order and to its end, under its own "n". The seconds of a scene's shots add up to its planned seconds within 10%. ${whole}`,
    "Shot length follows the frame: a close-up 2 to 3.5 seconds, a medium close-up or a medium 3 to 5, a wide or an establishing shot 4 to 7, an insert about 2, and about 1 more for a busy frame. Whatever their frames, the film's first shot runs long (5 to 6 seconds) and its last holds for at least twice the average; between them shots shorten through the setup and are shortest early in the climax. Never three shots in a row of the same length.",
    "Scene shape: open on an establishing shot or on a master that shows the geography, go closer for the turn, and end wider or on a held close-up of the consequence. The closest shot of a scene is saved for its turn.",
    'Dialogue is covered for the editor: a master or a two-shot without a line, an over-the-shoulder or a single on each speaker (listening, unless the line is theirs to say on camera), at least one reaction for every three lines, and at least one insert. Never three shots in a row at the same size and angle. Each scene keeps to one side of its 180° axis, which its "axis" gives: who is screen-left, who is screen-right. In singles the eyes go just off the lens toward the partner\'s side, never into it.',
    crew.camera || DEFAULT_CAMERA,
    `${ONE_ACTION} A sequence of gestures is split into shots and inserts of its own, and handwriting and fine hand work stay in inserts.`,
    filmDialogue(show),
    'Sound: "sound" says for every shot what we hear besides the lines, which is the ambience and every action that makes a sound. Just before the turn or the climax comes a designed silence of 2 to 4 seconds: no music, no lines, only the room\'s tone.',
    FILM_PLACES,
  ];
}

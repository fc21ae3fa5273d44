import { crewOf } from "../../../shared/crews/reading.ts";
import type { Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { crewRules, ONE_ACTION, pastedScript, SECTIONS } from "./sections.ts";

/** What the writer is told of a show that is planned in episodes. */

const AVERAGE_SHOT_SEC = 4;

const DEFAULT_CAMERA = "The camera is one sentence: the shot's size and its move.";

export function seasonInstructions(show: Show): string {
  const { format, targetSec, pasted } = show;
  const { structure, rules, framing, shots } = crewOf(show);
  return [
    SECTIONS.voice(show),
    SECTIONS.answer(),
    SECTIONS.language(show),
    structure || FORMATS[format].structure,
    SECTIONS.craft(framing, show),
    ...crewRules(rules),
    SECTIONS.style(show),
    `Target: ${targetSec} seconds an episode (the format's usual length is ${FORMATS[format].targetSec}).`,
    SECTIONS.shotBounds(show),
    lineLimit(show),
    SECTIONS.binding(),
    pasted ? pastedScript(show, PLAYED) : SECTIONS.written(shots === "plain"),
    SECTIONS.ownership(show),
    SECTIONS.law(),
  ].join("\n");
}

function lineLimit({ format }: Show): string {
  const { lineSentences } = FORMATS[format];
  return lineSentences === undefined
    ? "At most one line per shot."
    : `At most one line per shot, and at most ${lineSentences} sentences in a line.`;
}

const PLAYED =
  "It is split into shots: the episodes play it in its order, each a part that takes in as many of the script's scenes as fill an episode, and each plan summary quotes the first words of its part. An episode runs longer rather than lose words of its part. Where the script ends, its story is carried on, within the episode too. A speech that is too long for one shot runs on in the next.";

/** How long an episode is to run. One of a pasted script keeps its words, however long they take. */
export const episodeLength = ({ targetSec, pasted }: Show): string =>
  pasted
    ? `about ${targetSec} seconds, and longer where the episode's part of the script needs it`
    : `${targetSec} seconds`;

export const SHOWS_PLACES =
  '"place" is one of the show\'s places. A shot that plays elsewhere leaves it out, and each description there tells the place in the same words.';

/** The rules of an episode's shots, where its crew directs them. */
export const seasonShots = (show: Show): string[] =>
  crewOf(show).shots === "directed" ? seasonShotRules(show) : [];

function seasonShotRules(show: Show): string[] {
  const { averageShotSec = AVERAGE_SHOT_SEC, shotLengths, camera, keyLines } = crewOf(show);
  const shots = Math.round(show.targetSec / averageShotSec);
  return [
    `An episode has about ${shots} shots, of about ${averageShotSec} seconds on average: ${shotLengths}. Never three shots in a row of the same length.`,
    camera || DEFAULT_CAMERA,
    `${ONE_ACTION} A sequence of gestures is split into shots of its own.`,
    `"onCamera": true marks at most three lines an episode, ${keyLines}: each is said on a face in close-up with the mouth visible, and the clip is filmed with the line in sync. The other lines play on the listener's reaction or over the shoulder from behind the speaker, never on the speaker's face.`,
    'Sound: "sound" says for every shot what we hear besides the lines, which is the room and every action that makes a sound, never music.',
  ];
}

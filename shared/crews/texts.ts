/*
 * Holds the writing guidance and pacing values that crews can carry as fields of a Crew. Structure
 * and camera are mostly written as sentence lists and joined with spaces into one string, while
 * rules stay a list, because crewOf hands them on one by one. The crafts after the first may leave
 * fields out, and the reader then fills in only shotLengths and keyLines, from VERTICAL_CRAFT.
 * Those two must therefore stay filled there, whichever crews use the rest of it. Changing the
 * length of a structure, camera or rule text also means changing the counts in texts.test.ts.
 */
import type { Crew } from "../records.ts";

/**
 * The craft of the released crews, in the words that the writer model is given. These texts are part of every
 * release's fingerprint, and with it of shows, episodes and crew files: new words are a new release.
 */

export const VERTICAL_CRAFT = {
  structure: [
    "Each episode is one scene in one place, played almost in real time and built around one turn.",
    "Open inside the conflict: within the first 3 seconds, one face and one line or act raise a question that cannot wait.",
    "Press on that question shot by shot: everyone answers what was just done to them, and every reply costs them more than the last.",
    "At 55–65% of the episode the turn changes who holds the power in the room, through something said or shown, never through luck.",
    "Make the new situation worse straight away and stop on the last shot, the cliffhanger: a revelation, an arrival or a choice, cut before anyone can answer it.",
    "Most shots carry a line, short enough to be said inside the shot, and those without one are reactions or inserts that change what the next line means.",
  ].join(" "),
  rules: [
    "Every humiliation, lie or theft is a debt: make plain who owes whom, let it grow over the next episodes, then have it repaid on screen, before witnesses and with interest, while a new one is being run up.",
    "The season settles one central wrong, done in the first episode and repaid in the last; at about 15% of the episodes, where viewers decide whether to pay for the rest, place its biggest reversal so far and end that episode on the question this reversal opens.",
    "No explicit sex, no nudity and no gore: desire and violence play on faces, behind doors or just after the cut.",
  ],
  camera: [
    "Give each shot's size, angle and at most one slow move in one sentence.",
    "Most shots are close-ups or medium close-ups, framed loose for the phone: eyes in the upper third, air above the head, and nothing that matters along the bottom or the right edge, where the captions and buttons lie.",
    "Use a wide only to set the place or leave someone alone in it, and stack two people in depth, never side by side.",
  ].join(" "),
  averageShotSec: 3.5,
  shotLengths: "a close-up 2–3.5 s, a medium 3–5 s, a wide at most 5 s, an insert about 2 s",
  keyLines: "the hook's, the turn's and the cliffhanger's",
  music: "under",
} satisfies Partial<Crew>;

/**
 * The average and the shot lengths belong together, since paceIn compares both exactly with those
 * of the base crew. With these values as the base, a copy holding 4 and this same text reads as
 * "crew", one holding 5 and the slow series text as "slow", and one holding 4 with a single word
 * of shotLengths changed matches no pace and gives null. Changing one of the pair means checking
 * the other: the numbers in the text are prose for the writer, and nothing derives them from
 * averageShotSec.
 */
export const SERIES_CRAFT = {
  structure: [
    "Open cold: within the first 30 seconds the recurring cast is in a small situation that is already funny or already going wrong, that works for someone who has never seen the show, and that leaves the episode its problem.",
    "At about a quarter of the episode the first turn closes the easy way out of it, and the lead commits to a plan that only this character would find sensible; every scene from there on is caused by the one before it.",
    "At about three quarters the second turn breaks that plan at its weakest point, with something the audience saw early and has forgotten, and forces a choice that shows who the lead really is.",
    "End on a button, one last line, look or image that closes the episode on its own joke or its own feeling, never on a cliffhanger; after it there may be one tag of at most 15 seconds, in which a running gag comes back and goes one step too far.",
  ].join(" "),
  rules: [
    "Each recurring character has one reflex under pressure, and the episode's trouble comes from that reflex.",
    "An episode of up to five minutes follows one premise to its end; a longer one has an A-plot and a B-plot that turn on one shared theme, cross at least once, and end in the same scene.",
    "The show keeps one rule for the whole season: either it resets, and each episode ends with everyone back where they started, nothing learned for good; or it carries change, and what was broken, won or confessed still counts in the next episode, and somebody has to live with it.",
    "A joke is a set-up, a pause and a turn that falls on the last word of the line; nobody explains it, and nobody laughs first.",
    "Vary the season's engines: a visitor, a lie, a contest, a day when nothing works, an episode that belongs to a minor character; never put the same kind of trouble, place or pairing in two episodes in a row.",
  ],
  camera: [
    "Give each shot's size, angle and at most one move with its reason in one sentence.",
    "Cover every scene for the editor: a wide or a two-shot to show who is where, then singles that match in size and height, then the reaction of whoever the line lands on.",
    "Each character keeps their side of the frame for the whole scene and looks across it at the other, and the camera stays on one side of the line between them.",
    "Hold still for a joke, since its timing belongs to the actors, and move only when someone moves.",
  ].join(" "),
  averageShotSec: 4,
  shotLengths:
    "a close-up 2–4 s, a medium 3–6 s, a wide or a two-shot that sets a scene 4–8 s, an insert about 2 s",
  keyLines: "the cold open's, the turn's and the button's",
  music: "under",
} satisfies Partial<Crew>;

/**
 * Has no shotLengths or keyLines, so a crew with just these fields is read by crewOf with those of
 * VERTICAL_CRAFT: close-ups of 2–3.5 s, and the hook, the turn and the cliffhanger as key lines.
 * The average of 3 is its own and is passed on as it stands, beside shot lengths that were written
 * for an average of 3.5. The structure is one sentence and needs no join. Adding either missing
 * field replaces the fallback for crews built from this craft.
 */
export const COMEDY_CRAFT = {
  structure:
    "A short comedy built on one premise: an ordinary wish, a wrong way to get it, and consequences that grow until the last image makes the first one twice as funny.",
  rules: [
    "The first shot stops the thumb: something plainly wrong, shown in one image that needs no sound, no title and no story before it, with the person it happens to already in the frame and busy making it worse.",
    "Escalate by the same logic, each attempt more reasonable to the hero and worse for everyone else, up to a button: one last image or line, and out.",
    "Jokes live on the face and in timing: hold on the person who has just understood, a beat longer than is comfortable, and then cut.",
    "Lines are short, ten words at most, and said in earnest: nobody on screen knows it is a comedy, and nobody is being witty.",
    "Every 15 to 30 seconds, one moment is funny as a clip with no context.",
  ],
  camera: [
    "Give each shot's size, angle and at most one move with its reason in one sentence.",
    "Frame plainly and keep the camera locked: medium shots where hands and face are both seen, because the body tells half of the joke, and a close-up only for the reaction that pays it off.",
    "Let the surprise enter a frame that was already there, from the edge or the background, and never announce it with a camera move.",
  ].join(" "),
  averageShotSec: 3,
  music: "under",
} satisfies Partial<Crew>;

/**
 * Carries rules alone. For a crew with nothing more, crewOf leaves structure, camera,
 * averageShotSec and music undefined, and only the shot lengths and key lines fall back to the
 * vertical ones. Without an average, testRelease counts from 4, so the trial release gets 4.5.
 * Spreading this object over another craft replaces that craft's rules as a whole; to keep both
 * sets, the lists have to be joined by hand.
 */
export const AI_FESTIVAL_CRAFT = {
  rules: [
    "The jury of an AI film festival has seen every effect: build on an idea that only AI could film, a scale, a body or a world no crew can reach, and carry it with a human story, a person who wants one simple thing from another.",
    "Every scene brings one new image, one that the jury has not seen before and that the story needs; the scene leads up to it, holds it, and no later scene repeats it.",
  ],
} satisfies Partial<Crew>;

/**
 * The two fields are read under different conditions. crewOf passes music on from any saved copy,
 * but rules only for a film or a copy whose schema has reached CREW_SCHEMA; an older copy in
 * another format keeps "under" and gets an empty rule list. Each rule has to remain a plain
 * string, because readable drops list entries of any other type without an error.
 */
export const BEDTIME_CRAFT = {
  rules: [
    "This film is for a child of four to eight at bedtime: trouble is small, answers are kind, nobody is hurt, lost for long or left alone, and each scene is calmer than the one before it.",
    "One short line with a rhythm of its own comes back at least three times, word for word and at the same kind of moment, so the child can join in.",
    "Every character is invented, with a name and a look from no existing story.",
  ],
  music: "under",
} satisfies Partial<Crew>;

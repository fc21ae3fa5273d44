/*
 * Writes the requests for a film's two steps: first the plan with its scenes and world, then the
 * shots of those scenes. Each step lists its rules as texts, ends them with the shape of the
 * answer, and hands them to the shared writing plan with its own token cap. The film's target
 * length picks a template, whose ranges fill in the numbers of the first request. The second step
 * builds on the result of the first.
 */
import { crewOf } from "../../../shared/crews/reading.ts";
import type { Show } from "../../../shared/records.ts";
import { type FilmTemplate, filmTemplate } from "../../../shared/show/film.ts";
import { filmShotRules } from "../prompts/film.ts";
import {
  answerLine,
  NEWCOMERS_SHAPE,
  newcomersRule,
  scenesShape,
  shotsAnswerLine,
  WORLD_RULES,
  WORLD_SHAPE,
} from "../prompts/shapes.ts";
import type { TaskContext, WriterPlan } from "../types.ts";
import { showOf } from "./material.ts";
import { filmCap, filmPlanCap } from "./tokens.ts";
import { writingPlan } from "./writing.ts";

/** Asks for a film's plan, and for the shots of its scenes. */

const SCENE_SHAPE = {
  n: 1,
  title: "",
  summary: "",
  place: "exact place name",
  time: "",
  seconds: 0,
  want: "",
  obstacle: "",
  turn: "",
  light: "",
  ambience: "",
  music: "",
};

/**
 * A pasted script and a bare idea differ in their first rules only: a script's scenes are read
 * from it, an idea's are counted out by the template. The rules after that, and the shape of the
 * answer, are the same for both.
 */
export function planFilm(context: TaskContext): WriterPlan {
  const show = showOf(context);
  const template = filmTemplate(show.targetSec);
  const request = [
    ...(show.pasted ? SCRIPT_SCENES : ideaScenes(template)),
    "The pitch passes a test: one sentence that names a specific protagonist, what they want and what stands in the way, and that is compelling without the word AI. No stock looks, unless the story subverts them.",
    "Every payoff has a plant at least one scene earlier (in a film of one scene: early in it), and every plant pays off. Write the opening image and the final image: the first scene opens on the one and the last scene ends on the other, which answers it, with the same place, framing or object and a changed meaning.",
    "Each scene has its light: the direction and quality of the key light, the colour temperature and two or three colours, so that every shot of the scene is lit alike. Where the light changes within a scene, name the changes in order, with what makes them. Each scene has its ambience, the sound bed that never stops.",
    musicLine(show, template),
    WORLD_RULES.join(" "),
    answerLine({
      title: "",
      logline: "",
      pitch: "",
      openingImage: "",
      finalImage: "",
      plants: [{ plant: "", payoff: "" }],
      plan: [SCENE_SHAPE],
      ...WORLD_SHAPE,
    }),
  ];
  // The cap comes from the show, as there are no planned scenes yet to measure.
  return writingPlan(context, "show", request, filmPlanCap(show));
}

/**
 * No count of scenes and no total of seconds is given here, since both follow from the script. By
 * the rule of two or three words a second, a line of twelve words takes about four to six seconds.
 */
const SCRIPT_SCENES = [
  "Plan the script's own scenes, in its order: a scene heading, or a change of place or time, starts a scene. Each scene has a place, a time of day, a want, an obstacle and a turn, all read from the script. A scene's seconds follow its length as written: about one second for every two or three words of dialogue, plus the time that its action takes.",
  "The cast and the places are the script's own, every speaking character included. What is asked below is read from the script, never added to its events.",
];

/**
 * The scenes must add up to the template's story seconds exactly, whereas the numbers of scenes
 * and places are ranges that leave the model a choice.
 */
const ideaScenes = ({ scenes, storySec, speaking, places }: FilmTemplate): string[] => [
  `Plan ${range(scenes)} scenes. Each has a place, a time of day, a want, an obstacle and a turn, in which a value flips: a scene without a turn is cut or merged. The scenes' seconds add up to exactly ${storySec}, so that the ending is never cut short.`,
  `At most ${speaking} characters speak, in ${range(places)} places, unless the idea itself has more. Nobody who speaks is new after the halfway point.`,
];

/**
 * Both ends are included: [3, 5] reads "3 to 5".
 */
const range = ([least, most]: readonly [number, number]): string => `${least} to ${most}`;

/**
 * The crew's choice decides between one theme under most of the film and a few separate cues; the
 * template's number of cues matters only for the latter. Both forms want a value for every scene,
 * so silence has its own word, the same in whatever language the show is written.
 */
function musicLine(show: Show, { musicCues }: FilmTemplate): string {
  const none = '"none", written in English';
  return crewOf(show).music === "under"
    ? `Music: one theme plays under most of the film, in its own mood and softer under the lines. Each scene's "music" is the theme there (its mood, its instruments, where it rests), or ${none}, only where silence is the point.`
    : `Music: ${range(musicCues)} cues in the whole film, at most one per scene, under at most 40% of the runtime; conversations go without. Each scene's "music" is its cue (mood, instruments, where it enters and leaves), or ${none}.`;
}

/**
 * Needs a show that has its plan already, because the request points to that plan by name and does
 * not repeat it. The rules for shots depend on the show, and the cap on the whole context.
 */
export function planFilmShots(context: TaskContext): WriterPlan {
  const show = showOf(context);
  // The answer is shaped as a single episode with the number 1 that holds all the scenes, so a
  // film's shots arrive under the same task as an episode's. Newcomers have a place in it for cast
  // that the plan did not name.
  const request = [
    'Break the planned film into shots, scene by scene, as a director plans coverage for an editor. The plan is the show\'s "plan", its scenes in order.',
    ...filmShotRules(show),
    newcomersRule("the film"),
    shotsAnswerLine({
      n: 1,
      title: "",
      logline: "",
      newCast: NEWCOMERS_SHAPE,
      scenes: scenesShape(),
    }),
  ];
  return writingPlan(context, "episode", request, filmCap(context));
}

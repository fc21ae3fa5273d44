/*
 * Replaces a show without a plan by a copy filled up with filler texts, for the pricing of an
 * episode. The measures say how many beats, places, characters and plants to make and how long
 * each text is. The filler is there for its size alone and means nothing.
 */
import type { Character, PlanBeat, Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import type { AgentTask } from "../../../shared/task.ts";
import {
  CHARACTER,
  FILM,
  PLACE,
  planMeasures,
  SCENE,
  SEASON_BEAT,
  SECONDS_MAX,
  SHOW,
} from "../../../shared/writer/measures.ts";
import type { TaskContext } from "../types.ts";

/** Before a show has its plan, an episode is priced over the largest show that the plan is expected to become. */

export function pricedContext(task: AgentTask, context: TaskContext): TaskContext {
  const { file, characters } = context;
  // Other tasks, a folder without a show and a show with a plan get their own context back
  // unchanged.
  if (task.task !== "episode" || !file.show || file.show.plan.length > 0) return context;
  const measured = measuredShow(file.show, characters);
  return { ...context, file: { ...file, show: measured.show }, characters: measured.characters };
}

/** The show and its cast, with every text as long as it may land. */
function measuredShow(
  show: Show,
  characters: readonly Character[],
): { show: Show; characters: Character[] } {
  const { beats, plants, cast, places } = planMeasures(show);
  const inScenes = FORMATS[show.format].plan === "scenes";
  // A scene's seconds are a number, so they are set apart from the texts that the budgets fill.
  const beat = inScenes ? { ...filled(SCENE), seconds: SECONDS_MAX } : filled(SEASON_BEAT);
  // These two budgets belong to one plant, so they leave the design and are repeated for each
  // plant below.
  const { plant, payoff, ...design } = filled(FILM);
  // Filler overwrites the show's own texts of the same name, while its places and characters stay
  // and the new ones are added after them.
  return {
    show: {
      ...show,
      ...filled(SHOW),
      plan: times(beats, (i): PlanBeat => ({ n: i + 1, ...beat })),
      places: [
        ...show.places,
        ...times(places, () => ({ id: fillerId("place"), ...filled(PLACE) })),
      ],
      ...(inScenes && { film: { ...design, plants: times(plants, () => ({ plant, payoff })) } }),
    },
    characters: [...characters, ...times(cast, fillerCharacter)],
  };
}

const fillerCharacter = (): Character => ({
  id: fillerId("char"),
  ...filled(CHARACTER),
  images: [],
  status: "approved",
  by: "agent",
  tags: [],
  createdAt: "",
  updatedAt: "",
});

const times = <T>(count: number, make: (i: number) => T): T[] =>
  Array.from({ length: count }, (_, i) => make(i));

/**
 * Each filler of a kind has the same id, so these ids cannot tell two of them apart.
 */
const fillerId = (prefix: string): string => `${prefix}_${"x".repeat(16)}`;

/**
 * Plain ASCII keeps characters and bytes equal. For 7 bytes, two words make ten characters, cut to
 * "word wo"; 0 gives an empty text.
 */
const fillerText = (bytes: number): string => "word ".repeat(Math.ceil(bytes / 5)).slice(0, bytes);

/** A text for each budget, of as many bytes. */
const filled = <Member extends string>(budgets: Readonly<Record<Member, number>>) =>
  Object.fromEntries(
    Object.entries<number>(budgets).map(([member, bytes]) => [member, fillerText(bytes)]),
  ) as Record<Member, string>;

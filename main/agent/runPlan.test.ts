/*
 * Tests how a task becomes a run plan: which model and crew it takes, which earlier material its
 * messages carry, and what it may cost at most. Further tests cover the words for a writer that
 * can't run the task, and the facts that a draft keeps. Most open a desk on a series folder;
 * `draftFacts` needs only the folder's state.
 */
import { expect, test } from "vitest";
import { releasedCopy, writingBasis } from "../../shared/crews/copies.ts";
import { FORMAT_CREWS } from "../../shared/crews/crews.ts";
import type { Production } from "../../shared/records.ts";
import { series } from "../store/commands/commands.fixture.ts";
import type { WriterBlock } from "./routing.ts";
import { agentPlan, draftFacts, writerRefusal } from "./runPlan.ts";
import { openWritersDesk } from "./writer.fixture.ts";

const EPISODE = { task: "episode", n: 1 } as const;

test("an episode is written by its own crew, at a price that holds for all that may be billed", async () => {
  const folder = series();
  const [episode] = folder.productions() as [Production];
  const crew = releasedCopy(FORMAT_CREWS.series[1] ?? FORMAT_CREWS.series[0], "series");
  const writer = "openrouter:google/gemini-4-argon";
  // Only this episode's crew names the model, so finding it in the plan shows that the episode's
  // own crew was used.
  const own = { ...crew, models: { ...crew.models, text: writer } };
  folder.put("productions/prod_one.json", { ...episode, crew: own });
  const { desk } = await openWritersDesk(folder);

  // Until the model's price is read, the plan still names its writer, but `price` and `worst` stay
  // null.
  const unpriced = agentPlan(desk, { task: EPISODE });
  expect(unpriced).toMatchObject({ key: writer, price: null, worst: null });

  await desk.catalog().readPrices([writer]);
  const plan = agentPlan(desk, { task: EPISODE });
  const { file, productions } = plan.state;
  expect(plan).toMatchObject({
    target: { provider: "openrouter", model: "google/gemini-4-argon" },
    chosen: writer,
    crew: own,
    basis: writingBasis(file.show, productions, EPISODE),
  });
  const { price, tokens, worst } = plan;
  // `worst` must cover the prompt's upper token bound at the input price plus the longest answer
  // at the output price. A missing input price turns the sum into NaN, which fails the comparison.
  expect(worst).toBeGreaterThanOrEqual(
    tokens * (price?.priceIn ?? Number.NaN) + plan.plan.maxTokens * (price?.priceOut ?? 0),
  );
});

test("only a price expects more of a show than it holds", async () => {
  const { desk } = await openWritersDesk(series({ plan: [] }));
  const run = agentPlan(desk, { task: EPISODE });
  const price = agentPlan(desk, { task: EPISODE }, true);
  expect(price.tokens).toBeGreaterThan(2 * run.tokens);
  // Messages and token count may differ while quoting; with both blanked, all else must match the
  // run's plan.
  expect({ ...price, plan: 0, tokens: 0 }).toEqual({ ...run, plan: 0, tokens: 0 });
});

test("an episode goes on from the one before, and nothing is asked about one that is gone", async () => {
  const { desk } = await openWritersDesk();
  const requestOf = (n: number) =>
    JSON.stringify(agentPlan(desk, { task: { task: "episode", n } }).plan.messages);
  // Episode 2 is given the production of episode 1. For episode 3 there is no episode 2 to find,
  // which is no error, whereas an unknown production id throws.
  expect(requestOf(2)).toContain("What shot_a shows");
  expect(requestOf(3)).not.toContain("What shot_a shows");
  const gone = { task: "recap", productionId: "prod_gone" } as const;
  expect(() => agentPlan(desk, { task: gone })).toThrow("Unknown production.");
  expect(() => agentPlan({ ...desk, store: () => undefined }, { task: gone })).toThrow(
    "Open a Mivo folder first.",
  );
});

// A window that is known gets both numbers, an unread one its own sentence. `ollama:small` has no
// label to show, so the part after the colon stands in. A provider that belongs to the system
// can't be connected by the creator, so its words differ too.
test.each<[WriterBlock, string]>([
  [
    { code: "window", model: "openrouter:anthropic/claude-sonnet-5.5", window: 8192, need: 20_500 },
    "This task does not fit Claude Sonnet 5.5: it needs about 20,500 tokens, and its window holds 8,192.",
  ],
  [{ code: "window", model: "ollama:small", need: 900 }, "Mivo can’t read how much small holds"],
  [{ code: "connect", provider: "apple", model: "apple:on-device" }, "Apple Intelligence cannot"],
  [
    { code: "connect", provider: "openai", model: "openai:some-model" },
    "some-model needs OpenAI, which is not connected",
  ],
])("a writer that can't run the task is refused in words: %o", async (blocked, words) => {
  const { desk } = await openWritersDesk();
  expect(writerRefusal(desk, blocked)).toContain(words);
});

test("a draft keeps what was asked for, and the names and shots that the writer read", () => {
  const folder = series();
  const productions = folder.productions();
  const state = { file: folder.file(), characters: folder.characters(), productions };
  const names = { char_mara: "Mara Voss", char_tom: "Tom Reed", place_quay: "The Quay" };
  const rewrite = { task: "rewrite", productionId: "prod_one", note: "Let her win." } as const;
  expect(draftFacts({ task: "show" }, state)).toEqual({ asked: "A harbour at night" });
  const read = productions[0]?.sequences[0]?.shots ?? [];
  const facts = { asked: "Let her win.", known: { names } };
  // `read` holds one list of shots per sequence, hence the extra brackets.
  expect(draftFacts(rewrite, state)).toEqual({ ...facts, read: [read] });
  const shotId = "shot_b";
  // With a `shotId`, each sequence's list is filtered down to that shot.
  const one = { shotId, read: [read.filter(({ id }) => id === shotId)] };
  expect(draftFacts({ ...rewrite, shotId }, state)).toEqual({ ...facts, ...one });
  // An episode passes its number to `knownNames`, which adds the title; a rewrite passes none and
  // gets the names alone.
  expect(draftFacts(EPISODE, state)).toEqual({ episode: 1, known: { names, title: "The Bell" } });
  expect(draftFacts({ task: "originality" }, state)).toEqual({});
});

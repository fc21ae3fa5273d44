/*
 * Tests the watch and originality checks on a desk from the writer fixture, with the preparing of
 * pictures replaced by stubs. `checksOn` wires the real presses and checks to that desk, and a
 * test can override either stub to make preparation fail or to act in the middle of it. A run
 * needs the price from a quote, so most tests quote first and pass that amount on. `mock.work`
 * then shows what was sent.
 */
import { expect, test } from "vitest";
import { WATCH_MODEL } from "../../shared/crews/crews.ts";
import { originalityOf } from "../../shared/writer/originality.ts";
import { requireStore } from "../agent/runPlan.ts";
import { openWritersDesk, type WritersDesk } from "../agent/writer.fixture.ts";
import { createWriter } from "../agent/writer.ts";
import { type CheckMaker, createChecks } from "./checks.ts";
import { createPresses } from "./presses.ts";

const image = { type: "image", mediaType: "image/jpeg", data: "anBn" } as const;
const design = { key: "look", kind: "look", name: "", image } as const;

/** The checks on a desk whose pictures are all alike. */
function checksOn({ desk, store }: WritersDesk, maker: Partial<CheckMaker> = {}) {
  const { forShows } = createWriter(desk);
  const { hold, unhold } = desk.locks;
  const deps = {
    ...forShows,
    hold,
    unhold,
    applier: desk.applier,
    // Looked up on each call, so a check sees the desk as it is by then, also after a test has
    // changed it.
    store: () => requireStore(desk),
    connected: () => desk.connections.access("openrouter") !== null,
  };
  const { file, characters, productions } = store.state();
  // Taken when the checks are made, so the stub has one frame set for each shot that the first
  // production holds at that moment.
  const shots = productions[0]?.sequences.flatMap((sequence) => sequence.shots) ?? [];
  return createChecks(deps, createPresses(deps), {
    prepareWatch: async () => ({
      task: "watch",
      sources: [],
      frames: {
        references: [],
        shots: shots.map(({ id: shotId }, i) => ({
          shotId,
          n: i + 1,
          of: "0",
          route: "still",
          description: "",
          cast: [],
          onScreen: false,
          frames: [image],
        })),
      },
    }),
    // `of` is worked out from the show as it stands when preparation is called. It is empty for a
    // folder without a show.
    prepareOriginality: async () => ({
      task: "originality",
      sources: [],
      images: [design],
      of: (file.show && originalityOf(file.show, characters)) ?? "",
    }),
    ...maker,
  });
}

// Covers two ways to have no price: preparation that throws, whose own message becomes `why`, and
// a model that has gone from the catalogue.
test("a check without a price tells why", async () => {
  const writers = await openWritersDesk();
  const { quoteOriginality } = checksOn(writers, {
    prepareOriginality: () => Promise.reject(new Error("A picture is gone.")),
  });
  expect(await quoteOriginality()).toMatchObject({ usd: null, why: "A picture is gone." });

  const lists = writers.desk.catalog();
  const now = lists.get();
  const text = now.text.filter(({ key }) => key !== WATCH_MODEL);
  // Only the copy of the desk gets the shortened list. The spread keeps the other members of the
  // catalogue as they were.
  const catalog = () => ({ ...lists, get: () => ({ ...now, text }) });
  const unlisted = checksOn({ ...writers, desk: { ...writers.desk, catalog } });
  expect(await unlisted.quoteOriginality()).toMatchObject({
    usd: null,
    why: expect.stringContaining("isn’t offered at the moment"),
  });
});

test("an episode is watched and the designs are checked, each at the price shown", async () => {
  const writers = await openWritersDesk();
  const { mock, store } = writers;
  const { quoteWatch, watchEpisode, quoteOriginality, checkOriginality } = checksOn(writers);

  const watch = await quoteWatch("prod_one");
  expect(watch).toMatchObject({ usd: expect.any(Number), modelLabel: "Gemini 4 Argon" });
  // Pressed twice before the first is done. Both get the same result, and the count at the end
  // shows that they shared one run: two pieces of work in all, one for this watch and one for the
  // originality check.
  const [seen, again] = await Promise.all([
    watchEpisode("prod_one", watch.usd ?? 0),
    watchEpisode("prod_one", watch.usd ?? 0),
  ]);
  expect(seen).toMatchObject({ ok: true });
  expect(again).toEqual(seen);
  expect(store.production("prod_one")?.watch?.shots).toHaveLength(3);

  // Quoted after the watch has landed, and the amount is handed on as the price the creator saw.
  const { usd } = await quoteOriginality();
  expect(await checkOriginality(usd ?? 0)).toMatchObject({ ok: true });
  expect(store.file().show?.originality?.findings).toEqual([]);
  expect(mock.work).toHaveLength(2);
});

// Each row gives the expected code, words from the message, what happens before the press, and the
// price shown. The middle row changes nothing on the desk: a shown price of 0 is below what the
// check costs, and that alone refuses it. The other rows show 1, so that their own cause is what
// stops them.
test.each<[string, string, (writers: WritersDesk) => unknown, number]>([
  ["connect", "Connect OpenRouter", ({ desk }) => desk.vault.remove("openrouter"), 1],
  ["refused", "now costs up to $", () => {}, 0],
  ["refused", "Another Mivo", ({ desk, store }) => desk.locks.release(store.root), 1],
])("a check that is %s sends nothing: %s", async (code, words, since, usd) => {
  const writers = await openWritersDesk();
  const { watchEpisode } = checksOn(writers);
  await since(writers);
  const message = expect.stringContaining(words);
  expect(await watchEpisode("prod_one", usd)).toEqual({ ok: false, code, message });
  // The journal must be empty as well as the work, so a refused check leaves no entry behind.
  expect([writers.mock.work, writers.store.journal()]).toEqual([[], []]);
});

test("a check whose show was left while it got ready says so, and sends nothing", async () => {
  const writers = await openWritersDesk();
  const { quoteOriginality, checkOriginality } = checksOn(writers, {
    async prepareOriginality(_, isRun) {
      // The quote prepares with `isRun` false and goes through undisturbed. The folder is left
      // only during the run's preparation, after the press has already been accepted.
      if (isRun) writers.folder.leave();
      return { task: "originality", sources: [], images: [design], of: "" };
    },
  });
  const { usd } = await quoteOriginality();
  const message = expect.stringContaining("another folder");
  expect(await checkOriginality(usd ?? 0)).toEqual({ ok: false, code: "refused", message });
  expect(writers.mock.work).toEqual([]);
});

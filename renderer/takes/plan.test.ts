import { expect, test } from "vitest";
import type { Character, Shot, Take, TakeLinks } from "../../shared/records.ts";
import { itemPrices, type WorkItem, workPlan } from "./plan.ts";
import { requestUsd } from "./prices.ts";
import { withChangeNote } from "./requests/notes.ts";
import { catalog, character, context, landed, production, shot } from "./takes.fixture.ts";

const line = { characterId: "char_ines", text: "Twelve." };
const clipFrom = (...references: Take["references"]): Take =>
  landed("gen_clip", { kind: "video", references, links: { role: "clip" } });
const first = { path: "media/lab/gen_picture", role: "first_frame" } as const;
const last = { path: "media/lab/gen_end", role: "last_frame" } as const;

const made = [landed("gen_picture"), landed("gen_read", { kind: "voice" }), landed("gen_end")];
const planOf = (members: Partial<Shot>, takes: readonly Take[] = made) =>
  workPlan(context(), production([shot("shot_1", members)]), takes);

const word = ({ done, outOfDate, running }: WorkItem): string =>
  [done && "done", outOfDate && "out of date", running && "running"].filter(Boolean).join(", ");

test("a plan lists every take in the order in which it is made", () => {
  const plan = planOf({ line });
  const keys = [plan.prep, plan.board, plan.reads, plan.film, plan.music ?? []].flat();
  expect(keys.map((item) => `${item.key} ${word(item)}`.trim())).toEqual([
    "look done",
    "portrait:char_ines done",
    "body:char_ines done",
    "portrait:char_tomas done",
    "body:char_tomas done",
    "place:place_1 done",
    "picture:shot_1",
    "read:shot_1",
    "clip:shot_1",
    "music",
  ]);
  const { prep, ...others } = workPlan(context(), undefined, []);
  expect(prep).toHaveLength(6);
  expect(others).toEqual({ board: [], reads: [], film: [] });
});

test.each<[string, Partial<Character>]>([
  ["who left the show", { status: "retired" }],
  ["who is only heard", { look: " " }],
])("nobody %s is drawn, unless a shot shows them", (_, members) => {
  const gone = character("char_gone", "Gone", { ...members, images: [] });
  const prepWith = (characters: string[]) =>
    workPlan(
      { ...context(), characters: [gone] },
      production([shot("shot_1", { characters })]),
      [],
    ).prep.map(({ key }) => key);
  expect(prepWith([])).toEqual(["look", "place:place_1"]);
  expect(prepWith(["char_gone"])).toContain("portrait:char_gone");
});

test("somebody whose record is gone keeps nothing from being drawn and filmed", () => {
  const plan = planOf({ characters: ["char_gone", "char_ines"], place: "place_gone" });
  expect(plan.board[0]?.request.prompt).toContain("Characters: Ines — ");
  expect(plan.film).toHaveLength(1);
});

const drawn = { line, picture: "gen_picture" };
const pictureOf = planOf(drawn).board[0]?.request.madeOf ?? "";
const own = landed("gen_own", { origin: "own" });

test.each<[string, Partial<Shot>, board: string, takes?: Take[]]>([
  ["as it was drawn", { ...drawn, pictureOf }, "done"],
  ["with other words", { ...drawn, pictureOf, description: "New" }, "done, out of date"],
  ["with a picture of the creator's own", { picture: "gen_own" }, "done", [own]],
])("a shot %s has its picture %s", (_, members, board, takes) => {
  expect(planOf(members, takes).board.map(word)).toEqual([board]);
});

test("a read is out of date once its line or its voice is another", () => {
  const read = { line, read: "gen_read" };
  const readOf = planOf(read).reads[0]?.request.madeOf ?? "";
  const readsOf = (members: Partial<Shot>) => planOf({ ...read, ...members }).reads.map(word);
  expect(readsOf({ readOf })).toEqual(["done"]);
  expect(readsOf({ readOf, line: { ...line, text: "Eleven." } })).toEqual(["done, out of date"]);
});

test.each<[string, Partial<Shot>, Take, film: string]>([
  ["from the shot's picture", {}, clipFrom(first), "done"],
  ["from an earlier picture", { picture: "gen_end" }, clipFrom(first), "done, out of date"],
  [
    "to an earlier read",
    { read: "gen_read" },
    clipFrom(first, { path: "media/lab/gen_before", role: "audio" }),
    "done, out of date",
  ],
  ["before it had a last frame", { lastPicture: "gen_end" }, clipFrom(first), "done, out of date"],
  [
    "to its last frame, which the model chosen since doesn't take",
    { lastPicture: "gen_end", model: "x:plain" },
    clipFrom(first, last),
    "done",
  ],
  [
    "to an earlier last frame",
    { lastPicture: "gen_read" },
    clipFrom(first, last),
    "done, out of date",
  ],
  ["to a last frame that was removed", {}, clipFrom(first, last), "done, out of date"],
  ["for a shot that is a still now", { still: true, picture: "gen_end" }, clipFrom(first), "done"],
])("a clip that was filmed %s", (_, members, clip, film) => {
  const filmed = { picture: "gen_picture", selectedTake: "gen_clip", ...members };
  expect(planOf(filmed, [...made, clip]).film.map(word)).toEqual([film]);
});

const readAt = (id: string, createdAt: string): Take =>
  landed(id, {
    kind: "voice",
    createdAt,
    links: { role: "read", productionId: "prod_1", shotId: "shot_1" },
  });

test.each<[string, sec: number, film: string, Partial<Shot>?, earlier?: Take[]]>([
  ["goes on after its clip", 6.6, "done, out of date"],
  ["ends with it, all but", 5.4, "done"],
  ["is given its seconds", 6.6, "done", { durationSec: 6.5 }],
  ["goes on under the next shot", 6.6, "done", { edit: { lineUnderNext: true } }],
  ["would outlast any clip", 6.6, "done", { model: "openrouter:minimax/hailuo-3:short" }],
  ["is said by the clip itself", 6.6, "done", { lips: true }],
  ["was never read before", 6.6, "done", {}, []],
  ["was filmed like that", 6.6, "done", { read: "gen_before" }],
])("a line that was read again since it was filmed and %s", (_, sec, film, members, earlier) => {
  const clip = landed("gen_clip", {
    kind: "video",
    createdAt: "2026-01-02",
    references: [first],
    params: { audio: true },
  });
  const before = earlier ?? [readAt("gen_before", "2026-01-01")];
  const spoken = shot("shot_1", {
    line,
    picture: "gen_picture",
    selectedTake: "gen_clip",
    read: "gen_again",
    ...members,
  });
  const short = catalog.video.map((one) => ({ ...one, key: `${one.key}:short`, durations: [5] }));
  const from = { ...context(), catalog: { ...catalog, video: [...catalog.video, ...short] } };
  const takes = [landed("gen_picture"), clip, readAt("gen_again", "2026-01-03"), ...before];
  const lengths = {
    "media/lab/gen_clip": 5,
    "media/lab/gen_again": sec,
    "media/lab/gen_before": sec,
  };
  expect(workPlan(from, production([spoken]), takes, lengths).film.map(word)).toEqual([film]);
});

test.each<[TakeLinks, running: string[]]>([
  [{ role: "lips", productionId: "prod_1", shotId: "shot_1" }, ["clip:shot_1"]],
  [{ role: "revoice", productionId: "prod_1", shotId: "shot_1" }, ["clip:shot_1"]],
  [{ role: "read", productionId: "prod_1", shotId: "shot_1" }, ["read:shot_1"]],
  [{ role: "read", productionId: "prod_2", shotId: "shot_1" }, []],
  [{ role: "body", characterId: "char_ines" }, ["body:char_ines"]],
  [{ role: "look" }, ["look"]],
  [{ role: "music", productionId: "prod_1" }, ["music"]],
])("a take on its way with %j is that of %j", (links, running) => {
  const { prep, board, reads, film, music } = planOf({ line }, [
    landed("gen_1", { status: "running", links }),
  ]);
  const items = [...prep, ...board, ...reads, ...film, ...(music ? [music] : [])];
  expect(items.filter((item) => item.running).map(({ key }) => key)).toEqual(running);
});

test.each<[string, Partial<Shot>, sec: number]>([
  ["with a line that was read", { line }, 8],
  ["whose line was read and is nobody's now", { line: { text: line.text } }, 5],
  ["whose line was read and emptied", { line: { ...line, text: " " } }, 5],
  ["whose line was read and removed", {}, 5],
])("a shot %s is filmed as long as it has to be", (_, members, sec) => {
  const links = { role: "read", characterId: line.characterId } as const;
  const read = landed("gen_read", { kind: "voice", links });
  const spoken = production([shot("shot_1", { read: "gen_read", ...members })]);
  const plan = workPlan(context(), spoken, [read], { "media/lab/gen_read": 7.2 });
  expect(plan.film[0]?.request.params.durationSec).toBe(sec);
});

test("changing a picture has a price of its own, and nothing has one without a catalog", () => {
  const image = context().catalog.image.map((model) => ({
    ...model,
    pricing: { kind: "image", perImage: 0.05, perInput: 0.01 } as const,
  }));
  const catalog = { ...context().catalog, image };
  const [item] = planOf({}).board;
  expect(itemPrices({ catalog }, item, "media/shown.png")).toEqual({ usd: 0.06, changeUsd: 0.07 });
  expect(itemPrices({}, item, undefined)).toEqual({ usd: null, changeUsd: null });
});

test("the price of a change holds for the longest note", () => {
  const pricing = { kind: "image", perOutputToken: 1e-6, perTextToken: 1e-4 } as const;
  const image = context().catalog.image.map((model) => ({ ...model, pricing }));
  const catalog = { ...context().catalog, image };
  const [item] = planOf({ description: "A gull lands on the rail. ".repeat(100) }).board;
  if (!item) throw new Error("no picture to draw");
  const changed = withChangeNote({ catalog }, item.request, "Wider. ".repeat(60), "media/a.png");
  const { changeUsd } = itemPrices({ catalog }, item, "media/a.png");
  expect(changeUsd).toBeGreaterThanOrEqual(requestUsd(changed, catalog) ?? Number.NaN);
});

import { expect, test } from "vitest";
import type { Shot, Take } from "../../../shared/records.ts";
import { pictureFingerprint } from "../../../shared/shots/freshness.ts";
import { catalog, ines, landed, show } from "../../takes/takes.fixture.ts";
import { dataNow, episodeView, ID, openEpisode, shot } from "../state/episode.fixture.ts";
import { filmHead } from "./filmHead.ts";
import { filmFacts } from "./filmState.ts";

const at = (n: number, role: "picture" | "clip") => ({
  links: { productionId: ID, shotId: `shot_${n}`, role },
});
const drawn = (n: number, members: Partial<Shot> = {}) => {
  const as = shot(`shot_${n}`, { picture: `gen_picture${n}`, ...members });
  return { ...as, pictureOf: pictureFingerprint(as, show(), [ines]) };
};
const pictures = [1, 2, 3].map((n) => landed(`gen_picture${n}`, at(n, "picture")));
const clip = (n: number, members: Partial<Take> = {}) =>
  landed(`gen_clip${n}`, {
    kind: "video",
    ...at(n, "clip"),
    references: [{ path: `media/lab/gen_picture${n}`, role: "first_frame" }],
    ...members,
  });

const line = { characterId: "char_ines", text: "Who rang?" };
const synced = { line, lips: true, model: "openrouter:alibaba/wan-3.0" };
/** Changed since it was read. A clip of the show's own model speaks it itself. */
const reworded = { line, lips: true, read: "gen_read" };
const laidOver = { line, read: "gen_read" };
const read = landed("gen_read", { kind: "voice", ...at(3, "picture"), prompt: "Who is there?" });
const earlier = (n: number) =>
  clip(n, { references: [{ path: "media/old.jpg", role: "first_frame" }] });

/** Under the episode's ceiling. */
const roomFor = (leftUsd: number) => ({ over: (usd: number | null) => (usd ?? 0) > leftUsd });

function headOf(
  shots: Shot[],
  clips: Take[] = [],
  {
    over = () => false,
    heldReason = () => undefined,
  }: Partial<Parameters<typeof filmHead>[1]> = {},
) {
  openEpisode(episodeView(shots, { generations: [...clips, ...pictures] }));
  const data = dataNow();
  const takes = data.state.generations;
  const around = { work: data.work, catalog, takes, over, heldReason };
  const { next, batch, outOfDate, advice } = filmHead(filmFacts(data), around);
  return {
    next: next.do,
    sends: batch.items.map(({ key }) => key.slice(-1)).join(""),
    again: outOfDate.items.map(({ key }) => key.slice(-1)).join(""),
    isOver: batch.isOver,
    says: advice && ("n" in advice || "count" in advice ? Object.values(advice) : [advice.say]),
  };
}

test("one shot is filmed first, one in which somebody speaks, and after it the rest", () => {
  const shots = [drawn(1), drawn(2, { line }), drawn(3)];
  expect(headOf(shots)).toMatchObject({ next: "first", sends: "2", says: ["firstNote", 2] });
  const still = drawn(3, { still: true });
  expect(headOf([drawn(1), still])).toMatchObject({ next: "first", sends: "1" });
  const failed = clip(2, { status: "failed" });
  expect(headOf(shots, [failed])).toMatchObject({ next: "rest", sends: "123", says: undefined });
  const running = clip(2, { status: "running" });
  expect(headOf(shots, [running])).toMatchObject({ next: "rest", sends: "13" });
});

test("a shot without a picture or the read that moves its mouth is held back, and said to be", () => {
  const filmed = drawn(1, { selectedTake: "gen_clip1" });
  expect(headOf([filmed, drawn(2), shot("shot_3")], [clip(1)])).toMatchObject({
    next: "rest",
    sends: "2",
    says: ["unpictured", 1],
  });
  expect(headOf([filmed, drawn(2), drawn(3, synced)], [clip(1)])).toMatchObject({
    next: "rest",
    sends: "2",
    says: ["unvoiced", 1],
  });
  expect(headOf([filmed, drawn(3, synced)], [clip(1)])).toMatchObject({
    next: "board",
    sends: "",
    says: ["unvoiced", 1],
  });
  expect(headOf([filmed, drawn(2), drawn(3, reworded)], [clip(1), read])).toMatchObject({
    next: "rest",
    sends: "2",
    says: ["unvoiced", 1],
  });
  const held = drawn(3, { ...synced, still: true });
  expect(headOf([filmed, held], [clip(1)])).toMatchObject({ next: "cut", says: undefined });
  expect(headOf([filmed, shot("shot_3")], [clip(1)]).says).toEqual(["boardFirst"]);
  expect(headOf([shot("shot_1")])).toMatchObject({ next: "board", sends: "", says: undefined });
  expect(headOf([filmed, drawn(2)], [earlier(1)]).again).toBe("1");
  const said = drawn(1, { ...reworded, selectedTake: "gen_clip1" });
  expect(headOf([said, drawn(2)], [earlier(1), read]).again).toBe("");
  const { picture: _, ...bare } = filmed;
  expect(headOf([bare, drawn(2)], [earlier(1)]).again).toBe("");
});

test("a line that is laid over its shot is to be voiced again only where the shot is still to be filmed", () => {
  const shots = [drawn(1, { selectedTake: "gen_clip1" }), drawn(2, laidOver)];
  const unvoiced = { next: "board", sends: "", says: ["unvoiced", 1] };
  expect(headOf(shots, [clip(1), read])).toMatchObject(unvoiced);
  const filmed = drawn(1, { ...laidOver, selectedTake: "gen_clip1" });
  expect(headOf([filmed], [clip(1), read])).toMatchObject({ next: "cut", says: undefined });
  expect(headOf([filmed], [earlier(1), read])).toMatchObject({ again: "", says: ["unvoiced", 1] });
});

test("what would be filmed from a picture that is out of date is said first, and forbids nothing", () => {
  const restyled = (n: number, members: Partial<Shot> = {}) => ({
    ...drawn(n, members),
    pictureOf: "v2:before",
  });
  expect(headOf([restyled(1), restyled(2), drawn(3)])).toMatchObject({
    next: "first",
    sends: "1",
    says: ["redrawFirst", 2],
  });
  const filmed = restyled(1, { selectedTake: "gen_clip1" });
  expect(headOf([filmed], [clip(1)])).toMatchObject({ next: "cut", says: undefined });
  expect(headOf([filmed, shot("shot_2")], [earlier(1)])).toMatchObject({
    again: "1",
    says: ["redrawFirst", 1],
  });
  const held = restyled(2, { still: true });
  const own = landed("gen_picture3", { ...at(3, "picture"), origin: "own" });
  expect(headOf([drawn(1), held, restyled(3)], [own]).says).toEqual(["firstNote", 1]);
});

test("what keeps a clip from being paid is told before anything else", () => {
  const held = { code: "connect", provider: "byteplus", account: "BytePlus" } as const;
  const shots = [drawn(1), drawn(2)];
  expect(headOf(shots, [], { heldReason: () => held }).says).toEqual(["held"]);
  const gone = "openrouter:maker/gone-1";
  expect(headOf([drawn(1), drawn(2, { model: gone })]).says).toEqual(["gone", gone, 2]);
  const near = roomFor(0.1);
  expect(headOf(shots, [], near)).toMatchObject({ isOver: true, says: ["overCeiling"] });
  expect(headOf([drawn(1), drawn(2, { model: gone })], [], near).says).toEqual(["overCeiling"]);
  const filmed = [1, 2].map((n) => drawn(n, { selectedTake: `gen_clip${n}` }));
  const clips = [clip(1), clip(2)];
  expect(headOf(filmed, clips, near)).toMatchObject({ next: "cut", says: ["overCeiling"] });
  const oneFits = roomFor(0.6);
  expect(headOf(filmed, clips, oneFits)).toMatchObject({ says: undefined });
  expect(headOf(filmed, [earlier(1), earlier(2)], oneFits)).toMatchObject({
    again: "12",
    says: ["overCeiling"],
  });
});

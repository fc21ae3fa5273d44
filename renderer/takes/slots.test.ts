/*
 * Checks which slots an episode has, which takes belong to each, and what a slot holds and shows.
 * The cases build records from the fixture, override whole fields, and pass them to the slot
 * functions. Takes reach a slot through their links, while the choice is read from the show,
 * character, shot or production. Sorted takes are cached by the identity of their array, so a
 * changed list has to be a new array.
 */
import { expect, test } from "vitest";
import type { TakeLinks } from "../../shared/records.ts";
import {
  episodeSlots,
  holdsTake,
  pickIntentFor,
  type SlotRecords,
  slotChoice,
  slotKeyOf,
  slotView,
  type TakeSlot,
  takesOfSlot,
} from "./slots.ts";
import { character, ines, landed, production, shot, show } from "./takes.fixture.ts";

const inShot = { productionId: "prod_1", shotId: "shot_1" };
const records = (members: Partial<SlotRecords> = {}): SlotRecords => ({
  file: { show: show() },
  characters: [ines],
  productions: [production([shot("shot_1", { characters: ["char_ines"] })])],
  generations: [],
  ...members,
});

/**
 * A re-voicing shares the slot of the read, and a lip-synced take that of the clip. Ids count as
 * well as roles: another character, shot or production finds no slot here. A last frame or a take
 * without a role belongs to none.
 */
const LINKS: [TakeLinks, slot: TakeSlot["kind"] | undefined][] = [
  [{ role: "look" }, "look"],
  [{ role: "portrait", characterId: "char_ines" }, "portrait"],
  [{ role: "body", characterId: "char_ines" }, "body"],
  [{ role: "body", characterId: "char_other" }, undefined],
  [{ role: "place", placeId: "place_1" }, "place"],
  [{ role: "picture", ...inShot }, "picture"],
  [{ role: "picture", ...inShot, shotId: "shot_2" }, undefined],
  [{ role: "read", ...inShot }, "read"],
  [{ role: "revoice", ...inShot }, "read"],
  [{ role: "clip", ...inShot }, "clip"],
  [{ role: "lips", ...inShot }, "clip"],
  [{ role: "clip", ...inShot, productionId: "prod_2" }, undefined],
  [{ role: "last", ...inShot }, undefined],
  [{ role: "music", productionId: "prod_1" }, "music"],
  [inShot, undefined],
];

test.each(LINKS)("a take linked by %j belongs to the slot %s", (links, kind) => {
  const slots = episodeSlots(records(), "prod_1");
  const fitting = slots.filter(
    (slot) => takesOfSlot(slot, [landed("gen_1", { links })]).length > 0,
  );
  // Comparing the whole list also proves that no take turns up in two slots.
  expect(fitting.map((slot) => slot.kind)).toEqual(kind ? [kind] : []);
});

test("who left the show has slots only where a shot still shows them", () => {
  const gone = character("char_gone", "Gone", { status: "retired" });
  const keysWith = (characters: string[]) =>
    episodeSlots(
      records({
        characters: [gone],
        productions: [production([shot("shot_1", { characters })])],
      }),
      "prod_1",
    ).map(slotKeyOf);
  expect(keysWith([])).toEqual([
    "look",
    "place:place_1",
    "picture:shot_1",
    "read:shot_1",
    "clip:shot_1",
    "music",
  ]);
  // Behind the look come the cast's slots, so the retired character's two stand at positions 1 and
  // 2.
  expect(keysWith(["char_gone"]).slice(1, 3)).toEqual(["portrait:char_gone", "body:char_gone"]);
});

test("an empty path is no picture, but silence is chosen music", () => {
  const silent = production([], {}, { sound: { music: "" } });
  // The portrait is the first image and the body the second, so an empty first one must not shift
  // the body's.
  const drawn = { ...ines, images: ["", "media/body.png"] };
  const folder = records({ characters: [drawn], productions: [silent] });
  const choiceOf = (slot: TakeSlot) => slotChoice(slot, folder);
  expect(choiceOf({ kind: "portrait", characterId: "char_ines" })).toBeUndefined();
  expect(choiceOf({ kind: "body", characterId: "char_ines" })).toBe("media/body.png");
  expect(choiceOf({ kind: "music", productionId: "prod_1" })).toBe("");
});

test("a slot shows what it holds, what is on its way and what was lost", () => {
  const slot: TakeSlot = { kind: "clip", ...inShot };
  const clip = (id: string, day: number, members = {}) =>
    landed(id, { links: { role: "clip", ...inShot }, createdAt: `2026-01-0${day}`, ...members });
  // The output is taken away because an uncertain take counts as lost only while it has none.
  const { output: _, ...lost } = clip("gen_lost", 3, { status: "uncertain" });
  // The list is out of order on purpose: the view has to sort by createdAt, which is compared as
  // text.
  const generations = [clip("gen_old", 1), lost, clip("gen_new", 2)];
  const productions = [production([shot("shot_1", { selectedTake: "gen_old" })])];
  const view = slotView({ state: records({ generations, productions }) }, slot);
  expect(view.takes.map(({ id }) => id)).toEqual(["gen_new", "gen_old"]);
  // The choice “gen_old” has no slash, so it is taken as an id and looked up among the finished
  // takes for its path. The newer gen_new does not replace it.
  expect([view.shown, view.lost?.id, view.running]).toEqual([
    "media/lab/gen_old",
    "gen_lost",
    undefined,
  ]);

  // Day 4 makes this the newest take, so gen_lost on day 3 is no longer reported. Pushing onto the
  // old array instead would return the cached sort without it.
  const again = [...generations, clip("gen_again", 4, { status: "running" })];
  const retaken = slotView({ state: records({ generations: again, productions }) }, slot);
  expect([retaken.lost, retaken.running?.id]).toEqual([undefined, "gen_again"]);

  const refused = [...generations, clip("gen_refused", 4, { status: "failed" })];
  const failed = slotView({ state: records({ generations: refused, productions }) }, slot);
  expect([failed.lost, failed.failed?.id]).toEqual([undefined, "gen_refused"]);
});

test("music is chosen and held by its file", () => {
  const slot: TakeSlot = { kind: "music", productionId: "prod_1" };
  const [theme, other] = [landed("gen_theme"), landed("gen_other")] as const;
  if (!theme.output) throw new Error("no file");
  // Music is stored by path, unlike the other slots' intents, which carry the take's id.
  expect(pickIntentFor(slot, { ...theme, output: theme.output })).toEqual({
    type: "editEpisodeSound",
    productionId: "prod_1",
    patch: { music: "media/lab/gen_theme" },
  });
  const folder = records({
    productions: [production([], {}, { sound: { music: "media/lab/gen_theme" } })],
  });
  expect([theme, other].map((take) => holdsTake(slot, folder, take))).toEqual([true, false]);
});

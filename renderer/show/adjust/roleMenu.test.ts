/*
 * Checks how a role's models are grouped, searched and described, running the real `roleModels`
 * over a fixture catalog. Models are compared as lists of keys, so an expectation pins the order
 * as well as the members.
 */
import { expect, test } from "vitest";
import { roleModels } from "../../../shared/crews/roles.ts";
import type { CrewRole } from "../../../shared/records.ts";
import { translate } from "../../app/words.ts";
import { catalog } from "./models.fixture.ts";
import { modelOptionFacts, roleMenu, searched } from "./roleMenu.ts";

const show = { format: "film", resolution: "1080p" } as const;
const models = (role: CrewRole) => roleModels(catalog, role, show, true);
/**
 * Only the openrouter prefix goes, so twins stay distinct: "openrouter:alibaba/wan-3.0" becomes
 * "alibaba/wan-3.0", while a "runware:" key stays whole.
 */
const keys = (listed: readonly { key: string }[]) =>
  listed.map(({ key }) => key.replace(/^openrouter:/, ""));

test("the crew's model comes first, then the tested ones, each with the same model elsewhere", () => {
  const wan = "openrouter:alibaba/wan-3.0";
  const { pick, tested, others } = roleMenu(models("video"), "film", "video", wan);
  expect(keys(pick)).toEqual(["alibaba/wan-3.0"]);
  expect(keys(tested)).toEqual([
    "minimax/hailuo-3",
    "bytedance/seedance-2.5",
    "byteplus:dreamina-seedance-2-5-260628",
    "runware:bytedance:seedance@2.5",
  ]);
  // The rest goes by vendor and then label. Just its beginning is pinned, so models further down
  // may change.
  expect(keys(others).slice(0, 3)).toEqual([
    "alibaba/wan-3.0-prime",
    "aster/video-2",
    "birch/video-2",
  ]);
  // A model left out of the groups, or listed in two of them, would change this sum.
  expect(pick.length + tested.length + others.length).toBe(models("video").length);
});

test("a model stands where its twin is listed, also where that one is not tested", () => {
  // With null for the pick, no group stands on top, and the twins have to come together by sorting
  // alone.
  const { others } = roleMenu(models("video"), "vertical", "wides", null);
  const at = keys(others).indexOf("bytedance/seedance-2.5");
  expect(keys(others).slice(at, at + 3)).toEqual([
    "bytedance/seedance-2.5",
    "byteplus:dreamina-seedance-2-5-260628",
    "runware:bytedance:seedance@2.5",
  ]);
});

test.each([
  [" BYTEDANCE see ", ["bytedance/seedance-2.5"]],
  ["modelark", ["byteplus:dreamina-seedance-2-5-260628"]],
  ["nobody", []],
])("a search for %j goes by vendor, name and account", (text, found) => {
  // Case and outer blanks do not count, and "modelark" is found through the provider's name.
  expect(keys(searched(models("video"), text))).toEqual(found);
});

test.each([
  [
    "image",
    { unitUsd: 0.06, limits: ["references"] },
    "$0.06 a picture · 1 reference: less likeness",
  ],
  [
    "video",
    { unitUsd: 1, limits: ["silent", "scaled", "floor"], floorSec: 8, largest: "720p" },
    "$0.20 / s · silent · 720p at most, scaled up · 8 s at least",
  ],
  ["text", { limits: [] }, ""],
] as const)("of a model for the role %s the facts are told", (role, members, facts) => {
  // The facts are made without these members, so they can stay empty.
  const model = { key: "", label: "", vendor: "", provider: "openrouter" } as const;
  const option = { ...model, ...members, limits: [...members.limits] };
  // Amounts and units may be held together by no-break spaces, which the expected texts write as
  // plain ones.
  const told = modelOptionFacts(translate, option, role, show).replaceAll("\u00a0", " ");
  expect(told).toBe(facts);
});

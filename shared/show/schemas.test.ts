import { expect, test } from "vitest";
import { closed, fits, type Rule } from "../rules.ts";
import { crewAdjustment, crewCopy, restoredRecords, shotPatch, showFields } from "./schemas.ts";

const crew = {
  id: "studio",
  version: 1,
  models: { text: "", image: "m", video: "m", references: "" },
  sound: true,
  rules: [],
};
const show = {
  format: "film",
  title: "",
  logline: "",
  idea: "i".repeat(100_001),
  style: "noir",
  language: "en",
  targetSec: 900,
  plan: [],
  places: [],
  resolution: "720p",
};
const production = {
  id: "prod_1",
  title: "",
  logline: "",
  status: "direction",
  brief: { audience: "", centralPoint: "", format: "film", tone: "", lengthSec: 120, budgetUsd: 2 },
  scripts: [],
  notes: [],
  sequences: [
    {
      id: "seq_1",
      title: "",
      summary: "",
      split: true,
      shots: [
        {
          id: "shot_1",
          description: "",
          prompt: "",
          camera: "",
          durationSec: 2,
          characters: [],
          takes: ["gen_1"],
          status: "review",
          line: { text: "Go" },
        },
      ],
    },
  ],
  cut: "media/cuts/prod_1-cut.mp4",
  createdAt: "",
  updatedAt: "",
};
const character = {
  id: "char_1",
  name: "Ada",
  role: "",
  look: "",
  personality: "",
  images: [""],
  status: "approved",
  by: "agent",
  tags: [],
  assets: { byteplus: ["asset"] },
  createdAt: "",
  updatedAt: "",
};
const adjustment = {
  models: { text: "m", image: "m", references: null, video: "m", lines: null, wides: null },
  sound: true,
  rules: Array(8).fill("r".repeat(2000)),
};
const beats = (count: number) => Array(count).fill({ n: 1, title: "", summary: "" });
const undone = (members: object) => ({ show: { ...show, ...members } });
const edited = (members: object) => ({ edit: members });

test.each<[string, Rule, unknown, boolean]>([
  ["an Undo of a pasted script", restoredRecords, { show }, true],
  ["an Undo to a folder without a show", restoredRecords, { show: null }, true],
  ["an Undo that leaves the show alone", restoredRecords, {}, true],
  ["a member that no show has", restoredRecords, undone({ budgetUsd: 3 }), false],
  ["200 beats", restoredRecords, undone({ plan: beats(200) }), true],
  ["201 beats", restoredRecords, undone({ plan: beats(201) }), false],
  ["a list as film", restoredRecords, undone({ film: [] }), false],
  ["no target", restoredRecords, undone({ targetSec: Number.POSITIVE_INFINITY }), false],
  [
    "a production with members of its own",
    restoredRecords,
    { productions: [{ id: "prod_1", record: production }] },
    true,
  ],
  [
    "a production that lost its scripts",
    restoredRecords,
    { productions: [{ id: "prod_1", record: { ...production, scripts: undefined } }] },
    false,
  ],
  [
    "a character",
    restoredRecords,
    {
      characters: [
        { id: "char_1", record: character },
        { id: "char_2", record: null },
      ],
    },
    true,
  ],
  [
    "portraits at a provider that holds none",
    restoredRecords,
    { characters: [{ id: "char_1", record: { ...character, assets: { runware: [] } } }] },
    false,
  ],

  ["a crew of a newer desk", crewCopy, { ...crew, mood: "calm", starts: { pet: "cat" } }, true],
  ["a crew without a clip model", crewCopy, { ...crew, models: { text: "m", image: "m" } }, false],
  ["a crew that cuts too fast", crewCopy, { ...crew, averageShotSec: 0.4 }, false],

  ["eight long rules", closed(crewAdjustment), adjustment, true],
  ["nine rules", closed(crewAdjustment), { ...adjustment, rules: Array(9).fill("") }, false],
  [
    "a role left out",
    closed(crewAdjustment),
    { ...adjustment, models: { ...adjustment.models, references: undefined } },
    false,
  ],

  ["a line taken away", shotPatch, { line: undefined, model: undefined }, true],
  ["a description taken away", shotPatch, { description: undefined }, false],
  ["a title taken away", showFields, { title: undefined }, false],
  ["a style note taken away", showFields, { styleNote: undefined }, true],
  ["a model", shotPatch, { model: "openrouter:google/veo-3.1" }, true],
  ["a model with a colon and a version", shotPatch, { model: "runware:a:b@2.5" }, true],
  ["a model without an id", shotPatch, { model: "openrouter:" }, false],
  ["a provider in capitals", shotPatch, { model: "OpenRouter:a/b" }, false],
  ["twice the speed", shotPatch, edited({ speed: { rate: 2 } }), true],
  ["four times the speed", shotPatch, edited({ speed: { rate: 4 } }), false],
  ["half a frame", shotPatch, edited({ holdFrames: 2.5 }), false],
  ["more than all of the sound", shotPatch, edited({ ownSound: 1.01 }), false],
])("%s", (_, rule, value, verdict) => {
  expect(fits(rule, value)).toBe(verdict);
});

import { expect, test, vi } from "vitest";
import { CHANNELS } from "../../../shared/bridge.ts";
import { createGate, type GateFacts, judge } from "./gate.ts";
import { createHandlePaid } from "./paid.ts";
import { RUN_AGENT, ruleOf } from "./rules.ts";

const WRITABLE = { sample: false, readOnly: false };
const facts = (given: Partial<GateFacts> = {}, show = true): GateFacts => ({
  folder: () => WRITABLE,
  context: {
    show: () => show,
    modelKind: (key) => (key === "openrouter:filmer" ? "video" : undefined),
  },
  packaged: true,
  ...given,
});

const adjustment = {
  models: { text: "a:b", image: "a:b", references: null, video: "a:b", lines: null, wides: null },
  sound: true,
  rules: [],
};
const crew = { id: "crew_abcdefghij01", rev: 1 };
const note = "01J9ZQ4XH2M8V7K3N5P6R0STWY";
const message = "00000000-0000-4000-8000-000000000000";
const newShow = {
  format: "vertical",
  idea: "",
  style: "noir",
  language: "en",
  targetSec: 60,
};
const picture = (modelKey = "openrouter:a", more = {}) => ({
  kind: "image",
  modelKey,
  prompt: "A pier.",
  presets: {},
  params: {},
  references: [],
  ...more,
});
const envelope = (intent: object) => ({ intent, rev: 0, folder: "prj_1" });
const exportAsk = {
  productionId: "prod_1",
  mp4: true,
  srt: false,
  thumbnail: false,
  editor: false,
  post: true,
};
const draft = { kind: "idea", text: "More piers.", from: "menu", room: "show", details: false };

/** One call that passes and some that don't, for each channel that looks at what it gets. */
const CALLS: [keyof typeof CHANNELS, passes: unknown[], ...refused: unknown[][]][] = [
  ["openProject", [], [4], [null]],
  ["openSample", ["last-boat"], ["last-boat", 1], ["Last-boat"], ["../show"], []],
  ["apply", [envelope({ type: "acceptPlan" })], [envelope({ type: "landShow" })], [undefined]],
  [
    "adjustCrew",
    [
      envelope({ type: "adjustShowCrew", expect: "x", from: 1, clear: [], ...adjustment }),
      { name: "Mine" },
    ],
    [envelope({ type: "acceptPlan" }), { name: "Mine" }],
    [envelope({ type: "adjustShowCrew", expect: "x", from: 1, clear: [], ...adjustment })],
  ],
  [
    "saveCrew",
    [{ expect: "x", from: 1, adjustment, name: "Mine" }],
    [{ expect: "x", from: 1, adjustment, name: "" }],
    [{ expect: "x", from: 0, adjustment, name: "Mine" }],
  ],
  ["keepWords", ["notes", "{}"], ["notes"], [1, "{}"]],
  ["renameOwnCrew", [{ ...crew, name: "Mine" }], [{ ...crew, id: "vertical", name: "Mine" }]],
  ["removeOwnCrew", [{ id: crew.id }], [{ id: "../x" }], [{ id: crew.id, fingerprint: "short" }]],
  ["editOwnCrew", [{ ...crew, adjustment }], [{ ...crew }], [{ ...crew, adjustment, more: 1 }]],
  ["updateOwnCrew", [{ ...crew, version: 2, take: ["text"] }], [{ ...crew, version: 2 }]],
  ["declineOwnCrew", [{ ...crew, version: 2 }], [{ ...crew, version: 0 }]],
  ["exportOwnCrew", [crew], [{ id: crew.id }]],
  ["importOwnCrews", [], ["/etc/passwd"]],
  ["mediaTiming", ["media/a.mp4"], [""], ["a".repeat(1025)]],
  ["reveal", [""], [{ path: "" }], []],
  ["exportWork", [{ what: "kept" }], [{ what: "all" }]],
  ["setKey", ["openrouter", "key"], ["constructor", "key"], ["openrouter", 1]],
  ["removeKey", ["runware"], ["nobody"]],
  ["setLanguage", ["system"], ["de"], [undefined]],
  ["statsChoose", [{ on: true, source: "card" }], [{ on: 1, source: "card" }]],
  ["statsMode", ["auto"], ["never"]],
  ["statsReview", [message, true], [message], ["1", true]],
  ["statsBytes", [message], [message.toUpperCase().replaceAll("0", "A")]],
  ["sendFeedback", [draft], [{ ...draft, text: "" }], [{ ...draft, room: "kitchen" }]],
  ["seenFeedback", [note], [note.toLowerCase()], [`${note.slice(1)}I`]],
  [
    "createShow",
    [newShow],
    [{ ...newShow, targetSec: 901 }],
    [{ ...newShow, crew: "nobody" }],
    [{ ...newShow, style: "constructor" }],
  ],
  ["quoteWrite", [{ what: "show" }, newShow], [{ what: "watch" }]],
  ["write", [{ what: "episode", n: 1 }, 0.2, "basis"], [{ what: "episode", n: 0 }]],
  ["quoteWatch", ["prod_1"], ["../prod_1"]],
  ["watchEpisode", ["prod_1", 0], ["prod_1", -1], ["prod_1", Number.NaN], ["prod_1"]],
  ["checkOriginality", [0.1], []],
  ["renderCut", ["prod_1", "cut"], ["prod_1", "film"]],
  ["renderCurrent", ["prod_1", "board"], ["prod_1"]],
  ["exportEpisode", [exportAsk], [{ ...exportAsk, mp4: "yes" }], [{ ...exportAsk, into: "/" }]],
  [
    "rereadDraft",
    [{ draftId: "run_1", what: "show" }],
    [{ draftId: "run_1", what: "episode" }],
    [{ draftId: "run_1", what: "show", n: 1 }],
  ],
  ["importMusic", ["prod_1"], ["prod_1", 7], ["prod-1"]],
  [
    "ownPicture",
    [{ productionId: "prod_1", shotId: "shot_1", use: "last" }],
    [{ productionId: "prod_1", shotId: "shot_1", use: "first" }],
  ],
  ["measure", [["media/a.mp3"]], ["media/a.mp3"], [Array(5001).fill("a")]],
  [
    "generateMany",
    [[picture("openrouter:a", { links: { role: "picture" } })], [0.1]],
    [[picture()], []],
    [[picture()], [-1]],
    [[], []],
    [[picture("openrouter:filmer")], [0.1]],
    [[picture("openrouter:a", { links: { role: "read" } })], [0.1]],
    [[{ ...picture(), to: "me" }], [0.1]],
    [Array(601).fill(picture()), Array(601).fill(0.1)],
  ],
];

test.each(CALLS)("%s takes what it is meant for and nothing else", (method, passes, ...refused) => {
  const rule = ruleOf(CHANNELS[method]);
  expect(judge(rule, passes, facts())).toBeNull();
  for (const args of refused)
    expect(judge(rule, args, facts()), JSON.stringify(args)).toBe("invalid_payload");
});

test("without a show, a batch compares two or three models on one request", () => {
  const batch = (...requests: object[]) =>
    judge(ruleOf(CHANNELS.generateMany), [requests, requests.map(() => 0.1)], facts({}, false));
  const voice = (key: string) => picture(key, { kind: "voice" });
  expect(batch(picture("a:1"), picture("a:2"))).toBeNull();
  expect(batch(picture("a:1"), picture("a:2"), picture("a:3"))).toBeNull();
  for (const requests of [
    [picture("a:1")],
    [picture("a:1"), picture("a:2"), picture("a:3"), picture("a:4")],
    [picture("a:1"), picture("a:1")],
    [picture("a:1"), picture("a:2", { prompt: "Another pier." })],
    [voice("a:1"), voice("a:2")],
  ]) {
    expect(batch(...requests)).toBe("invalid_payload");
  }
});

test("a sample and another desk's folder are written by nobody", () => {
  const inSample = facts({ folder: () => ({ sample: true, readOnly: true }) });
  const readOnly = facts({ folder: () => ({ sample: false, readOnly: true }) });
  const write = ruleOf(CHANNELS.write);
  const ask = [{ what: "show" }];
  expect(judge(write, ask, inSample)).toBe("sample_read_only");
  expect(judge(write, ask, readOnly)).toBe("folder_in_use");
  expect(judge(ruleOf(CHANNELS.createShow), [newShow], inSample)).toBeNull();
  expect(judge(ruleOf(CHANNELS.exportWork), [{ what: "kept" }], readOnly)).toBeNull();
  expect(judge(ruleOf(CHANNELS.quoteWrite), ask, readOnly)).toBeNull();
  const run = [{ task: "show" }, undefined, 0.2];
  expect(judge(RUN_AGENT, run, facts())).toBeNull();
  expect(judge(RUN_AGENT, run, readOnly)).toBe("folder_in_use");
  expect(judge(RUN_AGENT, [{ task: "ideas" }], facts())).toBe("invalid_payload");
});

test("no handler runs after a refusal, and no channel has two", async () => {
  const listeners = new Map<string, (...args: unknown[]) => unknown>();
  const gate = createGate(facts(), ruleOf, (channel, answer) => listeners.set(channel, answer));
  const answer = vi.fn(() => []);
  gate.handle(CHANNELS.removeKey, answer);
  const call = listeners.get(CHANNELS.removeKey);
  expect(() => call?.("nobody")).toThrow(/^invalid_payload$/);
  expect(answer).not.toHaveBeenCalled();
  expect(call?.("runware")).toEqual([]);
  expect(() => gate.handle(CHANNELS.removeKey, answer)).toThrow("pb:removeKey is registered twice");
});

test("nothing that costs money begins while an update is being installed", async () => {
  const calls = new Map<string, (...args: unknown[]) => unknown>();
  const gate = createGate(facts(), ruleOf, (channel, answer) => calls.set(channel, answer));
  const acceptsPaidWork = vi.fn(() => true);
  const updates = { acceptsPaidWork, state: () => ({ downloaded: "1.2.0" }) };
  const sent = vi.fn(() => ({ slots: [] }));
  createHandlePaid(gate.handle, updates)(CHANNELS.generateMany, sent);
  const press = () => calls.get(CHANNELS.generateMany)?.([picture()], [0.1]);

  expect(press()).toEqual({ slots: [] });
  acceptsPaidWork.mockReturnValue(false);
  expect(press).toThrow("version 1.2.0");
  expect(sent).toHaveBeenCalledTimes(1);
});

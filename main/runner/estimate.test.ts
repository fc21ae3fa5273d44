/*
 * Checks what an estimate says before a take is made: its price, the reason that holds it back,
 * and what would leave the Mac for which provider. Tests open a temporary project, change its
 * records on disk or through the store, and ask again with a request that differs from a plain
 * image take in a few members. The first test fixes the order of the reasons; the later ones cover
 * what models accept, re-voicing, real people and records that do not read.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, onTestFinished, test } from "vitest";
import { declaredModel, mediaModel, seedance, seedream } from "../../shared/catalog/fixtures.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { Character, ReferenceRole, TakeReference } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import type { MediaAdapter } from "../providers/contracts.ts";
import { NOW, series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { generationFile, PROJECT_FILE } from "../store/paths.ts";
import { recordText } from "../store/recordFiles.ts";
import { ProjectStore } from "../store/store.ts";
import { createEstimate, type EstimateDeps } from "./estimate.ts";

/**
 * Takes a recording and a first frame, but no last frame and no loose references. The rows about
 * frames and recordings need such a model beside Seedance, which refuses the recording.
 */
const singer = mediaModel("video", "singer", seedance.pricing, {
  audioIn: true,
  frames: ["first_frame"],
  sizes: ["1280x720"],
  resolutions: ["720p"],
});
const unpriced = mediaModel("image", "unpriced", { kind: "unknown" });
const music = mediaModel("music", "music", { kind: "music", perClip: 0.08 });
const line = declaredModel("elevenlabs:eleven_v3");
const revoicing = declaredModel("elevenlabs:eleven_multilingual_sts_v2");

/**
 * The re-voicing model is in none of these lists, and still gets a price below. Being absent here
 * is thus not enough for "pick_model"; the key "openrouter:gone" is.
 */
const catalog: Catalog = {
  image: [seedream, unpriced],
  video: [seedance, singer],
  voice: [line],
  music: [music],
  text: [],
  fetchedAt: NOW,
};

const byteplus: MediaAdapter = {
  id: "byteplus",
  pollEveryMs: 0,
  refusals: "not-billed",
  portraits: true,
};

const MARA = "media/lab/mara.png";
const MADE = "media/lab/gen_picture.png";

function openFolder(): ProjectStore {
  const root = mkdtempSync(join(tmpdir(), "mivo-estimate-"));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  writeFolder(root, series());
  const store = new ProjectStore(root);
  // Each picture holds its own path as content, so no two files are alike.
  for (const path of [MARA, MADE, "media/own/a.png", "media/own/b.png"]) put(store, path, path);
  return store;
}

/**
 * Writes past the store's own save methods, which lets a test plant a record that does not parse.
 */
function put(store: ProjectStore, path: string, content: string): void {
  mkdirSync(dirname(store.p(path)), { recursive: true });
  writeFileSync(store.p(path), content);
}

const changeMara = (store: ProjectStore, members: Partial<Character>): void => {
  const mara = store.state().characters.find(({ id }) => id === "char_mara");
  if (mara) store.saveCharacter({ ...mara, ...members });
};

/**
 * The defaults let a plain take go: there is a key for every provider and a catalog. What a test
 * passes in deps comes last and replaces them. No audio extractor is among them, so re-voicing is
 * refused unless a test brings one.
 */
function estimator(store: ProjectStore | undefined, deps: Partial<EstimateDeps> = {}) {
  const estimate = createEstimate({
    store: () => store,
    vault: { get: () => "key" },
    catalog: () => catalog,
    adapters: new Map([["byteplus", byteplus]]),
    ...deps,
  });
  // Members replace the defaults whole: a test that gives params or references gives all of them.
  return (members: Partial<TakeRequest>) =>
    estimate({
      kind: "image",
      modelKey: seedream.key,
      prompt: "A quay at night",
      presets: {},
      params: {},
      references: [],
      ...members,
    });
}

/** A desk that can take the sound out of a clip. */
const hearing: Partial<EstimateDeps> = {
  // The sound is empty, which is enough for an estimate to go through.
  audioOf: async () => ({ data: new Uint8Array(), mediaType: "audio/mpeg" }),
};

const as = (role: ReferenceRole, path = MADE): TakeReference => ({ path, role });

// The request and the folder start with everything wrong at once. Each repair takes away just the
// reason told before it, so the next in order comes to light.
test("of several reasons the first in order is told, down to a take that may go", async () => {
  const store = openFolder();
  changeMara(store, { realPerson: true });
  // The second picture is declared to show a real person, and nobody has answered for the first.
  // That gives two different reasons, "declared_person" and "likeness_unanswered".
  store.declareLikeness(["media/own/b.png"], true);
  const keys = new Set<string>();
  const TAKE = generationFile("gen_broken");
  const asked = {
    modelKey: "openrouter:gone",
    prompt: " ",
    references: ["/etc/hosts", "media/own/a.png", "media/own/b.png", MARA].map((path) =>
      as("reference", path),
    ),
  };
  // The request is changed in place, and each later step asks with what the earlier ones left of
  // it.
  const drop = (path: string) => {
    asked.references = asked.references.filter((reference) => reference.path !== path);
  };
  let open: ProjectStore | undefined;
  put(store, "characters/char_broken.json", "{");
  put(store, TAKE, "{");
  // This small budget serves twice: it makes the unreadable generation matter, since a folder
  // without any limit isn't held back by it, and it is what the last refusal, "over_budget", is
  // about.
  store.saveFile({ budgetUsd: 0.01 });

  // A row's code is what is told after its own repair, and that repair clears the reason of the
  // row above. The first row repairs nothing. Moving a reason in the estimate means moving its row
  // together with the repair.
  const steps: [string, () => void][] = [
    ["pick_model", () => {}],
    ["open_project", () => (asked.modelKey = unpriced.key)],
    ["unreadable_cast", () => (open = store)],
    ["unreadable_ledger", () => rmSync(store.p("characters/char_broken.json"))],
    ["connect", () => rmSync(store.p(TAKE))],
    ["describe_shot", () => keys.add("openrouter").add("byteplus")],
    ["no_price", () => (asked.prompt = "A quay")],
    ["reference_path", () => (asked.modelKey = seedream.key)],
    ["declared_person", () => drop("/etc/hosts")],
    ["real_person", () => drop("media/own/b.png")],
    ["likeness_unanswered", () => drop(MARA)],
    ["over_budget", () => store.declareLikeness(["media/own/a.png"], false)],
    ["none", () => store.saveFile({ budgetUsd: 50 })],
  ];
  // Both functions look at the variables when they are called, so a step can open the project or
  // add a key later.
  const deps = {
    store: () => open,
    vault: { get: (provider: string) => (keys.has(provider) ? "key" : null) },
  };
  const told: string[] = [];
  for (const [, repair] of steps) {
    repair();
    await nextTurn();
    told.push(estimator(store, deps)(asked).reason?.code ?? "none");
  }
  // Comparing the whole list shows the full order when one reason moves, not just the first that
  // differs.
  expect(told).toEqual(steps.map(([code]) => code));
});

const first = as("first_frame");
const loose = as("reference");
/**
 * openFolder never writes this file. The rows that pass with it show that an absent file is not
 * what blocks here.
 */
const recording = as("audio", "media/lab/read.mp3");
/**
 * The role "clip" marks a show's shot, which needs exactly one first frame. A last frame may come
 * along, and one recording where the model takes it; a second first frame or a loose reference may
 * not.
 */
const filming = { modelKey: seedance.key, links: { role: "clip" } } as const;
const TOO_MANY = "Seedream 5.0 Pro takes at most 10 reference images.";
const FILMING = "Filming a show’s shot needs its chosen picture as the first frame.";
const NOT_PLAIN = "A reference path is not a plain project path.";
const REVOICING = "Re-voicing needs one clip and the desk’s audio extractor.";
const voiced = { voiceName: "Roger", durationSec: 5 };

// Undefined means that nothing blocks the take. Repeated references count each time: ten of the
// same picture pass and eleven don't. A path is refused for a step upwards, not for dots in a
// name, so "wait...what.png" passes. Where several rules are broken the row also fixes which
// sentence wins: Eleven v3 asked to re-voice is refused for its price.
test.each<[Partial<TakeRequest>, string | undefined]>([
  [{ references: Array(10).fill(loose) }, undefined],
  [{ references: Array(11).fill(loose) }, TOO_MANY],
  [{ references: [recording] }, "Seedream 5.0 Pro does not take a recording to speak."],
  [{ references: [as("reference", "media/../mivo.json")] }, NOT_PLAIN],
  [{ references: [as("reference", "../b.png")] }, NOT_PLAIN],
  [{ references: [as("reference", "")] }, NOT_PLAIN],
  [{ references: [as("reference", "media/own/wait...what.png")] }, undefined],
  // A folder is no picture: whoever asks what is missing names it.
  [{ references: [as("reference", "media/lab")] }, undefined],
  [{ ...filming, references: [first] }, undefined],
  [{ ...filming, references: [first, as("last_frame")] }, undefined],
  [{ ...filming, references: [first, first] }, FILMING],
  [{ ...filming, references: [first, loose] }, FILMING],
  [{ ...filming, references: [] }, FILMING],
  [
    { ...filming, references: [first, recording] },
    "Seedance 2.5 does not take a recording to speak.",
  ],
  [{ ...filming, modelKey: singer.key, references: [first, recording] }, undefined],
  [{ ...filming, modelKey: singer.key, references: [first, recording, recording] }, FILMING],
  [
    { modelKey: singer.key, references: [as("last_frame"), loose] },
    "singer does not take a last frame.",
  ],
  [
    { modelKey: singer.key, references: [loose] },
    "singer takes endpoint frames, not loose references. Set the image as first frame.",
  ],
  [
    { modelKey: seedance.key, references: [first, loose] },
    "Use either endpoint frames or references, not both.",
  ],
  [{ modelKey: music.key, prompt: "" }, "Describe the shot."],
  [{ modelKey: line.key, prompt: "" }, "Write the line to speak."],
  [{ modelKey: line.key }, "Pick a voice."],
  [{ modelKey: line.key, params: { voiceId: "v1" } }, undefined],
  [
    { modelKey: line.key, params: voiced, references: [loose], links: { role: "revoice" } },
    "Eleven v3 publishes no readable price. Mivo does not spend without an estimate.",
  ],
  [
    { modelKey: revoicing.key, params: voiced, references: [], links: { role: "revoice" } },
    REVOICING,
  ],
  [
    { modelKey: revoicing.key, params: voiced, references: [first], links: { role: "revoice" } },
    REVOICING,
  ],
])("what a model does not take is refused: row %#", (request, blocked) => {
  // The extractor is present for every row, so the re-voicing rows are refused for their
  // references and not for want of it.
  expect(estimator(openFolder(), hearing)(request).blocked).toBe(blocked);
});

test("a re-voicing sends the sound of its clip, and needs somebody to take it out", () => {
  const request: Partial<TakeRequest> = {
    modelKey: revoicing.key,
    prompt: "Who is there?",
    params: voiced,
    references: [loose],
    links: { role: "revoice" },
  };
  const store = openFolder();
  // The 13 characters are those of "Who is there?", spaces and question mark included. The clip
  // counts as one reference among the departures, but the sentence for the creator says that its
  // sound leaves. As the whole estimate is compared, a block or a reason would fail here too.
  expect(estimator(store, hearing)(request)).toEqual({
    usd: 0.025,
    detail: "13 characters",
    facts: { kind: "voice", characters: 13 },
    leaves: [
      "Your prompt → ElevenLabs (Multilingual speech-to-speech v2)",
      "The clip’s sound → ElevenLabs",
    ],
    departures: [
      { what: "prompt", provider: "ElevenLabs", model: "Multilingual speech-to-speech v2" },
      { what: "references", count: 1, provider: "ElevenLabs" },
    ],
  });
  // The same request without an extractor gets the sentence that a missing clip gets.
  expect(estimator(store)(request).blocked).toBe(REVOICING);
});

test("real people are filmed from their verified portraits, and their photos stay", () => {
  const store = openFolder();
  // The asset id is filed under the provider that films. Together with the mark of a real person
  // it lets her be filmed without sending the photo.
  changeMara(store, { realPerson: true, assets: { byteplus: ["asset-1"] } });
  const references = [as("reference", MARA), loose];
  const estimate = estimator(store);
  const filmed = estimate({ modelKey: seedance.key, references });
  expect(filmed.reason).toBeUndefined();
  // Two references were asked for and one image is told: the ids go in place of Mara's photo, and
  // just the other picture leaves.
  expect(filmed.leaves).toEqual([
    "Your prompt → BytePlus ModelArk (Seedance 2.5)",
    "1 reference image → BytePlus ModelArk",
    "Verified portrait asset ids for Mara Voss → BytePlus ModelArk (ids, not photos)",
  ]);
  // With her photo as the sole reference no image is left to send, so the departures name no
  // references at all.
  const alone = estimate({ modelKey: seedance.key, references: [as("reference", MARA)] });
  expect(alone.departures.map(({ what }) => what)).toEqual(["prompt", "portrait_ids"]);

  // The ids stand in for a loose reference, not for a frame. As a first frame the photo itself
  // would have to go, and the take is refused.
  const inAFrame = estimate({ modelKey: seedance.key, references: [as("first_frame", MARA)] });
  expect(inAFrame.reason).toEqual({ code: "real_person", names: "Mara Voss" });
  // The default model makes an image, and there the verified portrait does not help: the same
  // references are refused.
  expect(estimate({ references }).reason?.code).toBe("real_person");
  // A recording is no picture, whoever speaks on it.
  const sung = { modelKey: singer.key, references: [first, as("audio", MARA)] };
  expect(estimate(sung).reason).toBeUndefined();
});

test("records that do not read hold back what they may protect, and nothing else", () => {
  const store = openFolder();
  const estimate = estimator(store);
  put(store, "likeness.json", "{");
  put(store, generationFile("gen_broken"), "{");
  // Takes the budget out of the project file. With no limit to hold the spend against, the broken
  // generation stops nothing.
  put(store, PROJECT_FILE, recordText({ ...store.file(), budgetUsd: undefined }));
  expect(estimate({}).reason).toBeUndefined();
  // The broken likeness file matters once a picture goes along, since it may say that the picture
  // shows a real person. The request before this one had no references and was free to go.
  expect(estimate({ references: [loose] }).reason).toEqual({
    code: "unreadable_cast",
    files: ["likeness.json"],
  });
  // A voice takes no pictures along.
  const speaks = { modelKey: line.key, params: voiced, references: [loose] };
  expect(estimate(speaks)).toMatchObject({ leaves: ["Your prompt → ElevenLabs (Eleven v3)"] });
  expect(estimate(speaks).reason).toBeUndefined();
  // A limit from outside the folder is enough to need the ledger. Now the broken generation holds
  // back the very request that passed above.
  expect(estimator(store, { limit: () => 5 })({}).reason).toEqual({
    code: "unreadable_ledger",
    files: [generationFile("gen_broken")],
  });
});

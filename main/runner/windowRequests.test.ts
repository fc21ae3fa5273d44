/*
 * Composes requests with the renderer's own functions, for each format with each of its crews and
 * once without a crew, and holds them against the main process. The first test passes them to the
 * estimate and expects no block, the same dollar amount on both sides, and a request that comes
 * through JSON unchanged. The second loads a catalog from a mock provider server and gathers
 * whatever has no price there. Both work from the one episode and the list of takes declared at
 * the top.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { workPlan } from "../../renderer/takes/plan.ts";
import { requestUsd } from "../../renderer/takes/prices.ts";
import { withChangeNote, withDirection } from "../../renderer/takes/requests/notes.ts";
import { revoiceRequest } from "../../renderer/takes/requests/sound.ts";
import {
  catalog,
  context,
  landed,
  production,
  shot,
  show,
} from "../../renderer/takes/takes.fixture.ts";
import { clipDurations } from "../../shared/catalog/estimates.ts";
import { FORMAT_CREWS } from "../../shared/crews/crews.ts";
import type { Crew, FormatId, Show } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { createCatalog } from "../providers/catalog.ts";
import { mockEndpoints } from "../providers/hosts.ts";
import { standIn } from "../providers/standIn.fixture.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { createEstimate } from "./estimate.ts";

/** Whatever the window composes, the desk takes as it is, at the price that the window shows. */

const characters = ["char_ines", "char_tomas"];
const line = { characterId: "char_ines", text: "Twelve.", delivery: "low" };
const drawn = { characters, place: "place_1", picture: "gen_picture", read: "gen_read" };
const clip = landed("gen_clip", { kind: "video", params: { durationSec: 5, audio: true } });
/**
 * The clip is the same object that is later handed to the revoicing, and shot_3 selects it by its
 * id, so the episode and the takes agree on it.
 */
const takes = [
  landed("gen_picture"),
  landed("gen_read", { kind: "voice" }),
  landed("gen_end"),
  clip,
];

/**
 * The shots differ in what they carry, to lead the composing through different cases: an end
 * picture, a spoken line, a line with lips and a selected take, and a shot with neither characters
 * nor a read.
 */
const episode = production([
  shot("shot_1", { ...drawn, size: "wide", lastPicture: "gen_end" }),
  shot("shot_2", { ...drawn, size: "close", line }),
  shot("shot_3", { ...drawn, line, lips: true, selectedTake: "gen_clip" }),
  shot("shot_4", { picture: "gen_picture", description: "A sign reads NO EXIT.", camera: "" }),
]);

function requestsOf(
  format: FormatId,
  crew: Crew | undefined,
  members: Partial<Show> = {},
  offered = catalog,
): TakeRequest[] {
  // The later members win, so the show and the catalog given here replace those of the shared
  // context.
  const made = { ...context(), show: show({ crew, ...members }, format), catalog: offered };
  const { prep, board, reads, film, music } = workPlan(made, episode, takes);
  // Absent music becomes an empty array, which flat() dissolves, so the destructuring never meets
  // undefined.
  const all = [prep, board, reads, film, music ?? []].flat().map(({ request }) => request);
  const noted = all.map((request) => withChangeNote(made, request, "slower", "media/shown.png"));
  const directed = all.map((request) => withDirection(request, "slower"));
  // Each request comes plain, with a change note and with a direction, and one revoicing closes
  // the list: 10 planned requests give 31.
  return [...all, ...noted, ...directed, revoiceRequest(made, episode, "shot_3", clip)];
}

/**
 * The added undefined gives each format one more row, without a crew: two crews make three rows.
 * The id stands beside the crew because the test title prints the first two members.
 */
const MADE = Object.entries(FORMAT_CREWS).flatMap(([format, crews]) =>
  [...crews, undefined].map((crew) => [format as FormatId, crew?.id, crew] as const),
);

function openEstimate() {
  const root = mkdtempSync(join(tmpdir(), "mivo-requests-"));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  writeFolder(root, series());
  const store = new ProjectStore(root);
  return createEstimate({
    store: () => store,
    vault: { get: () => "key" },
    // The same fixture catalog prices the window's side in the test below, so a difference in
    // dollars comes from the reckoning and not from the data.
    catalog: () => catalog,
    adapters: new Map(),
    audioOf: async () => ({ data: new Uint8Array(), mediaType: "audio/mpeg" }),
  });
}

test.each(MADE)("a %s made by the crew %s", (format, _, crew) => {
  const estimate = openEstimate();
  // With a crew, each of these video models adds a whole further set of requests, three sets in
  // all; without one, own is undefined and only the first set remains.
  const own = crew && ["openrouter:bytedance/seedance-2.5", "openrouter:alibaba/wan-3.0"];
  const requests = [
    ...requestsOf(format, crew),
    ...(own ?? []).flatMap((video) => requestsOf(format, crew, { models: { video } })),
  ];
  for (const request of requests) {
    const { usd, blocked } = estimate(request);
    // The prompt is the failure message, since one row checks many requests and would not
    // otherwise tell which one was blocked.
    expect(blocked, request.prompt).toBeUndefined();
    expect(requestUsd(request, catalog)).toBe(usd);
    // The gate knows no member without a value.
    expect(request).toStrictEqual(JSON.parse(JSON.stringify(request)));
  }
});

const { mock } = await standIn("openrouter");

test("whatever a crew asks for has a price in the services' own lists, at each length and size", async () => {
  const profile = mkdtempSync(join(tmpdir(), "mivo-requests-"));
  onTestFinished(() => rmSync(profile, { recursive: true, force: true }));
  const offered = await createCatalog(profile, mockEndpoints(mock.origin), () => {}).load();
  const unpriced = new Set<string>();
  const asked = new Set<string>();
  for (const [format, id, crew] of MADE) {
    const requests = (["720p", "1080p"] as const).flatMap((resolution) =>
      requestsOf(format, crew, { resolution }, offered),
    );
    for (const request of requests) {
      const { modelKey, params } = request;
      const model = offered[request.kind].find(({ key }) => key === modelKey);
      // An unknown model, or one without listed durations, leaves this empty, and the request is
      // then priced once with its own params. Two durations would give two priced copies.
      const lengths = (model && clipDurations(model)) ?? [];
      const clips = lengths.map((durationSec) => ({ ...params, durationSec }));
      asked.add(modelKey);
      for (const each of clips.length > 0 ? clips : [params]) {
        // A price of 0 counts as missing too, because it is as falsy as undefined.
        if (requestUsd({ ...request, params: each }, offered)) continue;
        unpriced.add(`${id}: ${modelKey}, ${each.resolution}, ${each.durationSec} s`);
      }
    }
  }
  expect([...unpriced]).toEqual([]);
  // Guards against an empty pass: each model that a crew names must really have been asked for.
  // The text model is overwritten with undefined and filtered out, as is everything of the rows
  // without a crew.
  const named = MADE.flatMap(([, , crew]) => Object.values({ ...crew?.models, text: undefined }));
  expect([...asked]).toEqual(expect.arrayContaining(named.filter(Boolean)));
});

/*
 * Checks who is credited for an episode and under what name. The first two tests build shows,
 * takes and drafts and compare the lists of model keys, whose order matters. The last one turns
 * single keys into names with a small catalog and one older take.
 */
import { expect, test } from "vitest";
import { mediaModel } from "../../shared/catalog/fixtures.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { Draft, Take } from "../../shared/records.ts";
import { creditName, filmMakers } from "./credits.ts";
import { episode, made, scene } from "./episode.fixture.ts";

const line = { text: "Who is there?" };
const by = (model: string, more: Partial<Take> = {}) => ({ model, ...more });

test("an episode credits the models behind what it shows and plays, the busiest first", () => {
  // Two takes have an empty model and so no key to credit, and one voice failed, so it never
  // landed.
  const takes = [
    made("image", "one", by("a/pencil")),
    made("image", "two", by("b/brush")),
    made("image", "three", by("b/brush")),
    made("image", "mine", { ...by(""), origin: "own" }),
    made("image", "nameless", by("")),
    made("video", "clip", by("a/camera")),
    made("video", "spoken", by("b/camera", { params: { audio: true } })),
    made("voice", "read", by("a/voice")),
    made("voice", "lost", by("b/voice", { status: "failed" })),
    made("music", "theme", by("a/band")),
  ];
  // The second shot is spoken in its clip, which puts b/camera among the voices. The third shows a
  // still: were its clip counted, b/camera would lead the filmed list with two uses.
  const { show, production } = episode("series", [
    scene([
      { picture: "one", selectedTake: "clip", read: "read", line },
      { picture: "two", selectedTake: "spoken", read: "read", line, lips: true },
      { picture: "three", selectedTake: "spoken", still: true, read: "lost", line },
      { picture: "mine", read: "read" },
      { picture: "nameless" },
    ]),
  ]);
  // b/brush drew two of the pictures and a/pencil one, so the brush comes first although the
  // pencil is seen first. The other lists are ties and keep the order of the shots.
  const makers = {
    drawn: ["openrouter:b/brush", "openrouter:a/pencil"],
    filmed: ["openrouter:a/camera", "openrouter:b/camera"],
    voiced: ["openrouter:a/voice", "openrouter:b/camera"],
  };
  const pasted = { ...show, pasted: true };
  expect(filmMakers(pasted, production, takes)).toEqual(makers);

  // This is the path that made gives the take "theme"; the music is matched by file, not by id.
  const scored = { ...production, sound: { music: "media/lab/theme.wav" } };
  const music = ["openrouter:a/band"];
  expect(filmMakers(pasted, scored, takes)).toEqual({ ...makers, music });
  // No take has this file, so the creator's own music credits nobody.
  const imported = { ...production, sound: { music: "media/music/mine.wav" } };
  expect(filmMakers(pasted, imported, takes)).toEqual(makers);
});

test("the writers are those of the drafts that were kept, else the show's own", () => {
  // By default a draft is a kept episode, so each case names only what differs.
  const draft = (model: string, more: Partial<Draft> = {}) =>
    ({ task: "episode", provider: "openrouter", model, settled: { as: "kept" }, ...more }) as Draft;
  const { show, production } = episode("series", [], { edited: { models: { text: "a:writer" } } });
  // A recap does not count as writing, and an unsettled draft was not kept. With these alone the
  // show's own text model is credited.
  const left: Partial<Draft>[] = [{ task: "recap" }, { settled: undefined } as object];
  const others = left.map((more) => draft("c/writer", more));
  expect(filmMakers(show, production, [], others).written).toEqual(["a:writer"]);
  const drafts = [...others, draft("b/writer")];
  expect(filmMakers(show, production, [], drafts).written).toEqual(["openrouter:b/writer"]);
});

const model = (id: string, label: string, vendor: string) =>
  mediaModel("video", id, { kind: "unknown" }, { label, vendor });
const catalog: Catalog = {
  image: [],
  video: [
    model("a/camera", "Camera 2", "Ada"),
    model("b/camera", "BEA Camera", "Bea"),
    model("c/camera", "Camera", ""),
    model("d/camera", "Camera", "Dora · direct"),
  ],
  voice: [],
  music: [],
  text: [],
  fetchedAt: "",
};

// The rows cover, in order: a maker put before the label, one already in it whatever the case, no
// maker, a maker of several words, a label known only from a take, a key cut at its first colon,
// and a key without a colon.
test.each([
  ["openrouter:a/camera", "Ada Camera 2"],
  ["openrouter:b/camera", "BEA Camera"],
  ["openrouter:c/camera", "Camera"],
  ["openrouter:d/camera", "Dora · direct Camera"],
  ["openrouter:old/camera", "Old Camera"],
  ["ollama:model:7b", "model:7b"],
  ["camera", "camera"],
])("%s is credited as %s", (key, name) => {
  const takes = [made("video", "clip", { model: "old/camera", modelLabel: "Old Camera" })];
  expect(creditName(key, catalog, takes)).toBe(name);
});

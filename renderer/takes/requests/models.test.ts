import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import type { Shot, Show } from "../../../shared/records.ts";
import type { Patch } from "../../../shared/values.ts";
import { context, production, shot } from "../takes.fixture.ts";
import { clipRequest } from "./clips.ts";
import { clipModelForShot, referencesModelOf, showModel } from "./models.ts";
import { shotPictureRequest } from "./pictures.ts";

const HAILUO = "openrouter:minimax/hailuo-3";
const WAN = "openrouter:alibaba/wan-3.0";
const HEYGEN = "openrouter:heygen/heygen-video-1";
const SUNBURST = "openrouter:openai/gpt-image-2.5-sunburst";
const SEEDREAM = "openrouter:bytedance-seed/seedream-5-0-lite";
const LETTERER = "openrouter:google/gemini-3.1-flash-image";

const said = { line: { characterId: "char_ines", text: "Twelve." }, characters: ["char_ines"] };
const series = {
  crew: {
    ...newShowCrew("series"),
    models: {
      text: "x:text",
      image: SUNBURST,
      references: SEEDREAM,
      video: HEYGEN,
      lines: HAILUO,
      wides: WAN,
    },
  },
};
const beforeCrews = { crew: undefined };

test.each<[string, Patch<Show>, Partial<Shot>, string]>([
  ["the crew's clip model", series, {}, HEYGEN],
  ["its model for wide shots", series, { size: "wide" }, WAN],
  ["its model for lines in sync", series, { ...said, lips: true, size: "wide" }, HAILUO],
  ["no line is in sync without words", series, { lips: true, size: "wide" }, HEYGEN],
  ["the show's own choice", { ...series, models: { video: "x:own" } }, { size: "wide" }, "x:own"],
  ["the shot's own choice", series, { model: "x:shot", size: "wide" }, "x:shot"],
  [
    "a line from before crews",
    beforeCrews,
    { ...said, lips: true },
    "openrouter:alibaba/wan-3.0-prime",
  ],
  ["a clip from before crews", beforeCrews, said, "openrouter:google/veo-3.1-lite"],
])("a clip is filmed with %s", (_, show, members, model) => {
  expect(clipModelForShot(context(show), shot("shot_1", members))).toBe(model);
});

test("the cast and the places have a model of their own, the show's choice before the crew's", () => {
  const { show } = context(series);
  expect([referencesModelOf(show), showModel(show, "image")]).toEqual([SEEDREAM, SUNBURST]);
  expect(referencesModelOf({ ...show, models: { image: "x:own" } })).toBe("x:own");
  expect(showModel(show, "voice")).toBe("openrouter:elevenlabs/eleven-v4");
});

test.each<[string, Patch<Show>, string]>([
  ["a crew draws it itself", {}, SUNBURST],
  ["before crews it went to the model for lettering", beforeCrews, LETTERER],
  ["the show's own model keeps it", { models: { image: SUNBURST } }, SUNBURST],
  ["unless that is the default one", { models: { image: SEEDREAM } }, LETTERER],
])("a shot with lettering: %s", (_, show, model) => {
  const sign = production([shot("shot_1", { description: "A sign reads NO EXIT." })]);
  expect(shotPictureRequest(context(show), sign, "shot_1").modelKey).toBe(model);
});

test("an episode is made with the crew that it was written with", () => {
  const crew = newShowCrew("vertical");
  const earlier = { ...crew, models: { ...crew.models, image: "x:image", video: "x:video" } };
  const episode = production([shot("shot_1")], {}, { crew: earlier });
  expect(shotPictureRequest(context(), episode, "shot_1").modelKey).toBe("x:image");
  expect(clipRequest(context(), episode, "shot_1").modelKey).toBe("x:video");
});

// Takes sent from the window of a desk on stand-in services, and the posters that the window shows of them.
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { encodePng } from "../main/shell/pictures/png.ts";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { thumbUrl } from "../shared/mediaAddress.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { priceOf, wanted } from "./takeRequest.ts";

/**
 * Puts pictures into a show's folder and has takes made through the desk, then loads each poster
 * in the window to learn its size. `store` works on the same folder from the test's own process:
 * it writes the media and reads the generations that the desk records. The last test uses a
 * picture that the first one wrote.
 */
const home = makeHome();
const root = join(home.folder, "Harbour");
let desk: Desk;
let store: ProjectStore;

beforeAll(async () => {
  writeFolder(root, series());
  store = new ProjectStore(root);
  desk = await home.openDesk();
  await desk.call("openProject", root);
});

/** The size at which the window shows the file's poster, or "none". */
const poster = (path: string) =>
  desk.page.evaluate(`new Promise((tell) => {
    const picture = new Image();
    picture.onload = () => tell([picture.naturalWidth, picture.naturalHeight].join(" × "));
    picture.onerror = () => tell("none");
    picture.src = ${JSON.stringify(thumbUrl(path))};
  })`);

// The small picture keeps its size. The large one shrinks by 0.192 on both sides, 1000 to 192 and
// 2000 to 384, so its shape stays.
test.each([
  [200, 100, "200 × 100"],
  [1000, 2000, "192 × 384"],
])("a picture of %i × %i has a poster of %s", async (width, height, size) => {
  // Four bytes for each pixel, all of the same value.
  const pixels = new Uint8Array(width * height * 4).fill(200);
  const bytes = encodePng({ width, height }, pixels);
  expect(await poster(store.writeMedia("own", `${width}.png`, bytes))).toBe(size);
});

test("a picture that doesn't decode has none", async () => {
  const path = store.writeMedia("own", "damaged.png", Buffer.from("no picture"));
  // Asked twice, since a second request must not turn out differently from the first.
  expect([await poster(path), await poster(path)]).toEqual(["none", "none"]);
});

test("pictures and a clip of one press land, each with its poster", async () => {
  // Written by the 1000 × 2000 case above, so this test can't run alone.
  const frame = "media/own/1000.png";
  store.declareLikeness([frame], false);
  const { image, video } = await desk.call("catalog");
  // The image list stands twice, so the first OpenRouter model for pictures is asked twice and the
  // first for video once: three requests, as the check below expects.
  const models = [image, image, video].flatMap((offered) =>
    offered.filter(({ provider }) => provider === "openrouter").slice(0, 1),
  );
  const { slots } = await desk.call(
    "generateMany",
    models.map((model, i) => wanted(model, `A quay at night, ${i + 1}`, frame)),
    models.map((model) => priceOf(model, wanted(model, "", frame))),
  );
  // A slot without a take is passed on as it is, so that a failing comparison shows what came
  // instead.
  const takes = () => slots.map((slot) => ("take" in slot ? store.generation(slot.take.id) : slot));
  const landed = { status: "succeeded", output: expect.anything() };
  await expect.poll(takes).toEqual([1, 2, 3].map(() => expect.objectContaining(landed)));
  for (const take of takes()) {
    const path = take && "output" in take ? take.output?.path : undefined;
    // Any size will do; "none" has no digits and fails.
    expect(await poster(path ?? "")).toMatch(/^\d+ × \d+$/);
  }
});

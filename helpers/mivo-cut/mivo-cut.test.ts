import { once } from "node:events";
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { afterAll, afterEach, beforeAll, describe, expect, test } from "vitest";
import {
  buildProgram,
  countingClip,
  ffmpeg,
  gap,
  type Program,
  tone,
  tonesOf,
} from "./program.fixture.ts";

let cut: Program;
let movie: string;
let clip: string;

beforeAll(async () => {
  cut = await buildProgram();
  movie = cut.path("movie.mp4");
  clip = cut.path("clip.mp4");
  countingClip(clip);
});
afterEach(() => {
  expect(cut.leftovers()).toEqual([]);
  rmSync(movie, { force: true });
});
afterAll(() => cut.remove());

describe("what goes wrong leaves the earlier movie", () => {
  const broken: [string, string, () => string | Buffer | null, RegExp][] = [
    ["missing", "gone.mp4", () => null, /is missing/],
    ["empty", "empty.mp4", () => "", /is empty/],
    [
      "a playlist that names other files",
      "list.mp4",
      () => `#EXTM3U\n#EXT-X-TARGETDURATION:4\n#EXTINF:4,\nfile://${clip}\n#EXT-X-ENDLIST\n`,
      /no video or sound/,
    ],
    [
      "cut off",
      "half.mp4",
      () => {
        const whole = cut.path("whole.mp4");
        const moving = ["-f", "lavfi", "-i", "testsrc2=s=320x320:d=4", "-movflags", "+faststart"];
        ffmpeg(...moving, whole);
        const bytes = readFileSync(whole);
        return bytes.subarray(0, bytes.length / 2);
      },
      /can't be (shown|read)/,
    ],
  ];
  test.each(broken)("a clip that is %s", async (_, name, content, message) => {
    writeFileSync(movie, "the earlier movie");
    const bytes = content();
    if (bytes !== null) writeFileSync(cut.path(name), bytes);
    const part = { kind: "clip", inSec: 0, durationSec: 3.9, holdSec: 0 } as const;
    const picture = [clip, cut.path(name)].map((path) => ({ ...part, path }));
    const { events, code } = await cut.render({ picture });
    expect(code).toBe(1);
    expect(events.at(-1)).toMatchObject({ type: "error", message: expect.stringMatching(message) });
    expect(events.at(-1)?.message).toContain(name);
    expect(readFileSync(movie, "utf8")).toBe("the earlier movie");
  });

  test.each(["ended", "no longer heard"])("a render that is %s", async (how) => {
    writeFileSync(movie, "the earlier movie");
    const long = cut.specFile({ width: 1920, height: 1080, picture: [gap(900), gap(900)] });
    const child = cut.start("render", long);
    const ended = once(child, "exit");
    await once(child.stdout, "data");
    if (how === "ended") child.kill("SIGTERM");
    else child.stdout.destroy();
    const [code, signal] = await ended;
    expect([code, signal]).toEqual(how === "ended" ? [null, "SIGTERM"] : [1, null]);
    expect(readFileSync(movie, "utf8")).toBe("the earlier movie");
  });

  test("a specification that says something else", async () => {
    const { events } = await cut.render({ picture: [{ ...gap(1), durationSec: -1 }] });
    expect(events).toEqual([
      { type: "error", message: expect.stringContaining("picture.0.durationSec") },
    ]);
  });
});

describe("probe", () => {
  const SOUND = { hasAudio: true, hasVideo: false, width: null, height: null };
  const VIDEO = { hasAudio: true, hasVideo: true, width: 64, height: 64 };
  const make = (name: string, ...args: string[]) =>
    ffmpeg("-f", "lavfi", "-i", tone(5), ...args, cut.path(name));

  test.each<[string, number, object, () => unknown]>([
    ["clip.mp4", 4, VIDEO, () => null],
    [
      "clip.webm",
      4,
      VIDEO,
      () =>
        ffmpeg(
          "-i",
          clip,
          "-f",
          "lavfi",
          "-i",
          tone(5),
          "-map",
          "0:v",
          "-map",
          "1",
          cut.path("clip.webm"),
        ),
    ],
    ["sound.m4a", 5, SOUND, () => make("sound.m4a")],
    ["sound.mp3", 5, SOUND, () => make("sound.mp3")],
    [
      "changing-rate-without-length.mp3",
      5,
      SOUND,
      () => make("changing-rate-without-length.mp3", "-q:a", "4", "-write_xing", "0"),
    ],
    ["sound.aac", 5, SOUND, () => make("sound.aac")],
    [
      "streamed.wav",
      5,
      SOUND,
      () =>
        writeFileSync(
          cut.path("streamed.wav"),
          ffmpeg("-f", "lavfi", "-i", tone(5), "-f", "wav", "-"),
        ),
    ],
    [
      "picture.png",
      0,
      { hasAudio: false, hasVideo: false, width: 32, height: 16 },
      () => ffmpeg("-f", "lavfi", "-i", "color=s=32x16", "-frames:v", "1", cut.path("picture.png")),
    ],
  ])("%s lasts %d s", async (name, seconds, holds, prepare) => {
    prepare();
    const { events, code } = await cut.run("probe", cut.path(name));
    expect(code).toBe(0);
    expect(events).toEqual([{ type: "probe", durationSec: expect.any(Number), ...holds }]);
    expect(Math.abs(Number(events[0]?.durationSec) - seconds)).toBeLessThan(0.06);
  });
});

test.each([
  ["between two frames", 1.06, 25],
  ["after the last frame began", 3.99, 95],
  ["after the end", 9, 95],
])("a still %s", async (_, atSec, shown) => {
  const out = cut.path("still.jpg");
  const { events } = await cut.run("still", clip, String(atSec), out);
  expect(events).toEqual([{ type: "done", out, durationSec: 0 }]);
  // A JPEG spreads the greys of a video over its full range.
  const [grey = 0] = ffmpeg("-i", out, "-vf", "extractplanes=y", "-f", "rawvideo", "-");
  expect(Math.round((grey * 219) / 255 / 2)).toBe(shown);
});

test("a clip's sound keeps its place", async () => {
  const out = cut.path("audio.m4a");
  expect((await cut.run("audio", clip, out)).events).toMatchObject([{ type: "done", out }]);
  expect(tonesOf(out)[0]?.[0]).toBeCloseTo(1, 2);
});

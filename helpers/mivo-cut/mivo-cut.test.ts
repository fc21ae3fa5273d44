/*
 * Runs the program as a process of its own and judges it by the events it prints, its exit code
 * and the files it leaves. Most tests render, after putting something in the way: a broken input,
 * a signal, a full disk or the remains of another run. They share the fixture's folder, its sample
 * clip and the path of the movie, so each writes the earlier movie or the leftovers that it needs
 * before it starts. The rest ask for a probe, a still or a clip's sound and measure the answer.
 */
import { once } from "node:events";
import {
  existsSync,
  readFileSync,
  rmSync,
  symlinkSync,
  truncateSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { describe, expect, test, vi } from "vitest";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { writeWhole } from "./output.ts";
import {
  clip,
  ffmpeg,
  gap,
  inFolder,
  movie,
  read,
  render,
  run,
  specFile,
  start,
  tone,
  tonesOf,
} from "./program.fixture.ts";

/**
 * The input options for a picture or sound that ffmpeg makes up itself, without a file.
 */
const source = (filter: string) => ["-f", "lavfi", "-i", filter];

describe("what goes wrong leaves the earlier movie", () => {
  // Puts the good clip first and other.mp4 second, so the failure comes from the second. With null
  // nothing is written, which counts on no other.mp4 lying there yet; the later cases leave one.
  const shown = (content: string | Buffer | null): Partial<RenderSpec> => {
    const other = inFolder("other.mp4");
    if (content !== null) writeFileSync(other, content);
    const part = { kind: "clip", inSec: 0, durationSec: 3.9, holdSec: 0 } as const;
    return { picture: [clip, other].map((path) => ({ ...part, path })) };
  };
  /** A file of which only the first half has arrived. */
  const half = (name: string, ...made: string[]): Buffer => {
    // With its index moved to the front, half an MP4 still opens and states its full length. The
    // damage shows only when the frames run out.
    ffmpeg(...made, "-movflags", "+faststart", inFolder(name));
    const bytes = readFileSync(inFolder(name));
    return bytes.subarray(0, bytes.length / 2);
  };

  test.each<[string, RegExp, () => Partial<RenderSpec>]>([
    ["a missing clip", /other.mp4 is missing/, () => shown(null)],
    ["an empty clip", /other.mp4 is empty/, () => shown("")],
    [
      "a picture of gigabytes",
      /endless.png can't be shown: it is larger/,
      () => {
        // The eight bytes are the signature of a PNG, so the file passes for a picture. It is then
        // stretched to 1.9 GB, and has to be refused by its size before it is read whole.
        const path = inFolder("endless.png");
        writeFileSync(path, Buffer.from("89504e470d0a1a0a", "hex"));
        truncateSync(path, 1.9e9);
        return { picture: [{ kind: "still", path, durationSec: 1, motion: "none" }] };
      },
    ],
    [
      "a playlist that names other files",
      /other.mp4 is no video/,
      () => shown(`#EXTM3U\n#EXT-X-TARGETDURATION:4\n#EXTINF:4,\nfile://${clip}\n#EXT-X-ENDLIST\n`),
    ],
    [
      "half a clip",
      /other.mp4 can't be shown/,
      () => shown(half("whole.mp4", ...source("testsrc2=s=320x320:d=4"))),
    ],
    ...["m4a", "wav"].map((type): [string, RegExp, () => Partial<RenderSpec>] => [
      `half a recording, as ${type}`,
      new RegExp(`half.${type} can't be heard`),
      () => {
        // The movie asks for all 8 seconds, of which about 4 are there. Its picture is a mere gap,
        // so nothing but the sound can fail.
        const [path, made] = [inFolder(`half.${type}`), source("anoisesrc=d=8:seed=1")];
        writeFileSync(path, half(`whole.${type}`, ...made));
        return { picture: [gap(8)], sound: [read(path, 0, { durationSec: 8 })] };
      },
    ]),
    [
      "a folder that is gone",
      /Nothing can be written to .*gone/,
      () => ({ out: inFolder("gone/movie.mp4"), picture: [gap(1)] }),
    ],
    [
      "a specification that says something else",
      /picture\.0\.durationSec/,
      () => ({ picture: [gap(-1)] }),
    ],
  ])("%s", async (_, message, spec) => {
    writeFileSync(movie, "the earlier movie");
    // The specification is built here and not in the table, so each case writes its files just
    // before its own render.
    const { events, code } = await render(spec());
    expect(code).toBe(1);
    expect(events.at(-1)).toEqual({ type: "error", message: expect.stringMatching(message) });
    expect(readFileSync(movie, "utf8")).toBe("the earlier movie");
  });

  test.each(["ended", "no longer heard"])("a render that is %s", async (how) => {
    writeFileSync(movie, "the earlier movie");
    // Half an hour in full HD, so that the render is still at work when it is stopped.
    const long = specFile({ width: 1920, height: 1080, picture: [gap(900), gap(900)] });
    const child = start("render", long);
    // Listens before anything is awaited, or an early exit would be missed and the test would
    // hang.
    const ended = once(child, "exit");
    // The first output shows that the program is running.
    await once(child.stdout, "data");
    if (how === "ended") child.kill("SIGTERM");
    else child.stdout.destroy();
    const [code, signal] = await ended;
    // The signal itself ends the program, hence no code. With nobody reading its output it has to
    // notice and exit with 1 by itself.
    expect([code, signal]).toEqual(how === "ended" ? [null, "SIGTERM"] : [1, null]);
    expect(readFileSync(movie, "utf8")).toBe("the earlier movie");
  });
});

test.each(["No space left on device", "Disc quota exceeded"])(
  "a disk that says “%s” is full",
  async (words) => {
    const program = inFolder("ffmpeg");
    // Stands in for ffmpeg: it prints the message as ffmpeg would and fails, so no disk has to be
    // filled.
    writeFileSync(program, `#!/bin/sh\necho "Error writing trailer: ${words}" >&2\nexit 1\n`, {
      mode: 0o755,
    });
    vi.stubEnv("MIVO_FFMPEG", program);
    const { events } = await render({ picture: [gap(1)] });
    // Comes before the check, so that a failed one doesn't leave the script to later tests.
    vi.unstubAllEnvs();
    expect(events.at(-1)).toMatchObject({ type: "error", diskFull: true });
  },
);

test("a render removes what a killed one left of its movie, and nothing else", async () => {
  // 2 ** 30 is beyond the process numbers that systems hand out, so nobody has it; the other
  // number is this test's own and surely alive.
  const [NOBODY, somebody] = [2 ** 30, process.pid];
  const left = [
    `.movie.mp4.${NOBODY}.part`,
    `.movie.mp4.${somebody}.part`,
    `.other.mp4.${NOBODY}.part`,
    `.movie.mp4.${process.ppid}.part`,
  ];
  for (const name of left) writeFileSync(inFolder(name), "half a movie");
  // The machine was started since: another program has that number now.
  utimesSync(inFolder(left[3] ?? ""), 0, 0);
  expect((await render({ picture: [gap(1)] })).code).toBe(0);
  // Gone are the file of a dead process and the one older than the machine's start. The file of a
  // living process stays, and so does that of another movie.
  expect(left.map((name) => existsSync(inFolder(name)))).toEqual([false, true, true, false]);
  for (const name of left) rmSync(inFolder(name), { force: true });
});

test("a link in the place of a movie that is being written has no other file written", async () => {
  const [theirs, out] = [inFolder("theirs"), inFolder("linked.mp4")];
  writeFileSync(theirs, "theirs");
  // writeWhole runs in this very process, so this is the name it would choose for its unfinished
  // file. Written through the link, the movie would land in theirs.
  symlinkSync(theirs, inFolder(`.linked.mp4.${process.pid}.part`));
  await writeWhole(out, async (partial) => writeFileSync(partial, "movie"));
  expect([theirs, out].map((file) => readFileSync(file, "utf8"))).toEqual(["theirs", "movie"]);
});

describe("probe", () => {
  const SOUND = { hasAudio: true, hasVideo: false, width: null, height: null };
  const VIDEO = { hasAudio: true, hasVideo: true, width: 64, height: 64 };
  const PICTURE = { hasAudio: false, hasVideo: false, width: 32, height: 16 };
  const five = source(tone(5));

  // An empty list makes nothing: clip.mp4 is there already. The MP3 without a length has a varying
  // bit rate and no header that counts its frames, so its size tells little about how long it
  // lasts.
  test.each<[string, number, object, string[]]>([
    ["clip.mp4", 4, VIDEO, []],
    ["trimmed.mov", 2, VIDEO, ["-ss", "1.9", "-i", clip, "-t", "2", "-c", "copy"]],
    ["clip.webm", 4, VIDEO, ["-i", clip, ...five, "-map", "0:v", "-map", "1"]],
    ["sound.m4a", 5, SOUND, five],
    ["sound.mp3", 5, SOUND, five],
    ["without-length.mp3", 5, SOUND, [...five, "-q:a", "4", "-write_xing", "0"]],
    ["sound.aac", 5, SOUND, five],
    // Written to a pipe, it can't name its length.
    ["streamed.wav", 5, SOUND, [...five, "-f", "wav", "-"]],
    ["picture.png", 0, PICTURE, [...source("color=s=32x16"), "-frames:v", "1"]],
  ])("%s lasts %d s", async (name, seconds, holds, made) => {
    // Output to "-" comes back as bytes and is saved here.
    if (made.at(-1) === "-") writeFileSync(inFolder(name), ffmpeg(...made));
    else if (made.length > 0) ffmpeg(...made, inFolder(name));
    const { events, code } = await run("probe", inFolder(name));
    expect(code).toBe(0);
    expect(events).toEqual([{ type: "probe", durationSec: expect.any(Number), ...holds }]);
    // Codecs work in whole frames, so a length may be slightly off.
    expect(Math.abs(Number(events[0]?.durationSec) - seconds)).toBeLessThan(0.06);
  });
});

test.each([
  ["between two frames", 1.06, 25],
  ["after the last frame began", 3.99, 95],
  ["after the end", 9, 95],
])("a still %s", async (_, atSec, shown) => {
  const out = inFolder("still.jpg");
  const { events } = await run("still", clip, String(atSec), out);
  expect(events).toEqual([{ type: "done", out, durationSec: 0 }]);
  // A JPEG spreads the greys of a video over its full range.
  const [grey = 0] = ffmpeg("-i", out, "-vf", "extractplanes=y", "-f", "rawvideo", "-");
  // Each frame of the clip is two greys lighter than the one before. Frame 25 is 50 of 219 steps
  // above black, which the JPEG stores as 58; 58 × 219 / 255 / 2 is 24.9, rounded to 25. At 24
  // frames a second, 1.06 s falls into that frame, and 95 is the last of the 96.
  expect(Math.round((grey * 219) / 255 / 2)).toBe(shown);
});

test("a clip's sound keeps its place", async () => {
  const out = inFolder("audio.m4a");
  expect((await run("audio", clip, out)).events).toMatchObject([{ type: "done", out }]);
  // Two digits allow a shift of less than 0.005 s.
  expect(tonesOf(out)[0]?.[0]).toBeCloseTo(1, 2);
});

/*
 * Renders one small episode with the real renderer and measures the resulting files. The setup
 * draws clips of plain colours and pure tones with ffmpeg, so that a position in a source can be
 * read off as a colour and each sound picked out by its pitch. From these it builds one input,
 * which the tests for the movie, the subtitles and the editor timeline all start from. The test
 * for stills and sound works on the source clip instead. Expected frames and seconds follow from
 * the durations in the setup, so a change there moves the numbers in the tests.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { createCutRenderer } from "../main/cut/client.ts";
import { episode, made, scene } from "../main/cut/episode.fixture.ts";
import { fcpxml } from "../main/cut/fcpxml/fcpxml.ts";
import { srt } from "../main/cut/subtitles.ts";
import { captions, type RenderInput, renderSpec } from "../main/cut/timeline.ts";
import { createFakeShell } from "../main/shell/fake.fixture.ts";
import { temporaryFolder } from "./home.ts";
import { openDesk } from "./shell/desk.ts";

/** From an episode's records and files to its movie, through the renderer that ships. */

const root = temporaryFolder();
const out = join(root, "media", "cuts", "prod_one-cut.mp4");
const cut = createCutRenderer(
  createFakeShell({ paths: { appPath: join(import.meta.dirname, "..") } }),
);
let input: RenderInput;

/**
 * Samples and pixels come back over standard output, and Node ends a child that writes more than
 * maxBuffer. The movie's sound alone is 128 / 24 × 48000 × 4 = 1,024,000 bytes, close to the
 * default of 1 MiB.
 */
const ffmpeg = (...args: string[]) =>
  execFileSync("ffmpeg", ["-v", "error", "-y", ...args], { maxBuffer: 2 ** 28 });

/**
 * One second each, so a colour tells the place in the clip: lime runs from second 1 to 2 and blue
 * from 2 to 3.
 */
const COLOURS = ["red", "lime", "blue", "white"];
const tone = (hertz: number, sec: number) => [
  "-f",
  "lavfi",
  "-i",
  `sine=${hertz}:r=48000:d=${sec}`,
];

beforeAll(async () => {
  const takes = {
    walk: made("video", "walk", { params: { audio: true } }),
    quay: made("image", "quay"),
    read: made("voice", "read"),
    theme: made("music", "theme"),
  };
  const file = (take: keyof typeof takes) => join(root, takes[take].output?.path ?? "");
  // ffmpeg doesn't create folders, so those for the takes and for the movie have to exist before
  // anything is written.
  mkdirSync(dirname(file("walk")), { recursive: true });
  mkdirSync(dirname(out), { recursive: true });
  const seconds = COLOURS.flatMap((c) => ["-f", "lavfi", "-i", `color=${c}:s=1280x720:r=24:d=1`]);
  // The four colours are inputs 0 to 3 and the tone comes after them, hence 4:a for the sound.
  // Another colour would shift that number, and n=4 with it.
  const joined = ["-filter_complex", "[0][1][2][3]concat=n=4[v]", "-map", "[v]", "-map", "4:a"];
  ffmpeg(...seconds, ...tone(300, 4), ...joined, "-pix_fmt", "yuv420p", file("walk"));
  ffmpeg("-f", "lavfi", "-i", "color=yellow:s=1280x720", "-frames:v", "1", file("quay"));
  ffmpeg(...tone(1000, 1.5), file("read"));
  ffmpeg(...tone(150, 0.7), file("theme"));

  const durations: Record<string, number> = {};
  for (const { output, kind } of Object.values(takes)) {
    // Images are skipped, as a still has no length of its own: the shot that shows it sets one.
    // The other lengths are measured from the files and kept by the take's path.
    if (output && kind !== "image") {
      durations[output.path] = (await cut.probe(join(root, output.path))).durationSec;
    }
  }
  // The blank line is there on purpose. In a subtitle file it would end the entry, and the test
  // for players checks that "Anyone?" isn't lost.
  const line = { text: "Who’s there?\n\nAnyone?" };
  const walk = {
    selectedTake: "walk",
    read: "read",
    line,
    edit: { inSec: 1, outSec: 3, lineDelaySec: 0.5, ownSound: 0.5 },
  };
  input = episode(
    "film",
    [scene([walk, { picture: "quay", durationSec: 1 }, { durationSec: 1 }])],
    {
      root,
      out,
      durations,
      generations: Object.values(takes),
      card: { title: "The Last Ferry", lines: ["Filmed with Ada Camera"], durationSec: 1 },
    },
  );
  input.production.sound = { music: "media/lab/theme.wav" };
});

/** The colour of every frame in turn, with the frame on which it starts. */
function colours(movie: string): [name: string, frame: number][] {
  // A patch away from the edges is averaged to one pixel, so each frame comes out as three bytes:
  // red, green and blue.
  const corner = "crop=64:64:200:200,scale=1:1:flags=area";
  const raw = ["-f", "rawvideo", "-pix_fmt", "rgb24", "pipe:1"];
  const pixels = ffmpeg("-i", movie, "-vf", corner, ...raw);
  const runs: [string, number][] = [];
  for (let frame = 0; frame * 3 < pixels.length; frame++) {
    const bright = [...pixels.subarray(frame * 3, frame * 3 + 3)].map((value) => value > 128);
    // The name lists the channels brighter than half: yellow gives "RG", lime gives "G", and a
    // frame with none is "dark". A frame is noted only where the name changes, so a held picture
    // adds no entry.
    const name = bright.map((on, n) => (on ? "RGB".charAt(n) : "")).join("") || "dark";
    if (runs.at(-1)?.[0] !== name) runs.push([name, frame]);
  }
  return runs;
}

/** How loud a tone is in a tenth of a second of the movie. */
function listener(movie: string): (hertz: number, atSec: number) => number {
  const raw = ffmpeg("-i", movie, "-ac", "1", "-ar", "48000", "-f", "f32le", "pipe:1");
  // A Float32Array needs an offset that is a multiple of 4, which a Buffer's place in its memory
  // need not be. The slice copies the bytes to a memory of their own that starts at 0.
  const samples = new Float32Array(raw.buffer.slice(raw.byteOffset, raw.byteOffset + raw.length));
  return (hertz, atSec) => {
    let [real, imaginary] = [0, 0];
    // This measures a single frequency. In 4800 samples, a tenth of a second, 150, 300 and 1000 Hz
    // make 15, 30 and 100 whole turns, so none of the tones leaks into another's reading. Dividing
    // by 2400, half the samples, gives the amplitude.
    for (let n = 0; n < 4800; n++) {
      const sample = samples[Math.round(atSec * 48000) + n] ?? 0;
      const angle = (2 * Math.PI * hertz * n) / 48000;
      real += sample * Math.cos(angle);
      imaginary += sample * Math.sin(angle);
    }
    return Math.hypot(real, imaginary) / 2400;
  };
}

test("an episode's records become its movie, to the frame and to the sound", async () => {
  const progress: number[] = [];
  const movie = await cut.renderCut(renderSpec(input, "cut"), (done) => progress.push(done));
  // The first shot takes 56 frames, and the still, the gap and the card take 24 each, which makes
  // 128.
  expect(movie.durationSec).toBeCloseTo(128 / 24, 2);
  expect(progress[0]).toBe(0);

  // The clip from its in point, its last frame held for the line, the still, then the gap and the card.
  expect(colours(out)).toEqual([
    ["G", 0],
    ["B", 24],
    ["RG", 56],
    ["dark", 80],
  ]);

  const heard = listener(out);
  const [clip, read, theme] = [300, 1000, 150];
  // The line starts 0.5 seconds in and lasts 1.5. The four windows, each a tenth of a second, lie
  // just before its start, just after it, just before its end at 2.0 and just after that.
  expect(heard(read, 0.38)).toBeLessThan(0.001);
  expect(heard(read, 0.52)).toBeGreaterThan(0.05);
  expect(heard(read, 1.88)).toBeGreaterThan(0.05);
  expect(heard(read, 2.02)).toBeLessThan(0.001);
  expect(heard(clip, 1)).toBeGreaterThan(10 * heard(clip, 2.7));
  // At 1.5 seconds the line is being spoken, so the music has to be clearly softer there than at
  // 2.45. The theme lasts only 0.7 seconds, so hearing it that late also shows that it is
  // repeated.
  expect(heard(theme, 2.45)).toBeGreaterThan(1.8 * heard(theme, 1.5));
  // The card starts at frame 104, about 4.33 seconds, and by then the music must be silent.
  expect(heard(theme, 4.4)).toBeLessThan(0.001);
});

test("the desk takes a still and the sound out of a movie", async () => {
  const clip = join(root, "media/lab/walk.mp4");
  const picture = join(root, "still.jpg");
  const sound = join(root, "audio.m4a");
  await cut.still(clip, 2.5, picture);
  // Second 2.5 is counted in the source clip, untouched by the episode's trims, and falls in its
  // blue part.
  expect(colours(picture)).toEqual([["B", 0]]);
  expect(await cut.probe(picture)).toMatchObject({ durationSec: 0, width: 1280, height: 720 });
  await cut.extractAudio(clip, sound);
  expect(await cut.probe(sound)).toMatchObject({ hasAudio: true, hasVideo: false });
  await expect(cut.probe(join(root, "gone.mp4"))).rejects.toThrow("gone.mp4");
});

test("players read the subtitles whole", () => {
  const file = join(root, "episode.srt");
  writeFileSync(file, srt(captions(input)));
  // ffmpeg reads the file as a player would and writes out what it understood, so text lost in
  // reading would be missing here.
  const read = ffmpeg("-i", file, "-f", "srt", "pipe:1").toString();
  expect(read.trim().split(/\r?\n/)).toEqual([
    "1",
    "00:00:00,500 --> 00:00:02,000",
    "Who’s there?",
    "Anyone?",
  ]);
});

test("the editor timeline is well-formed, and its times are exact", async () => {
  const timeline = fcpxml(renderSpec(input, "cut"), "Salt & <Pepper>");
  // Each time has to be 0s or a whole number over 24 or 2400: "56/24s" passes and "2.333s"
  // doesn't. What remains after the filter are the offenders, which a failing test then shows.
  const times = [...timeline.matchAll(/ (?:offset|start|duration|time|frameDuration)="(.*?)"/g)];
  expect(times.filter(([, time]) => !/^(?:0|[1-9]\d*\/(?:24|2400))s$/.test(time ?? ""))).toEqual(
    [],
  );

  // Node has no DOMParser, so the XML is parsed in the desk's window. The desk is ended in
  // finally, so that a failed expectation doesn't leave it running.
  const desk = await openDesk();
  try {
    const parsed = await desk.window.evaluate(`(() => {
      const text = ${JSON.stringify(timeline)};
      const timeline = new DOMParser().parseFromString(text, "application/xml");
      const heard = [...timeline.querySelectorAll("spine > * > audio")];
      return {
        problem: timeline.querySelector("parsererror")?.textContent,
        version: timeline.documentElement.getAttribute("version"),
        project: timeline.querySelector("project")?.getAttribute("name"),
        pictures: [...timeline.querySelector("spine").children].map((part) => part.tagName),
        roles: [...new Set(heard.map((sound) => sound.getAttribute("role")))],
      };
    })()`);
    // toEqual takes an undefined property as absent, so problem isn't listed here. If the XML were
    // malformed, the parser's message would turn up in the comparison.
    expect(parsed).toEqual({
      version: "1.10",
      project: "Salt & <Pepper>",
      pictures: ["asset-clip", "video", "gap", "gap"],
      roles: ["effects", "dialogue", "music"],
    });
  } finally {
    await desk.end();
  }
});

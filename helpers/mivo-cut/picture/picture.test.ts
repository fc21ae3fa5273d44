import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import type { ClipPart, PicturePart } from "../../../shared/renderSpec.ts";
import {
  buildProgram,
  countingClip,
  countsOf,
  ffmpeg,
  framesOf,
  gap,
  type Program,
} from "../program.fixture.ts";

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

const play = (inFrame: number, durationSec: number, more: Partial<ClipPart> = {}): ClipPart => ({
  kind: "clip",
  path: clip,
  inSec: inFrame / 24,
  durationSec,
  holdSec: 0,
  ...more,
});

test("each of 40 parts of odd lengths shows its frames from the first edge to the last", async () => {
  const parts = Array.from({ length: 40 }, (_, i) => play(i, 0.11 + 0.0137 * ((i * 7) % 13)));
  const { events, code } = await cut.render({ picture: parts });
  expect(code).toBe(0);

  let sec = 0;
  const expected = parts.flatMap(({ durationSec }, index) => {
    const first = Math.ceil(sec * 24 - 1e-6);
    sec += durationSec;
    const frames = Math.ceil(sec * 24 - 1e-6) - first;
    return Array.from({ length: frames }, (_, frame) => index + frame);
  });
  expect(countsOf(movie)).toEqual(expected);
  expect(events.at(-1)).toEqual({ type: "done", out: movie, durationSec: expected.length / 24 });
});

test.each<[string, Parameters<typeof play>, number[]]>([
  ["holds its last frame", [10, 3 / 24, { holdSec: 3 / 24 }], [10, 11, 12, 12, 12, 12]],
  ["stands still when it has no length", [20, 0, { holdSec: 3 / 24 }], [20, 20, 20]],
  ["stands still at its very end", [95, 0, { holdSec: 3 / 24 }], [95, 95, 95]],
  ["is padded when its file ends early", [93, 5 / 24], [93, 94, 95, 95, 95]],
  [
    "plays a stretch faster",
    [10, 10 / 24, { fast: { fromSec: 12 / 24, toSec: 18 / 24, rate: 2 } }],
    [10, 11, 12, 14, 16, 18, 19],
  ],
])("a clip %s", async (_, part, expected) => {
  await cut.render({ picture: [play(...part), gap(0.1)] });
  expect(countsOf(movie).slice(0, expected.length)).toEqual(expected);
});

test("clips of other rates and formats show what stands at each moment", async () => {
  const other = cut.path("other.webm");
  countingClip(cut.path("other.mp4"), { fps: 30 });
  ffmpeg("-i", cut.path("other.mp4"), "-c:v", "libvpx-vp9", "-lossless", "1", "-an", other);
  const part = (path: string) => play(24, 5 / 24, { path });
  await cut.render({ picture: [part(cut.path("other.mp4")), part(other)] });
  expect(countsOf(movie)).toEqual([30, 31, 32, 33, 35, 30, 31, 32, 33, 35]);
});

test("pictures stand upright whichever way they were taken, and flip when asked", async () => {
  const QUARTERS = "if(lt(Y,32),if(lt(X,32),40,90),if(lt(X,32),140,190))";
  const jpeg = ffmpeg(
    ...["-f", "lavfi", "-i", `color=s=64x64,format=gray,geq=lum='${QUARTERS}'`],
    ...["-frames:v", "1", "-q:v", "2", "-f", "mjpeg", "-"],
  );
  const stills = Array.from({ length: 8 }, (_, index): PicturePart => {
    const path = cut.path(`turned-${index + 1}.jpg`);
    writeFileSync(path, Buffer.concat([jpeg.subarray(0, 2), exif(index + 1), jpeg.subarray(2)]));
    return { kind: "still", path, durationSec: 1 / 24, motion: "none" };
  });
  const [upright] = stills;
  const flipped = { ...upright, flip: true } as PicturePart;
  await cut.render({ picture: [...stills, flipped] });

  const quarters = framesOf(movie).map((frame) =>
    [16 * 64 + 16, 16 * 64 + 48, 48 * 64 + 16, 48 * 64 + 48]
      .map((at) => "abcd"[Math.round(((frame[at] ?? 0) - 40) / 50)])
      .join(""),
  );
  expect(quarters).toEqual([
    ...["abcd", "badc", "dcba", "cdab", "acbd", "cadb", "dbca", "bdac"],
    "badc",
  ]);
});

test("a push moves steadily inwards, and bars lie over the picture", async () => {
  const path = cut.path("edge.png");
  const EDGE = "color=s=64x64,format=gray,geq=lum='if(lt(X,52),40,200)'";
  ffmpeg("-f", "lavfi", "-i", EDGE, "-frames:v", "1", path);
  await cut.render({
    picture: [{ kind: "still", path, durationSec: 8, motion: "push" }],
    letterboxBar: 8,
  });
  const frames = framesOf(movie);
  /** Where the edge stands: the light share of the row, to a fraction of a pixel. */
  const light = frames.map((frame) =>
    frame.subarray(32 * 64, 33 * 64).reduce((sum, grey) => sum + (grey - 40) / 160, 0),
  );
  const steps = light.slice(1).map((share, index) => share - (light[index] ?? 0));
  expect((light[0] ?? 0) - (light.at(-1) ?? 0)).toBeGreaterThan(1.5);
  expect(Math.max(...steps)).toBeLessThan(0.15);
  expect([frames[0]?.[7 * 64 + 60], frames[0]?.[56 * 64 + 60]]).toEqual([16, 16]);
  expect(frames[0]?.[9 * 64 + 60]).toBeGreaterThan(180);
});

test("a picture, its clips of any kind and a photo of them have the same colours", async () => {
  const [still, filmed, photo] = [cut.path("red.png"), cut.path("red.mp4"), cut.path("red.jpg")];
  ffmpeg("-f", "lavfi", "-i", "color=0xd02040:s=64x64:r=24:d=1", "-frames:v", "1", still);
  await cut.render({ picture: [{ kind: "still", path: still, durationSec: 1, motion: "none" }] });
  writeFileSync(filmed, readFileSync(movie));

  const camera = cut.path("camera.webm");
  const fullRange = ["-vf", "scale=out_range=pc,format=yuv420p", "-color_range", "pc"];
  ffmpeg("-i", filmed, ...fullRange, "-colorspace", "bt709", camera);
  const phone = cut.path("phone.mov");
  const linear = "zscale=t=linear:npl=203,format=gbrpf32le,zscale=p=bt2020";
  const hdr = `${linear},zscale=t=arib-std-b67:m=bt2020nc:r=tv:npl=203,format=yuv420p10le`;
  const tags = ["-color_primaries", "bt2020", "-color_trc", "arib-std-b67"];
  ffmpeg("-i", filmed, "-vf", hdr, "-c:v", "libx264", ...tags, "-colorspace", "bt2020nc", phone);

  const paths = [filmed, camera, phone];
  await cut.render({ picture: paths.map((path) => play(0, 1 / 24, { path })) });
  await cut.run("still", phone, "0", photo);
  const coloursOf = (file: string) =>
    ffmpeg("-i", file, "-vf", "scale=1:1", "-pix_fmt", "rgb24", "-f", "rawvideo", "-");
  const colours = [...coloursOf(filmed).subarray(0, 3), ...coloursOf(movie), ...coloursOf(photo)];
  expect(colours).toHaveLength(15);
  for (const [index, colour] of colours.entries()) {
    expect(Math.abs(colour - ([0xd0, 0x20, 0x40][index % 3] ?? 0))).toBeLessThan(8);
  }
});

/** The segment of a JPEG that tells how the camera was held. */
function exif(orientation: number): Buffer {
  const tiff = Buffer.from(
    "MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\0\0\0\0\0\0\0",
    "latin1",
  );
  tiff.writeUInt16BE(orientation, 18);
  const data = Buffer.concat([Buffer.from("Exif\0\0"), tiff]);
  const head = Buffer.from([0xff, 0xe1, 0, data.length + 2]);
  return Buffer.concat([head, data]);
}

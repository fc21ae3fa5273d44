/*
 * Renders short movies with the built program and compares the frames that come out with those
 * expected. Counting clips carry their frame number as a grey, so a wrong moment shows up as a
 * wrong number; other tests measure greys or colours at chosen points. Each render replaces the
 * same movie file, so a test must read or copy its result before it renders again.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { expect, test } from "vitest";
import type { ClipPart, PicturePart } from "../../../shared/renderSpec.ts";
import {
  clip,
  countingClip,
  countsOf,
  ffmpeg,
  framesOf,
  inFolder,
  movie,
  render,
  run,
} from "../program.fixture.ts";

/**
 * Frame n of the 24 fps clip begins at n / 24, so play(10, 0.125) shows frames 10, 11 and 12. What
 * stands in more wins, even over the path.
 */
const play = (inFrame: number, durationSec: number, more: Partial<ClipPart> = {}): ClipPart => ({
  kind: "clip",
  path: clip,
  inSec: inFrame / 24,
  durationSec,
  holdSec: 0,
  ...more,
});

test("each of 40 parts of odd lengths shows its frames from the first edge to the last", async () => {
  // As 7 and 13 share no divisor, thirteen parts in a row have thirteen lengths, from 2.64 to 6.59
  // frames. None is whole, so an error in rounding the edges would show.
  const parts = Array.from({ length: 40 }, (_, i) => play(i, 0.11 + 0.0137 * ((i * 7) % 13)));
  const { events, code } = await render({ picture: parts });
  expect(code).toBe(0);

  let sec = 0;
  const expected = parts.flatMap(({ durationSec }, index) => {
    // A part gets the frames that begin within it, so both edges round up. The first part ends at
    // 2.64 and gets frames 0 to 2; the second ends at 7.58 and gets 3 to 7, which show clip frames
    // 1 to 5. The small deduction keeps a float error from pushing a whole edge up by one.
    const first = Math.ceil(sec * 24 - 1e-6);
    sec += durationSec;
    const frames = Math.ceil(sec * 24 - 1e-6) - first;
    return Array.from({ length: frames }, (_, frame) => index + frame);
  });
  expect(countsOf(movie)).toEqual(expected);
  expect(events.at(-1)).toEqual({ type: "done", out: movie, durationSec: expected.length / 24 });
});

test("a clip holds its last frame, is padded when its file ends early, and plays faster", async () => {
  const [one, speed] = [1 / 24, { fromSec: 12 / 24, toSec: 18 / 24, rate: 2 }];
  // The clip's last frame is 95. In the fast case, the six frames from 12 to 18 pass at double
  // speed and take three movie frames (12, 14, 16), so ten frames of clip fill seven of the movie.
  const parts: [ClipPart, number[]][] = [
    [play(10, 3 * one, { holdSec: 3 * one }), [10, 11, 12, 12, 12, 12]],
    [play(20, 0, { holdSec: 3 * one }), [20, 20, 20]],
    [play(95, 0, { holdSec: 3 * one }), [95, 95, 95]],
    [play(93, 5 * one), [93, 94, 95, 95, 95]],
    [play(10, 10 * one, { fast: speed }), [10, 11, 12, 14, 16, 18, 19]],
  ];
  await render({ picture: parts.map(([part]) => part) });
  expect(countsOf(movie)).toEqual(parts.flatMap(([, shown]) => shown));
});

test("clips of other rates and formats show what stands at each moment", async () => {
  const other = inFolder("other.webm");
  countingClip(inFolder("other.mp4"), { fps: 30 });
  ffmpeg("-i", inFolder("other.mp4"), "-c:v", "libvpx-vp9", "-lossless", "1", "-an", other);
  const part = (path: string) => play(24, 5 / 24, { path });
  await render({ picture: [part(inFolder("other.mp4")), part(other)] });
  // At 30 fps the in point of one second is frame 30. Each movie frame moves on by 1.25 source
  // frames, and the one already begun is shown: 31.25 gives 31, 33.75 gives 33, and 35 is met
  // exactly, so 34 is skipped.
  expect(countsOf(movie)).toEqual([30, 31, 32, 33, 35, 30, 31, 32, 33, 35]);
});

test("a clip of 10-bit H.265, which not every window can show, is in the movie", async () => {
  const path = inFolder("deep.mp4");
  const lossless = ["-c:v", "libx265", "-x265-params", "lossless=1:log-level=error"];
  ffmpeg("-i", clip, ...lossless, "-pix_fmt", "yuv420p10le", "-tag:v", "hvc1", path);
  await render({ picture: [play(24, 5 / 24, { path })] });
  const greys = framesOf(movie).map((frame) => frame.reduce((a, b) => a + b) / frame.length);
  // Checked before the loop, which would pass on an empty list. The clip starts at frame 24, whose
  // grey is 16 + 2 * 24 = 64.
  expect(greys).toHaveLength(5);
  // Ten bits don't come to eight without a little loss.
  for (const [i, grey] of greys.entries()) expect(Math.abs(grey - (64 + 2 * i))).toBeLessThan(3);
});

test.each(["late.mov", "late.mkv"])("the picture of %s stands before it begins", async (name) => {
  const [path, photo] = [inFolder(name), inFolder("late.jpg")];
  // The offset applies only to the input after it: the picture begins at 0.5 seconds, or frame 12,
  // while the sound still begins at 0. So movie time 13 / 24 shows picture frame 1, and 36 / 24
  // shows frame 24.
  const tracks = ["-itsoffset", "0.5", "-i", clip, "-i", clip, "-map", "0:v", "-map", "1:a"];
  ffmpeg(...tracks, "-c:v", "copy", "-c:a", "pcm_s16le", path);
  const [before, across, after] = [play(3, 2 / 24), play(10, 4 / 24), play(36, 2 / 24)];
  await render({ picture: [before, across, after].map((part) => ({ ...part, path })) });
  expect(countsOf(movie)).toEqual([0, 0, 0, 0, 0, 1, 24, 25]);
  expect((await run("still", path, "0.2", photo)).code).toBe(0);
});

test("pictures stand upright whichever way they were taken, and flip when asked", async () => {
  const QUARTERS = "if(lt(Y,32),if(lt(X,32),40,90),if(lt(X,32),140,190))";
  const jpeg = ffmpeg(
    ...["-f", "lavfi", "-i", `color=s=64x64,format=gray,geq=lum='${QUARTERS}'`],
    ...["-frames:v", "1", "-q:v", "2", "-f", "mjpeg", "-"],
  );
  const stills = Array.from({ length: 8 }, (_, index): PicturePart => {
    const path = inFolder(`turned-${index + 1}.jpg`);
    // The segment goes in right after the two bytes that open a JPEG, so the same picture data
    // serves all eight orientations.
    writeFileSync(path, Buffer.concat([jpeg.subarray(0, 2), exif(index + 1), jpeg.subarray(2)]));
    return { kind: "still", path, durationSec: 1 / 24, motion: "none" };
  });
  const [upright] = stills;
  const flipped = { ...upright, flip: true } as PicturePart;
  await render({ picture: [...stills, flipped] });

  // Reads the middle of each quarter, row by row. The greys lie 50 apart, so rounding turns them
  // into a to d even after some loss in encoding; orientation 6, a quarter turn clockwise, gives
  // "cadb".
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
  const path = inFolder("edge.png");
  const EDGE = "color=s=64x64,format=gray,geq=lum='if(lt(X,52),40,200)'";
  ffmpeg("-f", "lavfi", "-i", EDGE, "-frames:v", "1", path);
  await render({
    picture: [{ kind: "still", path, durationSec: 8, motion: "push" }],
    letterboxBar: 8,
  });
  const frames = framesOf(movie);
  /** Where the edge stands: the light share of the row, to a fraction of a pixel. */
  const light = frames.map((frame) =>
    frame.subarray(32 * 64, 33 * 64).reduce((sum, grey) => sum + (grey - 40) / 160, 0),
  );
  const steps = light.slice(1).map((share, index) => share - (light[index] ?? 0));
  // Eight seconds reach the full push of 0.12. The edge stands 20 pixels right of the centre and
  // ends about 22.4 from it, so roughly two light columns leave the frame.
  expect((light[0] ?? 0) - (light.at(-1) ?? 0)).toBeGreaterThan(1.5);
  expect(Math.max(...steps)).toBeLessThan(0.15);
  // Rows 7 and 56 are the inner rows of the two bars. Column 60 lies in the light part, so black
  // there can only come from a bar.
  expect([frames[0]?.[7 * 64 + 60], frames[0]?.[56 * 64 + 60]]).toEqual([16, 16]);
  expect(frames[0]?.[9 * 64 + 60]).toBeGreaterThan(180);
});

test("a picture, its clips of any kind and a photo of them have the same colours", async () => {
  const [still, filmed, photo] = [inFolder("red.png"), inFolder("red.mp4"), inFolder("red.jpg")];
  ffmpeg("-f", "lavfi", "-i", "color=0xd02040:s=64x64:r=24:d=1", "-frames:v", "1", still);
  await render({ picture: [{ kind: "still", path: still, durationSec: 1, motion: "none" }] });
  // Copied, since the next render overwrites the movie.
  writeFileSync(filmed, readFileSync(movie));

  const camera = inFolder("camera.webm");
  const fullRange = ["-vf", "scale=out_range=pc,format=yuv420p", "-color_range", "pc"];
  ffmpeg("-i", filmed, ...fullRange, "-colorspace", "bt709", camera);
  const phone = inFolder("phone.mov");
  const linear = "zscale=t=linear:npl=203,format=gbrpf32le,zscale=p=bt2020";
  const hdr = `${linear},zscale=t=arib-std-b67:m=bt2020nc:r=tv:npl=203,format=yuv420p10le`;
  const tags = ["-color_primaries", "bt2020", "-color_trc", "arib-std-b67"];
  ffmpeg("-i", filmed, "-vf", hdr, "-c:v", "libx264", ...tags, "-colorspace", "bt2020nc", phone);

  const paths = [filmed, camera, phone];
  await render({ picture: paths.map((path) => play(0, 1 / 24, { path })) });
  await run("still", phone, "0", photo);
  const coloursOf = (file: string) =>
    ffmpeg("-i", file, "-vf", "scale=1:1", "-pix_fmt", "rgb24", "-f", "rawvideo", "-");
  // Each frame shrinks to one pixel of three bytes. One frame of the filmed clip, three of the
  // movie and the photo make 15, and index % 3 tells the channel.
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
  // The length counts its own two bytes but not the marker: 32 bytes of data give 34. It must stay
  // below 256, as the high byte is fixed at 0.
  const head = Buffer.from([0xff, 0xe1, 0, data.length + 2]);
  return Buffer.concat([head, data]);
}

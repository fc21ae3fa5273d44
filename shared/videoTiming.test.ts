/*
 * Builds MP4 boxes byte by byte in memory and checks what the reader makes of them. Small builders
 * nest into whole tracks, which are served through an in-memory byte source, so no clip files are
 * needed. Two tests spy on that source's reads, to hold the reader to a bounded amount of work on
 * hostile nesting and repeated tables. The last table checks the rate arithmetic by itself.
 */
import { describe, expect, test, vi } from "vitest";
import { type ByteSource, measuredRate, readTrack, readVideoTiming } from "./videoTiming.ts";

const uint32 = (...values: number[]) => {
  const bytes = Buffer.alloc(4 * values.length);
  values.forEach((value, index) => {
    bytes.writeUInt32BE(value, 4 * index);
  });
  return bytes;
};
const box = (type: string, ...parts: Uint8Array[]) => {
  const body = Buffer.concat(parts);
  return Buffer.concat([uint32(body.length + 8), Buffer.from(type), body]);
};
/**
 * A size field of 1 says that the real size follows the type as 64 bits, so the header takes 16
 * bytes instead of 8.
 */
const longBox = (type: string, ...parts: Uint8Array[]) => {
  const body = Buffer.concat(parts);
  return Buffer.concat([uint32(1), Buffer.from(type), uint32(0, body.length + 16), body]);
};
/**
 * Serves "mdhd" and "mvhd" alike: in version 0 the reader takes the scale at byte 12 of the body
 * and the duration at byte 16.
 */
const timeHeader = (type: string, scale: number, duration: number) =>
  box(type, uint32(0, 0, 0, scale, duration, 0));
const handler = (kind: string) => box("hdlr", uint32(0, 0), Buffer.from(kind), uint32(0));
const soundTrack = box("trak", box("mdia", handler("soun")));

function videoTrack(scale: number, runs: [count: number, duration: number][], duration = 0) {
  // The 7 is the track id, which the "trex" box below must repeat. Width and height are 16.16
  // fixed point, hence the factor 65536; 1079.6 has to come back rounded to 1080.
  const tkhd = box(
    "tkhd",
    uint32(0, 0, 0, 7, ...Array(15).fill(0), 1920 * 65536, 1079.6 * 65536, 0),
  );
  const stts = box("stts", uint32(0, runs.length, ...runs.flat()));
  return box(
    "trak",
    tkhd,
    box(
      "mdia",
      timeHeader("mdhd", scale, duration),
      handler("vide"),
      box("minf", box("stbl", stts)),
    ),
  );
}

const sourceOf = (...parts: Uint8Array[]): ByteSource => {
  const bytes = Buffer.concat(parts);
  return {
    size: bytes.length,
    // Cuts short at the end of the bytes, as the reader expects of a source.
    read: async (offset, length) => bytes.subarray(offset, offset + length),
  };
};
const timingOf = (...moov: Uint8Array[]) =>
  readVideoTiming(sourceOf(longBox("mdat", Buffer.alloc(20)), box("moov", ...moov)));

describe("readVideoTiming", () => {
  test("a clip with sound, behind a box of 64-bit size", async () => {
    const timing = await timingOf(soundTrack, videoTrack(24000, [[48, 1001]], 48048));
    expect(timing).toEqual({
      rate: { num: 24000, den: 1001 },
      frames: 48,
      durationSec: 2.002,
      width: 1920,
      height: 1080,
      variable: false,
      hasAudio: true,
    });
  });

  // At 600 units a second, 25 units a frame give 24 fps. One odd frame is tolerated, two make the
  // clip variable. In the third case 30 frames take 750 units, and 600 * 30 / 750 is 24 again.
  test.each<[string, [number, number][], object]>([
    [
      "a shorter last frame",
      [
        [47, 25],
        [1, 9],
      ],
      { rate: { num: 24, den: 1 }, variable: false },
    ],
    [
      "two odd frames",
      [
        [46, 25],
        [2, 9],
      ],
      { rate: { num: 24, den: 1 }, variable: true },
    ],
    [
      "no duration that half the frames share: the mean",
      [
        [10, 20],
        [10, 25],
        [10, 30],
      ],
      { rate: { num: 24, den: 1 }, variable: true },
    ],
    [
      "empty runs",
      [
        [0, 25],
        [9, 0],
      ],
      { rate: null, frames: null, durationSec: 0 },
    ],
  ])("%s", async (_, runs, expected) => {
    expect(await timingOf(videoTrack(600, runs))).toMatchObject(expected);
  });

  test("a fragmented movie takes its rate from the track's defaults and its length from the movie", async () => {
    const mvex = box("mvex", box("trex", uint32(0, 7, 1, 512, 0, 0)));
    const movie = timeHeader("mvhd", 1000, 2500);
    // A duration of all ones means unknown and is read as 0, so the length falls back to the movie
    // header: 2500 / 1000. The rate is 12800 / 512.
    const unknown = videoTrack(12800, [], 0xffffffff);
    expect(await timingOf(movie, unknown, mvex)).toMatchObject({
      rate: { num: 25, den: 1 },
      frames: null,
      durationSec: 2.5,
    });
  });

  test("containers that nest without end are left alone", async () => {
    let nest: Uint8Array = Buffer.alloc(0);
    for (let depth = 0; depth < 500; depth++) nest = box("edts", nest);
    const source = sourceOf(nest);
    const read = vi.spyOn(source, "read");
    await readTrack(source, { type: "trak", start: 0, body: 0, end: source.size });
    expect(read.mock.calls.length).toBeLessThan(100);
  });

  test("of a track's thousands of tables one is read", async () => {
    const tables = Array.from({ length: 1000 }, () => box("stts", uint32(0, 1, 24, 1)));
    const source = sourceOf(...tables);
    const read = vi.spyOn(source, "read");
    const track = await readTrack(source, { type: "trak", start: 0, body: 0, end: source.size });
    expect(track.runs).toEqual([{ count: 24, duration: 1 }]);
    // One read for the header of each table, and one more for the body of the first.
    expect(read).toHaveBeenCalledTimes(tables.length + 1);
  });

  test("what is no movie with pictures", async () => {
    expect(await timingOf(soundTrack)).toBeNull();
    expect(
      await readVideoTiming(sourceOf(Buffer.from("#EXTM3U\nhttp://example.com/a.ts"))),
    ).toBeNull();
    // Claims 9999 bytes, more than the source holds, which ends the walk before the valid movie
    // behind it is reached.
    const pastTheEnd = Buffer.concat([uint32(9999), Buffer.from("free")]);
    expect(
      await readVideoTiming(sourceOf(pastTheEnd, box("moov", videoTrack(24, [[1, 1]])))),
    ).toBeNull();
  });
});

// 90000 / 3754 is about 23.974, within one part in ten thousand of 24000 / 1001, so the standard
// rate is given. 1000 / 41 is near none and stays as it is; 1000 fps is above the limit.
test.each([
  [90000, 3754, { num: 24000, den: 1001 }],
  [1000, 41, { num: 1000, den: 41 }],
  [59.94, 1, { num: 60000, den: 1001 }],
  [12.5, 1, { num: 25, den: 2 }],
  [1000, 1, null],
  [24, 0, null],
])("%d units a second at %d a frame", (num, den, rate) => {
  expect(measuredRate(num, den)).toEqual(rate);
});

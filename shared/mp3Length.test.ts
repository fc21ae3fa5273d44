import { execFileSync } from "node:child_process";
import { expect, test } from "vitest";
import { mp3Length } from "./mp3Length.ts";

const mp3 = (...options: string[]): Buffer =>
  execFileSync("ffmpeg", [
    ...["-v", "error", "-f", "lavfi", "-i", "anoisesrc=a=0.2:d=5", ...options, "-f", "mp3", "-"],
  ]);

const lengthOf = (bytes: Buffer) =>
  mp3Length({
    size: bytes.length,
    read: async (offset, length) => bytes.subarray(offset, offset + length),
  });

test.each<[string, string[]]>([
  ["one bit rate", ["-b:a", "128k"]],
  ["a changing bit rate", ["-q:a", "6"]],
  ["no facts of its frames", ["-q:a", "4", "-write_xing", "0"]],
  ["a slow sample rate", ["-ar", "22050", "-ac", "1"]],
  ["the slowest one", ["-ar", "8000", "-b:a", "16k"]],
  [
    "words before and behind it",
    ["-metadata", `title=${"A bell ".repeat(200)}`, "-write_id3v1", "1"],
  ],
])("a recording of 5 seconds with %s", async (_, options) => {
  const seconds = (await lengthOf(mp3(...options))) ?? 0;
  expect(seconds).toBeGreaterThanOrEqual(5);
  expect(seconds).toBeLessThan(5.3);
});

test("a recording of hours is never held whole", async () => {
  const frame = Buffer.alloc(384);
  frame.writeUInt32BE(0xfffb9400);
  const frames = Buffer.alloc(4 * 1024 * 1024, frame);
  const size = 300_000 * frame.length;
  const asked: number[] = [];
  const read = async (offset: number, length: number) => {
    asked.push(length);
    const start = offset % frame.length;
    return frames.subarray(start, start + Math.min(length, size - offset));
  };
  const seconds = await mp3Length({ size, read });
  expect(seconds).toBeCloseTo(7200, 3);
  expect(Math.max(...asked)).toBeLessThan(frames.length);
});

test("what is no MP3, or breaks off into something else, has no length here", async () => {
  const whole = mp3();
  expect(await lengthOf(Buffer.alloc(0))).toBeNull();
  expect(await lengthOf(Buffer.from("A bell rings."))).toBeNull();
  expect(await lengthOf(Buffer.concat([whole.subarray(0, 20_000), Buffer.alloc(5000)]))).toBeNull();
});

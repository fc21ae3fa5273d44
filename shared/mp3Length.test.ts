import { execFileSync } from "node:child_process";
import { expect, test } from "vitest";
import { mp3Length } from "./mp3Length.ts";

const mp3 = (...options: string[]): Buffer =>
  execFileSync("ffmpeg", [
    ...["-v", "error", "-f", "lavfi", "-i", "anoisesrc=a=0.2:d=5", ...options, "-f", "mp3", "-"],
  ]);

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
])("a recording of 5 seconds with %s", (_, options) => {
  const seconds = mp3Length(mp3(...options)) ?? 0;
  expect(seconds).toBeGreaterThanOrEqual(5);
  expect(seconds).toBeLessThan(5.3);
});

test("what is no MP3, or breaks off into something else, has no length here", () => {
  const whole = mp3();
  expect(mp3Length(Buffer.alloc(0))).toBeNull();
  expect(mp3Length(Buffer.from("A bell rings."))).toBeNull();
  expect(mp3Length(Buffer.concat([whole.subarray(0, 20_000), Buffer.alloc(5000)]))).toBeNull();
});

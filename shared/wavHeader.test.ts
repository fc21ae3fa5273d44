import { expect, test } from "vitest";
import { readWavHeader } from "./wavHeader.ts";

/** The head of a recording that plays 1,000 bytes a second, whose sound is said to have this length. */
function head(length: number): Buffer {
  const bytes = Buffer.from(`RIFF....WAVEfmt ${"\0".repeat(20)}data....`, "latin1");
  bytes.writeUInt32LE(16, 16);
  bytes.writeUInt32LE(1000, 28);
  bytes.writeUInt32LE(length, 40);
  return bytes;
}

test.each([
  ["whole", 3000, 3044, { durationSec: 3, isStreamed: false }],
  ["cut off", 3000, 2044, { durationSec: 2, isStreamed: false }],
  ["streamed without a length", 0, 3044, { durationSec: 3, isStreamed: true }],
  ["streamed with the largest length", 0xffffffff, 3044, { durationSec: 3, isStreamed: true }],
  ["streamed with one near the largest", 0x7ffff000, 3044, { durationSec: 3, isStreamed: true }],
])("a recording that is %s", (_, length, fileSize, told) => {
  expect(readWavHeader(head(length), fileSize)).toEqual(told);
});

/*
 * Feeds the body readers from generators, to check that lines survive cuts at any byte and that a
 * body over the limit is given up early.
 */
import { expect, test } from "vitest";
import { readBytes, readLines } from "./body.ts";
import { ending } from "./endings.fixture.ts";

/**
 * Cuts by bytes, not characters: at size 1, the two bytes of "é" come in separate chunks.
 */
async function* chunks(text: string, size: number) {
  const bytes = Buffer.from(text);
  for (let at = 0; at < bytes.length; at += size) yield bytes.subarray(at, at + size);
}

async function linesOf(text: string, size: number, last: boolean) {
  const lines: string[] = [];
  for await (const line of readLines(chunks(text, size), { last })) lines.push(line);
  return lines;
}

test.each([1, 3, 1000])("lines come whole from chunks of %i bytes", async (size) => {
  const text = "data: été\n\ndata: ☃ 🎬\nhalf a li";
  const whole = ["data: été", "", "data: ☃ 🎬"];
  expect(await linesOf(text, size, false)).toEqual(whole);
  expect(await linesOf(text, size, true)).toEqual([...whole, "half a li"]);
});

// The last column is how many bytes are pulled. Without an end, the 31st chunk would make 310,
// over 300. An announced 301 is refused at the first chunk, after 10.
test.each([
  ["of 300 bytes", 300, "300", 300],
  ["whose length is not told", 300, null, 300],
  ["without an end", Number.POSITIVE_INFINITY, null, 310],
  ["that announces more", 300, "301", 10],
])("of a body %s no more than 300 bytes are kept", async (_what, length, announced, read) => {
  let sent = 0;
  async function* body() {
    while (sent < length) {
      sent += 10;
      yield Buffer.alloc(10);
    }
  }
  const headers = new Headers(announced === null ? {} : { "Content-Length": announced });
  const told = await ending(
    readBytes({ headers, body: body() }, 300).then((bytes) => bytes.length),
  );
  expect(told).toBe(read === 300 ? "300" : "Refusal: The service sent more than any output holds.");
  // `sent` grows only when the reader asks for more, so it shows where reading stopped.
  expect(sent).toBe(read);
});

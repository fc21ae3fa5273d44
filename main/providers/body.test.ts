import { expect, test } from "vitest";
import { readLines } from "./body.ts";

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

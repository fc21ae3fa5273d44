import { expect, test } from "vitest";
import { splitLineAtMiddle } from "./splitLine.ts";

test.each([
  ["Wait. I can explain everything to you.", ["Wait.", "I can explain everything to you."]],
  [" Hello, world, and friends ", ["Hello, world,", "and friends"]],
  ["“Go!” he said. Nobody went.", ["“Go!” he said.", "Nobody went."]],
  ["Eleven people came off the boat", ["Eleven people", "came off the boat"]],
  ["aa bb cc", ["aa", "bb cc"]],
  ["Wait…", undefined],
  ["« Partez ! » dit-il sans se retourner.", ["« Partez ! »", "dit-il sans se retourner."]],
  ["Dites « non », s’il vous plaît", ["Dites « non »,", "s’il vous plaît"]],
  ["Tu viens ?", ["Tu", "viens ?"]],
  ["Non !", undefined],
  ["", undefined],
])("%s", (line, halves) => {
  expect(splitLineAtMiddle(line)).toEqual(halves);
});

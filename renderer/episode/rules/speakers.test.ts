import { expect, test } from "vitest";
import { shot } from "../../takes/takes.fixture.ts";
import { isIn } from "./speakers.ts";

test.each([
  ["is seen", { characters: ["char_ida"] }, true],
  ["is only heard", { line: { characterId: "char_ida", text: "Go." } }, true],
  ["has no words yet", { line: { characterId: "char_ida", text: " " } }, false],
])("whoever %s is in the shot: %j, %o", (_, members, is) => {
  expect(isIn(shot("shot_1", members), "char_ida")).toBe(is);
});

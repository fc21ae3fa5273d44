import { expect, test } from "vitest";
import { character, shot } from "../../takes/takes.fixture.ts";
import { isIn, narratorIn } from "./speakers.ts";

test.each([
  ["is seen", { characters: ["char_ida"] }, true],
  ["is only heard", { line: { characterId: "char_ida", text: "Go." } }, true],
  ["has no words yet", { line: { characterId: "char_ida", text: " " } }, false],
])("whoever %s is in the shot: %j, %o", (_, members, is) => {
  expect(isIn(shot("shot_1", members), "char_ida")).toBe(is);
});

test.each([
  ["Narrator", true],
  ["La narratrice", true],
  ["Erzählerin", true],
  ["ナレーター", true],
  ["Ines", false],
])("%s narrates the show: %o", (name, is) => {
  expect(narratorIn([character("char_1", name)]) !== undefined).toBe(is);
});

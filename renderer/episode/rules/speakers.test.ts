import { expect, test } from "vitest";
import { character, shot } from "../../takes/takes.fixture.ts";
import { isIn, narratorIn, spokenBy } from "./speakers.ts";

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
  ["Voce narrante", true],
  ["ナレーター", true],
  ["Der Märchenerzähler", false],
  ["Ines", false],
])("%s narrates the show: %o", (name, is) => {
  expect(narratorIn([character("char_1", name)]) !== undefined).toBe(is);
});

const byTom = { characterId: "char_tom", offScreen: true };
test.each([
  ["to one who isn't seen: off screen", {}, "char_tom", true],
  ["to the narrator: off screen", {}, undefined, true],
  ["by one who isn't seen to one who is: there", byTom, "char_ida", undefined],
  ["as a voice-over to another one who is seen: as one", { offScreen: true }, "char_ben", true],
])("a line is given %s", (_, members, id, offScreen) => {
  const line = { characterId: "char_ida", text: "Go.", ...members };
  const said = shot("shot_1", { characters: ["char_ida", "char_ben"], line });
  expect(spokenBy(id, said)).toEqual({ characterId: id, offScreen });
});

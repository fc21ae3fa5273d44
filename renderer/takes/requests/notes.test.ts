import { expect, test } from "vitest";
import { context, production, shot } from "../takes.fixture.ts";
import { clipRequest } from "./clips.ts";
import { withChangeNote, withDirection } from "./notes.ts";
import { castPictureRequest, placePictureRequest, shotPictureRequest } from "./pictures.ts";

const episode = production([shot("shot_1", { characters: ["char_ines"], place: "place_1" })]);
const picture = shotPictureRequest(context(), episode, "shot_1");
const clip = clipRequest(context(), episode, "shot_1");

test("a shown picture is changed in one thing, and kept in all else", () => {
  const shown = "media/char_ines.png";
  const { prompt, references } = withChangeNote(context(), picture, " her coat\nis red ", shown);
  expect(prompt).toMatch(
    /^Edit the first reference picture\. Change only this: her coat is red\. Keep /u,
  );
  expect(references.map(({ path }) => path)).toEqual([
    shown,
    "media/look.png",
    "media/char_ines-body.png",
    "media/pier.png",
  ]);
});

test("a change of lettering is told without its brackets", () => {
  const { prompt } = withChangeNote(context(), picture, "札を【閉店】に。", "media/shown.png");
  expect(prompt).toContain("Change only this: 札を閉店に。 Keep");
  // The picture is told as it was, with its old lettering.
  expect(prompt).toContain("Apart from this change, the picture is: ");
});

test("an edit is not told to leave the picture's own people, clothes and place out", () => {
  const design = [
    picture,
    castPictureRequest(context(), "char_ines", "portrait"),
    castPictureRequest(context(), "char_ines", "body"),
    placePictureRequest(context(), "place_1"),
  ];
  for (const request of design) {
    const { prompt } = withChangeNote(context(), request, "a red coat", "media/shown.png");
    expect(prompt).not.toMatch(/Match the|draw none|unchanged|without copying| {2}/u);
  }
});

test("a clip is told what the last take got wrong, or what to do from the start", () => {
  const retake = withChangeNote(context(), clip, "x".repeat(500));
  expect(retake.prompt.replace(clip.prompt, "")).toBe(
    ` The creator's note on the last take of this shot, to get right in this one: ${"x".repeat(400)}`,
  );
  expect(withDirection(clip, "slower").prompt.replace(clip.prompt, "")).toBe(
    " The creator's direction for this shot: slower",
  );
  // A provider refuses half a character.
  expect(withDirection(clip, `${"x".repeat(399)}🌊`).prompt).not.toMatch(/\p{Surrogate}/u);
  expect(withDirection(clip, " \n")).toBe(clip);
  expect(withDirection(picture, "slower")).toBe(picture);
  expect(withChangeNote(context(), picture, " ", "media/shown.png")).toBe(picture);
});

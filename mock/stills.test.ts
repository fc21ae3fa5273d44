/*
 * Checks that prompts made by the app's own request builders lead back to the intended stills. One
 * test rebuilds a show from a story and sends its shots, look, cast and places through those
 * builders; the other tries free wording and compares the stills folder with the stories' picture
 * lists.
 */
import { readdirSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import {
  castPictureRequest,
  lookRequest,
  placePictureRequest,
  shotPictureRequest,
} from "../renderer/takes/requests/pictures.ts";
import { context, production, shot } from "../renderer/takes/takes.fixture.ts";
import type { Character, ShotSize, Show } from "../shared/records.ts";
import { stillFile, stillFor } from "./stills.ts";
import { episode } from "./stories/season.ts";
import { FILM, type Shot, STORIES, type Story } from "./stories/stories.ts";

/**
 * The order matters: the search for upright stills is built from the first story, the wide one
 * from the second and the film.
 */
const [drama, keepers] = STORIES as [Story, Story];

/** The story as the desk holds it, once its plan has landed. */
function deskOf({ title, season, cast, places }: Story, format: Show["format"]) {
  // The fixture fills in whatever a story doesn't tell. Names double as ids for characters and
  // places, so the tests can pass a name where a request wants an id.
  const usual = context();
  const [someone] = usual.characters as [Character];
  return {
    ...usual,
    show: {
      ...usual.show,
      format,
      title,
      logline: season.logline,
      places: places.map((place) => ({ ...place, id: place.name })),
    },
    characters: cast.map(({ name, look }) => ({ ...someone, id: name, name, look })),
  };
}

/**
 * The expected still is taken out, so it can't reach the prompt. Line and lips are set only for
 * shots that speak.
 */
const record = ({ seconds, size, line, still: _, ...told }: Shot) =>
  shot("shot_1", {
    ...told,
    durationSec: seconds,
    size: size as ShotSize,
    ...(line && {
      line: { characterId: line.who, text: line.text, offScreen: line.offScreen === true },
      lips: line.onCamera === true,
    }),
  });

test.each([
  ["vertical", drama, [1, 2, 3, 4, 20].flatMap((n) => episode("vertical", n, 75))],
  ["series", keepers, [1, 2].flatMap((n) => episode("series", n, 300))],
  ["film", keepers, FILM.scenes.flatMap(({ shots }) => shots)],
] as const)("a %s is drawn with its own stills", (format, story, shots) => {
  const desk = deskOf(story, format);
  const found = (prompt: string) => stillFor(prompt, format === "vertical");
  for (const told of shots) {
    const { prompt } = shotPictureRequest(desk, production([record(told)]), "shot_1");
    // The description stands on both sides so that a failure names the shot.
    expect([told.description, found(prompt)]).toEqual([told.description, told.still]);
  }
  expect(found(lookRequest(desk).prompt)).toBe(story.look.still);
  for (const { name, portrait, body } of story.cast) {
    expect(found(castPictureRequest(desk, name, "portrait").prompt)).toBe(portrait);
    expect(found(castPictureRequest(desk, name, "body").prompt)).toBe(body);
  }
  for (const { name, still } of story.places) {
    expect(found(placePictureRequest(desk, name).prompt)).toBe(still);
  }
});

test("words of the creator's own find the nearest still, and every still is there", async () => {
  const nearest = (prompt: string) => stillFor(prompt, true);
  expect(nearest("A single film still: The mirror on the wall turns at dusk.")).toBe("mirror-dusk");
  // The setting is cut from the text and only compared with each caption's place, where a match
  // adds 0.1.
  expect(
    nearest(
      "A single film still: Close on Mia at night, in tears. Setting: The wheelhouse — narrow.",
    ),
  ).toBe("maude-night");
  // With no shared word the best score is 0.1, from captions whose place is empty too. That isn't
  // above the threshold, so a still is picked instead.
  expect(nearest("xyzzy")).not.toBe("");
  const files = readdirSync(join(import.meta.dirname, "stills"));
  const stills = STORIES.flatMap(({ pictures }) => Object.keys(pictures));
  // Fails for a missing file as well as for one that no story lists; both sides are sorted because
  // only the names matter.
  expect(files.sort()).toEqual(stills.map((still) => `${still}.jpg`).sort());
  // A JPEG begins with the bytes FF D8.
  expect(Buffer.from(await stillFile("pier-dusk")).readUInt16BE()).toBe(0xffd8);
});

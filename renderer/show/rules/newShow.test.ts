/*
 * Follows a new show's form through the creator's choices to the request that is sent. The
 * functions under test return a form instead of changing the one given, so the cases branch freely
 * from the shared start. Most of them turn on what a choice must leave alone: a look, a length, a
 * note or words that came from the creator.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { crewHash } from "../../../shared/crews/hashes.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { countWords } from "../../../shared/words.ts";
import {
  emptyForm,
  formAfter,
  newShowRequest,
  tooShort,
  withCrew,
  withExample,
  withFormat,
  withListedCrew,
  withOtherText,
  withWordsBack,
} from "./newShow.ts";

/**
 * Its 80 seconds lie between two steps of a vertical's length, which the request has to round.
 */
const own: OwnCrewFile = {
  kind: "mivo-crew",
  format: "vertical",
  crew: {
    ...newShowCrew("vertical"),
    id: "crew_000000000001",
    starts: { targetSec: 80, style: "noir", styleNote: "Rain" },
  },
  savedAt: "",
  rev: 1,
};
/**
 * The spaces around the text and the note show that the form keeps them and that the request trims
 * them.
 */
const start = { ...emptyForm("fr"), text: " A bell rings ", note: " Fog " };

test("a format brings its crew, length and season, and leaves the look", () => {
  const series = withFormat({ ...start, style: "anime" }, "series");
  expect(series).toMatchObject({ crew: "prime-time", targetSec: 300, season: 8 });
  expect(series).toMatchObject({ style: "anime", note: " Fog ", text: start.text });
  expect(withFormat(series, "film")).toMatchObject({ crew: "festival", targetSec: 120 });
  // Choosing the format that is already set returns the same form; otherwise the creator's own
  // crew and its length would be reset.
  const chosen = withCrew(start, own.crew.id, [own]);
  expect(withFormat(chosen, "vertical")).toBe(chosen);
});

test("a crew brings what it starts a show with, and nothing else", () => {
  const film = withFormat(start, "film");
  expect(withCrew(film, "comedy", [])).toEqual({ ...film, crew: "comedy", targetSec: 90 });
  // The style changes because none was chosen, but a note that is neither blank nor an earlier
  // crew's stays.
  expect(withCrew(start, own.crew.id, [own])).toMatchObject({ style: "noir", note: " Fog " });
});

test("no crew takes the place of a look or a length that the creator chose for the format", () => {
  // A length is chosen for one format: withFormat clears the flag, so comedy may bring its 90
  // seconds.
  const film = withFormat({ ...start, isLengthChosen: true }, "film");
  expect(withCrew(film, "comedy", []).targetSec).toBe(90);
  const chosen = { ...film, style: "noir", isStyleChosen: true, isLengthChosen: true } as const;
  expect(withCrew(chosen, "bedtime", [])).toEqual({ ...chosen, crew: "bedtime" });
});

test("a crew's note on the look goes with its crew, and never takes the place of the creator's", () => {
  // A note of spaces counts as none, so the crew's Rain fills it and is remembered in crewNote. As
  // long as both are equal, another crew, another format or the loss of the crew empties it again.
  const filled = withCrew({ ...start, note: " " }, own.crew.id, [own]);
  const after = [
    withCrew(filled, "studio", [own]),
    withFormat(filled, "film"),
    withListedCrew(filled, []),
  ];
  expect([filled, ...after].map(({ note }) => note)).toEqual(["Rain", "", "", ""]);
  const written = withCrew({ ...filled, note: "Rain, and neon" }, "studio", [own]);
  expect(written.note).toBe("Rain, and neon");
});

test("no words of the creator's are lost to an example, nor to what they made of it", () => {
  const idea = { ...start, text: "A bell rings" };
  // The untouched wedding is dropped when the ferry replaces it, so aside holds just the bell, and
  // "My ferry" counts as the creator's words because it differs from the example.
  const changed = { ...withExample(withExample(idea, "A wedding"), "A ferry"), text: "My ferry" };
  expect(formAfter("My ferry", changed, "fr")?.text).toBe("A bell rings");
  const back = withWordsBack(changed);
  expect([back.text, withWordsBack(back).text]).toEqual(["A bell rings", "My ferry"]);
  expect(withExample(changed, "A wedding").aside).toBe("A bell rings\n\nMy ferry");
  expect(withOtherText(changed)).toMatchObject({ text: "My ferry", aside: "A bell rings" });
  expect(withOtherText(withExample(idea, "A wedding")).text).toBe("A bell rings");
  // The show was made from "My", not from the present text, so that text is kept too, after the
  // words put aside.
  expect(formAfter("My", changed, "fr")?.text).toBe("A bell rings\n\nMy ferry");
  expect(formAfter("A wedding", withExample(start, "A wedding"), "fr")?.text).toBe(start.text);
  // Here the text is what the show was made from and nothing is aside, so there is nothing to
  // begin the next form with.
  const own = withWordsBack(withExample(idea, "A wedding"));
  expect(formAfter("A bell rings", own, "fr")).toBe(null);
});

test("main is sent lengths and seasons that the format has", () => {
  // Seasons of a vertical go from 20 in steps of 5: 23 is 0.6 of a step above 20, which rounds to
  // one step and gives 25. In the same way 80 seconds become 75.
  const form = { ...withCrew(start, own.crew.id, [own]), season: 23 };
  expect(newShowRequest(form, [own])).toEqual({
    format: "vertical",
    idea: "A bell rings",
    style: "noir",
    styleNote: "Fog",
    language: "fr",
    targetSec: 75,
    seasonSize: 25,
    crew: own.crew.id,
    ownHash: crewHash(own.crew, "vertical"),
  });
  // The length is set after withFormat, which would reset it, and 9000 is held to the film's
  // longest. A film has no season sizes and the note is blank, so both keys are left out.
  const script = { ...withFormat(start, "film"), pasted: true, note: " ", targetSec: 9000 };
  expect(newShowRequest(script, [])).toEqual({
    format: "film",
    idea: "",
    script: "A bell rings",
    style: "photoreal",
    language: "fr",
    targetSec: 900,
    crew: "festival",
  });
});

test("a crew that was deleted gives way to the first one, once the crews are listed", () => {
  const form = { ...start, crew: own.crew.id };
  // An undefined list means that the crews are not read yet, so the choice has to survive it; an
  // empty list means that the crew is gone.
  expect([undefined, [own], []].map((listed) => withListedCrew(form, listed).crew)).toEqual([
    own.crew.id,
    own.crew.id,
    "studio",
  ]);
});

// The least counts are enough in themselves: 3 words for an idea, 20 for a script. Text without
// spaces must be counted too, or a Japanese sentence would pass for a single word.
test.each([
  ["a b", false, "idea"],
  [" a\nb  c ", false, undefined],
  ["word ".repeat(19), true, "script"],
  ["word ".repeat(20), true, undefined],
  ["灯台。", false, "idea"],
  ["灯台守に手紙が届く。", false, undefined],
  ["灯台守に手紙が届く。".repeat(2), true, "script"],
  ["守灯塔的人收到一封信。".repeat(5), true, undefined],
])("%j, pasted: %o, is too short: %s", (text, pasted, problem) => {
  expect(tooShort(pasted, countWords(text))).toBe(problem);
});

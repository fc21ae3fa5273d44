/*
 * Checks how lines, finished clips and scene cues become requests for reads, re-voicings and
 * music, and how deliveries and voices are put into words. The read and re-voicing cases start
 * from the line and episode below and swap one part through the context or a new production.
 * Builders return plain objects, so prompts and params are compared directly and no model is
 * called.
 */
import { expect, test } from "vitest";
import type { CharacterVoice } from "../../../shared/records.ts";
import { saysMore } from "../../../shared/shots/reads.ts";
import { context, ines, landed, production, shot, show, tomas } from "../takes.fixture.ts";
import {
  musicRequest,
  readRequest,
  revoiceRequest,
  shortDelivery,
  voiceDescription,
} from "./sound.ts";

const line = { characterId: "char_ines", text: "Twelve?", delivery: "low; then louder" };
const episode = production([shot("shot_1", { line })]);

// The cut at the first colon or semicolon comes before the search for refused words, so “then”
// behind it does no harm. “answers” is refused, but “answering” passes, as whole words are
// matched. The fourth case has eight words, over the limit of six.
test.each([
  ["whispering; then louder", "whispering"],
  ["counting them off: one, two", "counting them off"],
  ["she answers coldly", undefined],
  ["slow, as if it all came back now", undefined],
  ["answering machine", "answering machine"],
])("the delivery “%s” is said in short as %s", (delivery, short) => {
  expect(shortDelivery(delivery)).toBe(short);
});

test("a line is read by its character's voice", () => {
  // The tag “[low]” is there because the model key contains “eleven”, and it stops at the
  // delivery's semicolon.
  expect(readRequest(context(), episode, "shot_1")).toEqual({
    kind: "voice",
    modelKey: "openrouter:elevenlabs/eleven-v4",
    prompt: "[low] Twelve?",
    presets: {},
    params: { voiceId: "george", voiceName: "George" },
    references: [],
    links: { productionId: "prod_1", shotId: "shot_1", characterId: "char_ines", role: "read" },
    madeOf: expect.any(String),
  });
});

test.each(["Twelve?", "low", "[sighs] Twelve?"])(
  "a read says no more than its line: %s",
  (text) => {
    for (const delivery of ["low", ""]) {
      const spoken = shot("shot_1", { line: { ...line, text, delivery } });
      const read = readRequest(context(), production([spoken]), "shot_1");
      expect(read && saysMore(read, spoken)).toBe(false);
      // The read keeps the full text while the line loses two characters, as “Twelve?” becomes
      // “Twelv”. A missing request would give undefined and fail both expectations.
      const cut = { ...spoken, line: { ...line, text: text.slice(0, -2) } };
      expect(read && saysMore(read, cut)).toBe(true);
    }
  },
);

test("a voice without a model of its own is read by its provider's, or the show's", () => {
  const modelFor = (voice: Partial<CharacterVoice>, models = {}) => {
    // The whole voice is replaced, so no model of the fixture's remains to win over provider and
    // show.
    const spoken = {
      ...ines,
      voice: { voiceId: "v", name: "V", provider: "openrouter", ...voice } as const,
    };
    return readRequest({ ...context({ models }), characters: [spoken] }, episode, "shot_1")
      ?.modelKey;
  };
  expect(modelFor({ provider: "elevenlabs" })).toBe("elevenlabs:eleven_v4");
  expect(modelFor({}, { voice: "openrouter:maker/speech" })).toBe("openrouter:maker/speech");
});

test("nothing is read without words or without a voice", () => {
  const { voice: _, ...mute } = ines;
  // As for somebody whose record is gone.
  for (const characters of [[mute], []]) {
    expect(readRequest({ ...context(), characters }, episode, "shot_1")).toBeUndefined();
  }
  const silent = production([shot("shot_1", { line: { ...line, text: " " } }), shot("shot_2")]);
  expect(readRequest(context(), silent, "shot_1")).toBeUndefined();
  expect(readRequest(context(), silent, "shot_2")).toBeUndefined();
});

test("a finished clip is spoken anew, for as long as it runs", () => {
  const clip = landed("gen_clip", { kind: "video", params: { durationSec: 5 } });
  const request = revoiceRequest(context(), episode, "shot_1", clip);
  expect(request.references).toEqual([{ path: "media/lab/gen_clip", role: "reference" }]);
  expect(request.params).toEqual({ voiceId: "george", voiceName: "George", durationSec: 5 });
  // The copy keeps its output, so the status alone makes it unusable. Where readRequest returns
  // undefined, this throws.
  expect(() => revoiceRequest(context(), episode, "shot_1", { ...clip, status: "failed" })).toThrow(
    "Re-voicing needs a line, a voice and a finished clip.",
  );
});

test("the music is asked for as its scenes are spotted", () => {
  const promptWith = (music?: string) =>
    musicRequest(context(), production([], music === undefined ? {} : { music })).prompt;
  // “None.” gives no cue, so the prompt falls back on a mood chosen by the show's format.
  expect(promptWith("None.")).toBe(
    "Purely instrumental underscore for an episode of « Last Boat »: Eleven come off. Mood: the episode's tension, under dialogue. Sparse and steady so lines stay clear over it, loopable. Instruments only: no human voice of any kind — no singing, humming, choir, whisper, speech or spoken word.",
  );
  const sitcom = { ...context(), show: show({}, "series") };
  expect(musicRequest(sitcom, production([])).prompt).toContain(
    "Eleven come off. Mood: the story's own, under dialogue. Sparse",
  );
  expect(promptWith("a slow waltz")).toContain(
    "It plays under one scene, as its plan spots it — « The pier »: a slow waltz. Sparse",
  );
});

// Ids are lowercased before the lookup, so “George” is found. French leaves out “British”, and
// “older” takes “an”. “constructor” must not find the property that plain objects inherit.
test.each([
  ["George", "en", "a middle-aged man's warm British storyteller voice"],
  ["george", "fr", "a middle-aged man's warm storyteller voice"],
  ["callum", "ja", "a middle-aged man's husky voice"],
  ["bill", "de", "an older man's wise, steady voice"],
  ["constructor", "en", undefined],
])("%s is known by this sound in “%s”: %s", (voiceId, language, described) => {
  const voice = { ...tomas.voice, voiceId } as CharacterVoice;
  expect(voiceDescription(voice, language)).toBe(described);
});

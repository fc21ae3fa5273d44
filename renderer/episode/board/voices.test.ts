import { expect, test } from "vitest";
import { DIRECT_MODELS } from "../../../shared/catalog/entries.ts";
import { mediaModel } from "../../../shared/catalog/fixtures.ts";
import type { MediaModel } from "../../../shared/catalog/types.ts";
import type { CharacterVoice } from "../../../shared/records.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { modelWithout, sameVoice, voiceCatalogue, voiceChoice, voiceLabel } from "./voices.ts";

const speech = (id: string, voices: string[], more: Partial<MediaModel> = {}): MediaModel =>
  mediaModel("voice", id, { kind: "voice", perThousandChars: 0.08 }, { voices, ...more });

const listed = (...voice: MediaModel[]) =>
  voiceCatalogue({ ...catalog, voice }).map(({ model, voices }) => [
    model.id,
    ...voices.map(({ name }) => name),
  ]);

test("the premade voices come first, in the order of the ones most asked for", () => {
  const premade = speech("elevenlabs/eleven-v4", ["Zoe", "will", "Sarah", "george"]);
  expect(listed(speech("a/other", ["kore"]), premade)).toEqual([
    ["elevenlabs/eleven-v4", "George", "Sarah", "Will", "Zoe"],
    ["a/other", "Kore"],
  ]);
});

test("models without names for their voices, or with another's voices, are left out", () => {
  const all = [
    speech("b/same", ["Puck", "kore"], { label: "B" }),
    speech("a/first", ["kore", "puck"], { label: "A" }),
    speech("codes", ["v_1", "v_2", "ash"]),
    speech("half", ["v_1", "ash"]),
    speech("silent", []),
    speech("direct", ["will"], { provider: "elevenlabs" }),
  ];
  expect(listed(...all)).toEqual([
    ["a/first", "Kore", "Puck"],
    ["direct", "Will"],
    ["half", "v_1", "Ash"],
  ]);
});

test("each provider that reads lines has voices to choose, but for ElevenLabs, which ended its own", () => {
  const direct = DIRECT_MODELS.filter(
    ({ kind, provider }) => kind === "voice" && provider !== "elevenlabs",
  );
  const models = [speech("one", ["kore"]), ...direct];
  const chosen = voiceCatalogue({ ...catalog, voice: models }).map(({ model }) => model.provider);
  expect(new Set(chosen)).toEqual(new Set(models.map(({ provider }) => provider)));
});

test.each<[string, Partial<CharacterVoice>, string | undefined]>([
  ["is listed", { voiceId: "Kore" }, undefined],
  ["has gone from its model's list", { voiceId: "will" }, "one"],
  ["is of a model that is not listed", { voiceId: "will", model: "openrouter:two" }, undefined],
  ["speaks on an account of its own", { voiceId: "will", provider: "elevenlabs" }, undefined],
])("a voice that %s", (_, members, reader) => {
  const voice = { provider: "openrouter", voiceId: "", name: "", model: "openrouter:one" } as const;
  const offered = { ...catalog, voice: [speech("one", ["kore", "puck"])] };
  expect(modelWithout({ ...voice, ...members }, offered)?.id).toBe(reader);
});

test("a voice that was chosen is known again, of the model that it was chosen from", () => {
  const groups = voiceCatalogue({
    ...catalog,
    voice: [speech("one", ["kore"]), speech("two", ["kore", "puck"])],
  });
  const [one, two] = groups.flatMap(({ voices }) => voices[0] ?? []);
  if (!one || !two) throw new Error("no voices");
  const chosen = voiceChoice(one);
  expect([sameVoice(chosen, one), sameVoice(chosen, two)]).toEqual([true, false]);
  expect(sameVoice({ ...chosen, provider: "elevenlabs" }, one)).toBe(false);
  expect([voiceLabel(chosen), voiceLabel({ voiceId: "Bill", name: "Bill" })]).toEqual([
    "Kore",
    "Bill — wise, steady American, older",
  ]);
});

import { expect, test } from "vitest";
import {
  type ClipFacts,
  clipPrompt,
  generalPrompt,
} from "../renderer/takes/requests/clipWording.ts";
import { voiceDescription } from "../renderer/takes/requests/sound.ts";
import { VOICE_DESCRIPTIONS } from "../shared/catalog/voices.ts";
import { speechIn, voiceOf } from "./voices.ts";

const LINE = "“Is he gone?” she asked: twice.";

/** The line as each family of models is told of it. */
function prompts(manner: string): (string | undefined)[] {
  const facts: ClipFacts = {
    ...{ style: "Painted.", action: "Close on Maude.", camera: "Locked.", place: "A wheelhouse" },
    ...{ cast: "Maude — An upright woman of 64", speaking: "", heard: "", seconds: 5 },
    ...{ driven: false, ends: false, sounding: true, lettering: false },
    line: { speaker: "Maude", text: LINE, manner },
  };
  const families = ["openrouter:bytedance/seedance-2.5", "openrouter:alibaba/wan-3.0"];
  return [generalPrompt(facts), ...families.map((key) => clipPrompt(key, facts))];
}

test("what a clip says is heard in the voice that reads the character's other lines", () => {
  const spoken = ["lily", "george", "bill", "liam"].flatMap((voiceId) =>
    ["en", "fr"].map((language) => ({ voiceId, language })),
  );
  for (const { voiceId, language } of spoken) {
    const described = voiceDescription({ provider: "openrouter", voiceId, name: "" }, language);
    for (const prompt of prompts(`English, in ${described}, as if it hurt`)) {
      expect(speechIn(prompt ?? "")).toEqual({ text: LINE, voice: voiceOf(voiceId) });
    }
  }
  for (const prompt of prompts("English")) {
    expect(speechIn(prompt ?? "")?.voice.flite).toBe("slt");
  }
});

test("no two premade voices sound the same", () => {
  const sounds = Object.keys(VOICE_DESCRIPTIONS).map((id) => JSON.stringify(voiceOf(id)));
  expect(new Set(sounds).size).toBe(sounds.length);
  expect(voiceOf("6WwXjDDEMyNmFG95zycZ")).toEqual(voiceOf("george"));
});

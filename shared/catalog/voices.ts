import { own } from "../values.ts";

/** The premade voices that speech models take by name. */

export interface VoiceSound {
  who: "man" | "woman" | "person";
  age: "young" | "middle-aged" | "older";
  sound: string;
}

const as = (who: VoiceSound["who"], age: VoiceSound["age"], sound: string): VoiceSound => ({
  who,
  age,
  sound,
});

/** How the premade voices sound, for models that speak a line themselves. */
export const VOICE_DESCRIPTIONS = {
  george: as("man", "middle-aged", "warm British storyteller"),
  sarah: as("woman", "young", "confident, reassuring American"),
  adam: as("man", "middle-aged", "deep, firm American"),
  alice: as("woman", "middle-aged", "clear, engaging British"),
  bella: as("woman", "young", "bright, warm American"),
  bill: as("man", "older", "wise, steady American"),
  brian: as("man", "middle-aged", "deep, comforting American"),
  callum: as("man", "middle-aged", "husky, transatlantic"),
  charlie: as("man", "young", "confident, energetic Australian"),
  chris: as("man", "middle-aged", "charming, down-to-earth American"),
  daniel: as("man", "middle-aged", "steady British broadcaster"),
  eric: as("man", "middle-aged", "smooth, trustworthy American"),
  harry: as("man", "young", "fierce, animated American"),
  jessica: as("woman", "young", "playful, bright American"),
  laura: as("woman", "young", "quirky, enthusiastic American"),
  liam: as("man", "young", "energetic American"),
  lily: as("woman", "middle-aged", "velvety British"),
  matilda: as("woman", "middle-aged", "knowledgeable, professional American"),
  river: as("person", "middle-aged", "relaxed, neutral American"),
  roger: as("man", "middle-aged", "laid-back, resonant American"),
  will: as("man", "young", "relaxed, optimistic American"),
} satisfies Record<string, VoiceSound>;

const ORIGIN = /,? (?:American|Australian|British|transatlantic)\b/u;

/** Where a voice comes from is heard in its English: asked for in another language, it would be an accent. */
export const soundIn = (language: string, { sound }: VoiceSound): string =>
  language === "en" ? sound : sound.replace(ORIGIN, "");

export type PremadeVoice = keyof typeof VOICE_DESCRIPTIONS;

export const isPremadeVoice = (id: string): id is PremadeVoice =>
  Object.hasOwn(VOICE_DESCRIPTIONS, id);

export interface SuccessorVoice {
  name: string;
  id: string;
}

/**
 * ElevenLabs ended its premade voices with 2026, and named these to take their places: others, that sound otherwise. Any
 * account on a paid plan can use them, though it lists none.
 */
const ELEVEN_SUCCESSORS: Readonly<Partial<Record<PremadeVoice, SuccessorVoice>>> = {
  roger: { name: "Darian", id: "gOupLcAkjEnguROwi4oS" },
  sarah: { name: "Talia", id: "OZ0L6eISlOejga3XjDFt" },
  laura: { name: "Elara", id: "WQP7cQUF5aAS6Axh5yaa" },
  charlie: { name: "Baxter", id: "jSuBIjxMKhqIfb0wCK1F" },
  george: { name: "Eldrin", id: "6WwXjDDEMyNmFG95zycZ" },
  callum: { name: "Kellan", id: "cymHWdiF8WjUCg6vvFxx" },
  river: { name: "Elowen", id: "dvbL7qkNGZY1IqPGZAjM" },
  harry: { name: "Kaelen", id: "10NkTYmU7tSz3Kkl3Lex" },
  liam: { name: "Lawrence", id: "ktkP7Nsj67dw2zcplQYt" },
  alice: { name: "Alicia", id: "BFd5oBc2DDna33pSi4Gf" },
  matilda: { name: "Maisie", id: "QtY3JBOUKEB5xzrRfOKc" },
  will: { name: "Warren", id: "7QN34D2r3hCNwbOYIeK0" },
  jessica: { name: "Jade", id: "g7LVvkPWALzPxOQbF6OE" },
  eric: { name: "Eddie", id: "l7kNoIfnJKPg7779LI2t" },
  chris: { name: "Caleb", id: "AaOhDHYJ1XLZk74lXhdE" },
  brian: { name: "Sawyer", id: "8dEUmyPMdDdK91vboYih" },
  daniel: { name: "Finley", id: "fnYMz3F5gMEDGMWcH1ex" },
  lily: { name: "Florence", id: "22N9cF8z0o7y23njdyaY" },
  bill: { name: "Wyatt", id: "FrS6cKLB1wg4WYgPa9GW" },
};

/** The voice that ElevenLabs has in place of a premade one. */
export const elevenSuccessor = (name: string): SuccessorVoice | undefined =>
  own(ELEVEN_SUCCESSORS, name.toLowerCase());

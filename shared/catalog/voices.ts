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

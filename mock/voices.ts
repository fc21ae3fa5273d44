import {
  elevenSuccessor,
  soundIn,
  VOICE_DESCRIPTIONS,
  type VoiceSound,
} from "../shared/catalog/voices.ts";
import { pick } from "./pick.ts";

/** The voices of this machine that stand in for the premade ones: each with a pitch of its own. */

export interface Voice {
  /** Of the voices that ffmpeg has built in, and of those that a Mac has. */
  flite: keyof typeof GAIN_DB;
  say: string;
  pitch: number;
}

/** They are not equally loud. */
export const GAIN_DB = { slt: 0, rms: 6, awb: 5, kal16: 12 };

const MEN = [
  { flite: "rms", say: "Daniel" },
  { flite: "awb", say: "Fred" },
  { flite: "kal16", say: "Rishi" },
] as const;
const WOMEN = [{ flite: "slt", say: "Samantha" }] as const;

const PITCH: Readonly<Record<VoiceSound["age"], number>> = {
  young: 1.04,
  "middle-aged": 0.9,
  older: 0.82,
};
const APART = 0.05;

/** The n-th of those who are alike gets a voice and a pitch that no other one has. */
const alike = new Map<string, number>();
const voices = Object.entries(VOICE_DESCRIPTIONS).map(([id, heard]) => {
  const { who, age } = heard;
  const isWoman = who === "woman";
  const speakers = isWoman ? WOMEN : MEN;
  const kind = `${isWoman} ${age}`;
  const n = alike.get(kind) ?? 0;
  alike.set(kind, n + 1);
  const speaker = speakers[n % speakers.length] ?? WOMEN[0];
  const pitch = PITCH[age] + APART * Math.floor(n / speakers.length);
  const sounds = [soundIn("en", heard), soundIn("", heard)];
  return { id, who, sounds, voice: { ...speaker, pitch } satisfies Voice };
});

const anyOf = (some: typeof voices, name: string): Voice =>
  pick(some, name)?.voice ?? { ...WOMEN[0], pitch: 1 };

/** By its name, or by ElevenLabs' id of the voice that took its place. */
export function voiceOf(asked: string): Voice {
  const isAsked = ({ id }: { id: string }) =>
    id === asked.toLowerCase() || elevenSuccessor(id)?.id === asked;
  return voices.find(isAsked)?.voice ?? anyOf(voices, asked);
}

/** What somebody says in a clip, and the voice that its prompt describes: "in a young woman's bright, warm American voice". */
export function speechIn(prompt: string): { text: string; voice: Voice } | undefined {
  const [, name = "", text] =
    /(\S+) says(?: in [^:]*)?: ["{](.*?)["}](?: Everyone| The mouth| \()/s.exec(prompt) ?? [];
  if (text === undefined) return undefined;
  const described = voices.find(({ sounds }) =>
    sounds.some((sound) => prompt.includes(`${sound} voice`)),
  );
  const isWoman = new RegExp(`${name} — [^;.]*\\bwoman\\b`, "u").test(prompt);
  const likely = voices.filter(({ who }) => who === (isWoman ? "woman" : "man"));
  return { text, voice: described?.voice ?? anyOf(likely, name) };
}

import type { Catalog, MediaModel } from "../../../shared/catalog/types.ts";
import { isPremadeVoice, VOICE_DESCRIPTIONS } from "../../../shared/catalog/voices.ts";
import { DEFAULT_MODELS } from "../../../shared/crews/crews.ts";
import type { CharacterVoice } from "../../../shared/records.ts";
import { translate } from "../../app/words.ts";

/** The voices that a character may have, by the speech model that reads with them. */

/** Its voices are the premade ones, which are known by how they sound. */
const PREMADE_VOICE_MODEL = "elevenlabs/eleven-v4";
const PREMADE_VOICES = Object.keys(VOICE_DESCRIPTIONS);

export interface VoiceOption {
  model: MediaModel;
  voiceId: string;
  name: string;
}

export interface VoiceGroup {
  model: MediaModel;
  voices: VoiceOption[];
}

/* Names */

function premadeRank(voiceId: string): number {
  const place = PREMADE_VOICES.indexOf(voiceId.toLowerCase());
  return place < 0 ? PREMADE_VOICES.length : place;
}

const voiceDisplayName = (voiceId: string): string =>
  /^[a-z]+$/.test(voiceId) ? voiceId.charAt(0).toUpperCase() + voiceId.slice(1) : voiceId;

type NamedVoice = Pick<CharacterVoice, "voiceId" | "name">;

/** How a premade voice sounds. */
export function voiceDescription({ voiceId }: NamedVoice): string | undefined {
  const id = voiceId.toLowerCase();
  return isPremadeVoice(id) ? translate(`episode:voices.premade.${id}`) : undefined;
}

export function voiceLabel(voice: NamedVoice): string {
  const [{ name }, description] = [voice, voiceDescription(voice)];
  return description ? translate("episode:voices.described", { name, description }) : name;
}

/** The model that reads with a voice, where that has gone from its list: its lines would fail. */
export function modelWithout(
  { provider, voiceId, model }: CharacterVoice,
  catalog: Catalog | undefined,
): MediaModel | undefined {
  const key = model ?? DEFAULT_MODELS.voice;
  const reader = catalog?.voice.find((one) => one.provider === provider && one.key === key);
  const isGone = reader?.voices?.every((id) => id.toLowerCase() !== voiceId.toLowerCase());
  return isGone ? reader : undefined;
}

/* What can be chosen */

/** A model whose voices are mostly codes says nothing to a creator. */
const hasNames = (voices: readonly string[]): boolean =>
  voices.filter((id) => /^[a-z]+$/i.test(id)).length * 2 >= voices.length;

const voicesKey = (voices: readonly string[]): string =>
  voices
    .map((id) => id.toLowerCase())
    .sort()
    .join();

/** The model of the premade voices first. Of several with the same voices, one is enough. */
export function voiceCatalogue(catalog: Catalog | undefined): VoiceGroup[] {
  const known = new Set<string>();
  const isPremade = ({ id }: MediaModel): boolean => id === PREMADE_VOICE_MODEL;
  return (catalog?.voice ?? [])
    .filter(({ voices }) => voices && voices.length > 0)
    .toSorted(
      (a, b) => Number(isPremade(b)) - Number(isPremade(a)) || a.label.localeCompare(b.label, "en"),
    )
    .flatMap((model) => {
      const { voices = [] } = model;
      const key = voicesKey(voices);
      if (!hasNames(voices) || known.has(key)) return [];
      known.add(key);
      const ids = isPremade(model)
        ? voices.toSorted((a, b) => premadeRank(a) - premadeRank(b))
        : voices;
      return {
        model,
        voices: ids.map((voiceId) => ({ model, voiceId, name: voiceDisplayName(voiceId) })),
      };
    });
}

export const voiceChoice = ({ model, voiceId, name }: VoiceOption): CharacterVoice => ({
  provider: model.provider,
  voiceId,
  name,
  model: model.key,
});

export const sameVoice = (voice: CharacterVoice | undefined, option: VoiceOption): boolean =>
  voice?.provider === option.model.provider &&
  voice.voiceId === option.voiceId &&
  voice.model === option.model.key;

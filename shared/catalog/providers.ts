import type { ProviderId, Take } from "../records.ts";

/** The services that the desk can work with. Whoever lists or walks them keeps this order. */

type Capability = "text" | "image" | "video" | "voice";

export interface ProviderSpec {
  id: ProviderId;
  name: string;
  /** Stands after a model's label, to say who serves it. */
  short: string;
  capabilities: readonly Capability[];
  /** A pasted key, nothing at all (built into macOS), or the address of a server. */
  access: "key" | "system" | "address";
  /** Its models run on this Mac and cost nothing. */
  local: boolean;
  /** It takes only what the account was topped up with before. */
  prepaid: boolean;
  /** What the creator pastes looks like this. */
  format?: string;
  usage?: string;
  keysPage?: string;
  /** A preview is offered only while the creator has previews switched on. */
  stage: "released" | "preview";
  defaultAccess?: string;
  /** What it made lies with it for a day, and is gone then. */
  keepsForADay?: true;
}

export const OLLAMA_ADDRESS = "http://127.0.0.1:11434";

const SPECS: Readonly<{ [Id in ProviderId]: ProviderSpec & { id: Id } }> = {
  openrouter: {
    id: "openrouter",
    name: "OpenRouter",
    short: "OpenRouter",
    capabilities: ["text", "image", "video"],
    access: "key",
    local: false,
    prepaid: true,
    format: "sk-or-v1-…",
    usage: "https://openrouter.ai/activity",
    keysPage: "https://openrouter.ai/settings/keys",
    stage: "released",
  },
  byteplus: {
    id: "byteplus",
    name: "BytePlus ModelArk",
    short: "BytePlus",
    capabilities: ["image", "video"],
    access: "key",
    local: false,
    prepaid: false,
    usage: "https://console.byteplus.com/ark",
    stage: "released",
    keepsForADay: true,
  },
  elevenlabs: {
    id: "elevenlabs",
    name: "ElevenLabs",
    short: "ElevenLabs",
    capabilities: ["voice"],
    access: "key",
    local: false,
    prepaid: false,
    format: "xi-api-key",
    usage: "https://elevenlabs.io/app/usage",
    keysPage: "https://elevenlabs.io/app/settings/api-keys",
    stage: "released",
  },
  runware: {
    id: "runware",
    name: "Runware",
    short: "Runware",
    capabilities: ["image", "video"],
    access: "key",
    local: false,
    prepaid: true,
    usage: "https://my.runware.ai/",
    keysPage: "https://my.runware.ai/",
    stage: "preview",
  },
  anthropic: {
    id: "anthropic",
    name: "Anthropic",
    short: "Anthropic",
    capabilities: ["text"],
    access: "key",
    local: false,
    prepaid: false,
    format: "sk-ant-…",
    usage: "https://console.anthropic.com/usage",
    keysPage: "https://platform.claude.com/settings/keys",
    stage: "released",
  },
  openai: {
    id: "openai",
    name: "OpenAI",
    short: "OpenAI",
    capabilities: ["text"],
    access: "key",
    local: false,
    prepaid: false,
    format: "sk-…",
    usage: "https://platform.openai.com/usage",
    keysPage: "https://platform.openai.com/api-keys",
    stage: "released",
  },
  apple: {
    id: "apple",
    name: "Apple Intelligence",
    short: "Apple",
    capabilities: ["text"],
    access: "system",
    // Its private-cloud model leaves the Mac; the on-device one carries a mark of its own.
    local: false,
    prepaid: false,
    stage: "released",
  },
  ollama: {
    id: "ollama",
    name: "Ollama (local)",
    short: "Ollama",
    capabilities: ["text"],
    access: "address",
    local: true,
    prepaid: false,
    format: OLLAMA_ADDRESS,
    stage: "released",
    defaultAccess: OLLAMA_ADDRESS,
  },
};

export const PROVIDERS: readonly ProviderSpec[] = Object.values(SPECS);

const byId = new Map<string, ProviderSpec>(PROVIDERS.map((spec) => [spec.id, spec]));

export const findProvider = (id: string): ProviderSpec | undefined => byId.get(id);

export function providerSpec(id: string): ProviderSpec {
  const spec = findProvider(id);
  if (!spec) throw new Error(`Unknown provider: ${id}`);
  return spec;
}

export const providerName = (id: string, form: "name" | "short" = "name"): string =>
  findProvider(id)?.[form] ?? id;

export function providerOffered(id: string, previews: boolean): boolean {
  const stage = findProvider(id)?.stage;
  return stage === "released" || (stage === "preview" && previews);
}

/** The name of a provider that has a finished clip no longer than a day. */
export function dayKeeper({ kind, provider }: Take): string | undefined {
  const spec = provider && findProvider(provider);
  return kind === "video" && spec?.keepsForADay ? spec.name : undefined;
}

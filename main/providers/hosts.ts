import type { ProviderId } from "../../shared/records.ts";
import { own } from "../../shared/values.ts";
import { SITE } from "../maker.ts";

/** Where the hosted services answer. Hosts are settings of the build; the paths are the services' own. */

export type HostedProvider = Exclude<ProviderId, "apple" | "ollama">;
export type Endpoints = Readonly<Record<HostedProvider, string>>;

const HOSTS: Endpoints = {
  byteplus: "https://ark.ap-southeast.bytepluses.com",
  openrouter: "https://openrouter.ai",
  elevenlabs: "https://api.elevenlabs.io",
  runware: "https://api.runware.ai",
  anthropic: "https://api.anthropic.com",
  openai: "https://api.openai.com",
};

const at = (hosts: Endpoints): Endpoints => ({
  byteplus: `${hosts.byteplus}/api/v3`,
  openrouter: `${hosts.openrouter}/api/v1`,
  elevenlabs: hosts.elevenlabs,
  runware: `${hosts.runware}/v1`,
  anthropic: `${hosts.anthropic}/v1`,
  openai: `${hosts.openai}/v1`,
});

export const HOSTED: Endpoints = at(HOSTS);

/** Every service at one test server. A release build never uses it. */
export const mockEndpoints = (origin: string): Endpoints =>
  at({
    byteplus: `${origin}/byteplus`,
    openrouter: `${origin}/openrouter`,
    elevenlabs: `${origin}/elevenlabs`,
    runware: `${origin}/runware`,
    anthropic: `${origin}/anthropic`,
    openai: `${origin}/openai`,
  });

/** Empty for a provider without an address. */
export const baseOf = (provider: string, endpoints: Endpoints): string =>
  own(endpoints, provider) ?? "";

/** Sent with every OpenRouter request, which the service attributes by them. */
export const APP_HEADERS = { "HTTP-Referer": SITE, "X-Title": "Mivo" } as const;

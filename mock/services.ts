import type { ProviderId } from "../shared/records.ts";
import { anthropic } from "./anthropic.ts";
import { byteplus } from "./byteplus.ts";
import { counts } from "./counts.ts";
import { elevenlabs } from "./elevenlabs.ts";
import type { Service } from "./exchange.ts";
import { feedback } from "./feedback.ts";
import { ollama } from "./ollama.ts";
import { openai } from "./openai.ts";
import { openrouter } from "./openrouter.ts";
import { runware } from "./runware.ts";

/** Each service answers under its provider's id, and the maker's own under what they are for. */
export const services = {
  openrouter,
  byteplus,
  elevenlabs,
  runware,
  anthropic,
  openai,
  ollama,
  feedback,
  counts,
} satisfies Partial<Record<ProviderId | "feedback" | "counts", Service>>;

export type ServiceId = keyof typeof services;

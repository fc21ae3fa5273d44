import type { Take } from "../records.ts";
import { providerName } from "./providers.ts";
import type { Catalog, MediaModel, TextModel } from "./types.ts";

/** How models are named: by key in records and requests, by label and maker to the creator. */

export interface ModelRef {
  provider: string;
  model: string;
}

/** A key's two halves. The model's own id may hold colons too. */
export function modelRef(key: string): ModelRef {
  const colon = key.indexOf(":");
  return { provider: key.slice(0, Math.max(0, colon)), model: key.slice(colon + 1) };
}

/** A listing is named "Vendor: Model", or by the model alone. */
export function shortLabel(listed: string): string {
  const colon = listed.indexOf(":");
  return colon < 0 ? listed : listed.slice(colon + 1).trim();
}

export function vendorOf(id: string, listed: string): string {
  const colon = listed.indexOf(":");
  if (colon >= 0) return listed.slice(0, colon).trim();
  const vendor = id.split("/", 1)[0] ?? id;
  return vendor.charAt(0).toUpperCase() + vendor.slice(1);
}

type Made = Pick<MediaModel | TextModel, "provider" | "vendor">;

/** The label with who serves the model, or on OpenRouter, which serves them all, with who made it. */
export function makerName(label: string, model?: Made): string {
  if (!model) return label;
  if (model.provider !== "openrouter") {
    const server = ` · ${providerName(model.provider, "short")}`;
    return label.endsWith(server) ? label : label + server;
  }
  const vendor = model.vendor.trim();
  const named = label.toLowerCase().startsWith(vendor.toLowerCase());
  return vendor === "" || named ? label : `${vendor} · ${label}`;
}

/** The name of a model that a record names by its key alone. */
export function modelWords(key: string, catalog: Catalog | undefined): string {
  const { image = [], video = [], voice = [], music = [], text = [] } = catalog ?? {};
  const media = [...image, ...video, ...voice, ...music].find((model) => model.key === key);
  if (media) return makerName(media.label, media);
  return text.find((model) => model.key === key)?.label ?? modelRef(key).model;
}

/** A stored take is read for its status and its amounts: the rest may have been edited away. */
type MadeTake = Partial<Pick<Take, "kind" | "provider" | "model" | "modelLabel">>;

/** The name of the model that a take was made with, also once the catalog no longer lists it. */
export function takeModelName(take: MadeTake, catalog?: Catalog): string {
  const { kind, provider, model = "", modelLabel = model } = take;
  if (!provider) return modelLabel;
  const listed = kind && catalog?.[kind]?.find((m) => m.provider === provider && m.id === model);
  return makerName(modelLabel, listed ?? { provider, vendor: "" });
}

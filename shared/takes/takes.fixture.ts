import type { Take } from "../records.ts";

/** A succeeded picture take quoted at ten cents. */
export const take = (members: Partial<Take> = {}): Take => ({
  id: "gen_1",
  kind: "image",
  origin: "lab",
  provider: "openrouter",
  model: "maker/model",
  modelLabel: "Model",
  prompt: "",
  presets: {},
  params: {},
  references: [],
  status: "succeeded",
  estimateUsd: 0.1,
  createdAt: "2026-01-01T00:00:00.000Z",
  ...members,
});

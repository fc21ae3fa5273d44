import { expect, test } from "vitest";
import { DEFAULT_TEXT_MODEL } from "../../shared/catalog/entries.ts";
import { defaultTextModel } from "../../shared/crews/copies.ts";
import { WATCH_MODEL } from "../../shared/crews/crews.ts";
import { type CreateShowInput, startShow } from "../../shared/show/startShow.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { characterFile, PROJECT_FILE } from "../store/paths.ts";
import { quoteAgent, quoteWriting } from "./quotes.ts";
import { agentPlan } from "./runPlan.ts";
import type { PreparedCheck } from "./types.ts";
import { openWritersDesk } from "./writer.fixture.ts";

const EPISODE = { task: "episode", n: 1 } as const;
const FORM: CreateShowInput = {
  format: "vertical",
  idea: "A bell",
  style: "anime",
  language: "en",
  targetSec: 75,
};

test("the writing's price is read first, and is the one that its run counts with", async () => {
  const { desk, mock } = await openWritersDesk();
  const quote = await quoteWriting(desk, EPISODE);
  const { worst, basis, chosen } = agentPlan(desk, { task: EPISODE });
  expect(quote).toEqual({ usd: worst, model: chosen, basis });
  expect(quote.usd).toBeGreaterThan(0);

  const asked = mock.requests.length;
  await quoteWriting(desk, EPISODE);
  expect(mock.requests, "today's price is known").toHaveLength(asked);
});

test("a check has a price only where the model that watches can run it", async () => {
  const { desk } = await openWritersDesk();
  const image = { type: "image", mediaType: "image/jpeg", data: "" } as const;
  const prepared: PreparedCheck = {
    task: "originality",
    sources: [],
    images: [{ key: "look", kind: "look", name: "Harbour Lights", image }],
    of: "0",
  };
  const ask = { task: { task: "originality" }, modelKey: WATCH_MODEL, prepared } as const;
  expect(await quoteAgent(desk, ask)).toBeGreaterThan(0);
  expect(await quoteAgent(desk, { ...ask, prepared: undefined })).toBeNull();
  desk.vault.remove("openrouter");
  expect(await quoteAgent(desk, ask)).toBeNull();
});

test("a new show costs what its folder says once it is made", async () => {
  const folder = series();
  folder.put(PROJECT_FILE, { ...folder.file(), show: startShow(FORM, "Untitled") });
  for (const { id } of folder.characters()) folder.files.delete(characterFile(id));
  const { desk } = await openWritersDesk(folder);

  for (const task of [{ task: "show" }, EPISODE] as const) {
    const ask = { task, modelKey: defaultTextModel(FORM.format) };
    const nowhere = { ...desk, store: () => undefined };
    const usd = await quoteAgent(nowhere, ask, { show: FORM });
    expect(usd).toBeGreaterThan(0);
    expect(await quoteWriting(desk, task)).toMatchObject({ usd });
  }
});

test("whatever is asked, a quote answers", async () => {
  const { desk } = await openWritersDesk();
  const ask = { task: EPISODE, modelKey: DEFAULT_TEXT_MODEL };
  const forms: unknown[] = [{}, "A bell", { ...FORM, format: "opera" }, { ...FORM, targetSec: {} }];
  for (const form of forms) {
    const quote = quoteAgent(desk, ask, { show: form as CreateShowInput });
    expect(await quote, JSON.stringify(form)).toBeNull();
  }
  expect(await quoteAgent(desk, { ...ask, modelKey: "nobody:nothing" }, { show: FORM })).toBeNull();
});

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import { EVENTS } from "../../shared/bridge.ts";
import type { AgentEvent } from "../../shared/writer/events.ts";
import { type ComponentDeps, type Components, createComponents } from "../desk/components.ts";
import type { OpenFolder } from "../desk/openFolder.ts";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { type Folder, series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import type { ProjectStore } from "../store/store.ts";
import type { Desk } from "./desk.ts";

/** A desk as it starts, connected to a stand-in for OpenRouter, with a show open to write. */
export interface WritersDesk {
  desk: Desk;
  mock: Mock;
  folder: OpenFolder;
  store: ProjectStore;
  /** What the window was told, in order, by the names of the events. */
  told: string[];
  /** What it was told of the writer's runs. */
  news: AgentEvent[];
}

/** A desk with its profile in `home`, whose providers are all at one stand-in. */
export const deskOn = (
  home: string,
  origin: string,
  send: ComponentDeps["send"] = () => {},
): Components =>
  createComponents({
    shell: createFakeShell({ paths: { home, userData: join(home, "profile") } }),
    overrides: { mockProviders: origin },
    release: false,
    smoke: false,
    send,
    inFront: () => true,
    postNotice() {},
    feedbackRound() {},
    channelOf: () => "Harbour Lights",
    takeNews() {},
    posterOf: async () => null,
  });

export async function openWritersDesk(show: Folder = series()): Promise<WritersDesk> {
  const mock = await startMock();
  const home = mkdtempSync(join(tmpdir(), "mivo-writer-"));
  onTestFinished(async () => {
    await mock.close();
    rmSync(home, { recursive: true, force: true });
  });
  const told: string[] = [];
  const news: AgentEvent[] = [];
  const { desk, folder } = deskOn(home, mock.origin, (channel, payload) => {
    told.push(channel);
    if (channel === EVENTS.onAgent) news.push(payload as AgentEvent);
  });
  desk.vault.set("openrouter", "sk-or-v1-stand-in", "pasted");
  await desk.catalog().load();

  const root = join(home, "Harbour Lights");
  writeFolder(root, show);
  desk.locks.acquire(root);
  return { desk, mock, folder, store: folder.enter(root, { writer: true }), told, news };
}

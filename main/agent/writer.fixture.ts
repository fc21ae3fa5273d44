import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import { createComponents } from "../desk/components.ts";
import { createFakeShell } from "../shell/fake.ts";
import { type Folder, series } from "../store/commands/fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import type { ProjectStore } from "../store/store.ts";
import type { Desk } from "./desk.ts";

/** A desk as it starts, connected to a stand-in for OpenRouter, with a show open to write. */
export interface WritersDesk {
  desk: Desk;
  mock: Mock;
  store: ProjectStore;
  /** What the window was told, in order, by the names of the events. */
  told: string[];
}

export async function openWritersDesk(show: Folder = series()): Promise<WritersDesk> {
  const mock = await startMock();
  const home = mkdtempSync(join(tmpdir(), "mivo-writer-"));
  onTestFinished(async () => {
    await mock.close();
    rmSync(home, { recursive: true, force: true });
  });
  const told: string[] = [];
  const { desk, folder } = createComponents({
    shell: createFakeShell({ paths: { home, userData: join(home, "profile") } }),
    overrides: { mockProviders: mock.origin },
    release: false,
    smoke: false,
    send: (channel) => told.push(channel),
    inFront: () => true,
    postNotice() {},
    channelOf: () => "Harbour Lights",
    takeNews() {},
    posterOf: async () => null,
  });
  desk.vault.set("openrouter", "sk-or-v1-stand-in", "pasted");
  await desk.catalog().load();

  const root = join(home, "Harbour Lights");
  writeFolder(root, show);
  desk.locks.acquire(root);
  return { desk, mock, store: folder.enter(root, { writer: true }), told };
}

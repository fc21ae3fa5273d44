/*
 * Starts a provider mock, writes a show folder to a temporary profile, and opens it through a desk
 * whose provider calls go to that mock.
 */
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { type Mock, type MockOptions, startMock } from "../../mock/server.ts";
import type { ProjectView } from "../../shared/folder.ts";
import { type StartedDesk, startDesk, tempFolder } from "../desk/desk.fixture.ts";
import { type Folder, series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";

/** A whole desk on a stand-in for OpenRouter, with a show open as the window sees it. */
export interface ShowDesk extends StartedDesk {
  mock: Mock;
  /** Of the show's folder. */
  store: ProjectStore;
  /**
   * What `openProject` answered at the start; later changes don't reach it.
   */
  view: ProjectView;
}

export async function openShow(
  folder: Folder = series(),
  services: MockOptions = {},
): Promise<ShowDesk> {
  // Comes first, since the desk is given the mock's address when it starts.
  const mock = await startMock(services);
  onTestFinished(() => mock.close());
  const profile = tempFolder();
  const root = join(profile, "Harbour Lights");
  writeFolder(root, folder);
  const desk = await startDesk({ profile, env: { MIVO_MOCK_PROVIDERS: mock.origin } });
  await desk.call("catalog");
  const view = await desk.call("openProject", root);
  if (!view || !("productions" in view)) throw new Error("The show did not open.");
  // A store made for the test on the same folder, to read or change records without going through
  // the desk's calls. It keeps the path it was given, even if the folder is renamed.
  return { ...desk, mock, store: new ProjectStore(root), view };
}

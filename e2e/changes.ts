import { randomUUID } from "node:crypto";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import type { ApplierDeps } from "../main/store/applier.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import type { ProjectStore } from "../main/store/store.ts";
import type { ProjectView } from "../shared/folder.ts";
import type { IntentEnvelope } from "../shared/intents.ts";
import { filesOf } from "./shows.ts";

/**
 * Has the fake desk of a drawing make changes to its show as main makes them: by its rules, in a folder on the disk.
 * Of what a test writes there, the page hears with its own next change.
 */
export async function changeForReal(
  page: Page,
  project: ProjectView,
  deps: Partial<ApplierDeps> = {},
): Promise<ProjectStore> {
  const root = mkdtempSync(join(tmpdir(), "mivo-changes-"));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  writeFolder(root, { files: filesOf(project) });
  const { applier, store, rev } = openDesk(root, deps);
  const view = () => ({ ...project, ...store.state(), root: project.root, rev: rev() });
  // The page outlives the drawing: another one may have its own.
  const applyInMain = `applyIn_${randomUUID()}`;
  await page.exposeFunction(applyInMain, (envelope?: IntentEnvelope) => {
    const answer = envelope && applier.apply(envelope);
    return { answer, view: view() };
  });
  await page.evaluate(`(async () => {
    const applyInMain = globalThis["${applyInMain}"];
    desk.tell("onProject", (await applyInMain()).view);
    desk.answers.apply = async (envelope) => {
      const { answer, view } = await applyInMain(envelope);
      desk.tell("onProject", view);
      return answer;
    };
  })()`);
  return store;
}

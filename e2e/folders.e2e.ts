// Show folders on two desks at once: who writes, who only reads, and what the next start opens.
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { LOCK_FILE } from "../main/store/lockFile.ts";
import type { ProjectView } from "../shared/folder.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const root = join(home.folder, "Harbour");
let one: Desk;
let two: Desk;

beforeAll(async () => {
  writeFolder(root, series());
  [one, two] = await Promise.all([home.openDesk("one"), home.openDesk("two")]);
});

const bootProject = (desk: Desk) =>
  desk.page.evaluate("mivo.boot.project") as Promise<ProjectView | null>;

test("one desk writes a folder, and the other is told who does, and may read it", async () => {
  const opened = await one.call("openProject", root);
  expect(opened).toMatchObject({ root, folder: { writer: true }, problems: [] });
  const { since, version } = JSON.parse(readFileSync(join(root, LOCK_FILE), "utf8"));
  expect(await two.call("openProject", root)).toMatchObject({ held: { root, since, version } });
  expect(await bootProject(two)).toBeNull();
  expect(await two.call("openProject", root, { readOnly: true })).toMatchObject({
    folder: { writer: false, since },
  });
});

test("the window shows the open folder", async () => {
  const name = JSON.parse(readFileSync(join(root, "mivo.json"), "utf8")).channel.name;
  for (const { page } of [one, two]) {
    await expect
      .poll(() => page.locator("[data-show-shell] .showHeader").textContent())
      .toContain(name);
  }
});

test("a reloaded window shows the same folder again", async () => {
  const { page } = one;
  await one.reload();
  await page.locator("[data-show-shell] .showHeader").waitFor();
});

test("a desk that loses its lock only reads, and its window is told", async () => {
  const lock = JSON.parse(readFileSync(join(root, LOCK_FILE), "utf8"));
  await one.page.evaluate(`
    globalThis.told = new Promise((tell) =>
      mivo.onProject(({ folder }) => folder.writer || tell(folder)));
    0`);
  writeFileSync(join(root, LOCK_FILE), JSON.stringify({ ...lock, session: "another desk" }));
  expect(await one.page.evaluate("told")).toEqual({ writer: false, since: expect.any(String) });
});

test("the next start opens the last folder again, unless it was closed", async () => {
  rmSync(join(root, LOCK_FILE));
  await one.quit();
  one = await home.openDesk("one");
  expect(await bootProject(one)).toMatchObject({ root, folder: { writer: true } });
  await one.call("closeProject");
  expect(await two.call("openProject", root)).toMatchObject({ folder: { writer: true } });
  await one.quit();
  one = await home.openDesk("one");
  expect(await bootProject(one)).toBeNull();
  expect(await one.call("recentProjects")).toMatchObject([{ root }]);
});

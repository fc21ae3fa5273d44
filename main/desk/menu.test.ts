import { mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { EVENTS } from "../../shared/bridge.ts";
import type { MenuCommand, MenuItem } from "../shell/types.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { type StartedDesk, startDesk, tempFolder } from "./desk.fixture.ts";

/** Every item of the menu, each after the one that it stands under. */
const itemsOf = (items: readonly MenuItem[]): MenuCommand[] =>
  items.flatMap((item) =>
    item.type === "separator" ? [] : [item, ...itemsOf(item.submenu ?? [])],
  );

function item({ shell }: StartedDesk, label: string): MenuCommand {
  const found = itemsOf(shell.menuItems()).find((one) => one.label === label);
  if (!found) throw new Error(`The menu has no ${label}`);
  return found;
}

const below = (desk: StartedDesk, label: string): string[] =>
  itemsOf(item(desk, label).submenu ?? []).map((one) => one.label);

const press = (desk: StartedDesk, label: string): void => item(desk, label).click?.();

function showIn(home: string, title: string): string {
  const root = join(home, title);
  writeFolder(root, series({ title }));
  return root;
}

test("the shows opened lately stand in the menu, in the language of the desk", async () => {
  const home = tempFolder();
  const desk = await startDesk();
  expect(item(desk, "No recent show").enabled).toBe(false);
  for (const title of ["Rain", "Fog"]) await desk.call("openProject", showIn(home, title));
  expect(below(desk, "Open Recent")).toEqual(["Fog", "Rain"]);
  rmSync(join(home, "Fog"), { recursive: true });
  await desk.call("closeProject");
  await desk.call("setLanguage", "fr");
  expect(below(desk, "Ouvrir un élément récent")).toEqual(["Rain"]);

  // By hand somebody wrote a list for the title.
  const file = join(home, "Rain", "mivo.json");
  writeFileSync(file, readFileSync(file, "utf8").replace('"title": "Rain"', '"title": []'));
  await desk.call("setLanguage", "en");
  expect(below(desk, "Open Recent")).toEqual(["Harbour"]);
});

test.each([
  ["darwin", "Mivo"],
  ["linux", "File"],
] as const)("on %s the desk is set up and quits from the menu %s", async (platform, menu) => {
  const desk = await startDesk({ facts: { platform } });
  expect(below(desk, menu)).toContain("Settings…");
  expect(below(desk, menu).at(-1)).toBe("Quit Mivo");
});

test("an item that leads into the window opens it first", async () => {
  const desk = await startDesk();
  press(desk, "Settings…");
  expect(desk.told(EVENTS.onMenu)).toEqual(["go:connections"]);
  desk.shell.windows()[0]?.destroy();
  press(desk, "Send Feedback…");
  const [window] = desk.shell.windows();
  expect(desk.told(EVENTS.onMenu)).toEqual([]);
  window?.events.emit("readyToShow");
  expect(desk.told(EVENTS.onMenu)).toEqual(["go:feedback"]);
});

test("a folder without a show, and one that went since the menu was made, are told of", async () => {
  const home = tempFolder();
  const desk = await startDesk();
  const { message, openFiles } = desk.shell;
  mkdirSync(join(home, "Ideas"));
  openFiles.mockResolvedValueOnce([join(home, "Ideas")]);
  press(desk, "Open Folder…");
  await expect
    .poll(() => message.mock.lastCall?.[1])
    .toEqual({
      type: "info",
      message: "“Ideas” holds no Mivo show. Open a show’s folder, or make a new show.",
    });

  await desk.call("openProject", showIn(home, "Rain"));
  rmSync(join(home, "Rain"), { recursive: true });
  press(desk, "Rain");
  await expect
    .poll(() => message.mock.lastCall?.[1])
    .toEqual({
      type: "warning",
      message: "This folder is not a Mivo folder.",
    });
});

test("a folder that another desk writes can be read, if the creator wants to", async () => {
  const root = showIn(tempFolder(), "Rain");
  const other = await startDesk({ facts: { bootSession: "another machine" } });
  await other.call("openProject", root);
  const desk = await startDesk();
  const { message, openFiles } = desk.shell;
  openFiles.mockResolvedValue([root]);
  press(desk, "Open Folder…");
  await expect
    .poll(() => message.mock.lastCall?.[1])
    .toMatchObject({
      message: "This show is open in another Mivo.",
      buttons: ["Open read-only", "Cancel"],
    });
  expect(desk.told(EVENTS.onProject)).toEqual([]);
  message.mockResolvedValueOnce(0);
  press(desk, "Open Folder…");
  await expect
    .poll(() => desk.told(EVENTS.onProject))
    .toMatchObject([{ root, folder: { writer: false } }]);
});

test.each([
  ["https://mivo.example", "https://mivo.example/questions", true],
  ["https://mivo.example", "https://elsewhere.example/questions", false],
  ["https://mivo.example", "http://mivo.example/questions", false],
  ["https://mivo.invalid", "https://mivo.invalid/questions", false],
])("on the site %s the questions at %s open: %s", async (site, page, opens) => {
  vi.doMock("../maker.ts", async (original) => ({
    ...(await original<typeof import("../maker.ts")>()),
    SITE: site,
    QUESTIONS: { en: page, fr: page },
  }));
  const desk = await startDesk();
  vi.doUnmock("../maker.ts");
  press(desk, "Mivo Questions");
  expect(desk.shell.openExternal.mock.calls).toEqual(opens ? [[page]] : []);
});

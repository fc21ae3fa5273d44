// The window before a show is open: its recent shows and its language.
import { renameSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { en } from "../renderer/locales/en.ts";
import { fr } from "../renderer/locales/fr.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

/**
 * Walks through the list of shows, an open show, the settings and a change of language, in one
 * desk that is opened after the show's folder has been written. The tests share that window and
 * folder, so their order counts: the second moves the folder away, and the last switches the
 * window to French.
 */
const home = makeHome();
const root = join(home.folder, "Harbour");
let desk: Desk;

beforeAll(async () => {
  writeFolder(root, series());
  desk = await home.openDesk();
});

const press = (name: string) => desk.page.getByRole("button", { name }).click();

test("a part of the window that could not be fetched is there once its page is loaded anew", async () => {
  const { page } = desk;
  const part = /ShowPage.*\.js/;
  await desk.call("openProject", root);
  // The route must be set before the reload and lifted before the button is pressed, or the part
  // would fail to load again.
  await page.route(part, (route) => route.abort());
  await desk.reload();
  await page.getByText("A part of Mivo’s window could not be loaded.").waitFor();
  await page.unroute(part);
  await press("Try again");
  await page.getByRole("textbox", { name: "Logline" }).waitFor();
});

test("a show is left and found again, and one that went is told of, and found where it is now", async () => {
  const { page } = desk;
  await desk.call("openProject", root);
  await press("Back to your shows");
  await press("Harbour Lights");
  await page.locator("[data-show-shell]").waitFor();
  await press("Back to your shows");
  const row = page.getByRole("button", { name: "Harbour Lights" });
  await row.waitFor();
  renameSync(root, `${root} elsewhere`);

  // The wait begins before the click, so an alert that shows only briefly is not missed.
  const told = page.getByRole("alert").waitFor();
  await row.click();
  await told;
  // By then the list knows where it went.
  await row.click();
  await page.locator("[data-show-shell]").waitFor();
  await press("Back to your shows");
});

test("the settings open by their shortcut, and name the folder that new shows come into", async () => {
  const { page } = desk;
  await page.keyboard.press("ControlOrMeta+Comma");
  await page.getByTitle(join(home.profile, "Mivo"), { exact: true }).waitFor();
  await page.keyboard.press("Escape");
});

/**
 * Flattens nested tables into one list of their strings: { a: "x", b: { c: "y" } } gives x and y.
 */
const textsOf = (table: object): string[] =>
  Object.values(table).flatMap((text) => (typeof text === "string" ? text : textsOf(text)));

test("another language is there at once, everywhere", async () => {
  const { page } = desk;
  await press("Settings");
  await page.getByRole("radio", { name: "Français" }).click();
  await page.getByRole("dialog", { name: "Réglages" }).waitFor();
  const shown: string[] = await page.evaluate(`
    [...document.querySelectorAll("body *")].flatMap((element) =>
      [...element.childNodes]
        .filter((node) => node.nodeType === Node.TEXT_NODE && !element.closest("[lang=en]"))
        .map((node) => node.data.trim()))`);
  // Texts that are the same in both languages are taken out of the English list, or a correct
  // French window would count as untranslated.
  const french = new Set(textsOf(fr));
  const english = textsOf(en).filter((text) => !french.has(text));
  expect(shown).toContain(fr.show.welcome.line);
  expect(shown.filter((text) => english.includes(text))).toEqual([]);
  // Catches a key that is shown in place of its text, such as show:welcome.line.
  expect(shown.filter((text) => /^\w+:\w+\./.test(text))).toEqual([]);

  // The desk's own panels too.
  await page.keyboard.press("ControlOrMeta+O");
  // The panel opens some time after the key press, so its text is polled.
  await expect.poll(desk.question).toContain("Nouveau dossier");
  await page.keyboard.press("Escape");
});

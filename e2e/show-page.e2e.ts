// A show's texts, written on its page in a desk on stand-in services.
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";
import { priceOf, wanted } from "./takeRequest.ts";

/**
 * Types into a show's page and compares with what lies in the folder, which `words` reads past the
 * window. The tests share `desk` and depend on their order: the first two use the one opened at
 * the start, the second quits it, and the third opens another on the same home. `landTakes` keeps
 * the show changing underneath while the first test types.
 */
const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
  await openShow();
});

/**
 * Serves at the start and again after the way home; the Logline box tells that the show's page is
 * drawn.
 */
async function openShow(): Promise<void> {
  await desk.call("openProject", root);
  await desk.page.getByRole("textbox", { name: "Logline" }).waitFor();
}

/** Everything that the folder holds in words. */
function words(): string {
  // A new store for each call, so that the answer comes from the folder and not from an earlier
  // reading. The result is JSON, so quotes and line breaks in it are escaped.
  const { file, characters } = new ProjectStore(root).state();
  return JSON.stringify([file.show, characters]);
}

/** Pictures are drawn, and those of a place are chosen anew again and again, as when takes land. */
async function landTakes(): Promise<() => Promise<void>> {
  const { image } = await desk.call("catalog");
  const model = image.find(({ provider }) => provider === "openrouter");
  if (!model) throw new Error("nobody draws");
  // Twelve prompts that differ by their number, 0 to 11. The frame stays empty because only a
  // video request uses it.
  const asked = Array.from({ length: 12 }, (_, n) => wanted(model, `A quay at night, ${n}`, ""));
  const { slots } = await desk.call(
    "generateMany",
    asked,
    asked.map((request) => priceOf(model, request)),
  );
  // Comparing the list itself, not its length, makes a failure print the refused slots.
  expect(slots.filter((slot) => "refused" in slot)).toEqual([]);
  // Each waits for the one before: a window that is slow to hear of them could say nothing in between.
  await desk.page.evaluate(`{
    globalThis.isLanding = true;
    const land = async (isChosen) => {
      const takeId = isChosen ? "gen_booth" : null;
      const intent = { type: "pickForPlace", placeId: "place_booth", takeId };
      await mivo.apply({ intent, rev: 1e9, folder: ${JSON.stringify(lastBoatHome.file.id)} });
      if (globalThis.isLanding) setTimeout(land, 30, !isChosen);
    };
    void land(true);
  }`);
  // Clearing the flag only keeps the next round from being planned: a timer that is already set
  // still runs `land` once more, which then ends the chain.
  return () => desk.page.evaluate("void (globalThis.isLanding = false)");
}

test("the whole page is written by keyboard alone, field after field, while takes land", async () => {
  const { page } = desk;
  const { keyboard } = page;
  await page.getByRole("button", { name: "Show all 8" }).click();
  const fields = page.getByRole("textbox");
  // The old values are kept by position, and the position is also the mark typed into each field
  // later on.
  const before = await Promise.all((await fields.all()).map((field) => field.inputValue()));
  // Guards the loops below, which would pass without checking anything if no fields were found.
  expect(before.length).toBeGreaterThan(50);
  const stop = await landTakes();

  const isInField = () =>
    page.evaluate(`document.activeElement?.matches("input, textarea") === true`);
  await fields.first().focus();
  // Field 0 has the focus already; for the others Tab is pressed at least once, and again past
  // buttons and links until a field is reached. The order of Tab must therefore be the order in
  // which the fields were listed.
  for (const place of before.keys()) {
    if (place > 0)
      do await keyboard.press("Tab");
      while (!(await isInField()));
    // The caret goes behind the old text so that typing adds to it: "Fog" in field 3 becomes "Fog
    // 3."
    await keyboard.press("ControlOrMeta+End");
    await keyboard.type(` ${place}.`);
  }
  // The loop leaves every field but the last by Tab, so that one is left here.
  await keyboard.press("Tab");

  for (const [place, text] of before.entries()) {
    // The text is escaped as `words` has it, and `slice` drops the outer quotes: `Say "no"` in
    // field 3 is looked for as `Say \"no\" 3.` within the longer JSON.
    await expect.poll(words).toContain(JSON.stringify(`${text} ${place}.`).slice(1, -1));
  }
  await stop();
  expect(await page.locator(".staleNotice").count()).toBe(0);
  expect(await page.getByRole("alert").count()).toBe(0);
});

test("what rests on a text waits for it: accepting the plan, going home, and the end of the desk", async () => {
  const { page } = desk;
  const logline = page.getByRole("textbox", { name: "Logline" });
  const write = async (text: string) => {
    await logline.fill(text);
    // Shows that the text is still only in the window; without this the later checks could pass on
    // a text saved long before.
    expect(words()).not.toContain(text);
  };
  await write("Before the plan is accepted.");
  await page.getByRole("button", { name: "Accept the plan" }).click();
  await page.getByText("Accepted on").waitFor();
  // Read once and not polled: by the time the acceptance is shown, the text has to be in the
  // folder.
  expect(words()).toContain("Before the plan is accepted.");

  await write("On the way home.");
  await page.getByRole("button", { name: "Back to your shows" }).click();
  await logline.waitFor({ state: "detached" });
  expect(words()).toContain("On the way home.");

  await openShow();
  await write("At the very end.");
  // The field is not left before quitting, so the desk itself has to bring the text to the folder
  // before `quit` resolves.
  await desk.quit();
  expect(words()).toContain("At the very end.");
});

test("a show and its first episode are written before the creator's eyes", async () => {
  desk = await home.openDesk();
  const { page } = desk;
  await desk.call("createShow", {
    ...{
      format: "vertical",
      idea: "A clerk counts twelve people on and eleven off.",
      style: "noir",
    },
    ...{ language: "en", targetSec: 75, seasonSize: 20 },
  });
  // What streams by may be gone before anybody asks for it.
  await page.evaluate(`globalThis.seen = "";
    new MutationObserver(() => { seen += document.querySelector("main").innerText; })
      .observe(document.body, { childList: true, characterData: true, subtree: true })`);
  await page.getByRole("button", { name: /^Write it · up to \$/ }).click();
  await page.getByRole("button", { name: /^Continue episode.1$/ }).waitFor();
  await page.getByText("1 of 20 written").waitFor();
  expect(await page.getByRole("textbox", { name: "Title of the show" }).inputValue()).not.toBe("");
  // `seen` has gathered the text of `main` at each change, so passing notices are found here after
  // they have gone. The patterns ask for `[1-9]` first, so a count of 0 doesn't satisfy them.
  const seen = await page.evaluate("seen");
  expect(seen).toMatch(/Mivo is writing your show/);
  expect(seen).toMatch(/The plan . [1-9]\d* episodes? so far/);
  expect(seen).toMatch(/[1-9]\d* shots? so far/);
});

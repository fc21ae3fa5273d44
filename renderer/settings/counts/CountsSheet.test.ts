/*
 * Presses through the counts sheets in a browser page, on the settings' gallery scenes "new" and
 * "full". Each test puts its own function into `desk.answers` before the press that makes the
 * sheet ask for it, then looks at the words, the state of the presses and the calls that
 * `desk.asked` recorded. Together they hold that nothing can be agreed to without its bytes, and
 * that a refused send can be tried again.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { draw } from "../../gallery/draw.ts";
import settings from "../SettingsSheet.gallery.tsx";

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const sheet = (page: Page, name: string) => page.getByRole("dialog", { name, exact: true });

test("nobody says yes to counts before their exact bytes are on the screen", async () => {
  const page = await draw(settings, "new");
  // This promise stays open until the test calls `answer(...)`, which leaves time to see "Turn on"
  // disabled while the bytes are still being read.
  await page.evaluate(
    "desk.answers.statsPreview = () => new Promise((resolve) => { window.answer = resolve; })",
  );
  await press(page, "Show what would be sent…").click();
  const turnOn = press(page, "Turn on");
  expect(await turnOn.isDisabled()).toBe(true);
  // The two spaces after the colon would be lost if the body were parsed and written again, so the
  // comparison below holds only when it is shown as it came.
  await page.evaluate(`answer({ id: null, month: "2026-12", body: '{"a":  1}' })`);
  await expect.poll(() => turnOn.isEnabled()).toBe(true);
  expect(await page.getByRole("region", { name: "The exact bytes" }).textContent()).toBe(
    '{"a":  1}',
  );
  await page.getByRole("radio", { name: /Send without asking/ }).click();
  await turnOn.click();
  await page.getByText("On · sent without asking").waitFor();
  expect(await page.evaluate(() => desk.asked("statsChoose"))).toEqual([
    [{ on: true, mode: "auto", source: "connections" }],
  ]);
  // The settings show it already.
  expect(await page.getByText("You can change this in Settings").count()).toBe(0);
});

test.each([
  ["answers nothing", "() => null", "this version of Mivo sends no counts"],
  ["fails", `() => { throw new Error("stats_not_ready"); }`, "they can’t be turned on yet"],
])("when main %s, there is nothing to say yes to", async (_, answer, words) => {
  const page = await draw(settings, "new");
  await page.evaluate(`desk.answers.statsPreview = ${answer}`);
  await press(page, "Show what would be sent…").click();
  await page.getByRole("alert").getByText(words).waitFor();
  expect(await press(page, "Turn on").isDisabled()).toBe(true);
});

test("a month that waits for the creator's look is shown, and leaves by their word", async () => {
  const page = await draw(settings, "full");
  await press(page, "Counts · November 2026").click();
  const waiting = sheet(page, "Counts · November 2026");
  // The first "Send" is made to fail, after which the sheet must still be open for the second.
  await page.evaluate(() => {
    desk.answers.statsReview = () => {
      throw new Error("disk full");
    };
  });
  // From before each press on: a toast goes by itself.
  const refused = page.getByText("disk full").waitFor();
  await press(page, "Send").click();
  await refused;
  await waiting.waitFor();
  // The desk's usual view with `waiting` cleared, which takes the month's press out of the
  // settings.
  await page.evaluate(() => {
    desk.answers.statsReview = async () => ({ ...(await desk.answers.stats()), waiting: null });
  });
  const sent = page.getByText("Counts sent · November 2026.").waitFor();
  await press(page, "Send").click();
  await sent;
  // Both presses reached main, the refused one too. The `true` is for sending; skipping passes
  // `false`.
  expect(await page.evaluate(() => desk.asked("statsReview"))).toEqual([
    ["msg_nov", true],
    ["msg_nov", true],
  ]);
  // The press that opened the sheet is gone.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toBe("Show what would be sent…");
});

/*
 * Drives the gallery's "write" and "notes" drawings in a browser page and checks what the sheet
 * shows and what it asks of the bridge. The bridge is played by `desk`: `tell` sends the page an
 * event, `answers` holds what a call gets back, and `asked` lists the arguments of the calls so
 * far. A test sets an answer before the press that needs it, then polls the page, because what
 * follows a press arrives later.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import sheet from "./FeedbackSheet.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
const field = (page: Page) => page.getByLabel("Your note", { exact: true });
const reopen = (page: Page) => page.evaluate(() => desk.tell("onMenu", "go:feedback"));
/**
 * `asked` gives one list of arguments per call. Flattened, a single call with a single note is a
 * list of one, so a second send would show as a second entry.
 */
const sent = (page: Page) => page.evaluate(() => desk.asked("sendFeedback").flat());

test("a note outlives its sheet, and a failed send", async () => {
  const page = await draw(sheet, "write");
  await field(page).fill("  More\nrain. ");
  await page.keyboard.press("Escape");
  await reopen(page);
  await expect.poll(() => field(page).inputValue()).toBe("  More\nrain. ");
  await page.evaluate(() => {
    // The promise stays open until the test rejects it through the global `fail`, which leaves
    // time to close and reopen the sheet in between.
    desk.answers.sendFeedback = () => new Promise((_, fail) => Object.assign(globalThis, { fail }));
  });

  // The sheet is closed while the note is on its way, and open again when it comes back.
  await page.keyboard.press("Control+Enter");
  // A second press while the first is on its way must send nothing more: `sent` holds one note at
  // the end.
  await page.keyboard.press("Control+Enter");
  await page.getByRole("button", { name: "Sending…" }).waitFor();
  await page.keyboard.press("Escape");
  await reopen(page);
  expect(await field(page).inputValue()).toBe("");
  // From before the answer on: a toast goes by itself.
  const refused = page.getByText("could not keep the note, so nothing was sent").waitFor();
  await page.evaluate("fail(new Error('feedback: this Mac could not keep the note'))");
  await refused;
  // The words come back as they were typed, with their outer spaces, although the text that was
  // sent is trimmed.
  await expect.poll(() => field(page).inputValue()).toBe("  More\nrain. ");
  expect(await sent(page)).toEqual([
    { kind: "idea", text: "More\nrain.", from: "menu", room: "show", details: false },
  ]);
});

test("a notification of an answer leads to the notes, from a note that is being written too", async () => {
  const page = await draw(sheet, "write");
  await field(page).fill("More rain.");
  // The second round asks for the same as the first, from a sheet that was turned back by hand. It
  // has to turn again, though nothing in the request differs.
  for (const _ of ["the first answer", "another"]) {
    await page.evaluate(() => desk.tell("onMenu", "go:feedback-notes"));
    await page.getByRole("dialog", { name: "Your notes" }).waitFor();
    await press(page, "Write a note");
    await expect.poll(() => field(page).inputValue()).toBe("More rain.");
  }
});

test("the characters that are left are counted as people count them", async () => {
  const page = await draw(sheet, "write");
  const counter = page.getByRole("dialog").getByRole("status");
  const send = page.getByRole("button", { name: "Send", exact: true });
  const states: unknown[] = [];
  // The cloud is two units long in a JavaScript string, so 4000 of them have a length of 8000 and
  // still fit. With 401 characters left the counter is silent, with 1 it speaks, and 4001 letters
  // show 0, not a negative number, and can't be sent.
  for (const words of [
    "   ",
    "a".repeat(3599),
    "🌧".repeat(3999),
    "🌧".repeat(4000),
    "a".repeat(4001),
  ]) {
    await field(page).fill(words);
    states.push([await counter.textContent(), await send.isEnabled()]);
  }
  expect(states).toEqual([
    ["", false],
    ["", true],
    ["1 character left", true],
    ["0 characters left", true],
    ["0 characters left", false],
  ]);
});

test("answers are marked as seen once, and stay marked as new until the notes close", async () => {
  const page = await draw(sheet, "notes");
  const marks = () => page.evaluate(() => desk.asked("seenFeedback").length);
  await expect.poll(marks).toBe(1);
  const answer = page.getByRole("heading", { name: "Answer" });
  await page.evaluate(async () => {
    const before = await mivo.feedback();
    // The same notes in a new object: news of this kind must not mark the answers a second time.
    desk.tell("onFeedback", { ...before });
    const notes = before.notes.map((note) => ({ ...note, unseen: false }));
    const state = { ...before, notes, unseen: 0 };
    Object.assign(desk.answers, { feedback: () => state, toldFeedbackFixed: () => state });
    desk.tell("onFeedback", { ...state, fixedHere: ["01OTHER"] });
  });
  // This call follows from the last event, so waiting for it makes sure that the event was handled
  // before the marks are counted.
  await expect.poll(() => page.evaluate(() => desk.asked("toldFeedbackFixed"))).toHaveLength(1);
  expect([await marks(), await answer.locator("i").count()]).toEqual([1, 1]);
  await press(page, "Write a note");
  await press(page, "Your notes (2)");
  await answer.waitFor();
  expect(await answer.locator("i").count()).toBe(0);
});

test("a note is deleted after a question, and says so where the service can't be reached", async () => {
  const page = await draw(sheet, "notes");
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  const first = page.getByRole("button", { name: "Delete this note" }).first();
  await first.click();
  await expect.poll(focused).toBe("Keep");
  // Enter falls on "Keep", which has the focus, so nothing is deleted and both notes still have
  // their button. The one `deleteFeedback` at the end comes from the second try.
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("button", { name: "Delete this note" }).count()).toBe(2);
  await expect.poll(focused).toMatch(/^An idea/);
  await first.click();
  await page.evaluate(async () => {
    const state = await mivo.feedback();
    desk.answers.deleteFeedback = () => ({ state, note: null });
  });
  const failed = page.getByText("Mivo could not reach its service to delete it").waitFor();
  await press(page, "Delete");
  await failed;
  expect(await page.evaluate(() => desk.asked("deleteFeedback").length)).toBe(1);
});

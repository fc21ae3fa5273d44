/*
 * Checks the dialog of own crews by its rows: renaming, deleting, taking or declining an update,
 * and importing. Rows are addressed by their place in the gallery's list, counted from 0, and each
 * test ends by comparing what was asked of main or what the dialog says.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import dialogs from "./YourCrewsDialog.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

const rows = (page: Page) => page.getByRole("dialog").locator("li.yourCrewRow");
/**
 * `exact` matters: "Delete" would otherwise also match "Delete crew".
 */
const press = (page: Page, row: number, name: string) =>
  rows(page).nth(row).getByRole("button", { name, exact: true }).click();
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test("a crew is renamed, and what main refuses stands under its row", async () => {
  const page = await draw(dialogs, "full");
  await press(page, 1, "Rename");
  const field = page.getByRole("textbox", { name: "Name of the crew" });
  await expect.poll(() => field.inputValue()).toBe("Slow cinema");
  // Escape must close only the field. All four rows still being in the dialog shows that the
  // dialog itself stayed open.
  await field.press("Escape");
  expect([await rows(page).count(), await field.count()]).toEqual([4, 0]);

  await press(page, 1, "Rename");
  await page.evaluate(() => {
    desk.answers.renameOwnCrew = () => ({ ok: false, code: "unwritable", message: "Disk full." });
  });
  await field.fill("Slower");
  await field.press("Enter");
  await rows(page).nth(1).getByRole("alert").getByText("Disk full.").waitFor();
  // The refused name stays in the field, so it can be tried again without typing it anew.
  await expect.poll(() => field.inputValue()).toBe("Slower");
  expect(await page.evaluate(() => desk.asked("renameOwnCrew"))).toEqual([
    [{ id: "crew_000000000002", rev: 4, name: "Slower" }],
  ]);
});

test("a file is deleted as it was listed, after a question", async () => {
  const page = await draw(dialogs, "full");
  await press(page, 3, "Delete");
  // The question puts the focus on Cancel, so a stray Enter deletes nothing.
  await expect.poll(() => focused(page)).toBe("Cancel");
  // The shorter list is worked out before the answer is replaced. Asking for it inside the new
  // answer would make the answer call itself.
  await page.evaluate(async () => {
    const left = (await mivo.ownCrews()).slice(0, 3);
    desk.answers.ownCrews = () => left;
  });
  await press(page, 3, "Delete crew");
  await expect.poll(() => rows(page).count()).toBe(3);
  // The focus moves to the row that is now last, instead of being lost with the deleted one. Its
  // title carries a 2 because an earlier crew has the same name.
  await expect.poll(() => focused(page)).toMatch(/^Harbour nights 2/);
  // A file that can't be read is named by its fingerprint, where readable crews send a `rev`.
  expect(await page.evaluate(() => desk.asked("removeOwnCrew"))).toEqual([
    [{ id: "crew_000000000004", fingerprint: "0".repeat(32) }],
  ]);
});

test("a newer release leaves the creator's own changes alone unless it is told otherwise", async () => {
  const page = await draw(dialogs, "offers");
  const first = rows(page).first();
  await first.getByText("Studio 2: Mivo changed the writing and the wide shots.").waitFor();
  await first.getByRole("radio", { name: "Use Studio’s" }).click();
  // From before the press on: a toast goes by itself.
  const told = page.getByText("Harbour nights brought up to date.").waitFor();
  await press(page, 0, "Update this crew");
  await told;
  await press(page, 1, "Not now");
  // Updates are put before refusals whatever their order in time. `take` lists just the wides, the
  // one part where Mivo's version was chosen over the creator's.
  const asked = () =>
    page.evaluate(() => [...desk.asked("updateOwnCrew"), ...desk.asked("declineOwnCrew")]);
  await expect
    .poll(asked)
    .toEqual([
      [{ id: "crew_000000000001", rev: 4, version: 2, take: ["wides"] }],
      [{ id: "crew_000000000002", rev: 4, version: 2 }],
    ]);
});

test("every file that was picked has its line", async () => {
  const page = await draw(dialogs, "none");
  await page.evaluate(() => {
    // One file name comes twice with different outcomes, so lines must not be merged by name.
    desk.answers.importOwnCrews = () => ({
      canceled: false,
      files: [
        { file: "a.mivocrew", outcome: "already", name: "Night" },
        { file: "b.mivocrew", outcome: "added", id: "crew_000000000001", name: "Day" },
        { file: "b.mivocrew", outcome: "refused", message: "This is no crew." },
      ],
    });
  });
  await page.getByRole("button", { name: "Import…" }).click();
  const report = page.getByRole("dialog").getByRole("status").getByRole("listitem");
  await expect
    .poll(() => report.allTextContents())
    .toEqual([
      "a.mivocrew “Night” is already in your crews.",
      "b.mivocrew “Day” added to your crews.",
      "b.mivocrew This is no crew.",
    ]);
});

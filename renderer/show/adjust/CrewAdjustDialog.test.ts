/*
 * Drives the dialog in a real page, by keyboard and mouse, from its gallery drawings. A test draws
 * one of them, acts through roles and labels as a creator would, and reads the result from the
 * page or from what the desk was asked. What changes after a render or a frame is polled, since a
 * single look could come too early. Together the tests cover choosing models, rules past their
 * cap, unsaved edits and a save that goes through only halfway.
 */
import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { draw } from "../../gallery/draw.ts";
import dialogs, { adjusted, gone, ownGone } from "./CrewAdjustDialog.gallery.tsx";
import { catalog } from "./models.fixture.ts";

type Page = Awaited<ReturnType<typeof draw>>;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).click();
const said = (page: Page) => page.locator("output").first();
/**
 * The buttons in the group of one role: first the one that opens its menu, then the one that goes
 * back to the crew's model, if it is there.
 */
const row = (page: Page, name: string) => page.getByRole("group", { name }).getByRole("button");
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test("a role is given another model by keyboard, and the show is made with it from then on", async () => {
  const page = await draw(dialogs, "show", { size: "narrow" });
  await changeForReal(page, adjusted, { catalog: () => catalog });
  await row(page, "Films the wide shots").press("Enter");
  const menu = page.getByRole("menu", { name: "Films the wide shots" });
  const box = await menu.boundingBox();
  // The whole menu has to lie between 8 and 712 px: one that starts at 300 may be 412 high at
  // most. A missing box fails too, as null is not true.
  expect(box && box.y >= 8 && box.y + box.height <= 712).toBe(true);

  await page.keyboard.type("wan");
  await expect.poll(() => menu.getByRole("menuitemradio").count()).toBe(2);
  // Escape has to close the menu alone: the focus is back on the row's button, and the dialog
  // still stands.
  await page.keyboard.press("Escape");
  await expect.poll(() => focused(page)).toBe("Same as the clips");
  await expect.poll(() => page.getByRole("dialog").count()).toBe(1);

  await page.keyboard.press("Enter");
  await page.keyboard.type("wan 3.0");
  // The search field lets ArrowDown through to the menu, which moves on to the first model found;
  // Enter then takes that one.
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await expect.poll(() => focused(page)).toBe("Alibaba · Wan 3.0");
  await page.getByText(/about \$\d+ now → \$\d+ adjusted/).waitFor();
  await press(page, "Use from episode 3");
  await page.getByText("Studio adjusted, from episode 3.").waitFor();
  const crew = await page.evaluate(() => desk.asked("apply").length);
  // One press sends one intent, although it changes the show and is answered with a new project.
  expect(crew).toBe(1);
  await press(page, "Adjust");
  // Opened again, the row shows the new model and, beside it, the way back to the crew's own.
  expect(await row(page, "Films the wide shots").allTextContents()).toEqual([
    "Alibaba · Wan 3.0",
    "Mivo’s: Same as the clips",
  ]);
});

test("a role's menu grows with its models as far as the window goes, and keeps to its row until it closes", async () => {
  const page = await draw(dialogs, "yours", { size: "narrow", language: "fr" });
  await row(page, "Tourne les plans").first().click();
  const menu = page.getByRole("menu");
  const heightOf = async () => (await menu.boundingBox())?.height ?? 0;
  const closed = await heightOf();
  await menu.getByRole("menuitem", { name: /^Autres modèles/ }).click();
  // Measured against the height with the other models folded away, so it is the unfolding that has
  // to add more than 150 px.
  await expect.poll(heightOf).toBeGreaterThan(closed + 150);
  const box = await menu.boundingBox();
  expect(box && box.y >= 8 && box.y + box.height <= 712).toBe(true);

  // dispatchEvent returns false where a listener prevented the default, so false means that the
  // wheel is held and true that the dialog may scroll.
  const scrolls = () =>
    page
      .getByRole("dialog")
      .evaluate((dialog) =>
        dialog.dispatchEvent(new WheelEvent("wheel", { bubbles: true, cancelable: true })),
      );
  expect(await scrolls()).toBe(false);
  await page.mouse.click(5, 5);
  // A click beside the menu closes the menu and nothing behind it.
  expect([await menu.count(), await page.getByRole("dialog").count()]).toEqual([0, 1]);
  expect(await scrolls()).toBe(true);
});

test("a choice of the show's own that is not offered is let go once every episode is written", async () => {
  const page = await draw(dialogs, "ownGone");
  await changeForReal(page, ownGone, { catalog: () => catalog });
  await page.getByText(/^maker\/gone-1, chosen for the whole show, isn’t offered/).waitFor();
  // Ticking this clears the show's own model, after which the crew's models count again and the
  // press becomes available.
  await page.getByRole("checkbox", { name: "Use the crew’s models" }).click();
  await press(page, "Use for this show");
  await page.getByText("for this show.").waitFor();
});

test("a model that is not offered gives way to another one, also once every episode is written", async () => {
  const page = await draw(dialogs, "gone");
  await changeForReal(page, gone, { catalog: () => catalog });
  // Nobody can choose another model for the music.
  await page.evaluate((now) => desk.tell("onCatalog", now), { ...catalog, music: [] });
  const told = page.getByText("maker/gone-1 isn’t offered at the moment");
  await told.waitFor();
  await row(page, "Draws the shots").first().click();
  await page.getByRole("menuitemradio", { name: /Nano Banana/ }).click();
  // The notice has to go with the choice itself, before anything is saved.
  await expect.poll(() => told.count()).toBe(0);
  await press(page, "Use for this show");
  await page.getByText("Studio adjusted, for this show.").waitFor();
});

test("rules past their number keep the crew as it is, and say so", async () => {
  const page = await draw(dialogs, "show");
  await page.getByRole("button", { name: /rules for the writer/ }).click();
  const fields = page.getByRole("textbox", { name: /^Rule \d/ });
  const before = await fields.count();
  // Adds rules until there are nine, one past the cap: starting from four, that takes five
  // presses.
  for (let n = before; n < 9; n++) await press(page, "Add a rule");
  // It has the focus a frame later, and would take what is written into another one meanwhile.
  await expect
    .poll(() => fields.last().evaluate((field) => field === document.activeElement))
    .toBe(true);
  // The index starts at the first added field, so the rules that were there keep their words.
  for (let n = before; n < 9; n++) await fields.nth(n).fill(`No rain in scene ${n}.`);
  const caps = page.getByText(/ of 8 rules/);
  await expect.poll(() => caps.textContent()).toMatch(/^9 of 8 rules/);
  await expect.poll(() => caps.getAttribute("class")).toBe("rulesEditor-over");
  const use = page.getByRole("button", { name: "Use from episode 3" });
  expect(await use.isDisabled()).toBe(true);
  // Back at eight of eight, which is still allowed: the cap is reached, not passed.
  await page.getByRole("button", { name: "Remove" }).last().click();
  await expect.poll(() => use.isEnabled()).toBe(true);
  await expect.poll(() => focused(page)).toMatch(/^Studio’s rules/);
});

test("what was changed is not lost by a key, nor used once the show went on", async () => {
  const page = await draw(dialogs, "show");
  // With nothing changed, Escape closes without asking.
  await page.keyboard.press("Escape");
  expect(await page.getByRole("dialog").count()).toBe(0);
  await press(page, "Adjust");
  const quicker = page.getByRole("radio", { name: "Quicker cuts" });
  await quicker.click();
  await page.keyboard.press("Escape");
  await expect.poll(() => focused(page)).toBe("Keep editing");
  // Enter presses "Keep editing", and the focus returns to the chip it was on when the question
  // came.
  await page.keyboard.press("Enter");
  await expect.poll(() => focused(page)).toMatch(/^Quicker cuts/);
  // The count is the episode's length divided by the length of a shot: 60 s at 2.5 s each come to
  // 24.
  await page.getByText("About 24 shots in an episode of 60 s.").waitFor();

  await page.evaluate(() => {
    const { project } = mivo.boot;
    // A project with another rev and no productions arrives under the open dialog, so the edits
    // belong to a show that is no longer there as it was read.
    if (project) desk.tell("onProject", { ...project, rev: 41, productions: [] });
  });
  // Reading again drops the edits: the chip is off and there is nothing to confirm.
  await press(page, "Read it again");
  await expect.poll(() => quicker.getAttribute("aria-checked")).toBe("false");
  expect(await page.getByRole("button", { name: "No changes yet" }).isDisabled()).toBe(true);

  // The page ends in the middle of it, and the next one finds the show changed.
  await quicker.click();
  await page.reload();
  // The edits outlive the page. They come back together with the key of the show they were made
  // on, which is why the dialog offers to read again at once.
  await expect.poll(() => quicker.getAttribute("aria-checked")).toBe("true");
  await press(page, "Read it again");
  await expect.poll(() => quicker.getAttribute("aria-checked")).toBe("false");
});

test("a crew of one's own is saved and renamed, and can be saved again where only one went through", async () => {
  const page = await draw(dialogs, "own");
  await page.getByRole("radio", { name: "Under a few scenes" }).click();
  await page.getByRole("textbox", { name: "Name" }).fill(" Harbour ");
  await page.evaluate((crew) => {
    const file = (name: string, rev: number) =>
      ({
        kind: "mivo-crew",
        format: "film",
        crew: { ...crew, id: "crew_harbour00001", name },
        savedAt: "",
        rev,
      }) as const;
    let tries = 0;
    // Each edit goes through and raises the revision by one, while the first rename is refused.
    // That leaves a crew with its new content under its old name.
    desk.answers.editOwnCrew = ({ rev }) => ({ ok: true, file: file("Harbour nights", rev + 1) });
    desk.answers.renameOwnCrew = ({ rev }) =>
      tries++ === 0
        ? { ok: false, code: "unwritable", message: "The disk is full." }
        : { ok: true, file: file("Harbour", rev + 1) };
  }, newShowCrew("film"));
  // From before the press on: a toast goes by itself.
  const refused = page.getByText("The disk is full.").waitFor();
  await press(page, "Save changes");
  await refused;
  await press(page, "Save changes");
  await expect.poll(() => said(page).textContent()).toBe("Harbour saved.");
  const revs = await page.evaluate(() =>
    [...desk.asked("editOwnCrew"), ...desk.asked("renameOwnCrew")].map(([ask]) =>
      ask && typeof ask === "object" && "rev" in ask ? ask.rev : null,
    ),
  );
  // The edit is asked with 3 and answered with 4, and the rename with 4 is refused. The second
  // press edits with 4, gets 5 and renames with 5. Listed edits first, that is 3, 4 and then 4, 5;
  // a dialog that held on to revision 3 would send it again here.
  expect(revs).toEqual([3, 4, 4, 5]);
});

/*
 * Plays through the changes of a show's crew in a drawn page: an update taken, set aside or looked
 * at again, a return to the standard crew, and a change to another one. Each test starts from the
 * "offered" scene with a clock that stands still. The steps find things by role and visible words,
 * so a change of wording breaks them. Most steps wait for what the page shows before the next
 * press.
 */
import { beforeEach, expect, test } from "vitest";
import { changeForReal } from "../../e2e/changes.ts";
import { draw } from "../gallery/draw.ts";
import { NOW } from "../takes/lastBoatHome/show.fixture.ts";
import { changed } from "./crewed.fixture.ts";
import crews from "./ShowCrew.gallery.tsx";

/** In milliseconds. */
const HOUR = 3_600_000;
/**
 * In milliseconds too. It is a little more than a frame takes at 60 a second, about 16.7.
 */
const FRAME = 20;

let page: Awaited<ReturnType<typeof draw>>;

beforeEach(async () => {
  page = await draw(crews, "offered");
  // The page's clock stands: news goes only where it is taken away.
  await page.clock.install({ time: NOW });
  // The clock can only be moved forward to the moment where it pauses, so that moment lies an hour
  // after the one it was installed with.
  await page.clock.pauseAt(Date.parse(NOW) + HOUR);
  await changeForReal(page, changed);
});

/**
 * The name must match exactly, or "Undo" would also find "Undo the update", and "Crew" any press
 * with that word in it.
 */
const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
/**
 * A part of the name is enough here, so a card may say more than the name of its crew.
 */
const choose = (name: string) => page.getByRole("radio", { name }).click();
/**
 * The `$` ends the line at the name, so "Studio" doesn't pass for "Studio, adjusted". The two
 * single dots stand for whatever kind of space is around the "·".
 */
const crewIs = (name: string) => page.getByText(new RegExp(`Painted.·.${name}$`)).waitFor();

test("an update is taken with the creator's own value given up, and undone", async () => {
  await press("Review the update");
  await choose("Use Studio’s: Alibaba · Wan 3.0");
  // A title that was typed just before is saved first, and is no change of the crew.
  await page.getByRole("textbox", { name: "Title of the show" }).fill("Last Boat");
  // The longer wording is for a show that has an episode already. Without one the press says just
  // "Update", as the last test shows.
  await press("Update from the next episode");
  await page.getByText("Now made with Studio 2.").waitFor();
  await crewIs("Studio");
  await press("Undo the update");
  // The value that was given up for the update is back, so the crew counts as adjusted again.
  await crewIs("Studio, adjusted");
  await expect.poll(() => page.getByText("Now made with Studio 2.").count()).toBe(0);
  // The title was saved as a change of its own, so undoing the update must leave it alone.
  await expect.poll(() => page.getByLabel("Title of the show").inputValue()).toBe("Last Boat");
});

test("an update is undone only while the show has the crew that it gave", async () => {
  await press("Review the update");
  await press("Update from the next episode");
  const undo = page.getByRole("button", { name: "Undo the update" });
  await undo.waitFor();
  // This changes the crew once more, so the update's own undo no longer fits and has to go.
  await press("Back to Mivo’s Studio");
  await undo.waitFor({ state: "detached" });
  // Taking back the later change restores the crew that the update gave, and with it the undo of
  // the update.
  await press("Undo");
  await undo.click();
  await page.getByText("Studio has an update").waitFor();
});

test("an update is set aside, and offered again", async () => {
  await press("Review the update");
  await press("Not now");
  await page.getByText("Studio has an update").waitFor({ state: "detached" });
  await press("Undo “Not now”");
  await page.getByText("Studio has an update").waitFor();
});

test("a crew goes back to how Mivo made it, gives way to another, and each is undone", async () => {
  await press("Back to Mivo’s Studio");
  await crewIs("Studio");
  await press("Undo");
  await crewIs("Studio, adjusted");

  await press("Crew");
  await page.getByRole("menuitem", { name: "Change crew…" }).click();
  // The keyboard is where the choice is.
  await page.keyboard.press("ArrowRight");
  await press("Use Express");
  await crewIs("Express");
  const news = page.getByRole("log").locator("p");
  // The list must hold this one line: the news of the earlier steps has been taken away. As the
  // clock stands, it can't have gone by running out.
  await expect.poll(() => news.allTextContents()).toEqual(["Now made by Express."]);
  // The focus is found a frame later.
  await page.clock.runFor(FRAME);
  await press("Undo");
  await crewIs("Studio, adjusted");
  await expect.poll(() => news.allTextContents()).toEqual(["Undone."]);
  // The press went with what it did. The next Tab is not at the top of the page.
  await page.clock.resume();
  // The line of the crew takes the focus itself, in place of the press that is gone.
  await page.locator(".showCrew:focus").waitFor();
});

test("a crew costs on its card what it costs when it is adjusted, with the clip model that the show chose", async () => {
  await page.evaluate(() => {
    const { project } = mivo.boot;
    if (!project?.file.show) throw new Error("no show");
    const models = { video: "byteplus:dreamina-seedance-2-5-260628" };
    // The clip model is set on the show and not on its crew, so both prices have to take it from
    // there.
    const file = { ...project.file, show: { ...project.file.show, models } };
    desk.tell("onProject", { ...project, file, rev: 50 });
  });
  await press("Crew");
  await page.getByRole("menuitem", { name: "Change crew…" }).click();
  const card = await page.getByRole("radio", { name: /^Studio/ }).textContent();
  // Takes the first whole number of dollars on the card: "$12.50" would give "$12". If the card
  // has no price, `usd` is undefined and the last wait fails.
  const [usd] = /\$\d+/.exec(card ?? "") ?? [];
  await press("Cancel");
  await press("Crew");
  await page.getByRole("menuitem", { name: /^Adjust/ }).click();
  await page.getByText(`An episode of 60 s: about ${usd}`).waitFor();
});

test("a crew of the creator's own that was deleted elsewhere is no longer offered", async () => {
  await press("Crew");
  await page.getByRole("menuitem", { name: "Change crew…" }).click();
  await choose("Harbour nights");
  await page.evaluate(() => {
    // The answer changes without word to the window, which goes on offering the crew until the
    // press below.
    desk.answers.ownCrews = () => [];
  });
  await press("Use Harbour nights");
  await page.getByRole("radio", { name: "Harbour nights" }).waitFor({ state: "detached" });
  expect(await page.getByRole("button", { name: "Use Studio", exact: true }).isDisabled()).toBe(
    true,
  );
});

test("an update is looked at again once an episode was written meanwhile", async () => {
  // Tells the window of a project with only the first `count` productions. The later call has the
  // higher rev: 50 for none, then 51 for one.
  const tell = (episodes: number) =>
    page.evaluate((count) => {
      const { project } = mivo.boot;
      if (!project) throw new Error("no project");
      const productions = project.productions.slice(0, count);
      desk.tell("onProject", { ...project, productions, rev: 50 + count });
    }, episodes);
  await tell(0);
  await press("Review the update");
  // Finds the press under both of its wordings, as each begins with "Update".
  const update = page.getByRole("button", { name: /^Update/ });
  await expect.poll(() => update.textContent()).toBe("Update");
  await tell(1);
  await page.getByText("An episode was written since you opened this").waitFor();
  // What was reviewed held for a show without episodes, so the press is shut until the offer has
  // been looked at again.
  expect(await update.isDisabled()).toBe(true);
  await press("Review it again");
  await expect.poll(() => update.textContent()).toBe("Update from the next episode");
  await expect.poll(() => update.isEnabled()).toBe(true);
});

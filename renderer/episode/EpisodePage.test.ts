/*
 * Draws the states of the gallery in a browser and works them by mouse, keyboard and messages. The
 * functions given to page.evaluate run in the page, where desk is a global: desk.tell sends a
 * project as if it had changed elsewhere, and desk.asked lists what the page has asked for. Tests
 * whose edits have to take hold call changeForReal first. Most checks poll, as the page answers in
 * its own time.
 */
import { expect, test } from "vitest";
import { changeForReal } from "../../e2e/changes.ts";
import type { Show } from "../../shared/records.ts";
import { draw } from "../gallery/draw.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";
import pages, { otherCrew } from "./EpisodePage.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

/**
 * The name of the step on screen. There must be one such mark in the page, as a locator refuses to
 * read from several.
 */
const room = (page: Page) => page.locator("[data-room]").getAttribute("data-room");
/**
 * Finds nothing where the ceiling is shown but can't be changed, which the sample relies on.
 */
const ceiling = (page: Page) =>
  page.getByRole("button", { name: /^Change this episode’s ceiling/ });
const undo = (page: Page) => page.getByRole("button", { name: "Undo" });

test("an episode opens where there is something to do, and again where it was left", async () => {
  const page = await draw(pages, "episode");
  expect(await room(page)).toBe("board");
  // The arrow keys go round: left of Board is Script, and left of Script is the last tab, Cut.
  await page.getByRole("tab", { name: "Board" }).press("ArrowLeft");
  await page.getByRole("tab", { name: "Script" }).press("ArrowLeft");
  expect(await room(page)).toBe("cut");
  expect(
    await page.getByRole("tab", { name: "Cut" }).evaluate((tab) => tab === document.activeElement),
  ).toBe(true);
  // This takes the episode's page away, so the step can't come from the page's own state when it
  // opens again.
  await page.getByRole("button", { name: "Back to Last Boat Home" }).click();
  await page.getByRole("button", { name: /^Open episode.3/i }).click();
  await expect.poll(() => room(page)).toBe("cut");
});

test("with a shot in hand, the keyboard goes on at the top of a new step, whose name is read out", async () => {
  const page = await draw(pages, "episode");
  const news = page.locator(".app > [role=status]");
  const focused = () => page.evaluate("document.activeElement.textContent");
  // The shot is taken in hand first, since a step may scroll to it and Tab would then go on from
  // there.
  await page.getByRole("button", { name: "Shot 7", exact: true }).click();
  await page.getByRole("tab", { name: "Script" }).click();
  await expect.poll(() => news.textContent()).toMatch(/^Script\W+The name on the ticket$/);
  // The button lies in the panel that is replaced, so the focus is lost with it. That is the case
  // startAt is there for.
  await page.getByRole("button", { name: "Go to the board" }).press("Enter");
  await expect.poll(() => news.textContent()).toMatch(/^Board\W/);
  await page.keyboard.press("Tab");
  expect(await focused()).toMatch(/^Draw the board/);
});

test("a ceiling is written in its place, and undone by key", async () => {
  const page = await draw(pages, "episode");
  await changeForReal(page, lastBoatHome);
  const field = page.getByRole("textbox", { name: "This episode’s ceiling, in dollars" });
  // Writes a text, ends with the key and gives back what the ceiling then reads. It waits for the
  // focus to return to the ceiling's button, so a keyboard user isn't left nowhere.
  const write = async (text: string, key: string) => {
    await ceiling(page).click();
    await field.fill(text);
    await field.press(key);
    const hasFocus = () => ceiling(page).evaluate((it) => it === document.activeElement);
    await expect.poll(hasFocus).toBe(true);
    return ceiling(page).textContent();
  };
  // Escape drops the 4 without reading it, so no message may come up either.
  expect(await write("4", "Escape")).toBe("ceiling $9");
  const unread = page.getByText("The ceiling stays as it was.");
  expect(await unread.count()).toBe(0);
  // Refused rather than taken for 1 or 1000: a message comes up, the 9 stays, and with no edit
  // made there is no Undo.
  expect(await write("1.000", "Enter")).toBe("ceiling $9");
  await expect.poll(() => unread.count()).toBe(1);
  expect(await undo(page).count()).toBe(0);
  // A dollar sign and a decimal comma are both understood.
  expect(await write("$12,5", "Enter")).toBe("ceiling $12.50");
  await undo(page).waitFor();
  await page.keyboard.press("Control+z");
  await page.getByText("Undone.").waitFor();
  await expect.poll(() => ceiling(page).textContent()).toBe("ceiling $9");
  expect(await undo(page).count()).toBe(0);
});

test("a bar that holds all it can covers nothing", async () => {
  const page = await draw(pages, "episode", { language: "fr" });
  const show = lastBoatHome.file.show as Show;
  // Another image model, French words and, through the new ceiling, an Undo button fill the bar
  // before it is measured.
  const models = { image: "runware:bytedance@seedream-5.0" };
  await changeForReal(page, {
    ...lastBoatHome,
    file: { ...lastBoatHome.file, show: { ...show, models } },
  });
  const change = page.getByRole("button", { name: /^Changer le plafond de cet épisode/ });
  await change.click();
  // Typed without clicking into the field, which takes the focus and selects its text by itself:
  // the 2 replaces the old amount.
  await page.keyboard.type("2");
  await page.keyboard.press("Enter");
  // Undo has to be there and the field closed again before anything is measured, or the bar would
  // not be at its fullest.
  await page.getByRole("button", { name: "Défaire" }).waitFor();
  await change.waitFor();
  await page.setViewportSize({ width: 1400, height: 720 });
  const figures = await page.getByText("9 plans · 42 s").boundingBox();
  const tabs = await page.getByRole("tablist").boundingBox();
  // A bounding box is null for what isn't visible.
  if (!figures || !tabs) throw new Error("not there");
  expect(figures.x + figures.width).toBeLessThan(tabs.x);
});

test("at 200 % every press of the bar is in the window, and the film step shows its clip", async () => {
  const page = await draw(pages, "episode", { size: "narrow", language: "fr" });
  await page.getByRole("tab", { name: "Tournage" }).click();
  await page.getByRole("button", { name: "Plan 1", exact: true }).click();
  await page.setViewportSize({ width: 590, height: 360 });
  // The right edges of the visible buttons in the header, measured anew at each call, as the
  // second one is for the show's page.
  const endsOfPresses = () =>
    page
      .locator("header button:visible")
      .evaluateAll((all) => all.map((press) => press.getBoundingClientRect().right));
  const ends = await endsOfPresses();
  // The largest of no numbers is -Infinity, which would pass the next check, so the buttons are
  // counted first.
  expect(ends.length).toBeGreaterThan(6);
  expect(Math.max(...ends)).toBeLessThanOrEqual(590);
  const clip = page.locator("video");
  await clip.scrollIntoViewIfNeeded();
  expect((await clip.boundingBox())?.height).toBeGreaterThan(200);

  await page.getByRole("button", { name: "Retour à Last Boat Home" }).click();
  await page.getByRole("heading", { name: "Last Boat Home" }).waitFor();
  expect(Math.max(...(await endsOfPresses()))).toBeLessThanOrEqual(590);
});

test("an episode changes over to its show's crew, and back", async () => {
  const page = await draw(pages, "otherCrew");
  await changeForReal(page, otherCrew);
  await page.getByRole("button", { name: "Use the show’s crew for this episode" }).click();
  await page.getByText(/^This episode now uses Studio/).waitFor();
  // Undo brings the episode's own crew back, and with it the offer in place of the confirmation.
  await undo(page).click();
  await page.getByText(/^This episode is made with Studio 1, adjusted/).waitFor();
});

test("a picture that lands is chosen by itself", async () => {
  const page = await draw(pages, "episode");
  // The page has to be up with its first project, so that the picture below comes as a later one.
  await page.getByText("28 of 30").waitFor();
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    const drawn = project?.generations.find(({ id }) => id === "gen_picture3x7");
    if (!project || !drawn) throw new Error("no picture");
    // The picture of shot 7 is copied to shot 8 under a new id and the present time, as a take
    // that has just landed.
    const links = { ...drawn.links, shotId: "shot_3x8" };
    const landed = { ...drawn, id: "gen_late", links, createdAt: new Date().toISOString() };
    desk.tell("onProject", { ...project, rev: 41, generations: [landed, ...project.generations] });
  });
  await expect
    .poll(() => page.evaluate(() => desk.asked("apply")))
    .toMatchObject([[{ intent: { type: "pickForShot", shotId: "shot_3x8", takeId: "gen_late" } }]]);
});

test("a take is chosen at the press, also where another one landed at that moment", async () => {
  const page = await draw(pages, "episode");
  await page.evaluate(() => {
    const { apply } = desk.answers;
    // Answers once: it puts the usual answer back, sends the project one revision on, and refuses
    // the edit as stale. The next try meets the usual answer.
    desk.answers.apply = ({ rev }) => {
      const { project } = desk.mivo.boot;
      desk.answers.apply = apply;
      if (project) desk.tell("onProject", { ...project, rev: rev + 1 });
      return { ok: false, message: "This changed.", refusal: { code: "stale" }, rev: rev + 1 };
    };
  });
  await page.getByRole("button", { name: "Shot 2", exact: true }).click();
  await page.getByRole("button", { name: /^Choose Take/ }).click();
  // The refused edit and its repeat. The refusal must not reach the user, as the next check shows.
  await expect.poll(() => page.evaluate(() => desk.asked("apply").length)).toBe(2);
  expect(await page.getByText("This changed.").count()).toBe(0);
});

test("an episode's length is that of its movie, for as long as that is current", async () => {
  const page = await draw(pages, "rendered");
  await page.getByText("9 shots · 41 s").waitFor();
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no folder");
    // The third episode is first in the list. Other sound levels make its movie out of date, so
    // the length goes from the measured 41 s back to 42 s.
    const [third, ...others] = project.productions;
    const heard = third && { ...third, sound: { clips: 0.5 } };
    const productions = heard ? [heard, ...others] : others;
    desk.tell("onProject", { ...project, rev: 41, productions });
  });
  await page.getByText("9 shots · 42 s").waitFor();
});

test("a sample has no Undo, no ceiling to change, and says why", async () => {
  const page = await draw(pages, "sample");
  await page.getByText("Read-only. This is a sample").waitFor();
  await expect.poll(() => page.getByText("ceiling $9").count()).toBe(1);
  // The amount is still there to read, only not as a button. Nor may the page choose pictures by
  // itself in a sample.
  expect(await ceiling(page).count()).toBe(0);
  expect(await page.evaluate(() => desk.asked("apply"))).toEqual([]);
});

test("an episode that another desk removed leaves the way back", async () => {
  const page = await draw(pages, "episode");
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (project) desk.tell("onProject", { ...project, rev: 41, productions: [] });
  });
  // The window is then at the show, whose page carries this mark.
  await expect.poll(() => page.locator("[data-room=show]").count()).toBe(1);
});

test("while the folder's disk is full, the page says what waits for room, and for how long", async () => {
  const page = await draw(pages, "noRoom");
  await page.getByText(/disk with this show is full: make room there within a day/).waitFor();
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (project) desk.tell("onProject", { ...project, withoutRoom: [] });
  });
  await expect.poll(() => page.getByText(/disk with this show is full/).count()).toBe(0);
});

test.each([
  ["tab", "Board"],
  ["tab", "Film"],
  ["tab", "Cut"],
  ["button", "Back to Last Boat Home"],
] as const)(
  "%s “%s”: pictures that failed are loaded once the disk of their show is back, and no others",
  async (role, name) => {
    const page = await draw(pages, "episode");
    // What is far below the window is loaded once it comes near.
    await page.setViewportSize({ width: 1520, height: 2400 });
    // A name also matches a part of a longer one, so the first match is taken.
    const enter = () => page.getByRole(role, { name }).first().click();
    // A picture that failed or is still on its way has a natural width of 0 and is left out. The
    // rest come in page order, so two lists can be compared as they are.
    const loaded = () =>
      page
        .locator("img")
        .evaluateAll((all: HTMLImageElement[]) =>
          all.flatMap(({ naturalWidth, src }) => (naturalWidth > 0 ? src : [])),
        );
    const tell = (more: { away?: true }) =>
      page.evaluate((members) => {
        const { project } = desk.mivo.boot;
        if (project) desk.tell("onProject", { ...project, ...members });
      }, more);
    const isLost = (address: string) => address.includes("dusk");

    await enter();
    await page.waitForLoadState("networkidle");
    const whole = await loaded();
    // The answer arrives but is no picture, so the image fails. The reload then has the page ask
    // for its pictures again.
    await page.route(/dusk/, (route) => route.fulfill({ body: "nothing" }));
    await page.reload();
    await enter();
    await expect.poll(loaded).toEqual(whole.filter((address) => !isLost(address)));
    await tell({ away: true });
    // Lifted before the disk is back, or the second try would fail like the first.
    await page.unroute(/dusk/);
    // Filled only from here on, so it holds what the disk's return sets off. Pictures that were
    // whole must not be among it.
    const asked: string[] = [];
    page.on("request", (request) => asked.push(request.url()));
    await tell({});
    await expect.poll(loaded).toEqual(whole);
    expect(asked.filter((address) => !isLost(address))).toEqual([]);
  },
);

/*
 * Drives the full drawing of the welcome screen: one test plays samples and recovers from a failed
 * video, the other opens folders by a press and by a drop. Answers to an opening are held back
 * until the test gives them, so it can look at the screen while it waits. What changes after a
 * step is polled, since the page draws it a little later.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import welcome from "./WelcomeScreen.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

const press = (page: Page, name: string) => page.getByRole("button", { name }).click();

test("a sample plays in the large frame, one at a time, and can be tried again", async () => {
  const page = await draw(welcome, "full");
  // A locator looks anew at each use, so this finds whichever video is mounted now. It also fails
  // if there are two, which holds the screen to one player.
  const video = page.locator("video");
  // A time above 0 shows that the film runs, not only that a player is there.
  const plays = async () => [
    await video.getAttribute("aria-label"),
    await video.evaluate((film: HTMLVideoElement) => film.currentTime > 0),
  ];
  await press(page, "2 · Read 03:12");
  await expect.poll(plays).toEqual(["The Night Shift, episode 2", true]);
  await press(page, "Play Open Late, episode");
  await expect.poll(plays).toEqual(["Open Late, episode 1", true]);
  // The large sample is drawn first, so the order of the headings tells which one is in the frame.
  expect(await page.getByRole("heading", { level: 3 }).allTextContents()).toEqual([
    "Open Late",
    "The Night Shift",
  ]);

  // A source that can't load makes the video report an error, as a missing cut would.
  await video.evaluate((film: HTMLVideoElement) => {
    film.src = "tarn://sample/open-late/lost";
  });
  await page.getByText("This episode could not play.").waitFor();
  await press(page, "1 · The regular");
  await expect.poll(plays).toEqual(["Open Late, episode 1", true]);
});

test("one folder opens at a time, and what holds no show is said", async () => {
  const page = await draw(welcome, "full");
  await page.evaluate(() => {
    // The promise stays open until the test calls the global answer(), which belongs to the latest
    // request.
    desk.answers.openProject = (root = "", wish) =>
      new Promise((answer) => {
        const name = wish?.dropped ? "Holiday" : "Documents";
        Object.assign(globalThis, {
          answer: () => answer({ notMivo: { root, name, shown: root } }),
        });
      });
  });
  // The wait starts before the answer is given, so a message that shows only briefly is not
  // missed.
  const answer = (telling: string) =>
    Promise.all([page.getByText(telling).waitFor(), page.evaluate("answer()")]);
  await press(page, "Salt");
  const open = page.locator("main").getByRole("button", { disabled: true });
  // Two presses at the top, one "see" press for each of two samples, and three recent folders: 2 +
  // 2 + 3 = 7. The presses that play an episode don't wait.
  await expect.poll(() => open.count()).toBe(7);
  await answer("“Documents” holds no Mivo show.");
  await expect.poll(() => open.count()).toBe(0);
  // The keyboard is where it was.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toMatch(/^Salt/);

  // The event starts at the heading and bubbles, as the handlers sit on the element around the
  // whole screen.
  const drag = (type: string, brings: "Files" | "text") =>
    page.locator("h1").evaluate(
      (heading, { type, brings }) => {
        const dataTransfer = new DataTransfer();
        if (brings === "text") dataTransfer.setData("text", "Salt");
        else {
          for (const name of ["Holiday", "Other"]) dataTransfer.items.add(new File([], name));
        }
        heading.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true }));
      },
      { type, brings },
    );
  const place = page.getByText("Drop a folder to open it");
  await drag("dragover", "text");
  expect(await place.count()).toBe(0);
  await drag("dragover", "Files");
  await place.waitFor();
  await drag("drop", "Files");
  // The first request was the press on "Salt". After it there must be just one, for the first of
  // the two dropped files.
  await expect
    .poll(() => page.evaluate(() => desk.asked("openProject").slice(1)))
    .toEqual([["/Users/ana/Movies/Holiday", { dropped: true }]]);
  await answer("“Holiday” holds no Mivo show.");
  expect(await place.count()).toBe(0);
});

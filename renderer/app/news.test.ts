/*
 * Checks in a drawn page that news from main reaches the components that show it, without needless
 * requests or draws. Each test draws one scene of the gallery, speaks as main through the page's
 * desk, then reads the printed values or the draw counts.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import news from "./news.gallery.tsx";

/**
 * An output element has the role status by itself.
 */
const texts = (page: Awaited<ReturnType<typeof draw>>) =>
  page.getByRole("status").allTextContents();

test("the counts are asked for once, and an answer older than the news is dropped", async () => {
  const page = await draw(news, "counts");
  expect(await texts(page)).toEqual(["none", "none"]);
  // The news of 8 comes first; the late answer of 7 must not replace it.
  await page.evaluate(`desk.tell("onStats", { days: 8 }), answer({ days: 7 })`);
  expect(await texts(page)).toEqual(["8", "8"]);
  expect(await page.evaluate(`desk.asked("stats").length`)).toBe(1);
});

test("every view of the notes shows what main last told of them", async () => {
  const page = await draw(news, "notes");
  await expect.poll(() => texts(page)).toEqual(["0", "0"]);
  await page.evaluate(`desk.tell("onFeedback", { unseen: 2 })`);
  expect(await texts(page)).toEqual(["2", "2"]);
});

test("a take that changed is drawn again, and nothing else", async () => {
  const page = await draw(news, "records");
  // A clone shares no object with the project on the screen, so unchanged rows stay undrawn only
  // if their records are matched by content.
  const again = await page.evaluate(`(async () => {
    draws.clear();
    const view = structuredClone(mivo.boot.project);
    view.rev++;
    view.generations.find(({ id }) => id === "gen_clip3x4").phase = "queued";
    view.productions[0].sequences[0].shots[0].description = "Rain";
    desk.tell("onProject", view);
    await new Promise(requestAnimationFrame);
    return [...draws];
  })()`);
  expect(again).toEqual([
    ["shot_3x1", 1],
    ["gen_clip3x4", 1],
  ]);
});

// A character's first line, read by the stand-in's voice and heard in the window.
import { beforeAll, expect, test } from "vitest";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";

/**
 * Chooses another voice for a character in the window and checks that the first line is then
 * really played. The desk and the project are opened once before the test, which clicks its way to
 * the voice menu and measures the sound from inside the page.
 */
const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
  await desk.call("catalog");
  await desk.call("openProject", root);
});

test("another voice is heard as soon as it has read", async () => {
  const { page } = desk;
  // The listener is attached before the original play runs, so the end can't be missed; until then
  // heardSec is undefined and the poll below tries again.
  await page.evaluate(`{
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = async function heard() {
      this.addEventListener("ended", () => (globalThis.heardSec = this.currentTime));
      await play.call(this);
    };
  }`);
  await page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await page.getByRole("tab", { name: "Board" }).click();
  await page.getByRole("button", { name: /^Ines’s voice/ }).click();
  await page.getByRole("menuitemradio", { name: /^Alice/ }).click();
  const hear = page.getByRole("button", { name: "Hear Ines’s first line" });
  await hear.getByText("$0.01").click();
  await expect.poll(() => page.evaluate("globalThis.heardSec")).toBeGreaterThan(0.3);
});

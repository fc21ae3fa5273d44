// A character's first line, read by the stand-in's voice and heard in the window.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import { filesOf } from "./changes.ts";
import { type Desk, openDesk } from "./desk.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-voices-"));
const root = join(folder, "Last Boat Home");
let desk: Desk;

beforeAll(async () => {
  // With a take on its way the desk would not quit without a question.
  const generations = lastBoatHome.generations.filter(({ status }) => status === "succeeded");
  writeFolder(root, { files: filesOf({ ...lastBoatHome, generations }) });
  desk = await openDesk(join(folder, "profile"));
  await desk.call("catalog");
  await desk.call("openProject", root);
});
afterAll(async () => {
  await desk?.quit();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

test("another voice is heard as soon as it has read", async () => {
  const { page } = desk;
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

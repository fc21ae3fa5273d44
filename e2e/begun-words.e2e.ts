// Words that are being typed when the page, the desk or the machine ends, with the focus still in their field.
import { once } from "node:events";
import { cpSync, readFileSync, renameSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import type { Locator } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";

const home = makeHome();
const root = writeLastBoatHome(home.folder);
const IDEA = "What’s it about?";
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
  await press("New show");
  await type(IDEA, "A ferry that nobody leaves");
  await desk.call("openProject", root);
});

const field = (name: string | RegExp): Locator => desk.page.getByRole("textbox", { name });
const press = (name: string | RegExp) => desk.page.getByRole("button", { name }).click();
const show = () => new ProjectStore(root).file().show;
const shots = () => new ProjectStore(root).production("prod_3")?.sequences.flatMap((s) => s.shots);

/** As the creator does, who does not leave the field. */
async function type(name: string | RegExp, words: string): Promise<void> {
  await field(name).focus();
  await desk.page.keyboard.press("ControlOrMeta+A");
  await desk.page.keyboard.type(words);
}

async function crashPage(): Promise<void> {
  const { page } = desk;
  const line = await page.context().newCDPSession(page);
  const crashed = page.waitForEvent("crash");
  line.send("Page.crash").catch(() => {});
  await crashed;
  await desk.lookAgain();
}

/** As by a power cut, once the words have reached the disk. */
async function killDesk(words: string): Promise<void> {
  const kept = join(home.profile, "words.json");
  await expect.poll(() => readFileSync(kept, "utf8")).toContain(words);
  const ended = once(desk.process, "exit");
  desk.process.kill("SIGKILL");
  await ended;
  desk = await home.openDesk();
}

test("a page that crashes has saved the last letter, and asks where the text was changed meanwhile", async () => {
  await type("Logline", "Twelve get on.");
  await crashPage();
  await expect.poll(() => show()?.logline).toBe("Twelve get on.");

  await type("Logline", "Eleven get off.");
  await desk.call("apply", {
    ...{ rev: 1e9, folder: lastBoatHome.file.id },
    intent: { type: "editShow", patch: { logline: "Nobody gets off." } },
  });
  await desk.reload();
  await desk.page.getByText("Now: “Nobody gets off.”").waitFor();
  expect(await field("Logline").inputValue()).toBe("Eleven get off.");
  expect(show()?.logline).toBe("Nobody gets off.");
  await press("Use this one");
});

test("a desk that is killed saves the words at its next start, though their field is not on the page", async () => {
  await press(/^Open Episode 3/);
  await desk.page.getByRole("tab", { name: "Script" }).click();
  await desk.page.getByRole("button", { name: "Shot 4", exact: true }).click();
  await type("What we see in shot 4", "The clerk counts again.");
  await killDesk("The clerk counts again.");
  await field("Logline").waitFor();
  await expect.poll(() => shots()?.[3]?.description).toBe("The clerk counts again.");
});

test("what is written in a dialog is there again, whatever became of the desk", async () => {
  const openFeedback = () => press("Feedback");
  const openRules = async () => {
    await press(/^Crew/);
    await desk.page.getByRole("menuitem", { name: /^Adjust this crew/ }).click();
  };
  await openFeedback();
  await type("Your note", "Where are my words?");
  await desk.page.keyboard.press("Escape");
  await openRules();
  await press(/rules for the writer/);
  await type("Rule 1", "Nobody explains a joke.");
  await desk.quit();

  desk = await home.openDesk();
  await openFeedback();
  expect(await field("Your note").inputValue()).toBe("Where are my words?");
  await desk.page.keyboard.press("Escape");
  await openRules();
  expect(await field("Rule 1").inputValue()).toBe("Nobody explains a joke.");
  await desk.page.keyboard.press("Escape");
  await press("Discard");
  await openRules();
  await press(/rules for the writer/);
  expect(await field("Rule 1").inputValue()).not.toBe("Nobody explains a joke.");
  await desk.page.keyboard.press("Escape");
});

const CEILING = "This episode’s ceiling, in dollars";

test("a number that is being typed is saved by a quit", async () => {
  const quitEpisode = async (type: () => Promise<void>) => {
    await press(/^Open Episode 3/);
    await type();
    await desk.page.keyboard.press("ControlOrMeta+A");
    await desk.page.keyboard.type("12.5");
    await desk.quit();
    desk = await home.openDesk();
  };
  await quitEpisode(async () => {
    await desk.page.getByRole("tab", { name: "Script" }).click();
    await desk.page.getByRole("spinbutton", { name: "Seconds of shot 4" }).focus();
  });
  expect(shots()?.[3]?.durationSec).toBe(12.5);
  await quitEpisode(async () => {
    await press(/ceiling/);
    await field(CEILING).focus();
  });
  expect(new ProjectStore(root).production("prod_3")?.brief.budgetUsd).toBe(12.5);
});

test("words that could not be saved when the desk was quit are saved where their folder is now", async () => {
  await type("Logline", "Where is everybody?");
  const moved = `${root}, renamed`;
  renameSync(root, moved);
  desk.process.kill("SIGTERM");
  await desk.page.getByText("This show’s folder is no longer in its place").first().waitFor();
  // The words may stand there before the first quit has been held back: until then another is none.
  while (desk.process.kill("SIGTERM")) await sleep(100);

  desk = await home.openDesk();
  await press("New show");
  expect(await field(IDEA).inputValue()).toBe("A ferry that nobody leaves");
  await desk.call("openProject", moved);
  await expect.poll(() => new ProjectStore(moved).file().show?.logline).toBe("Where is everybody?");
});

test("a note that is not sent yet waits in its renamed folder, and not in a copy", async () => {
  const [before, renamed, copy] = [
    `${root}, renamed`,
    `${root}, again`,
    `${root}, copied`,
  ] as const;
  const noteIn = async (folder: string) => {
    await desk.call("openProject", folder);
    await press(/^Open Episode 3/);
    await desk.page.getByRole("tab", { name: "Script" }).click();
    await press("Rewrite with a note…");
    return field("What should change in the episode?");
  };
  await (await noteIn(before)).fill("She should not say it aloud.");
  await desk.quit();
  renameSync(before, renamed);
  cpSync(renamed, copy, { recursive: true });
  desk = await home.openDesk();
  expect(await (await noteIn(copy)).inputValue()).toBe("");
  expect(await (await noteIn(renamed)).inputValue()).toBe("She should not say it aloud.");
});

// From the first words to a written show: an idea without an account yet, then a script that is pasted.
import { basename } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import type { Show } from "../shared/records.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
});

const press = (name: string | RegExp) => desk.page.getByRole("button", { name }).click();

/** Until the show that is open has its title, its plan and its first episode. */
async function written(title: string): Promise<Show | undefined> {
  await expect.poll(() => desk.page.title()).toContain(title);
  const [newest] = await desk.call("recentProjects");
  const store = new ProjectStore(newest?.root ?? "");
  await expect.poll(() => store.state().productions.map(({ episode }) => episode)).toEqual([1]);
  return store.file().show;
}

test("an idea becomes a written show once an account is connected", async () => {
  await press("Settings");
  await press("Sign out");
  await desk.page.getByText("Not connected").first().waitFor();
  await desk.page.keyboard.press("Escape");
  await press("New show");
  await desk.page
    .getByRole("textbox", { name: "What’s it about?" })
    .fill("A lighthouse goes dark, and a boat is out");
  await desk.page.getByRole("radio", { name: "Express" }).click();
  await press(/Write it.*up to \$/);
  await press("I have a key…");
  await desk.page.getByLabel("Your OpenRouter key").fill("sk-or-v1-of-the-creator");
  await desk.page.keyboard.press("Enter");

  const show = await written("Last Boat Home");
  expect(show).toMatchObject({ idea: "A lighthouse goes dark, and a boat is out", targetSec: 75 });
  expect(show?.crew?.id).toBe("express");
  expect(show?.plan).toHaveLength(30);
});

test("a script is pasted as it was written, and written as a film", async () => {
  await press("Back to your shows");
  await press("New show");
  await desk.page.getByRole("radio", { name: "Short film" }).click();
  await press("Paste a script instead");
  const script = `INT. LAMP ROOM - NIGHT

MIRA holds a wet logbook under the only light.

MIRA
This page was cut out.

JONAS stops in the doorway, out of breath, and says nothing.`;
  // Whoever presses that goes on with the keyboard.
  await desk.page.keyboard.insertText(script);
  await press(/Write it.*up to \$/);

  expect(await written("The Keeper’s Hours")).toMatchObject({
    format: "film",
    pasted: true,
    idea: script,
  });
});

test("an idea without blanks is written as any other, in a folder called by its first phrase", async () => {
  await press("Back to your shows");
  await press("New show");
  const idea = "灯台の明かりが消え、船が一隻、沖に残される。";
  await desk.page.getByRole("textbox", { name: "What’s it about?" }).fill(idea);
  await press("Language of the lines");
  await desk.page.getByRole("menu").getByText("Japanese").click();
  await press(/Write it.*up to \$/);

  expect(await written("Last Boat Home")).toMatchObject({ idea, language: "ja" });
  const [newest] = await desk.call("recentProjects");
  expect(basename(newest?.root ?? "")).toBe("灯台の明かりが消え");
});

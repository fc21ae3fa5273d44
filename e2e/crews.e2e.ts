// What a creator takes along: a crew of their own to another Mac, and the takes that they kept in an earlier Mivo.
import { existsSync, mkdirSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { earlierFolder } from "../main/exports/kept.fixture.ts";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const documents = join(home.folder, "Documents");
/**
 * Each profile keeps its shows in a folder of its own, so the desks "one" and "two" have no
 * project in common. They meet only in Documents, where the first test leaves the crew's file for
 * the second desk.
 */
const mivo = (profile: string) => join(home.folder, profile, "Mivo");
let one: Desk;
let two: Desk;

beforeAll(async () => {
  mkdirSync(documents);
  writeFolder(join(mivo("one"), "Harbour"), series());
  writeFolder(join(mivo("one"), "Earlier"), earlierFolder({ prompt: "A bell." }));
  [one, two] = await Promise.all([home.openDesk("one"), home.openDesk("two")]);
});

/**
 * A string has to match the button's whole name, which keeps "Export…" from matching a longer
 * label. For a regular expression Playwright ignores exact, so those patterns carry their own
 * anchors.
 */
const press = ({ page }: Desk, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).click();

/** Answers the dialog that a call opens, by keyboard. */
async function answer(desk: Desk, words: string, ...keys: string[]): Promise<void> {
  // The words are awaited before the first key, because a key pressed before the dialog has opened
  // would go to the page behind it.
  await expect.poll(desk.question).toContain(words);
  for (const key of keys) await desk.page.keyboard.press(key);
}

test("an adjusted crew is exported, and starts a show on another Mac", async () => {
  await one.call("openProject", join(mivo("one"), "Harbour"));
  await press(one, "Crew");
  await one.page.getByRole("menuitem", { name: "Adjust this crew…" }).click();
  const adjust = one.page.getByRole("dialog");
  // This click turns the clips' sound off. The last line of the test looks for the same choice, as
  // sound: false, in the show that desk two starts.
  await adjust.getByRole("group", { name: "Sound from the clips" }).getByRole("checkbox").click();
  await adjust.getByRole("checkbox", { name: "Also save as a crew of mine" }).click();
  await adjust.getByRole("textbox", { name: "Name" }).fill("Silent");
  await press(one, /^Save and use/);
  await press(one, "Crew");
  await one.page.getByRole("menuitem", { name: "Your crews…" }).click();
  await press(one, "Export…");
  await answer(one, "Export the crew", "Enter");
  await one.page.getByText("“Silent” exported.").waitFor();
  expect(existsSync(join(documents, "Silent.mivocrew"))).toBe(true);

  await press(two, "New show");
  await press(two, "Your crews…");
  await press(two, "Import…");
  // "d" picks the folder by its first letter and Enter opens it. The next answer first waits until
  // Silent.mivocrew is listed, so its End and Enter can't land in the list of the folder above.
  await answer(two, "Documents", "d", "Enter");
  await answer(two, "Silent.mivocrew", "End", "Enter");
  await two.page.getByText("“Silent” added to your crews.").waitFor();
  await press(two, "Done");
  await two.page.getByRole("radio", { name: /^Series/ }).click();
  await two.page.getByRole("radio", { name: /^Silent/ }).click();
  await two.page.getByRole("textbox", { name: "What’s it about?" }).fill("A bell nobody rings");
  await press(two, /^Write it.*up to/);
  // Nobody is asked at the end about a writing that is still under way.
  await two.page.getByRole("button", { name: "Continue episode 1" }).waitFor();
  // Desk two has opened nothing before, so the first recent project is the show just started. Its
  // file is then read from disk, not from what the page shows.
  const [started] = await two.call("recentProjects");
  const { show } = new ProjectStore(started?.root ?? "").file();
  expect(show?.crew).toMatchObject({ name: "Silent", sound: false });
});

test("a folder of an earlier Mivo gives its kept takes", async () => {
  await one.call("openProject", join(mivo("one"), "Earlier"));
  await one.page.getByText("Export its kept takes").click();
  // Enter alone accepts the folder that the dialog starts in. The crew exported there by the test
  // before is a file, so the dialog can still say that there is no folder.
  await answer(one, "There is no folder in here.", "Enter");
  const name = "Harbour — kept takes";
  await one.page.getByText(name).waitFor();
  expect(readdirSync(join(documents, name))).toEqual(["summary.md", "takes"]);
  expect(readFileSync(join(documents, name, "summary.md"), "utf8")).toContain("Prompt: A bell.");
});

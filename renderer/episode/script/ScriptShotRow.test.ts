/*
 * Types and clicks through the script stage in a real page and checks what is stored. In the first
 * four tests changeForReal returns a store, and the edits made in the page are polled for there,
 * because they arrive some time after the key press. The last test has no such store: it checks
 * the fields themselves and that no change was asked for.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { tryToFile } from "../../../main/runner/filing.ts";
import type { ProjectStore } from "../../../main/store/store.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { draw } from "../../gallery/draw.ts";
import { lastBoatFilm } from "../../takes/lastBoatHome/film.fixture.ts";
import { shotsOf } from "../../takes/slots.ts";
import script, { toAccept } from "./ScriptStage.gallery.tsx";

/** Its picture is not drawn yet. */
const SHOT = "shot_3x8";

/**
 * Reads the shot anew from the store on each call, so that a poll sees later changes; an absent
 * production or shot gives undefined.
 */
const shotIn = (store: ProjectStore) =>
  shotsOf(store.production("prod_3") ?? undefined).find(({ id }) => id === SHOT);

/** Presses what begins with "<", and types the rest. */
async function write(page: Page, ...parts: string[]): Promise<void> {
  // "<Control+A" presses Control+A, while "tired" is typed letter by letter. Text that itself
  // starts with "<" can't be typed this way.
  for (const part of parts) {
    if (part.startsWith("<")) await page.keyboard.press(part.slice(1));
    else await page.keyboard.type(part);
  }
}

test("a script is written by keyboard at typing speed, while takes land in its shots", async () => {
  const page = await draw(script, "vertical");
  const store = await changeForReal(page, toAccept);
  // Counted up before use, so the first take is gen_late1 and, after the nine calls of next, the
  // last is gen_late9.
  let landed = 0;
  /** The page does not know of the take when the field is left. */
  const next = async () => {
    // A new picture for the very shot that is being written, so that each field is left just after
    // its shot has changed in the store.
    const late = take({
      id: `gen_late${++landed}`,
      links: { productionId: "prod_3", shotId: SHOT, role: "picture" },
      output: { path: "media/lab/ines-night.png", mediaType: "image/png" },
      createdAt: new Date().toISOString(),
    });
    // The take is saved before it is filed into its shot, and Tab comes last: leaving the field is
    // what has to cope with the newer shot.
    store.saveGeneration(late);
    tryToFile(store, late, () => false);
    await page.keyboard.press("Tab");
  };

  // The first Tab goes from the shot's number to its seconds, so the order of the writes below
  // follows the order of the fields.
  await page.getByRole("button", { name: "Shot 8", exact: true }).focus();
  await next();
  // The comma counts as a decimal point, and 7.4 ends up as 7.5 in the store.
  await write(page, "7,4");
  await next();
  // Control+A selects the old text so that typing replaces it; Enter puts a line break into the
  // description and does not leave the field.
  await write(page, "<Control+A", "Ines alone,", "<Enter", "the sea behind her.");
  await next();
  await next();
  await next();
  await write(page, "<Control+A", "Very close");
  await next();
  await next();
  await write(page, "<Control+A", "tired");
  await next();
  await write(page, "<Control+A", "Nine minutes.");
  await next();

  await expect
    .poll(() => shotIn(store))
    .toMatchObject({
      durationSec: 7.5,
      description: "Ines alone,\nthe sea behind her.",
      camera: "Very close",
      line: { text: "Nine minutes.", delivery: "tired", offScreen: true, through: "radio" },
      picture: expect.stringMatching(/^gen_late/),
    });
  // The last take must be there too, which shows that saving the typed words did not write an
  // older list of takes over it.
  expect(shotIn(store)?.takes).toContain(`gen_late${landed}`);
  // Takes that land meanwhile must not be told as a conflict with the words typed.
  expect(await page.getByText(/changed while/).count()).toBe(0);
});

test("who is in a shot is ticked one after the other, and one of them speaks in a new line", async () => {
  const page = await draw(script, "vertical");
  const store = await changeForReal(page, toAccept);
  const menuOf = (name: string) => page.getByRole("menu", { name });

  await page.getByRole("button", { name: "Who is in shot 8: Ines" }).click();
  await menuOf("Who is in shot 8")
    .getByRole("menuitemcheckbox")
    .evaluateAll((all) => {
      // With boxes a, b and c this presses a, b, c, a, b within one call in the page, so no press
      // waits until the one before has been stored. A change worked out from an outdated list
      // would lose some of the ticks.
      for (const one of [...all, ...all.slice(0, 2)]) if (one instanceof HTMLElement) one.click();
    });
  await expect.poll(() => shotIn(store)?.characters).toEqual(["char_tomas", "char_ines"]);
  await page.keyboard.press("Escape");
  expect(await menuOf("Who is in shot 8").count()).toBe(0);

  await page.getByRole("button", { name: "Who says the line in shot 8: Maude" }).click();
  await menuOf("Who says the line in shot 8").getByText("Remove the line").click();
  await page.getByRole("button", { name: "Add a line to shot 8" }).press("Enter");
  const line = page.getByRole("textbox", { name: "Ines’s line in shot 8" });
  // The new line's field takes the focus by itself. Typing goes to whatever has the focus, so this
  // has to hold before the words are written.
  await expect.poll(() => line.evaluate((field) => field === document.activeElement)).toBe(true);
  await write(page, "Wait.", "<Control+Enter");
  await expect.poll(() => shotIn(store)?.line).toEqual({ characterId: "char_ines", text: "Wait." });
});

test("who isn't seen in a shot speaks off screen there, as the show's one narrator does", async () => {
  const page = await draw(script, "vertical");
  const [maude] = toAccept.characters.slice(-1);
  if (!maude) throw new Error("There is nobody in the cast.");
  // A narrator is made from the last of the cast by emptying the look and the images.
  const narrator = { ...maude, id: "char_narrator", name: "Narrator", look: "", images: [] };
  const characters = [...toAccept.characters, narrator];
  const store = await changeForReal(page, { ...toAccept, characters });
  const give = async (former: string, next: string) => {
    await page.getByRole("button", { name: `Who says the line in shot 8: ${former}` }).click();
    await page.getByRole("menuitemradio", { name: next, exact: true }).click();
  };
  // Puts a line into words as "who seen" or "who unseen". A line without a speaker reads
  // "undefined unseen" when it is off screen, whereas no line at all reads "undefined seen", so
  // the two can be told apart.
  const speaker = () => {
    const { characterId, offScreen = false } = shotIn(store)?.line ?? {};
    return `${characterId} ${offScreen ? "unseen" : "seen"}`;
  };

  await give("Maude", "Ines");
  await expect.poll(speaker).toBe("char_ines seen");
  // Unticking Ines leaves her the line but turns it off screen.
  await page.getByRole("button", { name: "Who is in shot 8: Ines" }).click();
  await page.getByRole("menuitemcheckbox", { name: "Ines" }).click();
  await expect.poll(speaker).toBe("char_ines unseen");
  await page.keyboard.press("Escape");
  await give("Ines", "Narrator");
  await expect.poll(speaker).toBe("char_narrator unseen");
  await give("Narrator", "Nobody (in the captions alone)");
  await expect.poll(speaker).toBe("undefined unseen");

  // The line has no speaker in the store now, yet its button is still found under the narrator's
  // name.
  await page.getByRole("button", { name: "Who says the line in shot 8: Narrator" }).click();
  await page.getByRole("menuitem", { name: "Remove the line" }).click();
  await page.getByRole("button", { name: "Add a line to shot 8" }).click();
  // Ines was unticked above, and the new line falls to the narrator, unseen.
  await expect.poll(speaker).toBe("char_narrator unseen");
});

test("a scene is split and joined, and a shot goes past the start of its own, each undone", async () => {
  const page = await draw(script, "film");
  const store = await changeForReal(page, lastBoatFilm);
  // Writes each scene as the last characters of its shots' ids, so shot_3x4 becomes "4". This is
  // clear only while the numbers have one digit.
  const scenes = () =>
    store
      .production("prod_3")
      ?.sequences.map(({ shots }) => shots.map(({ id }) => id.at(-1)).join(""));
  const planned = ["123", "4567", "89"];
  const split = ["1", "23", "4567", "89"];

  // Shots count from 1, so 0 is free to mark a step that undoes instead of opening a shot's menu.
  const UNDO = [0, "Undo"] as const;
  // Each step starts from what the one before left. Two undos after a split and a join go back one
  // at a time, first to the split and then to the plan. Shot 4 opens its scene, so moving it up
  // puts it before shot 3 in the scene before: 123 and 4567 become 1243 and 567.
  const steps = [
    [2, "Start a new scene here", split],
    [...UNDO, planned],
    [2, "Start a new scene here", split],
    [2, "Join this scene to the one before", planned],
    [...UNDO, split],
    [...UNDO, planned],
    [4, "Move up", ["1243", "567", "89"]],
    [...UNDO, planned],
  ] as const;
  for (const [n, item, after] of steps) {
    if (n === 0) {
      await page.getByRole("button", { name: "Shot 1", exact: true }).press("Control+Z");
    } else {
      await page.getByRole("button", { name: `More for shot ${n}` }).press("Enter");
      await page.getByRole("menuitem", { name: item }).press("Enter");
    }
    // The message names the step in a failure, since all steps share this one check.
    await expect.poll(scenes, { message: item }).toEqual(after);
  }
});

test("whoever writes in a shot has it in hand, and Escape gives up what was typed", async () => {
  const page = await draw(script, "vertical");
  const seconds = page.getByRole("spinbutton", { name: "Seconds of shot 1" });
  await seconds.focus();
  await page.getByRole("complementary", { name: "Shot 1" }).waitFor();
  // The stray letter doesn't stop the arrow key, which goes half a second up from 5 to 5.5.
  await write(page, "x", "<ArrowUp");
  await expect.poll(() => seconds.inputValue()).toBe("5.5");
  await write(page, "<Escape", "<Tab");
  await expect.poll(() => seconds.inputValue()).toBe("5");
  // Escape has put 5 back, so leaving the field with Tab has nothing to save.
  expect(await page.evaluate(() => desk.asked("apply"))).toEqual([]);
});

import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { tryToFile } from "../../../main/runner/filing.ts";
import type { ProjectStore } from "../../../main/store/store.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { draw } from "../../gallery/draw.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { shotsOf } from "../../takes/slots.ts";
import rows, { asFilm } from "./ScriptShotRow.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

const SHOT = "shot_3x3";

const shotIn = (store: ProjectStore) =>
  shotsOf(store.production("prod_3") ?? undefined).find(({ id }) => id === SHOT);

/** Presses what begins with "<", and types the rest. */
async function write(page: Page, ...parts: string[]): Promise<void> {
  for (const part of parts) {
    if (part.startsWith("<")) await page.keyboard.press(part.slice(1));
    else await page.keyboard.type(part);
  }
}

test("a script is written by keyboard at typing speed, while takes land in its shots", async () => {
  const page = await draw(rows, "vertical");
  const store = await changeForReal(page, lastBoatHome);
  let landed = 0;
  /** The page does not know of it when the field is left. */
  const next = async () => {
    const links = { productionId: "prod_3", shotId: SHOT, role: "picture" } as const;
    const late = take({ id: `gen_late${++landed}`, links });
    store.saveGeneration(late);
    tryToFile(store, late, () => false);
    await page.keyboard.press("Tab");
  };

  await page.getByRole("button", { name: "Shot 3", exact: true }).focus();
  await next();
  await write(page, "7,4");
  await next();
  await write(page, "<Control+A", "A mirror,", "<Enter", "turned to the wall.");
  await next();
  await next();
  await next();
  await write(page, "<Control+A", "Very close");
  await next();
  await next();
  await write(page, "<Control+A", "not at once");
  await next();
  await write(page, "<Control+A", "Because he’ll ask for mine.");
  await next();

  await expect
    .poll(() => shotIn(store))
    .toMatchObject({
      durationSec: 7.5,
      description: "A mirror,\nturned to the wall.",
      camera: "Very close",
      line: { text: "Because he’ll ask for mine.", delivery: "not at once", offScreen: true },
    });
  expect(shotIn(store)?.takes).toContain(`gen_late${landed}`);
  expect(await page.getByText(/changed/).count()).toBe(0);
});

test("who is in a shot is ticked one after the other, and one of them speaks in a new line", async () => {
  const page = await draw(rows, "vertical");
  const store = await changeForReal(page, lastBoatHome);
  const menuOf = (name: string) => page.getByRole("menu", { name });

  await page.getByRole("button", { name: "Who is in shot 3: Nobody" }).click();
  await menuOf("Who is in shot 3")
    .getByRole("menuitemcheckbox")
    .evaluateAll((all) => {
      for (const one of all.reverse()) if (one instanceof HTMLElement) one.click();
    });
  await page.getByRole("button", { name: "Who is in shot 3: Tomas, Maude, Ines" }).waitFor();
  await page.keyboard.press("Escape");
  expect(await menuOf("Who is in shot 3").count()).toBe(0);

  await page.getByRole("button", { name: "Who says the line in shot 3: Maude" }).click();
  await menuOf("Who says the line in shot 3").getByText("Remove the line").click();
  await page.getByRole("button", { name: "Add a line to shot 3" }).press("Enter");
  const line = page.getByRole("textbox", { name: "Ines’s line in shot 3" });
  await expect.poll(() => line.evaluate((field) => field === document.activeElement)).toBe(true);
  await write(page, "Wait.", "<Control+Enter");
  await expect.poll(() => shotIn(store)?.line).toEqual({ characterId: "char_ines", text: "Wait." });
});

test("a scene is split and joined, and a shot goes past the start of its own, each undone", async () => {
  const page = await draw(rows, "film");
  const store = await changeForReal(page, asFilm);
  const scenes = () =>
    store.production("prod_3")?.sequences.map(({ shots }) => shots.map(({ id }) => id.slice(5)));
  const first = ["3x1", "3x2", "3x3"];
  const others = ["3x5", "3x6", "3x7", "3x8", "3x9"];
  const second = ["3x4", ...others];
  const cases = [
    [2, "Start a new scene here", [["3x1"], ["3x2", "3x3"], second]],
    [4, "Join this scene to the one before", [[...first, ...second]]],
    [4, "Move up", [["3x1", "3x2", "3x4", "3x3"], others]],
  ] as const;
  for (const [n, item, after] of cases) {
    await page.getByRole("button", { name: `More for shot ${n}` }).press("Enter");
    await page.getByRole("menuitem", { name: item }).press("Enter");
    await expect.poll(scenes, { message: item }).toEqual(after);
    await page.getByRole("button", { name: "Shot 1", exact: true }).press("Control+Z");
    await expect.poll(scenes, { message: `${item}, undone` }).toEqual([first, second]);
  }
});

test("whoever writes in a shot has it in hand, and Escape gives up what was typed", async () => {
  const page = await draw(rows, "vertical");
  const seconds = page.getByRole("spinbutton", { name: "Seconds of shot 1" });
  await seconds.focus();
  const inHand = page.locator("[aria-current]").getByRole("button", { name: /^Shot / });
  expect(await inHand.textContent()).toBe("1");
  await write(page, "x", "<ArrowUp");
  expect(await seconds.inputValue()).toBe("5.5");
  await write(page, "<Escape", "<Tab");
  expect(await seconds.inputValue()).toBe("5");
  expect(await page.evaluate(() => desk.asked("apply"))).toEqual([]);
});

// An episode and one of its shots are rewritten by the stand-in writer, and taken back, whatever comes in between.
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";

/**
 * One desk and one show on the disk serve all tests. A rewrite is asked for in the window,
 * compared in the folder, and undone, so that the next test starts from the same text. The count
 * of text requests stands for what was paid. The window follows the folder with a delay, so steps
 * wait for the two to agree before they go on.
 */
const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;
let services: Mock;

beforeAll(async () => {
  services = await home.startServices({ paceMs: 15 });
  desk = await home.openDesk();
  await desk.call("openProject", root);
  await desk.page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await takeShotInHand();
});

/**
 * Choosing the shot is a state of the page, so this has to be done again after a reload.
 */
async function takeShotInHand(): Promise<void> {
  await desk.page.getByRole("tab", { name: "Script" }).click();
  await desk.page.getByRole("button", { name: "Shot 4", exact: true }).click();
}

const press = (name: string | RegExp) => desk.page.getByRole("button", { name }).click();
/**
 * The list of requests grows over all tests, so this count is of use only against an earlier one.
 */
const sent = () => services.requests.filter(({ operation }) => operation === "text").length;
/**
 * A new store for each reading, so the answer comes from the folder and not from something
 * remembered.
 */
const sequences = () => new ProjectStore(root).production("prod_3")?.sequences;

/** The window hears a moment later of what is on the disk. */
async function shown(): Promise<void> {
  const shots = sequences()?.flatMap((sequence) => sequence.shots) ?? [];
  const fields = desk.page.getByRole("textbox", { name: /^What we see in shot/ });
  await expect
    .poll(() => fields.evaluateAll((all) => all.map((field) => field.textContent)))
    .toEqual(shots.map(({ description }) => description));
}

async function takeBack(written: ReturnType<typeof sequences>): Promise<void> {
  // Undo is pressed in the window, which may still be behind the folder. Waiting here makes sure
  // that it has heard of the change to be undone.
  await shown();
  await press("Undo");
  await expect.poll(sequences).toEqual(written);
  await shown();
}

test.each([
  [
    "the episode",
    "Rewrite with a note…",
    /^Rewrite the episode.*up to/,
    "The episode is rewritten.",
  ],
  ["a shot", "Rewrite this shot with a note…", /^Rewrite shot 4.*up to/, "Shot 4 is rewritten."],
])("%s is rewritten with a note, and taken back", async (_, open, rewrite, told) => {
  const { page } = desk;
  const written = sequences();
  await page.getByRole("button", { name: open }).click();
  await page.keyboard.type("She should not say it aloud.");
  await page.getByRole("button", { name: rewrite }).click();
  // The message is awaited first, since the folder changes only once the answer has landed.
  await page.getByText(told).waitFor();
  expect(sequences()).not.toEqual(written);

  await takeBack(written);
});

/** Has the writer answer once the creator has done something else. */
async function rewriteDuring(meanwhile: () => Promise<unknown>): Promise<void> {
  const shot = { description: "Fog everywhere.", camera: "", seconds: 4, characters: [] };
  // Replaced at once, as a promise runs its function while it is being made. The call at the end
  // therefore reaches the real `resolve`.
  let answer = (): void => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  services.script("openrouter", "text", { text: JSON.stringify({ shots: [shot] }), after });
  await press("Rewrite this shot with a note…");
  await desk.page.keyboard.type("Fog.");
  const before = sent();
  await press(/^Rewrite shot 4.*up to/);
  // The request must be on its way before the creator does the other thing, or the two wouldn't
  // overlap.
  await expect.poll(sent).toBe(before + 1);
  await meanwhile();
  // Lets the answer go and returns without waiting for it to land; callers have to watch for that
  // themselves.
  answer();
}

test("a rewrite that could not land is used later without a price, and taken back", async () => {
  const { page } = desk;
  const written = sequences();
  // The shot is removed while its rewrite is being written, so the answer finds no place to land
  // and is kept.
  await rewriteDuring(async () => {
    await press("More for shot 4");
    await page.getByRole("menuitem", { name: "Remove this shot" }).click();
    await expect.poll(sequences).not.toEqual(written);
    await shown();
  });
  await page.getByText("No take of this shot is in the folder").waitFor();
  const paid = sent();
  // What is undone here is the removal. The kept answer needs the shot back before it can be tried
  // again.
  await takeBack(written);

  await press("More for shot 4");
  await page.getByRole("menuitem", { name: "Rewrite this shot with a note…" }).click();
  await press("Try the kept answer again — free");
  await page.getByText("The kept answer landed: nothing was paid again.").waitFor();
  expect(JSON.stringify(sequences())).toContain("Fog everywhere.");
  // The same count as before the second try: the kept answer was used without another request.
  expect(sent()).toBe(paid);
  await takeBack(written);
});

test.each(["before", "after"])(
  "a rewrite that lands %s its page is loaded again can be taken back",
  async (lands) => {
    const written = sequences();
    const reload = async () => {
      await desk.reload();
      await takeShotInHand();
    };
    // With "after" the page is reloaded while the writer is still busy, and the answer meets the
    // new page. With "before" nothing happens meanwhile, and the reload waits until the folder has
    // changed. Undo has to outlive both.
    await rewriteDuring(lands === "after" ? reload : async () => {});
    await expect.poll(sequences).not.toEqual(written);
    if (lands === "before") await reload();
    await takeBack(written);
  },
);

test("a key that is held down pays for one rewrite, also when that is lost at once", async () => {
  const { page } = desk;
  const before = sent();
  services.script("openrouter", "text", { ends: "reset-after" }, 9);
  await page.getByRole("button", { name: "Rewrite this shot with a note…" }).click();
  await page.keyboard.type("Louder.");
  const field = page.getByRole("textbox", { name: /What should change/ });
  // The button with its price has to be there before the keys, which confirm the same thing.
  await page.getByRole("button", { name: /^Rewrite shot 4.*up to/ }).waitFor();
  await page.keyboard.down("Control");
  await page.keyboard.down("Enter");
  await expect.poll(sent).toBe(before + 1);
  // The first request is lost at once and the field has the focus again, so a repeated key would
  // find everything ready for a second payment.
  await field.and(page.locator(":focus")).waitFor();
  // Pressing a key down again without letting it go counts as its repeat, not as a new press.
  for (let held = 0; held < 5; held++) await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  await page.keyboard.up("Control");
  // Another press is answered after all that the key has sent.
  await page.keyboard.press("Control+Enter");
  // One for the held key and one for the new press. Had the five repeats paid too, the count would
  // run on to `before + 7`.
  await expect.poll(sent).toBe(before + 2);
});

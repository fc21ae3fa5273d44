// Leaving a desk while a clip develops, and losing it while the writer writes.
import { once } from "node:events";
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, describe, expect, test, vi } from "vitest";
import { createStartMark } from "../main/desk/folders/startMark.ts";
import { encodePng } from "../main/shell/pictures/png.ts";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { characterFile, productionFile } from "../main/store/paths.ts";
import { ProjectStore } from "../main/store/store.ts";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { choose, panelOver, press } from "./menu.ts";
import { priceOf, wanted } from "./takeRequest.ts";

/**
 * Real desks are started, left or killed on one home, and started again, to see what survives in
 * the show's folder. `desk` is replaced after each end, so helpers must read it when they are
 * called and not keep an older one. The mock service lives through all of it, and its requests
 * tell what was ordered. Stores opened here read the same folders that the desk writes.
 */
const home = makeHome();
const root = join(home.profile, "Mivo", "Harbour");
/** No clip is done before the test turns its clock on. */
const WORK_MS = 60 * 60_000;
let mock: Mock;
let desk: Desk;

beforeAll(async () => {
  writeFolder(root, series());
  mock = await home.startServices({ workMs: WORK_MS });
  desk = await home.openDesk();
});

/**
 * Orders one clip through the desk and returns the id of its take. The frame is written straight
 * into the folder by the test's own store, so the desk must have that show open before this is
 * called.
 */
async function film(store: ProjectStore): Promise<string> {
  const pixels = new Uint8Array(90 * 160 * 4).fill(200);
  const frame = store.writeMedia("own", "frame.png", encodePng({ width: 90, height: 160 }, pixels));
  store.declareLikeness([frame], false);
  const { video } = await desk.call("catalog");
  const model = video.find(({ provider }) => provider === "openrouter");
  if (!model) throw new Error("nobody films");
  const request = wanted(model, "A quay at night", frame);
  // The price goes along with the request, in a list of its own and at the same place.
  const { slots } = await desk.call("generateMany", [request], [priceOf(model, request)]);
  const [slot] = slots;
  // A slot can come back without a take. Throwing its whole content makes the reason show up in
  // the test's failure.
  if (!slot || !("take" in slot)) throw new Error(JSON.stringify(slot));
  return slot.take.id;
}

test("a show opened from the menu is left while a clip develops, and has it at the next start, paid once", async () => {
  const { page } = desk;
  await choose(page, "File", "Open Folder…");
  await expect.poll(desk.question).toContain("Harbour");
  for (const key of ["h", "Enter"]) await page.keyboard.press(key);
  await page.locator("[data-show-shell]").waitFor();
  // A second store on the desk's folder: `status` tells what is on the disk, also while no desk
  // runs.
  const store = new ProjectStore(root);
  const clip = await film(store);
  const status = () => store.generation(clip)?.status;
  await expect.poll(status).toBe("running");

  await choose(page, "File", "Quit Mivo");
  await expect.poll(desk.question).toContain("1 video take keeps developing at OpenRouter.");
  // Escape answers the first question with staying. One frame left means that the panel has gone
  // and the main page remains.
  await page.keyboard.press("Escape");
  await expect.poll(() => page.frames().length).toBe(1);

  // With `runBeforeUnload` the page may hold the closing, and the call doesn't wait for the page
  // to be gone. The question can therefore come a second time, now from the window.
  await page.close({ runBeforeUnload: true });
  // Listened for before the button is pressed, or the exit could pass unheard. The event gives
  // code and signal: 0 and null mean that the desk ended by itself.
  const ended = once(desk.process, "exit");
  await press(await panelOver(page), "Quit anyway");
  expect(await ended).toEqual([0, null]);
  // Leaving neither cancels the clip nor marks it as failed, which is what lets the next start
  // pick it up.
  expect(status()).toBe("running");

  // Moves the date on by the hour that the clip takes, 3,600,000 ms, instead of waiting for it.
  vi.setSystemTime(Date.now() + WORK_MS);
  desk = await home.openDesk();
  await expect.poll(status).toBe("succeeded");
  // One order in all: the second desk fetched the running clip and didn't film it again.
  expect(mock.requests.filter(({ operation }) => operation === "clip")).toHaveLength(1);
});

describe("an answer of the writer's", () => {
  const unwritten = join(home.profile, "Mivo", "Unwritten");
  // Made while the tests are collected, before `beforeAll` has written the folder; it is read from
  // later on.
  const store = new ProjectStore(unwritten);
  // Hides the imported `press` within this block: this one clicks a button of the page, not of a
  // panel.
  const press = (name: string | RegExp) => desk.page.getByRole("button", { name }).click();

  beforeAll(async () => {
    const folder = series();
    // Without its production file the first episode counts as unwritten, so the page offers to
    // write it.
    folder.files.delete(productionFile("prod_one"));
    writeFolder(unwritten, folder);
    await desk.call("openProject", unwritten);
  });

  async function killed(): Promise<void> {
    // A show that was open when a start ended within its first seconds is not opened again.
    const { isLeft } = createStartMark(home.profile);
    await expect.poll(isLeft).toBe(false);
    const ended = once(desk.process, "exit");
    // SIGKILL can't be caught, so the desk gets no chance to save, ask or tidy up.
    desk.process.kill("SIGKILL");
    await ended;
    // The same home is used again, and the show comes back without another `openProject`.
    desk = await home.openDesk();
  }

  test("is lost with its desk, and the next one tells why the most it can have cost is counted", async () => {
    mock.script("openrouter", "text", { ends: "stall" });
    await press(/^Write episode 1/);
    // Waits until part of the answer is in the folder, so that the kill strikes in the middle of
    // it.
    await expect.poll(() => store.state().drafts[0]?.text).toBeTruthy();
    await killed();
    await desk.page.getByText(/OpenRouter may have billed it, so the most it can/).waitFor();
    await desk.page.getByTitle(/^Up to \$0\.\d\d of this is for answers/).waitFor();
    // The journal's first entry holds the estimate made before the call. That whole amount is
    // counted as lost, since nobody knows what was billed.
    const [reservation] = store.journal();
    expect(store.state().spend.lost).toMatchObject([{ usd: reservation?.estimateUsd }]);
  });

  test("that its desk left waiting lands by the names that the creator gave since", async () => {
    const line = { who: "Mara Voss", text: "Who is there?" };
    // The answer names people by name, not by id. It says Mara Voss also after she has been
    // renamed below.
    const shot = { description: "Fog.", camera: "", seconds: 4, characters: ["Mara Voss"], line };
    const ana = { name: "Ana", role: "pilot", look: "grey", personality: "dry", voiceHint: "low" };
    const answer = { n: 1, title: "The Bell", logline: "It rings.", newCast: [ana], shots: [shot] };
    mock.script("openrouter", "text", { text: JSON.stringify(answer) });
    // It may be hers: nobody joins the cast until it reads.
    const damaged = join(unwritten, characterFile("char_damaged"));
    writeFileSync(damaged, "{");
    await press(/^Write episode 1/);
    const refused = desk.page.getByText(/char_damaged\.json cannot be read/);
    await refused.first().waitFor();
    await killed();
    // Removed once the next desk runs, so that the kept answer was still held back when that desk
    // started.
    rmSync(damaged);

    const { page } = desk;
    await page.getByRole("textbox", { name: "Name", exact: true }).first().fill("Ada Lind");
    await page.getByRole("textbox", { name: "Title of episode 1" }).fill("The Buoy");
    await press(/^Try the kept answer again/);
    await page.getByText("The kept answer landed: nothing was paid again.").waitFor();
    // The creator's title stays instead of The Bell, and Mara Voss still leads to char_mara, who
    // is called Ada Lind by now.
    const { characters, productions } = store.state();
    expect(characters.map(({ name }) => name)).toContain("Ada Lind");
    expect(productions).toMatchObject([
      {
        title: "The Buoy",
        sequences: [{ shots: [{ characters: ["char_mara"], line: { characterId: "char_mara" } }] }],
      },
    ]);
  });

  test("breaks off in a rewrite, whose panel tells the same", async () => {
    const { page } = desk;
    // Continues with the episode that the test before has landed, so it can't run alone.
    await press(/^Continue episode 1/);
    await press("Rewrite with a note…");
    await page.keyboard.type("She should not say it aloud.");
    mock.script("openrouter", "text", { ends: "cut" });
    await press(/^Rewrite the episode/);
    await page.locator(".rewritePanel", { hasText: "OpenRouter may have billed it" }).waitFor();
  });
});

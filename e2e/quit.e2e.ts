// Leaving a desk while a clip develops.
import { once } from "node:events";
import { join } from "node:path";
import { beforeAll, expect, test, vi } from "vitest";
import { encodePng } from "../main/shell/pictures/png.ts";
import { series } from "../main/store/commands/fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { choose, panelOver, press } from "./menu.ts";
import { priceOf, wanted } from "./takeRequest.ts";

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

async function film(store: ProjectStore): Promise<string> {
  const pixels = new Uint8Array(90 * 160 * 4).fill(200);
  const frame = store.writeMedia("own", "frame.png", encodePng({ width: 90, height: 160 }, pixels));
  store.declareLikeness([frame], false);
  const { video } = await desk.call("catalog");
  const model = video.find(({ provider }) => provider === "openrouter");
  if (!model) throw new Error("nobody films");
  const request = wanted(model, "A quay at night", frame);
  const { slots } = await desk.call("generateMany", [request], [priceOf(model, request)]);
  const [slot] = slots;
  if (!slot || !("take" in slot)) throw new Error(JSON.stringify(slot));
  return slot.take.id;
}

test("a show opened from the menu is left while a clip develops, and has it at the next start, paid once", async () => {
  const { page } = desk;
  await choose(page, "File", "Open Folder…");
  await expect.poll(desk.question).toContain("Harbour");
  for (const key of ["h", "Enter"]) await page.keyboard.press(key);
  await page.locator("[data-show-shell]").waitFor();
  const store = new ProjectStore(root);
  const clip = await film(store);
  const status = () => store.generation(clip)?.status;
  await expect.poll(status).toBe("running");

  await choose(page, "File", "Quit Mivo");
  await expect.poll(desk.question).toContain("1 video take keeps developing at OpenRouter.");
  await page.keyboard.press("Escape");
  await expect.poll(() => page.frames().length).toBe(1);

  await page.close({ runBeforeUnload: true });
  const ended = once(desk.process, "exit");
  await press(await panelOver(page), "Quit anyway");
  expect(await ended).toEqual([0, null]);
  expect(status()).toBe("running");

  vi.setSystemTime(Date.now() + WORK_MS);
  desk = await home.openDesk();
  await expect.poll(status).toBe("succeeded");
  expect(mock.requests.filter(({ operation }) => operation === "clip")).toHaveLength(1);
});

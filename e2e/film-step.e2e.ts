// An episode filmed at its presses: one shot first, then the rest at once, while the window is left and drawn anew.
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { writeFilmed } from "../main/handlers/filmedFolder.fixture.ts";
import { series, shot } from "../main/store/commands/commands.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { readFingerprint } from "../shared/shots/freshness.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const root = join(home.folder, "Harbour Lights");
let desk: Desk;

function made(name: string, source: string, ...options: string[]): Uint8Array {
  const file = join(home.folder, name);
  execFileSync("ffmpeg", ["-v", "error", "-y", "-f", "lavfi", "-i", source, ...options, file]);
  return readFileSync(file);
}

beforeAll(async () => {
  const drawn = { picture: "gen_picture" };
  const line = { characterId: "char_mara", text: "Who is there? Nobody rings at night." };
  const [mara] = series().characters();
  const readOf = readFingerprint(shot("shot_1", { line }), mara);
  const said = { characters: ["char_mara"], read: "gen_read", readOf, line };
  // The crew's model for wide shots films towards a last picture; its everyday one does not.
  const spoken = { ...drawn, ...said, size: "wide" } as const;
  writeFilmed(
    root,
    [spoken, drawn, drawn, {}],
    {},
    {
      ".png": made("pier.png", "color=c=orange:s=1280x720", "-frames:v", "1"),
      ".mp3": made("read.mp3", "sine=220:d=7"),
    },
  );
  desk = await home.openDesk();
  await desk.call("catalog");
  await desk.call("openProject", root);
});

const press = (name: string | RegExp) =>
  desk.page.getByRole("button", typeof name === "string" ? { name, exact: true } : { name });

/** The clips that were paid for, by their shot, and what the episode has cost. */
function paid() {
  const { generations, productions, spend } = new ProjectStore(root).state();
  const clips = generations.filter(({ kind, links }) => kind === "video" && links?.role === "clip");
  const [episode] = productions;
  return {
    shots: clips.map(({ links }) => links?.shotId).sort(),
    usd: spend.shown.byProduction[episode?.id ?? ""] ?? 0,
    ceiling: episode?.brief.budgetUsd ?? 0,
  };
}

test("each shot is filmed once, though its press is pressed twice and the window is drawn anew", async () => {
  const { page } = desk;
  const film = (state: RegExp) => page.getByRole("tab", { name: state }).click();

  await press(/^Open Episode 1/).click();
  await film(/Film Not started/);
  await press(/^Film shot 1/).dblclick();
  await press(/^Film (all|the other) 2 at once/).dblclick();
  const each = ["shot_1", "shot_2", "shot_3"];
  await expect.poll(() => paid().shots).toEqual(each);
  await desk.reload();
  await film(/Film 3.of 4/);
  const { shots, usd, ceiling } = paid();
  expect(shots).toEqual(each);
  expect(ceiling).toBeGreaterThanOrEqual(usd);
  await page.getByText(`Episode $${usd.toFixed(2)}`).waitFor();
});

test("a shot is filmed again with a change, and its earlier take chosen and given back", async () => {
  const chosen = (take: number) => press(new RegExp(`^Take ${take}.*Chosen`)).waitFor();

  await press("Shot 2").click();
  await desk.page
    .getByRole("textbox", { name: /^What should change/ })
    .fill("The camera stays still");
  await press(/^Retake with this change/).click();
  await chosen(2);
  expect(paid().shots).toEqual(["shot_1", "shot_2", "shot_2", "shot_3"]);
  await press(/^Take 1/).click();
  await press("Choose Take 1").click();
  await chosen(1);
  await desk.page.keyboard.press("Control+z");
  await chosen(2);
});

test("a long line is held, split and filmed in sync, and its clip ends on another picture; each is undone", async () => {
  const { page } = desk;
  const says = (words: string | RegExp) => page.getByText(words).waitFor();
  const undo = () => page.keyboard.press("Control+z");
  const isLong = "The line runs 7 s; the shot is 4 s.";

  await press("Shot 1").click();
  await says(isLong);
  await press("Hold the picture").click();
  await page.getByText(isLong).waitFor({ state: "hidden" });
  await undo();
  await says(isLong);
  await press("Split the line").click();
  await says("5 shots");
  await page.getByText(isLong).waitFor({ state: "hidden" });
  await undo();
  await says("4 shots");

  await press("End on your own picture…").click();
  await expect.poll(desk.question).toContain("pier.png");
  for (const key of ["End", "Enter"]) await page.keyboard.press(key);
  await press("Another picture…").waitFor();
  const lastFrame = page.getByRole("region", { name: "Last frame" });
  await expect
    .poll(() => lastFrame.evaluate((part) => part.contains(part.ownerDocument.activeElement)))
    .toBe(true);
  await undo();
  await press("End on your own picture…").waitFor();

  await page.getByRole("radio", { name: "Lips in sync" }).click();
  await says(/^Filmed as a moving picture/);
  await press(/^Retake shot 1/).click();
  await press(/^Take 2.*Chosen/).waitFor();
  expect(await page.getByText(/^Filmed as a moving picture/).count()).toBe(0);
  await undo();
  await press(/^Take 1.*Chosen/).waitFor();
  await undo();
  await page.getByRole("radio", { name: "Moving picture", checked: true }).waitFor();
});

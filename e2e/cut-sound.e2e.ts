// An episode's cut is watched, mended where the watch found something, and gets its music.
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { FILMED, SPOKEN, writeFilmed } from "../main/handlers/filmedFolder.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { drawPicture, filmClip, speakLine } from "../mock/media.ts";
import type { Mock } from "../mock/server.ts";
import type { TakeKind } from "../shared/records.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const root = join(home.folder, "Harbour Lights");
let desk: Desk;
let services: Mock;

/** The stand-in's model sees a mouth that says this. */
const SAID = { characterId: "char_mara", text: "Nine years on Sunday." };

beforeAll(async () => {
  const frame = { prompt: "A pier", note: "", width: 480, height: 270 };
  writeFilmed(
    root,
    [{ ...SPOKEN, line: SAID }, FILMED],
    {},
    {
      ".png": await drawPicture(frame),
      ".mp4": await filmClip({ ...frame, seconds: 4, sound: true }),
      ".mp3": await speakLine(SAID.text, "low"),
    },
  );
  // The song lies outside the project's folder, as a creator's own file would, and is later picked
  // through the file dialog.
  writeFileSync(join(home.folder, "Our song.mp3"), await speakLine("La, la, la.", "low"));
  services = await home.startServices();
  desk = await home.openDesk();
  await desk.call("catalog");
  await desk.call("openProject", root);
  // Without it no picture is drawn.
  const designs = await desk.call("quoteOriginality");
  // The check is given the price that was just quoted, or 0 when the quote names none.
  await desk.call("checkOriginality", designs.usd ?? 0);
  await desk.page.getByRole("button", { name: /^Open Episode 1/ }).click();
  await desk.page.getByRole("tab", { name: "Cut" }).click();
});

/** The service answers what it is asked next no sooner than the function is called. */
function heldBack(asked: "text" | "music"): () => void {
  // A promise runs its function at once, so by the time heldBack returns, this placeholder has
  // been replaced by the real resolve. The caller gets a function that lets the waiting answer go.
  let answer = (): void => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  services.script("openrouter", asked, { after });
  return answer;
}

/**
 * Without exact, a string matches any part of a button's name, in either case. Labels that carry a
 * price are therefore matched by their beginning.
 */
const press = (name: string | RegExp) => desk.page.getByRole("button", { name });
/**
 * This tells how the button is at that moment and doesn't wait for it to become enabled, so a
 * change still to come has to be polled for.
 */
const isReady = () => press("Render the cut").isEnabled();
/**
 * A new store reads the project from disk at each call, so the count is of takes that the desk has
 * really written down.
 */
const takes = (kind: TakeKind): number =>
  new ProjectStore(root).state().generations.filter((take) => take.kind === kind).length;

test("what a watch finds is redrawn or left, and then the cut can be rendered", async () => {
  const { page } = desk;
  const answer = heldBack("text");
  await press(/^Watch it for me · up to \$/).dblclick();
  await press("Watching…").waitFor();
  // The answer is let go while another tab is open, so what the watch found must still be there
  // when the Cut tab is opened again.
  await page.getByRole("tab", { name: "Film" }).click();
  answer();
  await page.getByRole("tab", { name: "Cut" }).click();
  await page
    .getByText(/^Mivo found 2 things to fix or leave/)
    .first()
    .waitFor();
  expect(await isReady()).toBe(false);

  // The last finding is dismissed and the other kept, so that one test covers both ways to settle
  // a finding.
  await press("Leave it").last().click();
  await page
    .getByText(/^Mivo found one thing to fix or leave/)
    .first()
    .waitFor();
  // The count is taken just before the press. The double click below may add one picture to it and
  // no more, or the creator would pay twice.
  const drawn = takes("image");
  await press(/^Redraw · /).dblclick();
  await page.getByText(/^Shot 1 changed since it was watched/).waitFor();
  await expect.poll(isReady).toBe(true);
  expect(takes("image")).toBe(drawn + 1);
});

const music = () => new ProjectStore(root).production("prod_one")?.sound?.music;

test("a piece of music is paid once and plays, no Undo takes the first one away, and it can be taken out", async () => {
  const { page } = desk;
  await press(/^Compose the music · /).dblclick();
  await page.getByText(/^Composed for this episode by /).waitFor();
  expect(takes("music")).toBe(1);
  // The wait for "Pause" begins before the click, since a short piece could be over before a wait
  // that started later got to look.
  const playing = press("Pause").waitFor();
  await press("Listen to the episode’s music").click();
  await playing;
  const first = music();
  await press(/^Undo/).click();
  await page.getByText("Undone.").waitFor();
  // The first piece was paid for, so the Undo before this must leave it in place, although the
  // page says "Undone."
  expect(music()).toBe(first);

  const land = heldBack("music");
  await press(/^Compose another piece · /).click();
  await page.getByText(/^Composing a piece/).waitFor();
  await press("Use my own file…").click();
  await expect.poll(desk.question).toContain("Our song");
  await page.keyboard.type("Our");
  await page.keyboard.press("Enter");
  // The creator's own file has to be in place on disk before the held answer is let go. Only then
  // does the composed piece land on a choice that changed while it was under way.
  await expect.poll(music).toMatch(/^media\/music\//);
  land();
  await page.getByText("Your own music.").waitFor();
  // The piece that was paid meanwhile is offered beside the first one, which an Undo brings back.
  await press(/^Compose another piece · /).waitFor();
  await press(/^Undo/).click();
  await expect.poll(music).toBe(first);
  const choose = async (take: string) => {
    await press("Use another piece").click();
    await page.getByRole("menu").getByText(take).click();
  };
  await choose("Take 2");
  // find gives the first music take in the list, which at this point has to be the piece that the
  // menu calls "Take 2".
  const second = new ProjectStore(root).state().generations.find(({ kind }) => kind === "music");
  await expect.poll(music).toBe(second?.output?.path);

  // Nor does one take the place of a piece that was chosen again while it was composed.
  const landThird = heldBack("music");
  await press(/^Compose another piece · /).click();
  await page.getByText(/^Composing a piece/).waitFor();
  await choose("Take 1");
  await expect.poll(music).toBe(first);
  // The choice goes from Take 2 to Take 1 and back, so it ends where it was when the composing
  // began. Comparing the piece before and after would show no change, yet the third piece must not
  // replace it.
  await choose("Take 2");
  await expect.poll(music).toBe(second?.output?.path);
  landThird();
  await press(/^Compose another piece · /).waitFor();
  // The last change was the step from Take 1 to Take 2, so Undo has to lead back to the first
  // piece. The third piece, landing in between, must not have become the step that is undone.
  await press(/^Undo/).click();
  await expect.poll(music).toBe(first);

  await press("No music").click();
  await page.getByText(/^No music yet/).waitFor();
  expect(await page.getByRole("slider", { name: "Music" }).isDisabled()).toBe(true);
});

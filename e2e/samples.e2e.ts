// The sample shows that ship: the welcome screen plays them, and each opens from a copy that nobody writes.
import { readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { readManifest } from "../main/store/samples.ts";
import { type Desk, ROOT } from "./desk.ts";
import { makeHome } from "./home.ts";

/**
 * Takes each sample of the bundle from the welcome screen to its opened copy and back again. The
 * page is used as a person would, while direct calls to the desk check the copy's place and the
 * refusal to write. At the end the copy is compared with the bundle.
 */
const bundle = join(ROOT, "resources", "samples");
/**
 * Read while the file loads, because `test.each` needs the list before any hook has run.
 */
const samples = readManifest(bundle);
const home = makeHome();
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
});

/**
 * Pairs of relative path and length in bytes, sorted so that the order of reading doesn't matter.
 * The recursive listing names folders too, which are sifted out.
 */
const filesOf = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: "utf8" })
    .filter((file) => statSync(join(folder, file)).isFile())
    .sort()
    .map((file) => [file, readFileSync(join(folder, file)).length]);

const playedSec = () => desk.page.evaluate("document.querySelector('video').currentTime");

test("the welcome screen plays both", async () => {
  for (const { title } of samples) {
    await desk.page.getByRole("button", { name: `Play ${title}, episode 1` }).click();
    await desk.page.getByLabel(`${title}, episode 1`, { exact: true }).waitFor();
    // Past half a second the film is really running, and not just showing its first picture.
    await expect.poll(playedSec).toBeGreaterThan(0.5);
  }
});

test.each(samples)("$title opens from its copy, plays, and can't be written", async (sample) => {
  const { page } = desk;
  const { id, title, episodes } = sample;
  const card = page.getByRole("article").filter({ hasText: title });
  await card.getByRole("button", { name: "See how it was made" }).click();
  await page.getByText("Read-only. This is a sample").waitFor();
  const { root, rev, file, problems } = await desk.call("openSample", id);
  expect([root, problems]).toEqual([join(home.profile, "Mivo", "Samples", title), []]);

  // Muted, since browsers may refuse to start a film with sound that nobody pressed.
  await page.evaluate(`{
    const film = document.createElement("video");
    film.src = "tarn://project/${episodes[0]?.cut}";
    film.muted = true;
    document.body.append(film);
    film.play();
  }`);
  await expect.poll(playedSec).toBeGreaterThan(0.5);
  // `playedSec` reads the first video of the page, so this one mustn't stay for a later reading.
  await page.evaluate("document.querySelector('video').remove()");

  // It asks for no change, and names no model for a clip that nobody filmed.
  await page.getByRole("heading", { name: "The plan" }).waitFor();
  expect(await page.getByText("Change any of it").count()).toBe(0);
  await page.getByRole("button", { name: /^Open Episode 1/ }).click();
  await page.getByRole("tab", { name: "Film" }).click();
  await page.getByRole("button", { name: "Shot 1", exact: true }).waitFor();
  expect(await page.getByText("Filmed with").count()).toBe(0);

  // Sent with the current `rev` and folder, so that the refusal is about the sample and not about
  // an outdated state.
  const intent = { type: "editShow", patch: { title: "Mine" } } as const;
  await expect(desk.call("apply", { intent, rev, folder: file.id })).rejects.toThrow(
    "sample_read_only",
  );
  // Opening, playing and the refused change have left no extra file in the copy and changed no
  // length.
  expect(filesOf(root)).toEqual(filesOf(join(bundle, id)));

  // The next sample starts from its card on the welcome screen.
  await page.getByRole("button", { name: "Back to your shows" }).click();
  await card.waitFor();
});

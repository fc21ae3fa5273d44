/*
 * Drives the film step in a real page, from the drawings of the gallery. A test draws one of them,
 * replaces answers of the desk or tells it a changed project, and then reads what the page says,
 * offers and has asked for. Functions given to page.evaluate run in the browser, so they see only
 * the desk and what is passed to them, not the variables of the test. A project is told with a
 * higher rev in nearly every case, and waits come before counts of zero, which would otherwise
 * also hold on a page that has not caught up yet.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { byMark } from "../../app/marks.ts";
import { draw } from "../../gallery/draw.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import pages from "./FilmStage.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

/**
 * A string matches a part of the name in any case, while the patterns with ^ tie the match to its
 * start.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name });

/** Main takes every clip, and tells that it is being made. */
const takesAll = (page: Page) =>
  page.evaluate(() => {
    // Kept in the closure and replaced at each send, so that a second batch is added to the takes
    // of the first. Projects that a test tells by itself do not reach it.
    let { project } = desk.mivo.boot;
    desk.answers.generateMany = (requests) => {
      // In the unfilmed show this finds a clip from outside the episode, whose own clips are all
      // dropped. Its links are overwritten below.
      const clip = project?.generations.find(({ kind }) => kind === "video");
      if (!project || !clip) throw new Error("nothing to make them like");
      // A take that is still running has no file yet, so the output is left out of the copy.
      const { output: _, ...like } = clip;
      // The id follows from the shot: a request for shot_3x1 becomes gen_shot_3x1. A second send
      // for the same shot would give that id again.
      const made = requests.map(({ links = {}, references }) => ({
        ...like,
        links,
        references,
        status: "running" as const,
        id: `gen_${links.shotId}`,
        createdAt: new Date().toISOString(),
      }));
      const generations = [...made, ...project.generations];
      project = { ...project, rev: project.rev + 1, generations };
      // The project is told before the slots are answered, so the page can know the takes when the
      // answer comes.
      desk.tell("onProject", project);
      return { slots: made.map((take) => ({ modelKey: take.model, take })) };
    };
  });

type Sent = Parameters<typeof mivo.generateMany>;

/**
 * Gives one entry for each call, not for each clip: a batch of five shots is one entry. The prompt
 * is that of its first request, and the price is the sum over all.
 */
const sent = async (page: Page) =>
  (await page.evaluate(() => desk.asked("generateMany") as Sent[])).map(([requests, prices]) => ({
    shots: requests.map(({ links }) => links?.shotId),
    prompt: requests[0]?.prompt,
    usd: prices.reduce((sum, usd) => sum + usd, 0),
  }));

test("one shot is filmed with the creator's words, then the rest at the price of their press", async () => {
  const page = await draw(pages, "first");
  await takesAll(page);
  await page.getByText("Film one shot first — shot 1 —").waitFor();
  // As long as no shot is filmed, filming the rest at once must not be on offer.
  expect(await press(page, /at once/).count()).toBe(0);
  const words = page.getByRole("textbox", { name: /^Direction for this take/ });
  await words.fill("A slow push in");
  await words.press("Control+Enter");
  const rest = press(page, /^Film all/);
  await rest.waitFor();
  expect(await press(page, /^Film shot 1/).count()).toBe(0);
  const inHand = page.locator(byMark("reel")).locator("[aria-pressed=true]");
  // The field that had the focus goes away with the send. The focus has to land on the shot in
  // hand in the reel, or someone at the keyboard would lose their place.
  await expect.poll(() => inHand.evaluate((shot) => shot === document.activeElement)).toBe(true);
  // Read from the label before the press, to be held against what is really sent.
  const price = /\$([\d.]+)/.exec((await rest.textContent()) ?? "")?.[1];
  // Two clicks, yet only one batch may go out. The check that nothing more was sent, at the end,
  // rests on this.
  await rest.dblclick();
  // Waits until the last shot of the batch is shown as being filmed, so that the calls are
  // complete when they are read.
  await press(page, "Go to shot 7, filming").waitFor();
  const [first, others, ...more] = await sent(page);
  expect(first).toMatchObject({
    shots: ["shot_3x1"],
    prompt: expect.stringContaining("A slow push in"),
  });
  // Shot 1 is running already and stays out of the batch, and so do 3, 8 and 9.
  expect(others?.shots).toEqual([2, 4, 5, 6, 7].map((n) => `shot_3x${n}`));
  // The sum is one of fractions and the label is rounded, so they need to agree only to within
  // half a cent.
  expect(others?.usd).toBeCloseTo(Number(price));
  expect(more).toEqual([]);
});

test("words that are begun for a shot's take wait for the creator, and are for no other take", async () => {
  const page = await draw(pages, "first");
  await takesAll(page);
  const words = page.getByRole("textbox", { name: /^Direction for this take/ });
  await words.fill("A slow push in");
  await press(page, "Shot 2").click();
  await press(page, /^Film shot 2/).waitFor();
  // The field must not carry the words for shot 1 over to shot 2.
  expect(await words.inputValue()).toBe("");
  // Going to the board and back takes the film step off the page, so the words have to be kept
  // outside it.
  await page.getByRole("tab", { name: "Board" }).click();
  await page.getByRole("tab", { name: "Film 1 of 9" }).click();
  await press(page, "Shot 1").click();
  await press(page, /^Film shot 1/).waitFor();
  await expect.poll(() => words.inputValue()).toBe("A slow push in");

  // After a reload nothing in the page's memory is left, so the words must come from storage.
  await page.reload();
  await expect.poll(() => press(page, /^Film shot 1/).isEnabled()).toBe(true);
  // The reload also brings a new desk, without the answer that was put in before.
  await takesAll(page);
  await expect.poll(() => words.inputValue()).toBe("A slow push in");
  await words.press("Control+Enter");
  await expect.poll(() => words.count()).toBe(0);
  // Shot 1 is left before its take fails and opened again afterwards, so that its field is drawn
  // anew.
  await press(page, "Shot 2").click();
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    const like = project?.generations[0];
    if (!project || !like) throw new Error("no take");
    const links = { productionId: "prod_3", shotId: "shot_3x1", role: "clip" } as const;
    // This is the id that the stub gave to the running take, so the failure belongs to the very
    // take that was sent.
    const failed = { ...like, links, id: "gen_shot_3x1", kind: "video", status: "failed" } as const;
    const generations = [
      { ...failed, createdAt: new Date().toISOString() },
      ...project.generations,
    ];
    // The stub has raised the rev by one for its send. Nine more than the boot's is above that,
    // whether or not the boot has taken the send over.
    desk.tell("onProject", { ...project, rev: project.rev + 9, generations });
  });
  await press(page, "Shot 1").click();
  await press(page, /^Film shot 1/).waitFor();
  // Words that were sent are used up, even if their take failed.
  expect(await words.inputValue()).toBe("");
});

test("under a ceiling that is reached the free press to the cut is not said to pass it", async () => {
  const page = await draw(pages, "ceilingReached");
  // Going to the cut costs nothing, so a reached ceiling must not turn it off.
  expect(await press(page, "Go to the cut").isEnabled()).toBe(true);
  await page.getByText("Another take would pass the $1 ceiling.").waitFor();
  // Beside the shot's own press, which is off.
  expect(await page.getByText("This would take the episode past its $1 ceiling.").count()).toBe(1);
});

test("pictures that are out of date are said before they are filmed, with the way to redraw them", async () => {
  const page = await draw(pages, "restyled");
  const redraw = press(page, /^Redraw the \d+ out of date/);
  await page.getByText("Its picture is out of date").waitFor();
  // A picture that is out of date is a warning and no bar: the retake can still be paid for.
  expect(await press(page, /^Retake shot 2/).isEnabled()).toBe(true);
  await press(page, "Change the picture on the board").click();
  // The press for redrawing is on the board, so its presence shows that the way there was taken.
  // The same holds for the way from the head, below.
  await redraw.waitFor();
  await page.getByRole("tab", { name: "Film 1 out of date" }).click();
  await page.getByText("The pictures of 5 shots to film are out of date.").waitFor();
  await press(page, "Go to the board").click();
  await redraw.waitFor();
});

test("a double-click pays for nothing that has only just come under the pointer", async () => {
  const page = await draw(pages, "film");
  await takesAll(page);
  await press(page, /^Film the other/).click();
  await press(page, "Go to shot 7, filming").waitFor();
  // The second half of a double-click, without moving the pointer: it hits whatever has taken the
  // place of the first button.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  const again = press(page, /^Film again the one out of date/);
  // Makes sure that another paid press really lies under the pointer. If it lay elsewhere, the
  // check below would prove nothing.
  expect(await again.evaluate((button) => button.matches(":hover"))).toBe(true);
  await expect.poll(() => sent(page)).toHaveLength(1);
});

test("a shot whose clip is gone from the folder waits for the next one in its place", async () => {
  const page = await draw(pages, "first");
  await takesAll(page);
  await page.evaluate(() => {
    // A deep copy, since the shot is changed in place below and the boot's own project must stay
    // as it was.
    const project = structuredClone(desk.mivo.boot.project);
    const third = project?.productions.find(({ id }) => id === "prod_3");
    const [shot] = third?.sequences[0]?.shots ?? [];
    if (!project || !shot) throw new Error("no shot");
    // No take has this id, which is how a shot looks when its chosen clip is gone.
    shot.selectedTake = "gen_gone";
    desk.tell("onProject", { ...project, rev: project.rev + 1 });
  });
  await press(page, /^Film the other/).waitFor();
  await press(page, /^Film shot 1/).click();
  // The wish to put the next clip in place of the lost one is kept in local storage, under the
  // kind and the shot: clip:shot_3x1.
  const awaited = () => page.evaluate(() => localStorage.getItem("mivo.replacements"));
  await expect.poll(awaited).toContain("clip:shot_3x1");
});

test("a clip whose file does not play says so in place of its play sign", async () => {
  const page = await draw(pages, "film");
  const play = press(page, "Play shot 2");
  await press(page, "Shot 2").click();
  await play.waitFor();
  // The shot is left before its clip is broken and chosen again afterwards, so that the player is
  // made anew and has to load the clip again.
  await press(page, "Shot 1").click();
  await page.route(/gen_clip3x2/, (route) => route.fulfill({ body: "no clip" }));
  await press(page, "Shot 2").click();
  await page.getByText(/^This clip does not play/).waitFor();
  expect(await play.count()).toBe(0);
  await press(page, /^Retake/).waitFor();
  await page.unroute(/gen_clip3x2/);
});

test("a picture whose file is gone says so before its shot is filmed from it", async () => {
  const page = await draw(pages, "film");
  // The request itself succeeds with a body that is no picture, so it is the decoding that fails.
  await page.route(/gone/, (route) => route.fulfill({ body: "no picture" }));
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no show");
    const output = { path: "media/gone.jpg", mediaType: "image/jpeg" };
    // The take keeps its id and gets another path, so the shot still points at it and only the
    // file is missing.
    const generations = project.generations.map((take) =>
      take.id === "gen_picture3x7" ? { ...take, output } : take,
    );
    desk.tell("onProject", { ...project, generations, rev: project.rev + 1 });
  });
  await page.getByText(/^This picture’s file is damaged or gone/).waitFor();
  // The shot can still be filmed: the damage is told beside the press and does not remove it.
  await press(page, /^Film shot 7/).waitFor();
});

/** Shows a shot whose media can't be loaded, or are what is given. */
async function selectUnloadable(
  page: Page,
  n: number,
  medium: { body: string | Buffer; contentType?: string } = { body: "nothing" },
): Promise<void> {
  // Looks in the reel alone, since other buttons on the page name shots as well. The word boundary
  // keeps "Shot 1" from matching "Shot 10".
  const reel = page.locator(byMark("reel"));
  const select = (shot: number) =>
    reel.getByRole("button", { name: new RegExp(`^Shot ${shot}\\b`) }).click();
  // Another shot comes first and the route second. Were shot n already in hand, its media could
  // have loaded before the route was there.
  await select(1);
  // Catches every address with gen_ in it, so pictures and clips alike get the given body, until
  // the route is taken off.
  await page.route(/gen_/, (route) => route.fulfill(medium));
  await select(n);
}

test("nobody is told to draw a shot again that is being filmed", async () => {
  const page = await draw(pages, "film");
  await selectUnloadable(page, 4);
  // Waits for the poster first, because a count of zero would also hold before anything was drawn.
  await page.locator(".stagePicture [data-poster]").waitFor();
  expect(await page.getByText(/damaged or gone/).count()).toBe(0);
});

test.each([2, 3])(
  "shot %i is not called damaged while the disk of its show is away, and shown once that is back",
  async (n) => {
    const page = await draw(pages, "film");
    const broken = page.getByText(/damaged or gone/);
    await selectUnloadable(page, n);
    // The shot has to be called damaged once, so that the test shows that message going away and
    // not merely missing.
    await broken.waitFor();
    // From here on the files could be loaded again, but the page has to try them anew to find out.
    await page.unroute(/gen_/);
    const tell = (more: { away?: true }) =>
      page.evaluate((change) => {
        // Starts from the boot's project at each call and not from the one told last. This is how
        // tell({}) brings the folder back: the away mark is just not in it.
        const { project } = desk.mivo.boot;
        if (project) desk.tell("onProject", { ...project, ...change });
      }, more);
    await tell({ away: true });
    await page.getByText(/no longer in its place/).waitFor();
    const absent = page.getByText("Shown again once the show’s folder is back in its place.");
    await absent.waitFor();
    expect(await broken.count()).toBe(0);
    await tell({});
    await absent.waitFor({ state: "detached" });
    const medium = page.locator(".stageClipPlayer video, .stagePicture img");
    // A video has NaN as its duration until its metadata are read, and the width it then falls
    // back to is 0 unless set. An image has no duration, so its width counts. Above zero means
    // that the medium is really shown.
    await expect
      .poll(() => medium.evaluate((it) => Reflect.get(it, "duration") || Reflect.get(it, "width")))
      .toBeGreaterThan(0);
    expect(await broken.count()).toBe(0);
  },
);

/**
 * 10-bit H.265, a clip that is sound in itself but that the browser under test is expected not to
 * decode. The last option quiets the encoder's own log, which -v does not reach.
 */
const H265 = ["-c:v", "libx265", "-pix_fmt", "yuv420p10le", "-x265-params", "log-level=error"];
const WHOLE = /^This system can’t show this clip, though its file is whole/;

// Each row gives more arguments for ffmpeg, the part of the file that is kept and the message that
// is due. With +faststart the index stands at the front, so a file cut to 0.7 can still be opened
// and breaks off only in its pictures.
test.each<[string, more: string[], part: number, told: RegExp]>([
  ["that the system can't decode", ["-f", "lavfi", "-i", "sine=duration=1", ...H265], 1, WHOLE],
  ["that it can't decode, and that is silent", H265, 1, WHOLE],
  ["that breaks off", ["-movflags", "+faststart"], 0.7, /its file is damaged or gone/],
])("a clip %s is called damaged only if it is", async (_, more, part, told) => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-film-"));
  // Registered before ffmpeg runs, so that the folder is removed even if the encoding or a check
  // fails.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, "clip.mp4");
  const picture = ["-f", "lavfi", "-i", "testsrc=size=90x160:rate=24:duration=1"];
  // Inputs must come before the options of the output. That is why the row with sound begins with
  // its sine, which becomes the second input.
  execFileSync("ffmpeg", ["-v", "error", ...picture, ...more, path]);
  const page = await draw(pages, "film");
  await page.evaluate(() => {
    const size = { width: 90, height: 160 };
    const timing = { ...size, rate: null, frames: 24, durationSec: 1, variable: false };
    // All rows get the same timing, also the one that breaks off, so this answer alone can't tell
    // a damaged clip from a whole one.
    desk.answers.mediaTiming = () => ({ ...timing, hasAudio: false });
  });
  const clip = readFileSync(path);
  // Of 1,000 bytes a part of 0.7 keeps the first 700, and a part of 1 keeps them all.
  const body = clip.subarray(0, clip.length * part);
  await selectUnloadable(page, 2, { body, contentType: "video/mp4" });
  // The clip may fail at once or only when it is played. Whichever is there first is clicked, and
  // a click on the message does no harm.
  await press(page, "Play shot 2").or(page.getByText(told)).first().click();
  await page.getByText(told).waitFor();
});

test("a refused clip is offered to another model where that one can be had", async () => {
  const page = await draw(pages, "failed");
  const other = press(page, /^Film it with /);
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no project");
    // Only the reason of the failed take is changed, to one that says the content was refused.
    const generations = project.generations.map((take) =>
      take.status === "failed" ? { ...take, error: 'OpenRouter: failed "Content policy"' } : take,
    );
    desk.tell("onProject", { ...project, rev: project.rev + 1, generations });
  });
  await page.getByText(/turned this clip down/).waitFor();
  // The refusal is told, but the catalog has no other model to offer yet.
  expect(await other.count()).toBe(0);

  await page.evaluate(() => {
    const { catalog } = desk.mivo.boot;
    // The new model copies the first clip model in all but its names, so that it can film whatever
    // that one can.
    const [like] = catalog?.video ?? [];
    if (!catalog || !like) throw new Error("no clip model");
    const id = "kwaivgi/kling-v3.0-std";
    const listed = { ...like, id, key: `openrouter:${id}`, label: "Kling 3.0", vendor: "Kling" };
    desk.tell("onCatalog", { ...catalog, video: [...catalog.video, listed] });
  });
  await press(page, "Film it with Kling 3.0 instead").waitFor();
});

test("a line that is too long is split into two shots, and whole again by one Undo", async () => {
  const page = await draw(pages, "longLine");
  await changeForReal(page, lastBoatHome);
  await page.getByText("The line runs 7 s; the shot is 5 s.").waitFor();
  // A double-click must split once: nine shots become ten and not eleven.
  await press(page, "Split the line").dblclick();
  await page.getByText("Tomas: The woman at the booth.", { exact: true }).waitFor();
  await page.getByText("10 shots").waitFor();
  expect(await page.getByText("The line runs").count()).toBe(0);
  // One step back has to restore both the words and the number of shots.
  await press(page, /^Undo/).click();
  await page.getByText("Tomas: The woman at the booth. I married her.").waitFor();
  await page.getByText("9 shots").waitFor();
  // Holding the picture is the other way out, and the warning goes with it.
  await press(page, "Hold the picture").click();
  await expect.poll(() => page.getByText("The line runs").count()).toBe(0);
});

test("a line that was changed since it was read says so beside the length of its clip", async () => {
  const page = await draw(pages, "longLine");
  await page.getByText("The line runs 7 s; the shot is 5 s.").waitFor();
  await page.evaluate(() => {
    const project = structuredClone(desk.mivo.boot.project);
    const shots = project?.productions.flatMap(({ sequences }) => sequences[0]?.shots ?? []);
    const line = shots?.find(({ id }) => id === "shot_3x7")?.line;
    if (!project || !line) throw new Error("no line");
    // Only the words change. The shot keeps its read, which now says something else than the line.
    line.text = "The woman.";
    desk.tell("onProject", { ...project, rev: project.rev + 1 });
  });
  await page.getByText("Read before the last change").waitFor();
});

test("a clip is not offered for money again while it is sent, nor while it waits to be chosen", async () => {
  const page = await draw(pages, "film");
  const film = press(page, /^Film shot 7/);
  await page.evaluate(() => {
    // Neither promise ever settles: the send stays under way, and later the landed clip stays
    // unchosen because its change is never answered.
    desk.answers.generateMany = () => new Promise(() => {});
    desk.answers.apply = () => new Promise(() => {});
  });
  await film.click();
  // Leaves the step and comes back, so that what is being sent has to be remembered outside of it.
  await page.getByRole("tab", { name: "Board" }).click();
  await page.getByRole("tab", { name: "Film 1 out of date" }).click();
  expect(await film.isDisabled()).toBe(true);
  expect(await press(page, /^Film the other/).isDisabled()).toBe(true);

  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    // A finished clip of shot 1 serves as the pattern for one that has landed for shot 7.
    const clip = project?.generations.find(({ id }) => id === "gen_clip3x1");
    if (!project || !clip) throw new Error("no clip");
    const links = { ...clip.links, shotId: "shot_3x7" };
    const landed = { ...clip, id: "gen_new", links, createdAt: new Date().toISOString() };
    const generations = [landed, ...project.generations];
    desk.tell("onProject", { ...project, rev: project.rev + 1, generations });
  });
  // The landed clip takes shot 7 out of the batch although no change has chosen it yet.
  await press(page, /^Film the other 2/).waitFor();
  expect(await film.count()).toBe(0);
});

test("a clip is paid for once its read is measured, also later on, at the price of its length", async () => {
  const page = await draw(pages, "film");
  const film = press(page, /^Film shot 7/);
  const price = async () => /\$[\d.]+/.exec((await film.textContent()) ?? "")?.[0];
  const before = await price();
  await page.evaluate(() => {
    const project = structuredClone(desk.mivo.boot.project);
    const shots = project?.productions.flatMap(({ sequences }) =>
      sequences.flatMap((scene) => scene.shots),
    );
    const shot = shots?.find(({ id }) => id === "shot_3x7");
    const read = project?.generations.find(({ id }) => id === shot?.read);
    if (!project || !shot || !read?.output) throw new Error("no read");
    // A path that was not measured before, so the page has to ask for its length.
    const path = "media/lab/longer.mp3";
    project.generations.push({ ...read, id: "gen_longer", output: { ...read.output, path } });
    shot.read = "gen_longer";
    // The first call puts the second answer in place and then fails. The second waits until the
    // test calls measured(), which is put on globalThis so that it can be reached from outside.
    desk.answers.measure = () => {
      desk.answers.measure = () =>
        new Promise((answer) => {
          Object.assign(globalThis, { measured: () => answer({ [path]: 6.96 }) });
        });
      throw new Error("The folder is away.");
    };
    desk.tell("onProject", { ...project, rev: project.rev + 1 });
  });
  // Passes only when the page has asked again by itself after the failure.
  await page.waitForFunction("globalThis.measured");
  expect(await film.isDisabled()).toBe(true);
  await page.evaluate("measured()");
  await expect.poll(() => film.isEnabled()).toBe(true);
  // With a read of 2.4 s the clip costs $1.20, and with one of 6.96 s it costs $1.60.
  expect([before, await price()]).toEqual(["$1.20", "$1.60"]);
});

test("a clip is said again in its character's voice once, at the price of that", async () => {
  const page = await draw(pages, "revoiced");
  await takesAll(page);
  const revoice = press(page, /^Re-voice as Talia/);
  await revoice.click();
  await expect.poll(() => revoice.isDisabled()).toBe(true);
  // Unpacks the first call, then its list of requests, then the first of these. The prices, its
  // second argument, are passed over.
  const [[[request]]] = await page.evaluate(() => desk.asked("generateMany") as [Sent]);
  expect(request).toMatchObject({
    kind: "voice",
    prompt: "Why not?",
    links: { role: "revoice" },
    references: [{ path: expect.stringContaining("gen_clip3x2") }],
  });
});

test("a clip that was said again is offered so once more when its character's voice is another, and not for other words", async () => {
  const page = await draw(pages, "revoiced");
  const tell = (voiceId: string, text = "Why not?") =>
    page.evaluate(
      ([id, words]) => {
        const project = structuredClone(desk.mivo.boot.project);
        const shot = project?.productions
          .flatMap(({ sequences }) => sequences.flatMap(({ shots }) => shots))
          .find((one) => one.id === "shot_3x2");
        const clip = project?.generations.find((take) => take.id === shot?.selectedTake);
        const read = project?.generations.find((take) => take.id === shot?.read);
        if (!project || !shot?.line || !clip?.output || !read) throw new Error("not said");
        shot.line.text = words;
        // Makes the shot's read one that was said over its chosen clip in the voice "sarah". The
        // reference to the clip's path is what ties the two together.
        read.links = { ...read.links, role: "revoice" };
        read.references = [{ path: clip.output.path, role: "reference" }];
        read.params = { voiceId: "sarah" };
        // Sets the voice of every character that has one, so the speaker need not be looked up.
        for (const { voice } of project.characters) {
          if (voice) Object.assign(voice, { voiceId: id, name: id });
        }
        // Each telling starts from the boot's project, so the clock is added to put its rev above
        // the one before.
        desk.tell("onProject", { ...project, rev: project.rev + Date.now() });
      },
      [voiceId, text] as const,
    );
  const revoice = press(page, /^Re-voice /);
  const otherVoice = page.getByText("this clip still has the old one");
  const otherWords = page.getByText("this clip still says the old words");
  // Counts the offer, the note on the old voice and the note on the old words, in this order: [1,
  // 1, 0] is an offer because of the voice.
  const shown = () => Promise.all([revoice, otherVoice, otherWords].map((it) => it.count()));
  await tell("sarah");
  await expect.poll(shown).toEqual([0, 0, 0]);
  await tell("daniel");
  await expect.poll(shown).toEqual([1, 1, 0]);
  const offersRevoice = page.getByText("or re-voice it");
  expect(await offersRevoice.count()).toBe(1);
  // With other words a new voice would still say the old ones, so only the note on the words is
  // left.
  await tell("daniel", "Why?");
  await expect.poll(shown).toEqual([0, 0, 1]);
  await tell("daniel");
  // Without ElevenLabs the note on the voice stays true, but there is nobody to do the work, so
  // the offer goes.
  await page.evaluate(() => {
    const { providers } = desk.mivo.boot;
    desk.tell(
      "onProviders",
      providers.filter(({ id }) => id !== "elevenlabs"),
    );
  });
  await expect.poll(shown).toEqual([0, 1, 0]);
  expect(await offersRevoice.count()).toBe(0);
});

test("a voice that ElevenLabs has for nobody is told before its press", async () => {
  const page = await draw(pages, "revoiced");
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no show");
    // The voice is one of OpenRouter, while the re-voicing is done by ElevenLabs, where only a
    // voice of the same name can stand in for it.
    const voice = { provider: "openrouter", voiceId: "adam", name: "Adam" } as const;
    const characters = project.characters.map((character) => ({ ...character, voice }));
    desk.tell("onProject", { ...project, characters, rev: project.rev + 1 });
  });
  await press(page, /^Re-voice in /).waitFor();
  await page
    .getByText("only if your ElevenLabs account has a voice of its own called Adam")
    .waitFor();
});

test("what is held, or said off the screen, is offered neither another voice nor a retake in sync", async () => {
  const page = await draw(pages, "revoiced");
  const revoice = press(page, /^Re-voice as Talia/);
  const toSync = page.getByText("Filmed as a moving picture: retake it to film the line in sync.");
  const shown = async () => [await revoice.count(), await toSync.count()];
  /** The second shot with a clip that was filmed before its line was to be in sync. */
  const tell = (members: { still?: boolean; offScreen?: boolean; writer?: boolean }) =>
    page.evaluate(({ still = false, offScreen = false, writer = true }) => {
      const { project } = desk.mivo.boot;
      if (!project) throw new Error("no folder");
      const productions = project.productions.map((production) => ({
        ...production,
        sequences: production.sequences.map((scene) => ({
          ...scene,
          shots: scene.shots.map((shot) =>
            shot.line ? { ...shot, still, line: { ...shot.line, offScreen } } : shot,
          ),
        })),
      }));
      // The role "clip" marks the videos as filmed without their line in sync, which the note on
      // the retake depends on.
      const generations = project.generations.map((take) =>
        take.kind === "video" ? { ...take, links: { ...take.links, role: "clip" as const } } : take,
      );
      // Gives each case its own rev over the boot's: 1 more for no change, 2 for held, 3 for off
      // the screen, and 4 for off the screen in a folder without a writer.
      const rev = project.rev + 1 + Number(still) + 2 * Number(offScreen) + Number(!writer);
      const folder = writer ? project.folder : { writer: false as const, since: "" };
      desk.tell("onProject", { ...project, rev, folder, productions, generations });
    }, members);
  await tell({});
  await expect.poll(shown).toEqual([1, 1]);
  await tell({ still: true });
  await expect.poll(shown).toEqual([0, 0]);
  // Held is not passed on from the call before: it falls back to false, so this looks at the
  // off-screen line alone.
  await tell({ offScreen: true });
  await expect.poll(shown).toEqual([0, 0]);
  await page.getByRole("radio", { name: "Moving picture", checked: true }).waitFor();
  // In a folder that can't be written the route is plain text, with no radio buttons to choose by.
  await tell({ offScreen: true, writer: false });
  await page
    .getByRole("paragraph")
    .filter({ hasText: /^Moving picture$/ })
    .waitFor();
});

test("under a wide frame the press stays in sight, whatever is said over it", async () => {
  // A narrow window, French labels and several lines of direction together leave the least room
  // over the reel.
  const page = await draw(pages, "wide", { size: "narrow", language: "fr" });
  await page.getByRole("button", { name: "Plan 6" }).click();
  await page.getByRole("textbox", { name: /^Une indication/ }).fill("Plus lent.\n\n\nEncore.");
  const film = await press(page, /^Tourner le plan 6/).boundingBox();
  const reel = await page.getByRole("group", { name: "Les plans de l’épisode" }).boundingBox();
  // The lower edge of the press must lie above the upper edge of the reel.
  expect((film?.y ?? 0) + (film?.height ?? 0)).toBeLessThan(reel?.y ?? 0);
});

test("under a wide frame the way to another ceiling is in sight beside several takes", async () => {
  const page = await draw(pages, "wideOutOfDate", { size: "narrow", language: "fr" });
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    const clip = project?.generations.find(
      ({ kind, links, output }) => kind === "video" && links?.shotId === "shot_3x2" && output,
    );
    if (!project || !clip) throw new Error("no clip");
    // A ceiling of $1 is passed by any further take here, which brings up the press for changing
    // it.
    const productions = project.productions.map((one) => ({
      ...one,
      brief: { ...one.brief, budgetUsd: 1 },
    }));
    // A second finished clip for the same shot, so that the choice between takes needs room as
    // well.
    const generations = [...project.generations, { ...clip, id: "gen_other" }];
    desk.tell("onProject", { ...project, rev: project.rev + 1, productions, generations });
  });
  const decision = page.getByRole("region", { name: /plan 2/i });
  const change = await decision.getByRole("button", { name: "Changer le plafond" }).boundingBox();
  const retake = await press(page, /^Refaire le plan 2/).boundingBox();
  // The press for the ceiling must end where the retake begins, or above it, and so not be covered
  // by it.
  expect((change?.y ?? 0) + (change?.height ?? 0)).toBeLessThanOrEqual(retake?.y ?? 0);
});

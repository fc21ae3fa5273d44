/*
 * Drives the drawn show page in a real browser page and checks what can be read, typed and pressed
 * there, and what is asked of main. Each test draws a named state from the gallery, acts through
 * roles and labels, and then compares the calls that `desk.asked` has recorded. `desk.answers`
 * replaces what main would answer, and `desk.tell` sends the page a changed project. Callbacks
 * given to `evaluate` run inside the page, so an answer has to be replaced there before the press
 * that needs it.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import pages from "./ShowPage.gallery.tsx";

test("the next press is priced before it can be pressed, and sends what it showed, once", async () => {
  const page = await draw(pages, "full");
  const press = page.getByRole("button", { name: /^Write episode.3 · up to \$0\.06$/ });
  // An answer that never settles keeps the writing under way, so the checks below can't race with
  // its end.
  await page.evaluate(() => {
    desk.answers.write = () => new Promise(() => {});
  });
  // Two clicks in quick succession: the second must not pay again, which the single entry in the
  // list below proves.
  await press.dblclick();
  await page.getByText("0 shots so far").waitFor();
  // The second argument is the amount from the press's own words, up to $0.06, so what is sent is
  // what was shown.
  expect(await page.evaluate(() => desk.asked("write"))).toEqual([
    [{ what: "episode", n: 3 }, 0.06, "basis"],
  ]);
  // `count()` does not wait. It can be read here because the shot count has already appeared.
  expect(await press.count()).toBe(0);
});

test("a clip that lands while its episode is closed is chosen all the same", async () => {
  const page = await draw(pages, "producing");
  await page.getByRole("heading", { name: "Episodes" }).waitFor();
  const landed = await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    const take = project?.generations.find(({ status }) => status === "running");
    if (!project || !take) throw new Error("nothing is on its way");
    const output = { path: "media/lab/pier.mp4", mediaType: "video/mp4" };
    // Only the running take is replaced. `one === take` compares identity, which works because
    // `take` was found in this same list.
    const generations = project.generations.map((one) =>
      one === take ? { ...take, status: "succeeded" as const, output } : one,
    );
    // The landing arrives as a new project with the next `rev`, while no episode is open.
    desk.tell("onProject", { ...project, rev: project.rev + 1, generations });
    return take.id;
  });
  // The page sends its choice some time after the project arrives, hence the poll. Searching the
  // JSON for the take's id leaves the rest of the intent free to change.
  await expect
    .poll(() => page.evaluate(() => JSON.stringify(desk.asked("apply"))))
    .toContain(`"takeId":"${landed}"`);
});

test("files that can’t be read and other versions are each told with a press that shows the first", async () => {
  const page = await draw(pages, "problems");
  const presses = page.getByRole("button", { name: "Show in Finder" });
  for (const press of await presses.all()) await press.click();
  // One reveal for each press, in page order: a third press, or two that show the same file, would
  // fail here.
  expect(await page.evaluate(() => desk.asked("reveal"))).toEqual([
    ["productions/prod_3.json"],
    ["productions/prod_2 2.json"],
  ]);
});

test("Select All leaves the window's own words alone", async () => {
  const page = await draw(pages, "full");
  await page.getByRole("heading", { name: "Episodes" }).waitFor();
  await page.keyboard.press("ControlOrMeta+A");
  // An empty selection turns into an empty string, so any heading or label that got selected would
  // show up as text.
  expect((await page.evaluate(() => String(getSelection()))).trim()).toBe("");
});

test("a press without a price reads it again, and sends nothing", async () => {
  const page = await draw(pages, "unpriced");
  await page.getByText("Mivo could not read the price").waitFor();
  // The answer is replaced only after the failure is on the page, so $0.07 can come from nothing
  // but the second reading.
  await page.evaluate(() => {
    desk.answers.quoteWrite = () => ({ usd: 0.07, model: "", modelLabel: "" });
  });
  await page.getByRole("button", { name: /no price$/ }).click();
  await page.getByRole("button", { name: /up to \$0\.07$/ }).waitFor();
  // The press that had no price was used up by the reading. Writing takes another press, on the
  // new amount.
  expect(await page.evaluate(() => desk.asked("write"))).toEqual([]);
});

test("while the writer is at work there is no second press for it", async () => {
  const elsewhere = await draw(pages, "writingElsewhere");
  // From before the press on: a toast goes by itself.
  const told = elsewhere.getByText("Wait for the writing to finish.").waitFor();
  // Here the press can still be clicked, and it answers with the reason instead of a request.
  await elsewhere.getByRole("button", { name: /^Write episode.3 · up to/ }).click();
  await told;
  expect(await elsewhere.evaluate(() => desk.asked("write"))).toEqual([]);

  const reloaded = await draw(pages, "reloaded");
  await reloaded.getByText("Wait for the writing to finish.").waitFor();
  // In this state the press is there but disabled, so nothing needs to be clicked.
  expect(await reloaded.getByRole("button", { name: /^Write it/ }).isDisabled()).toBe(true);
});

test("an answer that was paid for is read again without a price", async () => {
  const page = await draw(pages, "failed");
  await page.getByText("Mivo could not write it: OpenRouter 502").waitFor();
  const landed = page.getByText("The kept answer landed: nothing was paid again.").waitFor();
  await page.getByRole("button", { name: "Try the kept answer again — free" }).click();
  await landed;
  expect(await page.getByText("Mivo could not write it").count()).toBe(0);
  // The request names the kept draft and carries no amount, unlike `write`, which sends the price
  // along.
  expect(await page.evaluate(() => desk.asked("rereadDraft"))).toEqual([
    [{ draftId: "run_1", what: "show" }],
  ]);
});

test("a show that is only read has no field, and no press but the one into its episode", async () => {
  const page = await draw(pages, "held");
  await page.getByRole("alert").getByText("Read-only. Another Mivo is writing").waitFor();
  expect(await page.getByRole("textbox").count()).toBe(0);
  expect(await page.getByRole("radio").count()).toBe(0);
  const presses = await page.locator("[data-room=show] button").allTextContents();
  // Presses that start with "Episode" are left out. The rest must be exactly these two, in page
  // order, so a new editing press on a read-only show fails here.
  expect(presses.filter((words) => !words.startsWith("Episode"))).toEqual([
    expect.stringMatching(/^Continue episode.3$/),
    "Show all 8",
  ]);
});

test("a look whose picture is gone leaves its place empty", async () => {
  const page = await draw(pages, "full");
  const picture = page.locator(".showHead-poster img");
  // The picture has to be seen first. Waiting for "detached" also succeeds when an element was
  // never there.
  await picture.waitFor();
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project?.file.show) throw new Error("no show");
    const show = { ...project.file.show, look: "media/gone.png" };
    desk.tell("onProject", { ...project, file: { ...project.file, show } });
  });
  await picture.waitFor({ state: "detached" });
});

test("a text whose field goes while it is written is saved all the same", async () => {
  const page = await draw(pages, "full");
  // `fill` leaves the focus in the field, so the text is still being written when the folder turns
  // read-only.
  await page.getByRole("textbox", { name: "Logline" }).fill("Somebody stays aboard.");
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (project) desk.tell("onProject", { ...project, folder: { writer: false, since: "" } });
  });
  await page.getByText("Read-only.").waitFor();
  // `toMatchObject` allows further properties, but the length of a list must agree: the text is
  // saved in exactly one call.
  await expect
    .poll(() => page.evaluate(() => desk.asked("apply")))
    .toMatchObject([
      [{ intent: { type: "editShow", patch: { logline: "Somebody stays aboard." } } }],
    ]);
});

test("nothing is written over a text that main refused: the press leads to its notice", async () => {
  const page = await draw(pages, "full");
  await page.getByRole("button", { name: /up to/ }).waitFor();
  await page.evaluate(() => {
    desk.answers.apply = ({ rev }) => ({
      ok: false,
      rev,
      message: "This changed meanwhile.",
      refusal: { code: "stale" },
    });
  });
  // From here on only the keyboard is used: Tab leaves the field, and Enter goes to whatever has
  // the focus then. The refusal must bring the focus back to the field and stop the writing.
  const logline = page.getByRole("textbox", { name: "Logline" });
  await logline.fill("Somebody stays aboard.");
  await logline.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByText("This changed meanwhile.").waitFor();
  await expect.poll(() => logline.evaluate((field) => field === document.activeElement)).toBe(true);
  expect(await page.evaluate(() => desk.asked("write"))).toEqual([]);
});

test("a text stays in its field while the folder is not in its place, which the page says", async () => {
  const page = await draw(pages, "full");
  const logline = page.getByRole("textbox", { name: "Logline" });
  await logline.fill("Somebody stays aboard.");
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (project) desk.tell("onProject", { ...project, away: true });
  });
  const told = /no longer in its place .*until you open it where it is now/;
  await page.getByRole("alert").getByText(told).waitFor();
  expect(await logline.inputValue()).toBe("Somebody stays aboard.");
});

test("how somebody looks is changed in words, and never emptied: who has no look is only heard", async () => {
  const page = await draw(pages, "full");
  const look = page.getByRole("textbox", { name: "How Ines looks" });
  const asked = () => page.evaluate(() => JSON.stringify(desk.asked("apply")));
  // Kept so that the emptied field can be compared with the words it had before.
  const written = await look.inputValue();
  await look.fill("");
  await look.blur();
  await expect.poll(() => look.inputValue()).toBe(written);
  // Leaving the field empty restores the old words without asking main for anything.
  expect(await asked()).toBe("[]");
  await look.fill("A blue coat.");
  await look.blur();
  await expect.poll(asked).toContain('"look":"A blue coat."');

  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no show");
    // With every look emptied, the fields for Ines and Tomas must both go.
    const characters = project.characters.map((one) => ({ ...one, look: "" }));
    desk.tell("onProject", { ...project, rev: project.rev + 1, characters });
  });
  await expect
    .poll(() => page.getByRole("textbox", { name: /^How (Ines|Tomas) / }).count())
    .toBe(0);
  // The role field shows that the cast is still drawn, so the zero above is not just a missing
  // section.
  await page.getByRole("textbox", { name: "Role of Ines" }).waitFor();
});

/*
 * Tests the script stage as a whole: adding, moving and removing shots, scenes and their music,
 * focus, the inspector, paid rewrites and accepting the plan. Most tests draw a variant and then
 * call changeForReal with the same project, so that edits take effect and can be undone. Where
 * answers must be late, refused or come from somebody else, the test replaces or calls the page's
 * desk answers. Results are read from the page, mostly by polling.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { draw } from "../../gallery/draw.ts";
import { lastBoatFilm } from "../../takes/lastBoatHome/film.fixture.ts";
import script, { shotless, toAccept } from "./ScriptStage.gallery.tsx";

/**
 * The exact name matters: "Shot 1" would otherwise match "Shot 10" and "More for shot 1" too.
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const hasFocus = (one: Locator) => one.evaluate((element) => element === document.activeElement);
/**
 * Notices of earlier undos may still be on the page, hence the last one is waited for.
 */
const undo = async (page: Page) => {
  await press(page, "Undo").click();
  await page.getByText("Undone.").last().waitFor();
};
const choose = async (page: Page, shot: number, item: string) => {
  await press(page, `More for shot ${shot}`).click();
  await page.getByRole("menuitem", { name: item }).click();
};
/** What is seen in each shot, by its first words. */
const shotsOf = (page: Page) =>
  page
    .getByRole("textbox", { name: /^What we see in shot/ })
    .evaluateAll((fields) =>
      fields.map((field) =>
        field instanceof HTMLTextAreaElement ? field.value.split(" ").slice(0, 2).join(" ") : "",
      ),
    );

test("shots are added, moved and removed, each undone by one Undo", async () => {
  const page = await draw(script, "vertical");
  await changeForReal(page, toAccept);
  const written = await shotsOf(page);
  // The defaults only satisfy the type checker, for which an index may find nothing.
  const [first = "", second = "", ...others] = written;

  // Every expected list is built from the same starting list, because each change is undone before
  // the next. An added shot has no words yet and reads as "".
  const changes: [make: () => Promise<void>, left: string[]][] = [
    [() => press(page, "Add a shot").click(), [...written, ""]],
    [() => choose(page, 1, "Add a shot after it"), [first, "", second, ...others]],
    [() => choose(page, 1, "Move down"), [second, first, ...others]],
    [() => choose(page, 1, "Remove this shot"), [second, ...others]],
  ];
  for (const [make, left] of changes) {
    await make();
    await expect.poll(() => shotsOf(page)).toEqual(left);
    await undo(page);
    await expect.poll(() => shotsOf(page)).toEqual(written);
    // No Undo button is left, so the change was a single step, and the undo brought back
    // everything it had done.
    expect(await press(page, "Undo").count()).toBe(0);
  }
});

test("a shot that was added is written next", async () => {
  const page = await draw(script, "vertical");
  await changeForReal(page, toAccept);
  const sees = (shot: number) =>
    page.getByRole("textbox", { name: `What we see in shot ${shot}`, exact: true });
  // Shot 2 exists already, so it is the focus, not the field's presence, that shows the new shot
  // has arrived.
  await choose(page, 1, "Add a shot after it");
  await expect.poll(() => hasFocus(sees(2))).toBe(true);
  // Counted after the first shot was added; the next goes to the end and is therefore count + 1.
  const count = (await shotsOf(page)).length;
  await press(page, "Add a shot").click();
  await expect.poll(() => hasFocus(sees(count + 1))).toBe(true);
});

test("whoever removes a line or a shot goes on with the keyboard beside it", async () => {
  const page = await draw(script, "vertical");
  await changeForReal(page, toAccept);
  const count = (await shotsOf(page)).length;
  // On a busy machine the line is gone before its menu gives the keyboard back.
  await page.evaluate(() => {
    const later = window.setTimeout;
    // Every timer set from here on fires 200 ms later than asked, so a timer of 0 ms takes 200.
    // That draws out the moment in which the closing menu hands back the focus.
    Object.assign(window, { setTimeout: (work: () => void, ms = 0) => later(work, ms + 200) });
  });
  await press(page, "Who says the line in shot 2: Ines").click();
  await page.getByRole("menuitem", { name: "Remove the line" }).press("Enter");
  await press(page, "Add a line to shot 2").waitFor();
  // The button that had the focus went with the line, so the words of the shot take it instead of
  // the page's body.
  await expect.poll(() => page.locator(".shotWords:focus").count()).toBe(1);

  // After shot 2 is removed, the one that follows has its number and takes the focus. The second
  // case removes what is then the last shot, so the one before takes it: of 9 shots 8 are left,
  // shot 8 goes, and shot 7 has the focus.
  for (const [removed, next] of [
    [2, 2],
    [count - 1, count - 2],
  ] as const) {
    await choose(page, removed, "Remove this shot");
    await expect.poll(() => hasFocus(press(page, `Shot ${next}`))).toBe(true);
  }
});

test("an episode without shots begins with one, and has nobody and no place to choose", async () => {
  const page = await draw(script, "empty");
  await changeForReal(page, shotless);
  await page.getByText("No shots yet.").waitFor();
  await press(page, "Add a shot").click();
  // One shot with an empty description; an empty list would mean that no shot was added.
  await expect.poll(() => shotsOf(page)).toEqual([""]);
  const sheet = page.getByRole("region", { name: "The script" });
  await expect.poll(() => sheet.getByText("Nobody", { exact: true }).count()).toBe(1);
  // With no cast and no places there is nothing to pick from, so these menus have no buttons.
  expect(await page.getByRole("button", { name: /^(Who is in|Where) / }).count()).toBe(0);
});

test("a word that is longer than the inspector widens nothing in it", async () => {
  const page = await draw(script, "vertical");
  const { file } = toAccept;
  // Repeated three times this is one word of 69 letters without a space, which can't wrap at a
  // word's end.
  const plan = file.show?.plan.map((beat) => ({
    ...beat,
    title: "Kapitänsmützenabzeichen".repeat(3),
  }));
  const show = file.show && plan && { ...file.show, plan };
  await changeForReal(page, { ...toAccept, file: { ...file, ...(show && { show }) } });
  // Filtering by the long title makes the measurement wait until the changed plan is drawn.
  const inspector = page.locator(".workspace-inspector").filter({ hasText: "Kapitänsmützen" });
  // Content that sticks out makes scrollWidth larger than clientWidth, so a difference of 0 means
  // that nothing overflows.
  expect(
    await inspector.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth),
  ).toBe(0);
});

test("a film's scene is split at a shot and joined again, and its music is cued by words", async () => {
  const page = await draw(script, "film");
  await changeForReal(page, lastBoatFilm);
  // The headings stand for the scenes, one for each, in order.
  const scenes = () =>
    page.getByRole("region", { name: "The script" }).getByRole("heading").allTextContents();
  const planned = await scenes();
  await choose(page, 5, "Start a new scene here");
  // Shot 5 is the second in scene 2, so the new scene becomes the third, at index 2. toSpliced
  // returns a copy, which keeps planned intact for the check after joining.
  await expect.poll(scenes).toEqual(planned.toSpliced(2, 0, "The twelfth passenger (2)"));
  await choose(page, 5, "Join this scene to the one before");
  await expect.poll(scenes).toEqual(planned);

  const music = page.getByRole("textbox", { name: "The music in scene 2" });
  // The cue is kept on one line: the line break turns into a space, and the final full stop goes
  // before the words of the button are added after a comma.
  await music.fill("Strings\nswell.");
  await press(page, "Cuts out at the end of the scene").click();
  await press(page, "As in the scene before").waitFor();
  await expect
    .poll(() => music.inputValue())
    .toBe("Strings swell, cuts out at the end of the scene");
  // Escape drops the typed letter but leaves the focus in the field.
  await music.press("x");
  await music.press("Escape");
  await expect.poll(() => hasFocus(music)).toBe(true);
  await press(page, "As in the scene before").press("Enter");
  await expect.poll(() => music.inputValue()).toBe("");
  // The press goes only once its change is made, and leaves the keyboard to the others.
  await page.locator(".sceneMusicField [role=group]:focus").waitFor();
  // The focus waits on the group around the buttons, so Tab reaches the next one that is left.
  await page.keyboard.press("Tab");
  await expect.poll(() => hasFocus(press(page, "No music"))).toBe(true);
  await undo(page);
  await expect
    .poll(() => music.inputValue())
    .toBe("Strings swell, cuts out at the end of the scene");
});

test("a cue that somebody else changed meanwhile is not written over", async () => {
  const page = await draw(script, "film");
  await changeForReal(page, lastBoatFilm);
  const music = page.getByRole("textbox", { name: "The music in scene 2" });
  // Leaves mine typed but not yet saved while theirs is applied to the same scene behind the
  // field's back. The caller then decides how the field is left.
  const writeBoth = async (mine: string, theirs: string) => {
    await music.fill(mine);
    await page.evaluate(async (cue) => {
      const { project } = desk.mivo.boot;
      await desk.answers.apply({
        intent: {
          type: "editShowScene",
          productionId: "prod_3",
          sceneId: "seq_2",
          patch: { music: cue },
          expect: {},
        },
        rev: 1_000,
        folder: project?.file.id ?? "",
      });
    }, theirs);
  };
  await writeBoth("Mine", "Theirs");
  // Enter tries to save, but the other cue is shown beside the field and the typed one stays until
  // the user chooses.
  await music.press("Enter");
  await page.getByText("Now: “Theirs”").waitFor();
  await expect.poll(() => music.inputValue()).toBe("Mine");
  await press(page, "Use this one").click();
  await expect.poll(() => music.inputValue()).toBe("Theirs");

  await writeBoth("Mine again", "Theirs again");
  // Here the field is left without Enter. There is no longer a place to choose, so the notice has
  // to quote the words that weren't saved.
  await press(page, "Shot 1").click();
  await page
    .getByText(/^The music of scene 2 changed .* yours was not saved: “Mine again”$/)
    .waitFor();
});

test("the arrow keys go from shot to shot, and the shot in hand is seen and told", async () => {
  const page = await draw(script, "vertical", { size: "narrow" });
  const stage = page.locator("[data-stage]");
  // A click near the corner gives the stage the keyboard, without which PageDown would not be sure
  // to scroll it.
  await stage.click({ position: { x: 10, y: 10 } });
  await page.keyboard.press("PageDown");
  await expect.poll(() => stage.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0);
  const beside = () => page.getByRole("complementary").getAttribute("aria-label");
  await press(page, "Shot 1").focus();
  // Focus on a number selects nothing yet; four steps down from shot 1 lead to shot 5.
  for (const _ of [1, 2, 3, 4]) await page.keyboard.press("ArrowDown");
  expect(await beside()).toBe("Shot 5");
  // The number must have the focus and lie wholly within the stage's visible box, so moving on has
  // scrolled it into view.
  const seen = await press(page, "Shot 5").evaluate((number) => {
    const stage = number.closest("[data-stage]")?.getBoundingClientRect();
    const { top, bottom } = number.getBoundingClientRect();
    return number === document.activeElement && stage && top > stage.top && bottom < stage.bottom;
  });
  expect(seen).toBe(true);
  await press(page, "Back to the episode").press("Enter");
  expect(await beside()).toBe("The plan, the cast and the places");
  // Going back to the episode unselected shot 5 but returned the focus to its number, from where
  // one step up is shot 4.
  await page.keyboard.press("ArrowUp");
  expect(await beside()).toBe("Shot 4");
  await page.keyboard.press("Escape");
  expect(await beside()).toBe("The plan, the cast and the places");
});

test("a rewrite is paid for once, however often it is pressed or left, and can be undone", async () => {
  const page = await draw(script, "inHand");
  await changeForReal(page, toAccept);
  await page.evaluate(() => {
    const { answers, asked, mivo } = desk;
    // Replaces the answer to a paid rewrite with one that hangs until the test calls land, then
    // changes the shot as a rewrite would.
    answers.write = async () => {
      await new Promise((resolve) => Object.assign(globalThis, { land: resolve }));
      const { project } = mivo.boot;
      const answer = await answers.apply({
        intent: {
          type: "editShowShot",
          productionId: "prod_3",
          shotId: "shot_3x4",
          patch: { description: "She turns the ticket over." },
        },
        rev: 1_000,
        folder: project?.file.id ?? "",
      });
      // Without the inverse there would be nothing to undo with, so the test stops here with a
      // plain reason.
      if (!answer.ok || !answer.inverse || !project) throw new Error("not rewritten");
      const { inverse } = answer;
      const runId = `run_${asked("write").length}`;
      const undo = { root: project.root, productionId: "prod_3", inverse };
      const ended = { type: "done", text: "", result: null, costUsd: 0, model: "" } as const;
      // The end of the run is told before write itself returns, so the page hears of the result
      // before it has the run's answer.
      desk.tell("onAgent", { ...ended, runId, undo });
      return { ok: true, runId, inverse };
    };
  });
  const note = page.getByRole("textbox", { name: "What should change in shot 4?" });
  const rewrite = page.getByRole("button", { name: /^Rewrite shot 4/ });

  await press(page, "Rewrite this shot with a note…").click();
  await page.getByText("up to $0.01").waitFor();
  // The price is known by now, so it is the empty note that holds the button back.
  expect(await rewrite.isDisabled()).toBe(true);
  // Nothing is focused first: opening the panel has put the keyboard into the note.
  await page.keyboard.type("Let her turn it over.");
  // The second click must not buy a second rewrite, which the list of calls further down proves.
  await rewrite.dblclick();
  await page.getByText("Rewriting…").waitFor();

  // Leaves the script while the rewrite is running. On return it has to be shown as running still,
  // with the note and the button locked.
  await page.getByRole("tab", { name: "Board" }).click();
  await page.getByRole("tab", { name: "Script" }).click();
  await page.getByText("Rewriting…").waitFor();
  expect([await note.isDisabled(), await rewrite.isDisabled()]).toEqual([true, true]);
  const before = await shotsOf(page);

  // Given as a string because land is a global made at run time, which the types don't know.
  await page.evaluate("land()");
  await page.getByText("Shot 4 is rewritten.").waitFor();
  expect(await note.count()).toBe(0);
  // Index 3 is shot 4, and "She turns the ticket over." is cut to its first two words.
  expect((await shotsOf(page))[3]).toBe("She turns");
  // One entry for each call, with its arguments: the request, the price quoted and the basis of
  // that price. A double click and a change of tabs still leave just one.
  expect(await page.evaluate(() => desk.asked("write"))).toEqual([
    [
      {
        what: "rewrite",
        productionId: "prod_3",
        note: "Let her turn it over.",
        shotId: "shot_3x4",
      },
      0.0062,
      "openrouter:anthropic/claude-sonnet-5.5·crew",
    ],
  ]);
  await undo(page);
  await expect.poll(() => shotsOf(page)).toEqual(before);
});

test("a rewrite's note is kept where it was refused, and while its panel is closed", async () => {
  const page = await draw(script, "vertical");
  await page.evaluate(() => {
    // Refuses at once, so no project has to be changed here.
    desk.answers.write = () => ({ ok: false, code: "busy", message: "The price rose." });
  });
  await press(page, "Rewrite with a note…").click();
  const note = page.getByRole("textbox", { name: "What should change in the episode?" });
  await note.fill("End on the phone.");
  await page.getByText("up to $0.01").waitFor();
  await note.press("Control+Enter");
  await page.getByText("The price rose.").waitFor();
  // Typed without a click: after the refusal the note still has the focus, with the caret at its
  // end.
  await page.keyboard.type(" Or not.");
  await expect.poll(() => note.inputValue()).toBe("End on the phone. Or not.");
  await page.keyboard.press("Escape");
  expect(await note.count()).toBe(0);

  // The note of a shot is kept apart from that of the episode, so this one opens empty, and
  // opening it doesn't lose the other.
  await choose(page, 4, "Rewrite this shot with a note…");
  expect(await page.getByRole("textbox", { name: /^What should change in/ }).inputValue()).toBe("");
  await press(page, "Rewrite with a note…").click();
  await expect.poll(() => note.inputValue()).toBe("End on the phone. Or not.");
});

test("the plan is accepted on the way to the board", async () => {
  const page = await draw(script, "vertical");
  await changeForReal(page, toAccept);
  await press(page, "Accept the plan and go to the board").press("Enter");
  await expect.poll(() => page.locator("[data-room=board]").count()).toBe(1);
  // One Tab after arriving reaches the board's first button, so the focus was not left on the
  // button that went away with the script.
  await page.keyboard.press("Tab");
  await expect.poll(() => hasFocus(page.locator("[data-room=board] button").first())).toBe(true);
  await page.getByRole("tab", { name: "Script" }).click();
  // The shorter label shows that the plan counts as accepted.
  await press(page, "Go to the board").waitFor();
});

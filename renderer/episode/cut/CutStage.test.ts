/*
 * Runs the drawn cut through what a creator does there: rendering, exporting, trimming, choosing
 * music, having it watched and writing the next episode. Each test draws its own page from a
 * gallery picture, so no state passes from one test to another. Inside the page, desk.answers
 * replaces what the bridge answers, desk.asked lists the calls that were made, and desk.tell
 * pushes a changed show as if it came from outside. Where a change has to be kept and undone,
 * changeForReal puts a store behind the page. Most checks wait or poll, since the page settles
 * after the press.
 */
import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import type { Take } from "../../../shared/records.ts";
import { draw } from "../../gallery/draw.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import drawings, { filmed, watched } from "./CutStage.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

/**
 * A string matches a part of the name and a pattern can pin its start, so "Render the cut" would
 * also find "Render the cut again". It gives a locator, which looks the button up anew at each
 * use.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
/**
 * The sheet has an Export… button of its own, so presses inside it start from here and not from
 * the page.
 */
const sheet = (page: Page) => page.getByRole("dialog", { name: "Export episode 2" });

test("the cut is rendered, exported, and followed by the next episode", async () => {
  const page = await draw(drawings, "toRender");
  await press(page, "Render the cut").click();
  await page.getByLabel("Episode 2, cut").waitFor();
  await page.getByRole("status").getByText("The cut is ready.").waitFor();
  await page.getByText("Shot 1 of 3").waitFor();

  await press(page, "Export…").click();
  const post = sheet(page).getByRole("checkbox", { name: "The post’s words · TXT" });
  // With the video chosen, the post's words go along and can't be unchecked.
  expect([await post.isChecked(), await post.isDisabled()]).toEqual([true, true]);
  // The creator closes the question for a folder.
  await sheet(page).getByRole("button", { name: "Export…" }).click();
  // The question was asked once, and the sheet is still open for the next press, because nothing
  // was exported.
  await expect.poll(() => page.evaluate(() => desk.asked("exportEpisode").length)).toBe(1);

  // The same press now fails. The sheet has to turn the error into a sentence about the folder and
  // stay open for another try.
  await page.evaluate(() => {
    desk.answers.exportEpisode = () => {
      throw new Error("invalid_payload");
    };
  });
  await sheet(page).getByRole("button", { name: "Export…" }).click();
  await page.getByText(/inside the show’s own folder/).waitFor();

  // The folder's name ends with a full stop, while the sentence expected below goes on with a
  // colon straight after the name, without that stop.
  await page.evaluate(() => {
    desk.answers.exportEpisode = () => ({
      written: 4,
      folder: "/Users/ana/Movies/The warm seat.",
      media: 2,
      parts: ["mp4", "editor", "post"],
    });
  });
  await sheet(page).getByRole("button", { name: "Export…" }).click();
  await page
    .getByText(
      "Exported to /Users/ana/Movies/The warm seat: the video, an editor timeline with its 2 media files, and the post’s words.",
    )
    .waitFor();
  // A finished export closes the sheet, and only then does the main press move on to the next
  // episode.
  expect(await sheet(page).count()).toBe(0);
  await expect
    .poll(() => page.locator("[data-decision]").textContent())
    .toMatch(/^Write episode 3/);
});

test("lines that were changed since they were read are counted, lead to where they are made, and lock nothing", async () => {
  const page = await draw(drawings, "reworded", { size: "narrow" });
  // The page opens on the board here, so the test waits for it to be drawn before it goes to the
  // cut.
  await press(page, /^Read again: shot 3/).waitFor();
  await page.getByRole("tab", { name: "Cut" }).click();
  const told = "2 lines were recorded before their last change: the cut plays the old recordings.";
  await press(page, "Export…").click();
  await sheet(page).getByText(told).waitFor();
  // Old recordings are told of in the sheet, but they don't hold back the export.
  expect(await sheet(page).getByRole("button", { name: "Export…" }).isEnabled()).toBe(true);
  // With the sheet gone, the same sentence has to be found on the cut itself.
  await page.keyboard.press("Escape");
  await page.getByText(told).waitFor();
  await press(page, "Go to the first").click();
  await page.getByRole("tab", { name: "Board", selected: true }).waitFor();
  await page.getByRole("heading", { name: "Shot 1" }).waitFor();
  const beside = page.getByRole("complementary");
  await beside.getByText("Read before the last change").waitFor();
  // It is in view, without a scroll of the creator's.
  await expect
    .poll(() =>
      beside.getByRole("button", { name: /^Read again/ }).evaluate((readAgain) => {
        // Being in the document is not enough. The element that the browser finds 8 px inside the
        // button's corner must be the button or a part of it, which fails when it is scrolled away
        // or covered.
        const { x, y } = readAgain.getBoundingClientRect();
        return readAgain.contains(document.elementFromPoint(x + 8, y + 8));
      }),
    )
    .toBe(true);
});

test("who is led to a clip that says the former words goes on by keyboard with its next take", async () => {
  const page = await draw(drawings, "reworded", { size: "narrow" });
  await page.evaluate(() => {
    // The change is made on a copy and told with a higher rev, so the page gets it as a new state
    // of the show and not as an edit under its feet.
    const project = structuredClone(desk.mivo.boot.project);
    const [shot] = project?.productions.flatMap(({ sequences }) => sequences[0]?.shots ?? []) ?? [];
    const clip = project?.generations.find(({ id }) => id === shot?.selectedTake);
    // Without these the test would have nothing to change, so it stops here with a clear reason.
    if (!project || !shot || !clip) throw new Error("no clip");
    // The shot's words now belong to its clip and not to a separate reading. The clip's prompt has
    // other words than the line, so the way to mend it leads to Film and not to the board.
    shot.lips = true;
    Object.assign(clip, { links: { ...clip.links, role: "lips" }, prompt: "Mara says nothing." });
    clip.params.audio = true;
    desk.tell("onProject", { ...project, rev: project.rev + 1 });
  });
  await page.getByRole("tab", { name: "Cut" }).click();
  // Enter on the button, and not a click, since the test is about where the keyboard focus goes
  // next.
  await press(page, "Go to the first").press("Enter");
  await page.getByRole("tab", { name: "Film", selected: true }).waitFor();
  const next = page.getByRole("region", { name: "The next take of shot 1" });
  // The region itself has the focus, so the next Tab goes on from there.
  await expect.poll(() => next.evaluate((it) => it === document.activeElement)).toBe(true);
});

test("a film is exported as a film, which stops playing for that", async () => {
  const page = await draw(drawings, "film");
  await press(page, "Play").click();
  // The Pause button shows that the film really plays. Without this wait, the check for a paused
  // film could pass on one that never started.
  await press(page, "Pause").waitFor();
  await press(page, "Export…").click();
  await page.getByRole("dialog", { name: "Export the film" }).waitFor();
  expect(await page.locator("video").evaluate((film: HTMLVideoElement) => film.paused)).toBe(true);
});

test("nothing is offered to be rendered while an earlier movie is looked up", async () => {
  const page = await draw(drawings, "lookingUp");
  // The lookup has to be under way first, or the count of 0 below could be taken from a page that
  // has not got that far.
  await expect.poll(() => page.evaluate(() => desk.asked("renderCurrent").length)).toBe(1);
  expect(await press(page, /^Render/).count()).toBe(0);
});

test("a folder that is only read asks for nothing that can't be done there", async () => {
  const page = await draw(drawings, "notRendered");
  // Waiting for the still's caption makes sure that the cut is drawn before the absence of words
  // is checked.
  await page.getByText("Shot 1 of 3").waitFor();
  expect(await page.getByText(/render the cut|compose|choose a shot/i).count()).toBe(0);
});

test("what holds back the watch is said where it has no price", async () => {
  const page = await draw(drawings, "rendered");
  const reason = page.getByText("Mivo can watch it once every picture, line and clip is made.");
  await press(page, /^Watch it for me · up to/).waitFor();
  // No price comes with a reason of its own, which has to be shown as it is. The catalog is told
  // again with a new time so that the page has cause to ask for the quote once more.
  await page.evaluate(() => {
    const why = "Gemini isn’t offered at the moment.";
    desk.answers.quoteWatch = () => ({ usd: null, why, model: "", modelLabel: "" });
    const { catalog } = desk.mivo.boot;
    if (catalog) desk.tell("onCatalog", { ...catalog, fetchedAt: new Date().toISOString() });
  });
  await page.getByText("Gemini isn’t offered at the moment.").waitFor();
  // Now the readings are taken from the shots, so the episode is no longer complete. That reason
  // has to be shown in place of the one about the offer.
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no show");
    const productions = structuredClone(project.productions);
    for (const { shots } of productions.flatMap(({ sequences }) => sequences)) {
      for (const shot of shots) delete shot.read;
    }
    desk.tell("onProject", { ...project, rev: project.rev + 1, productions });
  });
  await reason.waitFor();
  expect(await press(page, /^Watch it for me/).isDisabled()).toBe(true);
});

/**
 * The finding that told of a difference tells of a visible mouth instead, and the others stay as
 * they are. There is still exactly one thing to fix in the episode, so both cases below can expect
 * the same sentence.
 */
const mouthShows = {
  ...watched,
  productions: watched.productions.map(({ watch, ...one }) => ({
    ...one,
    ...(watch && {
      watch: {
        ...watch,
        shots: watch.shots.map((finding) =>
          finding.drift
            ? { ...finding, mouth: "visible" as const, drift: "", redraw: true }
            : finding,
        ),
      },
    }),
  })),
};

test.each([
  ["a difference", watched, /her coat is longer/],
  ["a mouth", mouthShows, /mouth showed during their line/],
])("%s that the watch found is left before the cut is rendered", async (_, view, left) => {
  const page = await draw(drawings, "watched");
  // Leaving a finding changes the show, so this test needs the store and not only a fixed picture.
  await changeForReal(page, view);
  await page
    .getByText("Mivo found one thing to fix or leave, on the right, then render.")
    .waitFor();
  // An open finding holds back the render until the creator fixes it or leaves it.
  expect(await press(page, "Render the cut").isDisabled()).toBe(true);
  await press(page, "Leave it").focus();
  await page.keyboard.press("Enter");
  await expect.poll(() => press(page, "Render the cut").isEnabled()).toBe(true);
  // The press that had the focus goes away with the finding. The focus must land on the section
  // around it and not fall back to the body.
  await expect.poll(() => page.evaluate("document.activeElement.className")).toBe("watchSection");
  await page.locator(".watchFindings-past").getByText(left).waitFor();
});

test("the head of the cut and its shots in hand tell of as many things to fix", async () => {
  const page = await draw(drawings, "watched");
  // Each finding is marked as held, also those with nothing to fix. The head and the shot's own
  // jump must both still count one.
  await changeForReal(page, {
    ...watched,
    productions: watched.productions.map(({ watch, ...one }) => ({
      ...one,
      ...(watch && {
        watch: { ...watch, shots: watch.shots.map((finding) => ({ ...finding, held: true })) },
      }),
    })),
  });
  await page.getByText("Mivo found one thing to fix or leave").waitFor();
  // More than one button has Shot 2 in its name, so the last of them is taken.
  await press(page, "Shot 2").last().click();
  await press(page, "Mivo watched it · one thing to fix or leave").waitFor();
});

test("what the watch found is read out as it was found, also once a picture has changed", async () => {
  const page = await draw(drawings, "watched");
  await page.evaluate(() => {
    const { watchEpisode } = desk.answers;
    // The second call adds 2 where the first adds 1, so its rev is the higher one even if both are
    // counted from the same project.
    const tellWith = (rev: number, isRedrawn: boolean) => {
      const { project } = desk.mivo.boot;
      if (!project) throw new Error("no show");
      const productions = structuredClone(project.productions);
      for (const { watch, sequences } of productions) {
        // A new time makes this another watch than the one that the page was drawn with.
        if (watch) watch.at = "2026-12-15T21:40:00.000Z";
        for (const shot of sequences.flatMap(({ shots }) => shots)) {
          // The watch noted the pictures that it saw. Another picture id in the shot puts it out
          // of date.
          if (isRedrawn) shot.picture = "gen_new";
        }
      }
      desk.tell("onProject", { ...project, rev: project.rev + rev, productions });
    };
    // The show with the new watch is told before the original answer is given, so the findings are
    // already there when the job ends.
    desk.answers.watchEpisode = (...asked) => {
      tellWith(1, false);
      return watchEpisode(...asked);
    };
    // The test calls this later by name, from outside the closure, once the news has been seen.
    Object.assign(globalThis, { redraw: () => tellWith(2, true) });
  });
  const news = page.getByRole("status").filter({ hasText: "Mivo found one thing to fix" });
  await press(page, /^Watch again/).click();
  // Attached is enough, as a status meant for screen readers need not be visible.
  await news.waitFor({ state: "attached" });
  await page.evaluate("redraw()");
  await page.getByText(/^This watch is out of date/).waitFor();
  // The announcement stays as it was, although the section now says that the watch is out of date.
  expect(await news.count()).toBe(1);
});

test("only captions go without the post's words, and nothing can't be exported", async () => {
  const page = await draw(drawings, "rendered");
  await press(page, "Export…").click();
  // The post comes last, because its box is locked while the video is chosen, as the first test
  // shows.
  for (const name of [/^The video/, /^A thumbnail/, /^The post/]) {
    await sheet(page).getByRole("checkbox", { name }).uncheck();
  }
  await sheet(page).getByRole("button", { name: "Export…" }).click();
  // There was one call with one argument, in which the captions alone are true.
  await expect
    .poll(() => page.evaluate(() => desk.asked("exportEpisode")))
    .toMatchObject([[{ mp4: false, srt: true, thumbnail: false, post: false, editor: false }]]);
  await sheet(page)
    .getByRole("checkbox", { name: /^The captions/ })
    .uncheck();
  expect(await sheet(page).getByRole("button", { name: "Export…" }).isDisabled()).toBe(true);
  await page.keyboard.press("Escape");
  expect(await sheet(page).count()).toBe(0);
});

test("the movie goes to the first frame of the shot in hand, unless it is behind", async () => {
  const page = await draw(drawings, "rendered");
  const movie = page.getByLabel("Episode 2, cut");
  // The time is counted in frames of the 24 a second that the gallery answers with. Rounding down
  // below lets any moment within a frame stand for that frame.
  const frame = () =>
    movie.evaluate((video) => video instanceof HTMLVideoElement && video.currentTime * 24);
  await page.getByText("Shot 1 of 3").waitFor();
  await press(page, "Shot 2 · 1.5 s").click();
  await page.getByText("Shot 2 of 3").waitFor();
  expect(Math.floor(Number(await frame()))).toBe(36);

  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    // Another sound level changes what the cut would be, so the movie on the stage is behind from
    // here on.
    const productions = project?.productions.map((one) => ({ ...one, sound: { clips: 0.5 } }));
    if (project && productions) desk.tell("onProject", { ...project, rev: 41, productions });
  });
  await press(page, "Render the cut again").waitFor();
  await press(page, "Shot 3 · 1.5 s").click();
  await page.getByRole("heading", { name: "Shot 3" }).waitFor();
  // Shot 3 would begin at 3 s, which is frame 72. The movie stays at frame 36, because its times
  // can no longer be trusted to show that shot.
  expect(Math.floor(Number(await frame()))).toBe(36);
  // The caption over a movie that is behind names no shot.
  expect(await page.getByText(/^Shot . of 3$/).count()).toBe(0);
});

test("a trim leaves its press under the pointer, and one that is at its end leaves nothing to undo", async () => {
  const page = await draw(drawings, "rendered", { size: "narrow" });
  await changeForReal(page, filmed);
  // The inspector is scrolled to its end first, to prove that choosing a shot brings the controls
  // back to the top.
  await page.locator("aside").evaluate((inspector) => inspector.scrollTo(0, 9999));
  await press(page, "Shot 2 · 1.5 s").click();
  const later = press(page, "Ends at: one frame more");
  const place = await later.boundingBox();
  expect(place?.y).toBeLessThan(500);

  await press(page, "Ends at: one frame less").click();
  await press(page, "Render the cut again").waitFor();
  // The button must not move when the trim changes what is shown around it, or a second press
  // would miss it.
  expect(await later.boundingBox()).toEqual(place);
  // The first of the two presses gives back the frame that was cut, which makes the movie current
  // again. The second finds the clip at its end and changes nothing.
  await later.dblclick();
  await page.locator("[data-decision]").getByText("Export…").waitFor();
  // Three presses were made but two of them changed something, so two steps back empty the list:
  // one brings the trim back, the next removes it.
  await press(page, /^Undo/).click();
  await press(page, "Render the cut again").waitFor();
  await press(page, /^Undo/).click();
  await expect.poll(() => press(page, /^Undo/).count()).toBe(0);
});

/** An episode with a ceiling, whose music is being made or did not come. */
const tellPiece = (page: Page, members: Pick<Take, "status" | "errorCode">) =>
  page.evaluate((members) => {
    const { project } = desk.mivo.boot;
    const [made] = project?.generations ?? [];
    if (!project || !made) throw new Error("no show");
    const productions = project.productions.map((one) => ({
      ...one,
      brief: { ...one.brief, budgetUsd: 3.18 },
    }));
    const links = { productionId: "prod_2", role: "music" } as const;
    // The piece is copied from an existing take for its other members. The output is dropped,
    // since music that is being made or has failed has no file.
    const { output: _, ...piece } = { ...made, id: "gen_music", kind: "music" as const, links };
    const generations = [...project.generations, { ...piece, ...members }];
    desk.tell("onProject", { ...project, rev: project.rev + 1, productions, generations });
  }, members);

test("a ceiling is told beside the press that it holds back, and not without one", async () => {
  const page = await draw(drawings, "watched");
  const sound = page.getByRole("region", { name: "Music and captions" });
  // A failed piece leaves Compose on offer, so the ceiling has to explain why it can't be pressed.
  await tellPiece(page, { status: "failed" });
  await sound.getByText(/past its \$/).waitFor();
  expect(await sound.getByRole("button", { name: /^Compose/ }).isDisabled()).toBe(true);
  await expect.poll(() => press(page, /^Redraw/).getAttribute("title")).toMatch(/past its \$/);
  // While a piece is being made there is no such press, so the reason goes away too.
  await tellPiece(page, { status: "running" });
  await sound.getByText(/^Composing a piece/).waitFor();
  expect(await sound.getByText(/past its \$/).count()).toBe(0);
});

test("a piece of music that found no room on the disk is said to be made", async () => {
  const page = await draw(drawings, "watched");
  await tellPiece(page, { status: "uncertain", errorCode: "not_saved" });
  await page.getByText(/made this take and billed it, but this Mac could not save it/).waitFor();
});

test("a piece that was paid for is had again after another one, or none", async () => {
  const page = await draw(drawings, "toRender");
  const [made] = filmed.generations;
  if (!made) throw new Error("no take");
  // Two finished pieces, made a day apart. The earlier one is offered as Take 1 and the later one
  // as Take 2.
  const pieces = ["first", "second"].map((id, place) => ({
    ...made,
    id: `gen_${id}`,
    kind: "music" as const,
    links: { productionId: "prod_2", role: "music" as const },
    output: { path: `media/lab/${id}.mp3`, mediaType: "audio/mpeg" },
    createdAt: `2026-01-0${place + 1}T00:00:00.000Z`,
  }));
  // The episode starts with the second piece, so choosing Take 1 is a real change.
  const sound = { music: "media/lab/second.mp3" };
  const productions = filmed.productions.map((one) => ({ ...one, sound }));
  const generations = [...filmed.generations, ...pieces];
  const store = await changeForReal(page, { ...filmed, productions, generations });
  // The choice is read from the store and not from the page, so the test sees what was kept.
  const music = () => store.state().productions.find(({ id }) => id === "prod_2")?.sound?.music;
  const choose = async (take: string) => {
    await press(page, "Use another piece").click();
    await page.getByRole("menu").getByText(take).click();
  };

  await choose("Take 1");
  await expect.poll(music).toBe("media/lab/first.mp3");
  await press(page, "No music").click();
  // No music is kept as an empty path. The pieces stay in the show and can be chosen again.
  await expect.poll(music).toBe("");
  await choose("Take 2");
  await expect.poll(music).toBe("media/lab/second.mp3");
  await press(page, /^Undo/).click();
  // One step back undoes the last choice alone, so the episode is without music again and not back
  // at Take 1.
  await expect.poll(music).toBe("");
});

test("the keyboard stays near a press that goes with what it did", async () => {
  const page = await draw(drawings, "toRender");
  // The focus may rest on any element inside the given part, or on the part itself.
  const focused = (part: string) =>
    expect.poll(() =>
      page.evaluate(`document.activeElement.closest(${JSON.stringify(part)}) !== null`),
    );
  const decision = page.locator("[data-decision]");
  // The main press turns from rendering into exporting while it has the focus, which must stay in
  // its area.
  await decision.focus();
  await page.keyboard.press("Enter");
  await decision.getByText("Export…").waitFor();
  await focused("[data-decision-area]").toBe(true);
  await decision.focus();
  await page.keyboard.press("Enter");
  await page.evaluate(() => {
    desk.answers.exportEpisode = () => ({
      written: 1,
      folder: "/Movies",
      media: 0,
      parts: ["mp4"],
    });
  });
  await sheet(page).getByRole("button", { name: "Export…" }).focus();
  await page.keyboard.press("Enter");
  await page.getByText(/^Exported to/).waitFor();
  await focused("[data-decision-area]").toBe(true);

  const block = press(page, /^Shot 2 · /);
  await block.click();
  // Closing takes the controls away along with the focused button. The focus goes back to the
  // shot's block on the timeline, from which they were opened.
  await press(page, "Close shot 2").focus();
  await page.keyboard.press("Enter");
  await expect.poll(() => block.evaluate((one) => one === document.activeElement)).toBe(true);

  const sound = { music: "media/music/song.mp3" };
  const productions = filmed.productions.map((one) => ({ ...one, sound }));
  await changeForReal(page, { ...filmed, productions });
  const noMusic = press(page, "No music");
  await noMusic.focus();
  await page.keyboard.press("Enter");
  // A disabled button can't hold the focus, so the section around it has to take it.
  await expect.poll(() => noMusic.isDisabled()).toBe(true);
  await focused(".soundSection").toBe(true);
});

/** Main has the next episode written once it is told to. */
async function pressWrite(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const { write } = desk.answers;
    // The answer is held back until land is called, which leaves the page in its writing state for
    // as long as the test wants.
    desk.answers.write = (...asked) =>
      new Promise((resolve) => {
        Object.assign(globalThis, { land: () => resolve(write(...asked)) });
      });
  });
  await press(page, /^Write episode 3/).click();
  await press(page, "Writing episode 3…").waitFor();
  return () =>
    page.evaluate((productions) => {
      // The show with the third episode is told first and the answer comes after it, so the
      // episode exists by the time the page hears that it is written.
      const { project } = desk.mivo.boot;
      if (project) desk.tell("onProject", { ...project, rev: 41, productions });
      Reflect.get(globalThis, "land")();
    }, lastBoatHome.productions);
}

test("the next episode opens for who waited for it, and is told to who went elsewhere", async () => {
  const waiting = await draw(drawings, "rendered");
  // The inner call presses and waits for the writing state, the outer one lets the episode land.
  await (await pressWrite(waiting))();
  await waiting.getByText("Episode 3 · The name on the ticket").waitFor();

  const page = await draw(drawings, "rendered");
  const land = await pressWrite(page);
  await page.getByRole("tab", { name: "Film" }).click();
  await page.getByRole("tab", { name: "Cut" }).click();
  // Coming back to the cut finds the same job still running and doesn't start another, which the
  // count of calls at the end confirms.
  await press(page, "Writing episode 3…").waitFor();
  await page.getByRole("tab", { name: "Film" }).click();
  await land();
  await page.getByText("Episode 3 is written.").waitFor();
  // Who has left for another step gets the news and is not moved to the new episode.
  expect(await page.getByText("Episode 3 · The name on the ticket").count()).toBe(0);
  expect(await page.evaluate(() => desk.asked("write").length)).toBe(1);
});

import { expect, test } from "vitest";
import type { FeedbackNote } from "../../shared/feedback.ts";
import { draw, takeComplaints } from "../gallery/draw.ts";
import app from "./App.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

const press = (page: Page, name: string) => page.getByRole("button", { name }).click();
const heading = (page: Page) => page.getByRole("heading", { level: 1 }).textContent();
const shell = (page: Page) => page.locator("[data-show-shell]").getAttribute("data-show-shell");

test("a sample gives way to a show of one's own, once it is closed", async () => {
  const page = await draw(app, "sample");
  await page.evaluate(() => {
    desk.answers.closeProject = () => {
      throw new Error("The folder is busy.");
    };
  });
  // From before the press on: a toast goes by itself, and a busy machine may look too late.
  const told = page.getByRole("alert").getByText("The folder is busy.").waitFor();
  await press(page, "Make your own show");
  await told;
  expect(await heading(page)).toBe("Last Boat Home");

  await page.evaluate(() => {
    desk.answers.closeProject = () => {};
  });
  await press(page, "Make your own show");
  await expect.poll(() => heading(page)).toBe("A new show");
  await press(page, "Back");
  await expect.poll(() => heading(page)).toContain("Turn an idea");
});

test("a reload opens the episode that was open, and its folder alone", async () => {
  const page = await draw(app, "show");
  /** In the same window, which keeps what it remembers. */
  const load = async (name: string) => {
    await page.goto(page.url().replace(/name=\w+/, `name=${name}`));
    await page.evaluate("drawn");
  };
  expect([await shell(page), await page.title()]).toEqual(["show", "Last Boat Home — Mivo"]);
  await press(page, "Open Episode 3");
  await expect.poll(() => shell(page)).toBe("episode");
  await expect.poll(() => page.title()).toBe("The name on the ticket · Last Boat Home — Mivo");
  await load("show");
  await expect.poll(() => shell(page)).toBe("episode");

  await load("otherFolder");
  await expect.poll(() => shell(page)).toBe("show");

  await load("show");
  await press(page, "Back to your shows");
  await expect.poll(() => page.title()).toBe("Mivo");
  await load("show");
  await expect.poll(() => shell(page)).toBe("episode");
  await press(page, "Back to Last Boat Home");
  await load("show");
  await expect.poll(() => shell(page)).toBe("show");
});

test("a text that a folder did not take is saved once that can be written again, wherever the creator is", async () => {
  const page = await draw(app, "show");
  const change = (writer: boolean) =>
    page.evaluate((writer) => {
      const { project } = desk.mivo.boot;
      if (!project) throw new Error("no show");
      desk.answers.apply = ({ rev }) => {
        if (!writer) throw new Error("folder_in_use");
        return { ok: true, rev, inverse: null };
      };
      desk.tell("onProject", { ...project, folder: writer ? { writer } : { writer, since: "" } });
    }, writer);
  const asked = () => page.evaluate(() => desk.asked("apply").length);
  await page.getByRole("textbox", { name: "Logline" }).fill("Twelve get on.");
  await change(false);
  await expect.poll(asked).toBe(1);
  await press(page, "Open Episode 3");
  await expect.poll(() => shell(page)).toBe("episode");
  await change(true);
  await expect.poll(asked).toBe(2);
});

test("what lands in one episode while another is open is chosen once all of them are shown", async () => {
  const page = await draw(app, "show");
  await press(page, "Open Episode 3");
  await expect.poll(() => shell(page)).toBe("episode");
  const landed = await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    const other = project?.productions.findLast(({ id }) => id !== "prod_3");
    const [scene] = other?.sequences ?? [];
    const [shot] = scene?.shots ?? [];
    if (!project || !other || !scene || !shot?.picture) throw new Error("no picture");
    const { picture, ...empty } = shot;
    const productions = project.productions.map((one) =>
      one === other ? { ...other, sequences: [{ ...scene, shots: [empty] }] } : one,
    );
    const generations = project.generations.map((take) =>
      take.id === picture ? { ...take, status: "running" as const } : take,
    );
    desk.tell("onProject", { ...project, productions, generations });
    return { picture, view: { ...project, productions } };
  });
  await page.evaluate((view) => desk.tell("onProject", view), landed.view);
  await press(page, "Back to Last Boat Home");
  await expect
    .poll(() => page.evaluate(() => JSON.stringify(desk.asked("apply"))))
    .toContain(`"takeId":"${landed.picture}"`);
});

test.each(["en", "fr"] as const)("a film is nowhere called an episode, in %s", async (language) => {
  const page = await draw(app, "film", { language });
  const episodes = () =>
    page.evaluate(`[
      document.body.innerText,
      ...[...document.querySelectorAll("[aria-label]")].map((one) => one.ariaLabel),
    ].flatMap((words) => words.split("\\n")).filter((words) => /[eé]pisode/i.test(words))`);
  const written = await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no film");
    desk.tell("onProject", { ...project, productions: [] });
    return project;
  });
  await page.getByText(/^(Write the film|Écrire le film)$/).waitFor();
  expect(await episodes()).toEqual([]);
  await page.evaluate((project) => desk.tell("onProject", project), written);
  await page.getByRole("button", { name: /^(Continue the film|Continuer le film)/ }).click();
  await page.getByRole("tabpanel").waitFor();
  for (const step of await page.getByRole("tab").all()) {
    await step.click();
    expect([await step.innerText(), await episodes()]).toEqual([expect.any(String), []]);
  }
});

test("a film that is called as its show is named once above its steps", async () => {
  const page = await draw(app, "film");
  await page.evaluate(() => {
    const { project } = desk.mivo.boot;
    if (!project) throw new Error("no film");
    const title = project.file.show?.title ?? "";
    const productions = project.productions.map((one) => ({ ...one, title }));
    desk.tell("onProject", { ...project, productions });
  });
  await press(page, "Continue the film");
  const bar = page.locator("header", { has: page.getByRole("tablist") });
  await bar.getByRole("tab").first().waitFor();
  expect((await bar.innerText()).match(/Last Boat Home/g)).toHaveLength(1);
  await expect.poll(() => page.title()).toBe("Last Boat Home — Mivo");
});

test("a folder that another desk writes is read here by the key that has the focus", async () => {
  const page = await draw(app, "held");
  const sheet = page.getByRole("dialog", { name: "This show is open in another Mivo." });
  await press(page, "Open a folder");
  await sheet.waitFor();
  await page.keyboard.press("Escape");
  await expect.poll(() => sheet.count()).toBe(0);
  await press(page, "Open a folder");
  await sheet.waitFor();
  await page.keyboard.press("Enter");
  await expect.poll(() => shell(page)).toBe("show");
  expect(await sheet.count()).toBe(0);
});

test("a screen that fails says so, and comes back", async () => {
  const page = await draw(app, "tripping");
  await page.getByRole("alert").getByText("No such place").waitFor();
  expect(takeComplaints().join()).toContain("No such place");
  await page.evaluate("tripping = false");
  await press(page, "Try again");
  await page.getByText("Here again").waitFor();
});

test("a show that can't be drawn at all can still be left", async () => {
  const page = await draw(app, "broken");
  await page.getByText("This room tripped").waitFor();
  expect(takeComplaints()).not.toEqual([]);
  await press(page, "Back to your shows");
  await expect.poll(() => heading(page)).toContain("Turn an idea");
});

test("answers to the creator's notes are told once, and none over a sheet", async () => {
  const page = await draw(app, "fixed");
  const told = await page.evaluateHandle(() => {
    const toasts = new Set<Element>();
    const look = () => {
      for (const toast of document.querySelectorAll("[role=log] p")) toasts.add(toast);
    };
    look();
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
    return toasts;
  });
  const toasts = () => told.evaluate((all) => [...all].map((toast) => toast.textContent));
  const hear = (notes: Partial<FeedbackNote>[], fixedHere: string[] = []) =>
    page.evaluate(
      async ([notes, fixedHere]) => {
        const state = await desk.mivo.feedback();
        const known = { kind: "idea", text: "", at: "", delivery: "sent", unseen: true } as const;
        const next = {
          ...state,
          notes: notes.map((note) => ({ ...known, id: "", reference: "", ...note })),
          fixedHere,
        };
        desk.answers.feedback = () => next;
        desk.tell("onFeedback", next);
      },
      [notes, fixedHere] as const,
    );

  const fixed = "What you reported is fixed in this version.";
  await expect.poll(toasts).toEqual([fixed]);
  expect(await page.evaluate(() => desk.asked("toldFeedbackFixed"))).toEqual([["1"], ["2"]]);

  const answered = { id: "3", reply: { text: "Soon", at: "2026-12-14" } };
  await hear([answered]);
  await hear([answered]);
  await hear([{ ...answered, fixedIn: "1.5.0" }]);
  const news = [fixed, "Mivo answered your note.", "What you reported is fixed in Mivo 1.5.0."];
  await expect.poll(toasts).toEqual(news);

  await press(page, "Feedback");
  await page.getByRole("dialog").waitFor();
  await hear([{ id: "4", reply: { text: "Yes", at: "2026-12-14" } }], ["4"]);
  await press(page, "Cancel");
  await expect.poll(toasts).toEqual([...news, fixed]);
});

test("a quit is held back once where a full disk would lose what is being written", async () => {
  const page = await draw(app, "sample");
  await page.evaluate(() => {
    desk.answers.closeProject = () => {};
    desk.answers.keepWords = () => {
      throw new Error("ENOSPC: no space left on device, write");
    };
  });
  await press(page, "Make your own show");
  await page.getByRole("textbox", { name: "What’s it about?" }).fill("A ferry");
  const told = page.getByRole("alert").getByText("The disk is full").waitFor();
  expect(await page.evaluate("finishChanges()")).toBe(false);
  await told;
  await page.evaluate(() => {
    desk.answers.keepWords = () => {};
  });
  expect(await page.evaluate("finishChanges()")).toBe(true);
});

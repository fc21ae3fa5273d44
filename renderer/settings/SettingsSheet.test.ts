/*
 * Drives the settings sheet in a real page, mostly by keyboard, and checks what the creator sees,
 * where the focus goes and what is asked of main. Each test draws one gallery state, then may
 * replace answers on the page's desk object to delay, refuse or fail a request. Code given to
 * evaluate runs inside the page and not in the test, so values must be passed in and events are
 * used to release a held answer. Changes after a press come later, so most checks wait or poll.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import settings from "./SettingsSheet.gallery.tsx";

/**
 * The exact name keeps a match from including a group whose name merely contains this one.
 */
const account = (page: Page, name: string) => page.getByRole("group", { name, exact: true });
const press = (name: string) => ({ name, exact: true }) as const;
/** What takes the focus of a press that is gone has it a frame later. A key before that would be lost. */
const hasFocus = (part: Locator) =>
  expect.poll(() => part.evaluate((one) => one === document.activeElement)).toBe(true);

test("it opens at an account, which has the focus", async () => {
  const page = await draw(settings, "atAccount", { size: "narrow" });
  const runware = account(page, "Runware");
  await hasFocus(runware);
  // Focus alone would not prove that the row can be seen, since the sheet focuses it without
  // scrolling. The position is measured from the top of the window.
  expect(await runware.evaluate((row) => row.getBoundingClientRect().bottom)).toBeLessThan(720);
});

test("a key is added, refused, mended and removed by keyboard alone", async () => {
  const page = await draw(settings, "new");
  const row = account(page, "ElevenLabs");
  const { keyboard } = page;
  await row.getByRole("button", press("Add a key…")).focus();
  await keyboard.press("Enter");
  await keyboard.type("untold");
  await keyboard.press("Enter");
  // The fake provider refuses this first key, and the form must stay open for another try.
  await row.getByText("ElevenLabs refused this key (HTTP 401): check it").waitFor();
  // The check has to be over before the next key is typed.
  await row.getByRole("button", press("Checking the key…")).waitFor({ state: "detached" });
  // The field has the focus still, and is empty.
  await keyboard.type("xi-8f2c");
  await keyboard.press("Enter");
  await row.getByText("Connected · key ···8f2c").waitFor();
  // The refusal of the first key must not outlive the success of the second.
  expect(await row.getByRole("alert").count()).toBe(0);

  // What had the focus is gone: Tab goes on from the account.
  await hasFocus(row);
  // Tab reaches the first press of the connected row, and Enter on it removes the key, which
  // brings back the press to add one.
  await keyboard.press("Tab");
  await keyboard.press("Enter");
  await row.getByRole("button", press("Add a key…")).waitFor();
  await hasFocus(row);
  await keyboard.press("Tab");
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toBe("Add a key…");
});

// Both accounts are tried because their forms open from different presses.
test.each([
  ["OpenRouter", "I have a key…"],
  ["ElevenLabs", "Add a key…"],
])("Escape leaves the form for a key of %s first, then the sheet", async (name, ask) => {
  const page = await draw(settings, "new");
  const row = account(page, name);
  await row.getByRole("button", press(ask)).press("Enter");
  const field = row.getByLabel(`Your ${name} key`);
  await page.keyboard.type("half a k");
  expect(await field.inputValue()).toBe("half a k");
  await page.keyboard.press("Escape");
  await row.getByRole("button", press(ask)).waitFor();
  // The first Escape closes the form alone: no field is left, and one dialog still stands.
  expect([await field.count(), await page.getByRole("dialog").count()]).toEqual([0, 1]);
  // The half-typed key must not have been sent on the way out.
  expect(await page.evaluate(() => desk.asked("setKey"))).toEqual([]);

  // The keyboard is at the account still.
  await hasFocus(row);
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

test.each([
  ["OpenRouter", "I have a key…"],
  ["ElevenLabs", "Add a key…"],
])("a key of %s that can't be kept is told of, also after Escape", async (name, ask) => {
  const page = await draw(settings, "new");
  await page.evaluate(() => {
    // The request stays open until the test fires the fail event, so that Escape can be pressed
    // while the key is still being saved.
    desk.answers.setKey = () =>
      new Promise((_, refuse) => {
        // The listener exists from the moment the key is sent. An event fired earlier would be
        // lost, hence the wait for the checking press below.
        addEventListener("fail", () => refuse(new Error("disk full")));
      });
  });
  const row = account(page, name);
  await row.getByRole("button", press(ask)).press("Enter");
  await page.keyboard.type("a key");
  await page.keyboard.press("Enter");
  await row.getByRole("button", press("Checking the key…")).waitFor();
  await page.keyboard.press("Escape");
  await page.evaluate(() => dispatchEvent(new Event("fail")));
  // The failure comes after the creator left the form, and the row must tell of it all the same.
  await row.getByRole("alert").getByText("disk full").waitFor();
});

test("an account that joined the list has the focus in place of its own presses", async () => {
  const page = await draw(settings, "new");
  // The row for Runware is reached through this box, so connecting it also changes which list it
  // stands in.
  await page.getByRole("checkbox", { name: "Show accounts in preview" }).click();
  const row = account(page, "Runware");
  await row.getByRole("button", press("Add a key…")).press("Enter");
  await page.keyboard.type("rw-8f2c");
  await page.keyboard.press("Enter");
  await row.getByText("Connected · key ···8f2c").waitFor();
  await hasFocus(row);
});

test("OpenRouter is connected, tells what it holds, and is signed out of", async () => {
  const page = await draw(settings, "new");
  const row = account(page, "OpenRouter");
  await row.getByRole("button", press("Sign in with OpenRouter")).click();
  await row.getByText("Finish signing in in your browser…").waitFor();
  // Given as a string because authorize is a global of the page that the test's own types need not
  // know.
  await page.evaluate("authorize()");
  await row.getByText("$18.42 left").waitFor();
  // Read as raw text because matching by getByText treats no-break spaces like plain ones, and
  // here the no-break spaces are part of what is checked.
  await expect
    .poll(() => row.textContent())
    .toContain("···8f2c\u00a0·\u00a0signed in from the browser");
  await row.getByRole("button", press("Sign out")).click();
  await row.getByText("Not connected").waitFor();
});

test("a sign-in that fails after the settings were closed is told, unless the creator gave it up", async () => {
  const page = await draw(settings, "new");
  const toasts = page.locator("[data-toasts]");
  // Plays one whole round: open the settings, start to sign in, close the sheet, then let the
  // sign-in fail with the given error.
  const endWith = async (error: string) => {
    await page.evaluate((error) => {
      desk.answers.signInOpenRouter = async () => {
        // Listens once, so the second round gets a promise of its own and is not ended by the
        // first event.
        await new Promise((back) => addEventListener("back", back, { once: true }));
        // The cast just satisfies the type; the error that was passed in is what the page
        // receives.
        return { ok: false, error: error as "timeout" };
      };
      desk.tell("onMenu", "go:connections");
    }, error);
    await page.getByRole("button", press("Sign in with OpenRouter")).click();
    await page.getByText("Finish signing in in your browser…").waitFor();
    await page.getByRole("dialog").press("Escape");
    // The sheet must be gone before the answer returns, otherwise the failure could be told inside
    // it and not as a toast.
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await page.evaluate(() => dispatchEvent(new Event("back")));
  };
  await endWith("timeout");
  // A timeout brings no toast, whereas the refused exchange in the next round does.
  expect(await toasts.getByRole("alert").count()).toBe(0);
  await endWith("exchange_refused");
  await toasts.getByText("OpenRouter refused to make a key").waitFor();
});

test("hidden account details stand nowhere in the sheet", async () => {
  for (const drawing of ["hidden", "hiddenFailed"] as const) {
    const page = await draw(settings, drawing);
    const text = await page.getByRole("dialog").innerText();
    // The pattern lists the key hints, the balances and the account number from the connected and
    // the refused fixtures. A new detail added there needs a place here too.
    expect(text).not.toMatch(/8f2c|3fa9|77b0|21cd|18\.42|\$40|account 17/);
    // Proves that the sheet did draw these parts and put other words in place of the details; an
    // empty sheet would pass the line above.
    expect(text).toMatch(drawing === "hidden" ? /Balance hidden/ : /Its own words are hidden/);
  }
});

test("the language changes on the spot, by the arrow keys too", async () => {
  const page = await draw(settings, "new");
  await page.evaluate(() => {
    // The first answer is taken out before it is replaced, since the new one calls it and would
    // otherwise call itself.
    const { setLanguage } = desk.answers;
    desk.answers.setLanguage = async (preference) => {
      // Main saves it first.
      await new Promise((saved) => setTimeout(saved, 100));
      return setLanguage(preference);
    };
  });
  await page.getByRole("radio", { name: "Follow the Mac" }).focus();
  // Two steps lead from system over English to French. The second press comes without waiting for
  // the first to be saved.
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("ArrowRight");
  await page.getByRole("heading", press("Réglages")).waitFor();
  // The whole sheet has been redrawn in another language, yet the focus must still be on the
  // chosen radio.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toBe("Français");
});

test("the keyboard stays in its section when the press that it was on is gone", async () => {
  const page = await draw(settings, "full");
  await page.evaluate(async () => {
    // The figures are fetched once up front, so the replaced answer can be given at once with
    // sharing off and no month waiting.
    const counts = await desk.answers.stats();
    desk.answers.statsChoose = () => ({ ...counts, on: false, waiting: null });
  });
  await page.getByRole("button", press("Turn off")).focus();
  await page.keyboard.press("Enter");
  await page.getByText("Off: nothing is sent.").waitFor();
  // The press to turn off is gone, so the focus falls to its section and not to the top of the
  // page.
  await hasFocus(page.locator("section", { hasText: "Off: nothing is sent." }));
  // Tab then goes on to a press of that same section, which shows that the keyboard kept its
  // place.
  await page.keyboard.press("Tab");
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toMatch(/^Show what/);
});

test("an update that can't be installed now says why, until there is other news of it", async () => {
  const page = await draw(settings, "full");
  await page.evaluate(() => {
    // The drawing has a downloaded update, so the press exists; only the install itself is
    // refused.
    desk.answers.installUpdate = () => ({ ok: false, reason: "jobs-running" });
  });
  await page.getByRole("button", press("Restart to update")).click();
  const reason = page.getByText("Not now: a take is still being made");
  await reason.waitFor();
  // The very same state is sent again: any news of the update clears the reason, even if nothing
  // in it changed.
  await page.evaluate(async () => desk.tell("onUpdate", await desk.answers.updateState()));
  await reason.waitFor({ state: "detached" });
});

test("no update is installed over a text that could not be saved: the press leads back to it", async () => {
  const page = await draw(settings, "full");
  // The sheet is closed to reach the text field of the show beneath it.
  await page.getByRole("dialog").press("Escape");
  await page.evaluate(() => {
    // Each save is refused and the revision stays where it was, so the text lives on in the field
    // alone.
    desk.answers.apply = ({ rev }) => ({
      ok: false,
      rev,
      message: "The disk is full.",
      refusal: { code: "stale" },
    });
  });
  const logline = page.getByRole("textbox", { name: "Logline" });
  await logline.fill("Somebody stays aboard.");
  // Leaving the field is what starts the save.
  await logline.press("Tab");
  await page.getByText("The disk is full.").waitFor();
  await page.evaluate(() => desk.tell("onMenu", "go:connections"));
  await page.getByRole("button", press("Restart to update")).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // No install was asked for: a restart here would have lost the text that is still in the field.
  expect(await page.evaluate(() => desk.asked("installUpdate"))).toEqual([]);
  await expect.poll(() => logline.inputValue()).toBe("Somebody stays aboard.");
});

test("a choice that main refuses is told, and the box shows what holds", async () => {
  const page = await draw(settings, "new");
  await page.evaluate(() => {
    // Throws at once rather than answering with a refusal, as a failed save in main would reach
    // the window.
    desk.answers.setAutoUpdates = () => {
      throw new Error("disk full");
    };
  });
  const box = page.getByRole("checkbox", { name: "Check for updates automatically" });
  // From before the press on: a toast goes by itself.
  const told = page.getByText("disk full").waitFor();
  await box.click();
  await told;
  // The click asked for unchecked and was refused, so the box has to end up checked again.
  await expect.poll(() => box.isChecked()).toBe(true);
});

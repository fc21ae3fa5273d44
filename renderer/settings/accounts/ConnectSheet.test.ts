/*
 * Drives the connect sheet in a drawn page and checks when the press that waits for the account
 * may go on. Each test starts from the priced drawing with the sheet open, and replaces single
 * answers of the desk where it needs a slow, early or failing one. The desk refuses the key
 * "wrong" and can't reach OpenRouter for "far". "Written" on the page is the sign that the waiting
 * press went on.
 */
import { expect, test } from "vitest";
import { draw } from "../../gallery/draw.ts";
import connect from "./ConnectSheet.gallery.tsx";

async function open() {
  const page = await draw(connect, "priced");
  return {
    page,
    /** What waited for the account. */
    written: () => page.getByText("Written").isVisible(),
    isOpen: () => page.getByRole("dialog").isVisible(),
    press: (name: string) => page.getByRole("button", { name, exact: true }).click(),
    // Enter sends the form, as a creator would from the field, so the submit press isn't needed.
    async enter(key: string) {
      await page.getByLabel("Your OpenRouter key").fill(key);
      await page.keyboard.press("Enter");
    },
    // Counts the calls that reached the desk, whichever press or key led to them.
    cancelled: () => page.evaluate(() => desk.asked("cancelSignIn").length),
  };
}

test("a key that was refused, or could not be tried, leaves the sheet open with the reason", async () => {
  const { page, written, isOpen, press, enter } = await open();
  await press("I have a key…");
  // Blanks alone stop at the form's own check. The list of setKey calls at the end of this test
  // has three entries and none for this one.
  await enter("  ");
  for (const [key, reason] of [
    ["wrong", "OpenRouter does not take this key: check it, or paste a new one."],
    ["far", "Mivo could not reach OpenRouter: check your connection, then try again."],
  ] as const) {
    // The form stays open and empties itself after each key, so the next one goes into the same
    // field.
    await enter(key);
    await page.getByRole("alert").getByText(reason).waitFor();
  }
  // Whoever gives up now has nothing written.
  await press("Sign in with OpenRouter");
  await press("Cancel");
  // The checks that follow read the page at once and don't wait, so the sheet has to be back from
  // the browser first.
  await page.getByRole("button", { name: "Sign in with OpenRouter" }).waitFor();
  expect([await written(), await isOpen()]).toEqual([false, true]);

  await press("I have a key…");
  await enter(" sk-or-v1-8f2c ");
  await expect.poll(written).toBe(true);
  expect(await isOpen()).toBe(false);
  // The last key was typed with a blank on either side and arrives without them. The form hands on
  // what was typed, so the trimming happens between it and the bridge.
  expect(await page.evaluate(() => desk.asked("setKey"))).toEqual(
    ["wrong", "far", "sk-or-v1-8f2c"].map((key) => ["openrouter", key]),
  );
});

test("what is wrong with a key is told, also where its sheet was closed meanwhile", async () => {
  const { page, press, enter } = await open();
  await page.evaluate(() => {
    // The desk's first answer is taken out before it is replaced, since the new one ends by
    // calling it. Each call is held until the page hears "tried", which leaves time to close the
    // sheet while the key is being tried.
    const { setKey } = desk.answers;
    desk.answers.setKey = async (id, key) => {
      await new Promise((tried) => addEventListener("tried", tried, { once: true }));
      if (key === "kept") throw new Error("keychain_unavailable");
      return setKey(id, key);
    };
  });
  for (const [key, reason] of [
    ["kept", "The macOS keychain is unavailable: keys cannot be saved."],
    ["wrong", "OpenRouter does not take this key: check it, or paste a new one."],
  ] as const) {
    await press("I have a key…");
    await enter(key);
    await page.getByRole("button", { name: "Checking the key…" }).waitFor();
    // In the sheet the key form has no onLeave, so Escape passes through it and closes the dialog,
    // even during a check.
    await page.keyboard.press("Escape");
    await page.getByRole("dialog").waitFor({ state: "detached" });
    // From before the answer on: a toast goes by itself.
    const told = page.getByRole("alert").getByText(reason).waitFor();
    await page.evaluate(() => dispatchEvent(new Event("tried")));
    await told;
    // The sheet was closed in this round, and the next round needs it open again.
    await press("Write it");
  }
});

test("a key that could not be tried is kept, and the creator may go on with it", async () => {
  const { page, written, isOpen, press, enter } = await open();
  const again = page.getByRole("button", { name: "Try again with the saved key" });
  await press("I have a key…");
  await enter("wrong");
  await page.getByRole("alert").waitFor();
  // A refused key doesn't leave a connected account, so there is nothing to go on with. After
  // "far" the account counts as connected while the problem stands, and the press appears.
  expect(await again.count()).toBe(0);
  await enter("far");
  // This press calls onConnected directly. The sheet wouldn't go on by itself, as it waits for a
  // pasted key that was checked without an error.
  await again.click();
  expect([await written(), await isOpen()]).toEqual([true, false]);
});

test("what waited for the account waits until its key was tried, whatever else is told meanwhile", async () => {
  const { page, written, press, enter } = await open();
  await page.evaluate(async () => {
    const { setKey } = desk.answers;
    const accounts = await desk.mivo.providers();
    // The account is told as connected by a pasted key before the desk has tried it. A sheet that
    // trusted the connected flag alone would go on here.
    desk.answers.setKey = async (id, key) => {
      // Another account's balance was read just then.
      desk.tell(
        "onProviders",
        accounts.map((one) =>
          one.id === id ? { ...one, connected: true, origin: "pasted" } : one,
        ),
      );
      // Gives the page time to take in the early notice before the real answer comes.
      await new Promise((tried) => setTimeout(tried, 100));
      return setKey(id, key);
    };
  });
  await press("I have a key…");
  await enter("wrong");
  await page.getByRole("alert").getByText("OpenRouter does not take this key").waitFor();
  // By now the early notice has been taken in and the key refused, so a sheet that went on too
  // soon would show.
  expect(await written()).toBe(false);
  await enter("sk-or-v1-8f2c");
  await expect.poll(written).toBe(true);
});

test("a sign-in in the browser goes on with what waited for it", async () => {
  const { page, written, press } = await open();
  await press("Sign in with OpenRouter");
  await page.getByText("Finish signing in in your browser…").waitFor();
  await page.evaluate("authorize()");
  await expect.poll(written).toBe(true);
});

test("a sign-in whose new key is refused says so, and what waited for it goes on waiting", async () => {
  const { page, written, press } = await open();
  await press("Sign in with OpenRouter");
  // The browser part goes through, but the key that it brings is the refused one.
  await page.evaluate("authorize('wrong')");
  await page.getByRole("alert").getByText("OpenRouter does not take this key").waitFor();
  expect(await written()).toBe(false);
});

test("a sign-in that opens no browser says so", async () => {
  const { page, isOpen, press } = await open();
  // The sign-in ends as cancelled though nobody pressed Cancel, and the sheet tells this as a
  // browser that didn't open.
  await page.evaluate(() => {
    desk.answers.signInOpenRouter = () => ({ ok: false, error: "cancelled" });
  });
  await press("Sign in with OpenRouter");
  await page.getByRole("alert").getByText("No browser opened here").waitFor();
  expect(await isOpen()).toBe(true);
});

test("Escape leaves the wait for the browser first, then the sheet; Not now leaves both", async () => {
  const { page, written, isOpen, press, cancelled } = await open();
  const start = page.getByRole("button", { name: "Sign in with OpenRouter" });
  // The sign-in has the focus.
  await start.waitFor();
  // No click here: Enter starts the sign-in only if its press really has the focus.
  await page.keyboard.press("Enter");
  await page.getByText("Finish signing in in your browser…").waitFor();
  await page.keyboard.press("Escape");
  await start.waitFor();
  expect(await cancelled()).toBe(1);
  // This works only if the focus came back to the sign-in when the wait for the browser went.
  await page.keyboard.press("Enter");
  await press("Not now");
  // The second cancel comes from Not now, which ends the wait before it closes the sheet.
  expect([await isOpen(), await written(), await cancelled()]).toEqual([false, false, 2]);

  await press("Write it");
  // The sheet that was opened anew isn't waiting for a browser, so one Escape is enough.
  await page.keyboard.press("Escape");
  expect(await isOpen()).toBe(false);
});

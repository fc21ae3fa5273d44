/*
 * Draws the gallery's rooms in a page and checks where the toasts go, which presses they carry and
 * what they say of a provider. The toasts come from a press in the room or from an event told to
 * the desk. Placing may follow a change by a frame, so most positions are polled for.
 */
import { expect, test } from "vitest";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { draw } from "../../gallery/draw.ts";
import toasts from "./ToastStack.gallery.tsx";

test("a toast leaves the corner in which a decision appears", async () => {
  const page = await draw(toasts, "room");
  await page.getByRole("button", { name: "Write" }).click();
  const toast = page.getByRole("log");
  // The press “Draw the board” comes with the first toast and takes the lower right. A top corner
  // begins 20 pixels below the header.
  await expect.poll(async () => (await toast.boundingBox())?.y).toBeLessThan(100);
});

test("news that come while a menu is open leave it free", async () => {
  const page = await draw(toasts, "room");
  await page.getByRole("button", { name: "Takes" }).click();
  await page.getByRole("menu").waitFor();
  const corner = await page.evaluate(async () => {
    const beyond = { costUsd: 0.2, reservedUsd: 0.1, provider: "OpenRouter" };
    desk.tell("onAgent", { runId: "run_1", type: "error", error: "Lost.", beyond });
    // Waits inside the page: a round trip from the test would let more frames pass, and a late
    // move would go unseen.
    await new Promise(requestAnimationFrame);
    return document.querySelector("[data-corner]")?.getAttribute("data-corner");
  });
  // The menu takes the upper right and the press that came with the toast the lower right, so the
  // third corner in the order is the first free one.
  expect(corner).toBe("bottom-left");
});

test("an error over an open sheet is read there, and told of by keyboard alone", async () => {
  const page = await draw(toasts, "room");
  await page.getByRole("button", { name: "Settings" }).click();
  // The open sheet has taken the focus, so Enter reaches “Fail here” and not the page below.
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("alert").textContent()).toContain("OpenRouter 502");
  // The press on the page below is none to keep clear of.
  await expect
    .poll(() => page.locator("[data-corner]").getAttribute("data-corner"))
    .toBe("bottom-right");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("dialog", { name: "feedback" }).count()).toBe(1);
  // The press dismisses its toast before it opens the feedback sheet.
  expect(await page.getByRole("alert").count()).toBe(0);

  // Another failure there has no such press: its sheet is open already.
  await page.getByRole("button", { name: "Fail here" }).click();
  await page.getByRole("alert").waitFor();
  expect(await page.getByRole("alert").getByRole("button").count()).toBe(0);
});

test.each([
  ["room", "OpenRouter answered: Account 17 is busy."],
  ["hidden", ""],
] as const)(
  "of a take that was lost, a toast in the drawing “%s” adds “%s”",
  async (drawing, answer) => {
    const page = await draw(toasts, drawing);
    const lost = take({ status: "uncertain", said: "Account 17 is busy." });
    await page.evaluate((told) => desk.tell("onGeneration", told), lost);
    // The answer is a span right behind the sentence, so textContent joins the two without a
    // space.
    const told = await page.getByRole("alert").textContent();
    expect(told).toBe(`Model: outcome uncertain — check your account${answer}`);
  },
);

test("no toast quotes a provider while account details are hidden", async () => {
  const page = await draw(toasts, "hidden");
  await page.getByRole("button", { name: "Fail" }).click();
  const told = await page.getByRole("alert").textContent();
  expect(told).toContain("OpenRouter’s answer is hidden with your account details.");
  expect(told).not.toContain("account 17");
});

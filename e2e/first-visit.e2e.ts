// A first visit: a sample is played and looked into, the first show waits for an account that refuses its key, and the
// settings can't be saved at first.
import { mkdirSync, renameSync, rmdirSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
let mock: Mock;
let desk: Desk;

beforeAll(async () => {
  mock = await home.startServices();
  desk = await home.openDesk();
});

test("from the welcome screen to a sample, a refused key, a failure over a sheet, and another language", async () => {
  const { page } = desk;
  const press = (name: string | RegExp) => page.getByRole("button", { name }).click();
  await press("Settings");
  await press("Sign out");
  await page.getByText("Not connected").first().waitFor();
  await page.keyboard.press("Escape");

  await press("Play The Lamplighter, episode 1");
  await expect
    .poll(() => page.evaluate("document.querySelector('video').currentTime"))
    .toBeGreaterThan(0.5);
  const sample = page.getByRole("article").filter({ hasText: "The Lamplighter" });
  await sample.getByRole("button", { name: "See how it was made" }).click();
  await page.getByText("Read-only. This is a sample").waitFor();

  await press("Make your own show");
  await page.getByRole("textbox", { name: "What’s it about?" }).fill("A lighthouse goes dark");
  await press(/Write it.*up to \$/);
  const connect = page.getByRole("dialog", { name: "Mivo makes everything" });
  await press("I have a key…");
  for (const half of ["account", "key"] as const) mock.script("openrouter", half, { status: 401 });
  await page.getByLabel("Your OpenRouter key").fill("sk-or-v1-of-somebody-else");
  await page.keyboard.press("Enter");
  await connect.getByText("OpenRouter does not take this key").waitFor();
  // What waited for the account goes on waiting, and asked for nothing.
  expect(mock.work).toEqual([]);
  await press("Not now");
  await press("Back");

  await press("Settings");
  const settings = join(home.profile, "settings.json");
  renameSync(settings, `${settings}.kept`);
  mkdirSync(settings);
  const french = page.getByRole("radio", { name: "Français" });
  // From before the press on: a toast goes by itself.
  const told = page.getByRole("alert").getByRole("button", { name: "Tell us" }).click();
  await french.click();
  await told;
  await page.getByRole("dialog", { name: "Send feedback" }).waitFor();
  await page.keyboard.press("Escape");

  rmdirSync(settings);
  renameSync(`${settings}.kept`, settings);
  await press("Settings");
  expect(await french.isChecked()).toBe(false);
  await french.click();
  await page.getByRole("dialog", { name: "Réglages" }).waitFor();
});

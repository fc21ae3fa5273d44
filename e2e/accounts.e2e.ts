// An account through its life: signed out of, refused, out of reach, removed, and signed in to from the browser.
import { chmodSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test, vi } from "vitest";
import type { Turn } from "../mock/exchange.ts";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const opened = join(home.folder, "opened");
let mock: Mock;
let desk: Desk;

beforeAll(async () => {
  // Stands in for the program that opens the creator's browser.
  const opener = join(home.folder, "xdg-open");
  writeFileSync(opener, `#!/bin/sh\nprintf '%s' "$1" > '${opened}'\n`);
  chmodSync(opener, 0o755);
  vi.stubEnv("PATH", `${home.folder}:${process.env.PATH}`);
  mock = await home.startServices();
  desk = await home.openDesk();
});

/** What the creator does in the browser. */
async function authorize(): Promise<void> {
  const address = () => readFileSync(opened, "utf8");
  await expect.poll(address).not.toBe("");
  const consent = await (await fetch(address())).text();
  const [, back = ""] = /href="([^"]+)">Authorize/.exec(consent) ?? [];
  await fetch(back.replaceAll("&amp;", "&"));
}

test("an account is connected by key and by sign-in, is refused with the true reason, and is removed", async () => {
  const { page } = desk;
  await page.getByRole("button", { name: "Settings" }).click();
  const row = page.getByRole("group", { name: "OpenRouter" });
  const press = (name: string) => row.getByRole("button", { name, exact: true }).click();
  await row.getByText("$100.00 left").waitFor();
  await press("Sign out");
  await row.getByText("Not connected").waitFor();

  async function enter(key: string, answer?: Turn): Promise<void> {
    if (answer)
      for (const half of ["account", "key"] as const) mock.script("openrouter", half, answer);
    await row.getByLabel("Your OpenRouter key").fill(key);
    await page.keyboard.press("Enter");
  }
  await press("I have a key…");
  await enter("sk-or-v1-of-somebody-else", { status: 401 });
  await row.getByText("OpenRouter does not take this key: check it, or paste a new one.").waitFor();
  await enter("sk-or-v1-of-the-creator-8f2c", { ends: "reset-before", delayMs: 500 });
  await row.getByText("Mivo could not reach OpenRouter").waitFor();
  await row.getByText("Balance not read yet").waitFor();

  await press("Sign out");
  await press("I have a key…");
  await enter("sk-or-v1-of-the-creator-8f2c");
  await row.getByText("···8f2c").waitFor();
  await row.getByText("$100.00 left").waitFor();

  await press("Sign out");
  await press("Sign in with OpenRouter");
  await authorize();
  await row.getByText("signed in from the browser").waitFor();
  await row.getByText("$100.00 left").waitFor();
  await press("Sign out");
  await row.getByText("Not connected").waitFor();
  expect(await desk.call("providers")).toContainEqual(
    expect.objectContaining({ id: "openrouter", connected: false }),
  );
});

// An account through its life: signed out of, refused, out of reach, removed, and signed in to from the browser.
import { chmodSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Turn } from "../mock/exchange.ts";
import { type Mock, startMock } from "../mock/server.ts";
import { type Desk, openDesk } from "./desk.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-accounts-"));
const opened = join(folder, "opened");
let mock: Mock;
let desk: Desk;

beforeAll(async () => {
  // Stands in for the program that opens the creator's browser.
  const opener = join(folder, "xdg-open");
  writeFileSync(opener, `#!/bin/sh\nprintf '%s' "$1" > '${opened}'\n`);
  chmodSync(opener, 0o755);
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  mock = await startMock();
  vi.stubEnv("MIVO_MOCK_PROVIDERS", mock.origin);
  desk = await openDesk(join(folder, "profile"));
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await desk?.quit();
  await mock?.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

/** What the creator does in the browser. */
async function authorize(): Promise<void> {
  await expect.poll(() => existsSync(opened)).toBe(true);
  const consent = await (await fetch(readFileSync(opened, "utf8"))).text();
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

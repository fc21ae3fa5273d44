// The built desk as a creator starts it: by the start command, with a profile of its own.
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

const ROOT = join(import.meta.dirname, "..");
const profile = mkdtempSync(join(tmpdir(), "mivo-desk-"));
const WAIT = { timeout: 20_000 };
let desk: ChildProcess;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  desk = start("--remote-debugging-port=0");
  await lookAtWindow();
});

afterAll(async () => {
  await browser?.close();
  desk?.kill("SIGKILL");
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
});

function start(...switches: string[]): ChildProcess {
  return spawn(
    process.execPath,
    ["scripts/run.mjs", "start", `--user-data-dir=${profile}`, ...switches],
    { cwd: ROOT, stdio: ["ignore", "inherit", "inherit"] },
  );
}

async function lookAtWindow(): Promise<void> {
  const port = await vi.waitUntil(debuggingPort, WAIT);
  browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  page = await vi.waitUntil(windowPage, WAIT);
  // The desk answers its own dialogs; without a listener they would be dismissed from here.
  page.on("dialog", () => {});
}

/** Chromium writes there which port it took. */
function debuggingPort(): string | undefined {
  const file = join(profile, "chromium", "DevToolsActivePort");
  return existsSync(file) ? readFileSync(file, "utf8").split("\n")[0] : undefined;
}

const windowPage = () =>
  browser
    .contexts()
    .flatMap((context) => context.pages())
    .find((one) => one.url().startsWith("http://127.0.0.1:"));

test("the window greets in its own fonts, with a picture and what main tells", async () => {
  await page.getByRole("heading").waitFor();
  const { version } = JSON.parse(readFileSync(join(ROOT, "package.json"), "utf8"));
  await page.getByText(`v${version}`).waitFor();
  const picture = "document.querySelector('img').naturalWidth";
  await expect.poll(() => page.evaluate(picture)).toBeGreaterThan(0);
  const fonts = await page.evaluate(
    "[...document.fonts].filter((face) => face.status === 'loaded').map((face) => face.family)",
  );
  expect(fonts).toEqual(
    expect.arrayContaining([
      "Bricolage Grotesque Variable",
      "Instrument Sans Variable",
      "JetBrains Mono Variable",
      "Literata Variable",
    ]),
  );
});

test("main answers through the bridge, for the profile that was asked for", async () => {
  const info = await page.evaluate("mivo.appInfo()");
  expect(info).toMatchObject({ name: "Mivo", dataDir: profile, languagePreference: "system" });
  expect(await page.evaluate("mivo.boot.info")).toEqual(info);
});

test("a second start leaves the profile to the first", async () => {
  const [code] = await once(start(), "exit");
  expect(code).toBe(0);
  expect(await page.title()).toBe("Mivo");
});

test("a page that dies comes back", async () => {
  const line = await page.context().newCDPSession(page);
  const crashed = page.waitForEvent("crash");
  // The page ends before it can answer.
  line.send("Page.crash").catch(() => {});
  await crashed;
  await browser.close();
  await lookAtWindow();
  await page.getByRole("heading").waitFor();
});

test("closing the window ends the desk", async () => {
  const ended = once(desk, "exit");
  await page.close({ runBeforeUnload: true });
  expect(await ended).toEqual([0, null]);
});

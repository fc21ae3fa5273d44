/** A window of the shell with a page that only these runs have. */
import { mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect } from "vitest";
import { type Core, createCore } from "../../main/shell/chromium/core.ts";
import type { Page } from "../../main/shell/chromium/page.ts";
import type { ShellWindow, WindowEvents } from "../../main/shell/types.ts";
import { remove } from "../home.ts";
import { PAGE_FILES, WINDOW } from "./page.ts";

export interface Desk {
  readonly core: Core;
  readonly window: ShellWindow;
  readonly page: Page;
  /** A folder for this run alone. */
  readonly folder: string;
  end(): Promise<void>;
}

const ROOT = join(import.meta.dirname, "..", "..");

/** `prepare` does what an application does before it is ready. */
export async function openDesk(prepare: (core: Core) => void = () => {}): Promise<Desk> {
  const folder = mkdtempSync(join(tmpdir(), "mivo-shell-"));
  for (const [name, text] of Object.entries(PAGE_FILES)) writeFileSync(join(folder, name), text);
  const core = createCore({
    browser: process.env.MIVO_CHROMIUM ?? "chromium",
    bridgeScript: join(ROOT, "dist", "bridge.js"),
    browserProfile: () => join(folder, "chromium"),
    // Else Chromium drops the keys that come before the first frame, which a person waits for.
    browserSwitches: () => ["--allow-pre-commit-input"],
    prepare: async () => {},
  });
  core.bridge.answerSync("pb:boot", () => ({ language: "en" }));
  prepare(core);
  await new Promise<void>((ready) => core.life.on("ready", ready));
  const window = core.windows.open({
    ...WINDOW,
    show: true,
    page: join(folder, "index.html"),
  });
  const page = core.windows.pages.pageOf(window);
  if (!page) throw new Error("the window closed as it opened");
  await next(window, "loaded");
  return {
    core,
    window,
    page,
    folder,
    async end() {
      await core.browser.end();
      await remove(folder);
    },
  };
}

/** The arguments of the next event of a window. */
export function next<E extends keyof WindowEvents>(
  window: ShellWindow,
  event: E,
): Promise<WindowEvents[E]> {
  return new Promise((resolve) => {
    const stop = window.on(event, (...args) => {
      stop();
      resolve(args);
    });
  });
}

/** Waits until an expression in the page gives a value. */
export async function shows(window: ShellWindow, expression: string, value: unknown) {
  await expect.poll(() => window.evaluate(expression)).toEqual(value);
}

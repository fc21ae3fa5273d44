/*
 * Runs the checks in a fixed order, printing progress, and exits with 0 when they all hold or with
 * 1 at the first that does not. checkAll goes from the build's own facts, through a project that
 * it writes and opens, to the page in the window. A failed check throws up to runSmoke, the one
 * place that turns it into a line and an exit code.
 */
import type { OpenedFolder } from "../../../shared/folder.ts";
import type { UpdateMode } from "../../../shared/updates.ts";
import type { Shell, ShellWindow } from "../../shell/types.ts";
import { feedConfigured, isGivenOut } from "../updates/feed.ts";
import * as build from "./build.ts";
import { fail, SmokeFailure } from "./failure.ts";
import * as page from "./page.ts";
import { lockTaken, opensToWrite, writeShow } from "./show.ts";

/** A release build that checks itself, in its own window, and ends with how that went. */

export interface SmokeDeps extends build.BuildFacts {
  shell: Pick<Shell, "facts" | "paths" | "menuItems" | "encodePng" | "exit">;
  open(root: string): OpenedFolder;
  window(): ShellWindow | null;
}

const BUDGET_MS = 120_000;

const step = (name: string): void => void process.stdout.write(`smoke: ${name}\n`);

export async function runSmoke(deps: SmokeDeps): Promise<void> {
  const { exit } = deps.shell;
  function failed(sentence: string): void {
    process.stderr.write(`smoke: FAIL — ${sentence}\n`);
    exit(1);
  }
  // Calls failed directly, since a check that hangs gives no throw to catch.
  const budget = setTimeout(() => failed(`over budget (${BUDGET_MS / 1000} s)`), BUDGET_MS);
  try {
    await checkAll(deps);
    step("PASS");
    exit(0);
  } catch (error) {
    // A failed check is told by its sentence alone; anything else was not foreseen and brings its
    // stack, if it has one.
    if (error instanceof SmokeFailure) failed(error.message);
    else failed(`unexpected: ${(error instanceof Error && error.stack) || error}`);
  } finally {
    clearTimeout(budget);
  }
}

async function checkAll(deps: SmokeDeps): Promise<void> {
  const { shell } = deps;
  const { facts, paths } = shell;
  step(`Mivo ${facts.version} · packaged ${facts.packaged} · ${facts.platform}`);
  step(build.builtForRelease(deps));
  step(build.throwawayProfile(deps));
  step(build.creatorsMenu(deps));
  step(build.hostedProviders(deps));
  step(build.releaseFeed(deps));
  // Throws like the others, but prints no line when it holds.
  build.clockAndCommits(deps);
  step(await build.countsDestination(deps));

  const root = await writeShow(shell);
  // The opening comes before the lock is read and before the window is asked for, as both are
  // looked at in the state that it leaves.
  step(opensToWrite(deps.open(root)));
  step(lockTaken(root, facts));

  const window = deps.window() ?? fail("no window");
  step(await page.pageLoads(window));
  step(await page.callComesBack(window, facts));
  step(await page.showInBothLanguages(window, root));
  step(await page.mediaServed(window));
  step(await page.postersServed(window, paths));
  step(await page.fontsLoad(window));

  step(build.sampleShows(deps));
  step(await build.appleHelper(deps));
  step(await build.cutHelper(deps));
  step(await page.updaterAnswers(window, shell, expectedMode(deps)));
}

/**
 * Can answer only "local", "no-feed" or "on", so an updater that reports "development" or
 * "misplaced" fails the last check.
 */
function expectedMode({ shell, feed }: SmokeDeps): UpdateMode {
  if (!isGivenOut(shell)) return "local";
  return feedConfigured(feed) ? "on" : "no-feed";
}

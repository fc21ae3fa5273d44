// The application's life in a process of its own: one for each profile, and how it ends.
import { type ChildProcess, execFileSync, spawn } from "node:child_process";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeAll, expect, test } from "vitest";
import { buildProgram } from "../scripts/build.mjs";
import { temporaryFolder } from "./home.ts";
import { PAGE_FILES } from "./shell/page.ts";

const ROOT = join(import.meta.dirname, "..");
const folder = temporaryFolder();
/**
 * Children whose close event has not come yet: start adds them and that event takes them out.
 * Whatever a test leaves here is killed after it, so a failed one leaves no process behind.
 */
const running = new Set<ChildProcess>();
let program: string;

beforeAll(async () => {
  for (const [name, text] of Object.entries(PAGE_FILES)) writeFileSync(join(folder, name), text);
  program = await buildProgram(join(import.meta.dirname, "shell", "app.ts"), folder, "app.mjs");
});
afterEach(() => {
  for (const child of running) child.kill("SIGKILL");
});

interface App {
  readonly process: ChildProcess;
  readonly lines: string[];
  readonly code: Promise<number | null>;
  says(line: string): Promise<void>;
}

function start(profile: string, env: Record<string, string> = {}): App {
  // The profile's name becomes a folder in the one folder that all tests here share. Two starts
  // with the same name therefore meet on one profile, and a test that wants a fresh one needs a
  // name that no other uses.
  const child = spawn(process.execPath, [program, `--user-data-dir=${join(folder, profile)}`], {
    stdio: ["ignore", "pipe", env.FAULT ? "pipe" : "inherit"],
    env: {
      ...process.env,
      APP_PATH: ROOT,
      BRIDGE: join(ROOT, "dist", "bridge.js"),
      PAGE: join(folder, "index.html"),
      ...env,
    },
  });
  running.add(child);
  // As when the terminal is closed that the application was started from.
  child.stderr?.destroy();
  let text = "";
  const lines: string[] = [];
  child.stdout?.on("data", (chunk) => {
    text += chunk;
    // A chunk may end in the middle of a line, so the list is built anew from the whole text
    // without its last piece: "close\nclo" gives just "close". It is changed in place because the
    // caller and `says` hold this same array.
    lines.splice(0, lines.length, ...text.split("\n").slice(0, -1));
  });
  return {
    process: child,
    lines,
    code: new Promise((ended) => {
      // By then everything that it said has arrived, which its exit alone does not promise.
      child.on("close", (code) => {
        running.delete(child);
        ended(code);
      });
    }),
    // A line that was said earlier counts too, so waiting for the same word twice does not wait
    // for a second one.
    says: (line) => expect.poll(() => lines).toContain(line),
  };
}

/** The processes of Chromium on a profile. */
function browsers(profile: string): string {
  try {
    // When nothing matches, pgrep exits with 1 and execFileSync throws; that becomes the empty
    // string.
    return execFileSync("pgrep", ["-f", join(folder, profile, "chromium")], { encoding: "utf8" });
  } catch {
    return "";
  }
}

test("a second start of a profile tells the first and ends; another profile runs beside it", async () => {
  const first = start("one");
  await first.says("readyToShow");
  const second = start("one");
  expect(await second.code).toBe(0);
  expect(second.lines).toEqual(["another runs"]);
  await first.says("secondInstance");

  const other = start("two");
  await other.says("readyToShow");
});

test("a listener that fails leaves the desk as it was", async () => {
  const app = start("fault", { FAULT: "1" });
  await app.says("readyToShow");
  // Each knock makes the first one's listener for "secondInstance" throw. The second knock shows
  // that it still holds the profile after the first.
  for (let knock = 0; knock < 2; knock++) {
    const second = start("fault");
    await second.code;
    expect(second.lines).toEqual(["another runs"]);
  }
  app.process.kill("SIGUSR2");
  // With FAULT the first "close" throws and the window stays. Waiting for the word keeps the two
  // signals apart; the second close passes, and the last window's end quits with 0.
  await app.says("close");
  app.process.kill("SIGUSR2");
  expect(await app.code).toBe(0);
});

test("a desk that starts while the last one ends finds what its page has stored", async () => {
  const last = start("stores");
  await last.says("start 1");
  last.process.kill("SIGTERM");
  // The word comes before the process has ended, so the next start overlaps with it. The page
  // counts its starts in localStorage: 1 in the first run, and 2 only if that was kept.
  await last.says("willQuit");
  await start("stores").says("start 2");
});

test("a window that begins to open early has its page once the application opens it", async () => {
  const app = start("early", { LATE: "1" });
  await Promise.all([app.says("readyToShow"), app.says("start 1")]);
});

test("an interrupt quits in order, unless a window stays open", async () => {
  const app = start("quits", { HOLD: "1" });
  await Promise.all([app.says("readyToShow"), app.says("start 1")]);
  app.process.kill("SIGINT");
  await app.says("close");
  app.process.kill("SIGTERM");
  expect(await app.code).toBe(0);
  // The first three lines are "ready", "readyToShow" and "start 1", and the last two of them may
  // come in either order. HOLD prevents the first close, so SIGINT yields two lines and SIGTERM
  // the other four.
  expect(app.lines.slice(3)).toEqual([
    "beforeQuit",
    "close",
    "beforeQuit",
    "close",
    "closed",
    "willQuit",
  ]);
  expect(browsers("quits")).toBe("");
});

test("a desk that is killed takes its window along, and the next one starts", async () => {
  const app = start("killed");
  await app.says("readyToShow");
  expect(browsers("killed")).not.toBe("");
  app.process.kill("SIGKILL");
  // Started without waiting for the killed one to end, since SIGKILL leaves that no chance to tidy
  // up.
  const next = start("killed");
  await next.says("readyToShow");
  next.process.kill("SIGKILL");
  await expect.poll(() => browsers("killed")).toBe("");
});

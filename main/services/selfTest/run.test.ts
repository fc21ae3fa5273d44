/*
 * Drives runSmoke with a fake shell and catches what it prints. releaseBuild makes dependencies
 * that pass the checks on the build and then fail at opening the show, so each row of the table
 * changes one thing and names the sentence that must come instead. The last two tests cover the
 * time budget and a page whose header shows above a failed screen.
 */
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { tempFolder } from "../../desk/desk.fixture.ts";
import { HOSTED, mockEndpoints } from "../../providers/hosts.ts";
import { createFakeShell } from "../../shell/fake.fixture.ts";
import { createStats } from "../counts/service.ts";
import { showInBothLanguages } from "./page.ts";
import { runSmoke, type SmokeDeps } from "./run.ts";

let told: string[];

beforeEach(() => {
  told = [];
  // Progress goes to stdout and the failure to stderr; catching both in one list keeps their
  // order, so the last entry is how the run ended.
  for (const stream of [process.stdout, process.stderr]) {
    vi.spyOn(stream, "write").mockImplementation((text) => {
      told.push(String(text));
      return true;
    });
  }
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * The knobs are set here while overrides stays empty below: that is a release build that ignores
 * its environment. A row that fills overrides plays one that obeyed it, and the sentence then
 * quotes the value from here, such as 2030-01-01 where the override is 1.
 */
const ENV = {
  MIVO_SMOKE_STOCK: "1",
  MIVO_MOCK_PROVIDERS: "http://127.0.0.1:9",
  MIVO_NOW: "2030-01-01",
  MIVO_COMMIT_FAULT: "3",
  MIVO_STATS_SINK: "http://127.0.0.1:8",
  MIVO_UPDATE_FEED: "http://127.0.0.1:7",
};

/** A release build that has come as far as the throwaway show, which does not open. */
function releaseBuild() {
  const profile = tempFolder();
  // The data folder is the same one that MIVO_USER_DATA names below; the row with "/elsewhere"
  // breaks that match.
  const shell = createFakeShell({ paths: { userData: profile, temp: profile } });
  shell.setMenu([{ label: "View", submenu: [{ label: "Larger", role: "zoomIn" }] }]);
  const stats = createStats({
    dir: join(profile, "stats"),
    clock: Date.now,
    clockFixed: false,
    destination: null,
    app: { version: "1.0.0", macos: "15.1", cpu: "A processor", memoryBytes: 1 },
    language: () => "en",
    models: () => new Set(),
    facts: () => ({ folders: [], known: { paths: [], secrets: [] }, missing: [] }),
    publish() {},
  });
  const deps: SmokeDeps = {
    shell,
    env: { ...ENV, MIVO_USER_DATA: profile },
    release: true,
    overrides: {},
    endpoints: HOSTED,
    feed: { source: "local", url: null, ignored: true },
    stats,
    apple: { access: () => null, check: () => Promise.reject(new Error("no helper")) },
    // Held by another desk since "noon", which is the sentence of the row that changes nothing. It
    // also shows that the checks before the opening passed.
    open: () => ({
      held: { root: profile, name: "", channel: true, since: "noon", version: "1.0.0" },
    }),
    // Not reached in the table's runs, as the held project ends them earlier.
    window: () => null,
  };
  return { shell, deps };
}

type Change = (deps: SmokeDeps) => Partial<SmokeDeps>;
/**
 * Keeps the other knobs, and with them the data folder that releaseBuild added.
 */
const without =
  (knob: keyof typeof ENV): Change =>
  ({ env }) => ({ env: { ...env, [knob]: undefined } });

test.each<[string, Change]>([
  ["the fresh project reads as held by another desk (noon)", () => ({})],
  ["the data folder is ", ({ env }) => ({ env: { ...env, MIVO_USER_DATA: "/elsewhere" } })],
  [
    "the packaged desk honoured MIVO_MOCK_PROVIDERS (http://127.0.0.1:9)",
    () => ({ overrides: { mockProviders: "http://127.0.0.1:9" } }),
  ],
  [
    "the packaged desk reaches the providers at ",
    () => ({ endpoints: mockEndpoints("http://127.0.0.1:9") }),
  ],
  ["the packaged desk honoured MIVO_NOW (2030-01-01)", () => ({ overrides: { now: 1 } })],
  ["the packaged desk honoured MIVO_COMMIT_FAULT (3)", () => ({ overrides: { commitFault: 3 } })],
  ["the packaged desk honoured MIVO_STATS_SINK (", () => ({ overrides: { statsSink: "a" } })],
  ["MIVO_STATS_SINK is not set, so the smoke cannot show", without("MIVO_STATS_SINK")],
  ["MIVO_UPDATE_FEED is not set", without("MIVO_UPDATE_FEED")],
  [
    "the update feed is ",
    () => ({ feed: { source: "production", url: "http://127.0.0.1:7", ignored: false } }),
  ],
  [
    "with the shipped empty key, the counts would go to http://127.0.0.1:8",
    ({ stats }) => ({
      stats: { ...stats, destination: { url: "http://127.0.0.1:8", key: "", to: "local" } },
    }),
  ],
  [
    "a yes to the counts was taken with nowhere to send them",
    ({ stats }) => ({ stats: { ...stats, choose: () => stats.view() } }),
  ],
])("ends at the first check that fails: %s", async (sentence, change) => {
  const { shell, deps } = releaseBuild();
  // The change replaces whole members of the dependencies, which is why the rows spread env or
  // stats themselves.
  await runSmoke({ ...deps, ...change(deps) });
  // Compares the full list of calls: exit must be called once, with 1. The fake does not end the
  // process, so a second call would show.
  expect(shell.exit.mock.calls).toEqual([[1]]);
  expect(told.at(-1)).toContain(`smoke: FAIL — ${sentence}`);
});

test("a run that hangs ends when its time is up", async () => {
  // Before runSmoke is called, or its budget would be set on the real clock.
  vi.useFakeTimers();
  const { shell, deps } = releaseBuild();
  // Not awaited, because the flush never settles and so neither does the run; only the budget can
  // end it.
  void runSmoke({ ...deps, stats: { ...deps.stats, flush: () => new Promise(() => {}) } });
  // One millisecond short of 120,000, then the last one, which pins the limit exactly.
  await vi.advanceTimersByTimeAsync(119_999);
  expect(shell.exit).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(shell.exit).toHaveBeenCalledWith(1);
  expect(told.at(-1)).toBe("smoke: FAIL — over budget (120 s)\n");
});

test("a screen that failed below the show's header is no show", async () => {
  const { shell } = releaseBuild();
  const window = shell.open({} as never);
  // Emits within the call itself, which works only because the page check listens before it
  // reloads.
  window.reload.mockImplementation(() => window.events.emit("loaded"));
  // The header's expression has no "body" in it and reads well; the one for the whole text does,
  // and brings the title of the failed screen.
  window.evaluate.mockImplementation(async (expression) =>
    expression.includes("body") ? "Smoke channel This room tripped" : "Smoke channel",
  );
  const shown = showInBothLanguages(window, "/show");
  await expect(shown).rejects.toThrow("the show tripped its error boundary");
});

import { rmSync } from "node:fs";
import { join } from "node:path";
import type { InstallAnswer, UpdateState } from "../../../shared/updates.ts";
import type { Preventable, UpdateClient } from "../../shell/types.ts";
import { reasonOf } from "../../store/recordFiles.ts";
import { type UpdateFeed, updateMode } from "./feed.ts";
import { readAuto, readRing, writeAuto } from "./preferences.ts";
import {
  type InstallFacts,
  initialState,
  quitVerdict,
  reduce,
  restartVerdict,
  type UpdateEvent,
} from "./state.ts";

/** Keeps the desk current: a new version is fetched by itself, and installed when the creator restarts or quits. */

export interface UpdatesDeps {
  version: string;
  /** The profile folder. */
  userData: string;
  feed: UpdateFeed;
  misplaced: boolean;
  packaged: boolean;
  /** Asks nobody: the self-test. */
  inert: boolean;
  /** Null where the platform has none. */
  updater(): UpdateClient | null;
  /** Whether ending the desk now would cut work. */
  jobsRunning(): boolean;
  publish(state: UpdateState): void;
  quit(): void;
  note?: (text: string) => void;
  /** Milliseconds on a clock. */
  now?: () => number;
}

export interface Updates {
  state(): UpdateState;
  start(): void;
  /** After the machine's sleep. */
  wake(): void;
  check(): Promise<UpdateState>;
  setAuto(on: boolean): UpdateState;
  install(): InstallAnswer;
  /** Whether the updater took the quit over: it installs first, and then quits by itself. */
  beforeQuit(event: Preventable): boolean;
  acceptsPaidWork(): boolean;
  stop(): void;
}

const FIRST_CHECK_MS = 5000;
const CHECK_EVERY_MS = 6 * 60 * 60_000;
const QUIT_INSTALL_TIMEOUT_MS = 60_000;
/** Drawn by nobody: every desk is offered a version at the same time. */
const NIL_UUID = "00000000-0000-0000-0000-000000000000";

export function createUpdates(deps: UpdatesDeps): Updates {
  const { userData, feed, packaged, jobsRunning, publish, quit, note, now = Date.now } = deps;
  const mode = updateMode(feed, deps.misplaced);
  /** Where new versions are asked for, if anywhere. */
  const url = mode === "on" && !deps.inert ? feed.url : null;
  let state = initialState({
    current: deps.version,
    ring: readRing(userData),
    mode,
    auto: readAuto(userData),
  });
  let client: UpdateClient | null = null;
  let lastCheck = Number.NEGATIVE_INFINITY;
  let holdsQuit = false;
  let timers: NodeJS.Timeout[] = [];

  const facts = (): InstallFacts => ({ running: jobsRunning(), packaged });

  function tell(event: UpdateEvent): void {
    state = reduce(state, event, new Date(now()).toISOString());
    publish(state);
    if (event.type === "error" && holdsQuit) quit();
  }

  function setUp(from: string): UpdateClient | null {
    const made = deps.updater();
    if (!made) return null;
    made.autoDownload = true;
    made.autoInstallOnQuit = false;
    made.log = note
      ? {
          warn: (text) => note(`mivo: update warning: ${text}`),
          error: (text) => note(`mivo: update error: ${text}`),
        }
      : null;
    made.stagingId = NIL_UUID;
    rmSync(join(userData, ".updaterId"), { force: true });
    made.setFeed({ url: from, multipleRanges: false });
    made.on("checking", () => tell({ type: "checking" }));
    made.on("available", (version) => tell({ type: "available", version }));
    made.on("notAvailable", () => tell({ type: "notAvailable" }));
    made.on("downloaded", (version) => tell({ type: "downloaded", version }));
    made.on("error", (message) => tell({ type: "error", message }));
    return made;
  }

  /** Whoever leaves the beta ring keeps the version that runs until a later one is released. */
  function applyRing(to: UpdateClient): void {
    const ring = readRing(userData);
    if (to.channel !== ring) {
      to.channel = ring;
      to.allowDowngrade = false;
    }
    state = { ...state, ring };
  }

  async function check(): Promise<UpdateState> {
    if (url === null || state.installing) return state;
    client ??= setUp(url);
    if (!client) return state;
    applyRing(client);
    lastCheck = now();
    // What goes wrong is told by the client's own event.
    await client.checkForUpdates().catch(() => {});
    return state;
  }

  function checkUnasked(): void {
    if (state.auto) void check();
  }

  function installWith(by: UpdateClient, thenRun: boolean): void {
    by.runAfterInstall = thenRun;
    tell({ type: "installing" });
    // In the next turn: while a quit is judged, the client could not ask for another.
    setImmediate(() => {
      try {
        by.quitAndInstall();
      } catch (error) {
        tell({ type: "error", message: reasonOf(error) });
      }
    });
  }

  return {
    state: () => state,
    start() {
      if (url === null) return;
      timers = [
        setTimeout(checkUnasked, FIRST_CHECK_MS).unref(),
        setInterval(checkUnasked, CHECK_EVERY_MS).unref(),
      ];
    },
    wake() {
      if (now() - lastCheck >= CHECK_EVERY_MS) checkUnasked();
    },
    check,
    setAuto(auto) {
      writeAuto(userData, auto);
      state = { ...state, auto };
      publish(state);
      return state;
    },
    install() {
      const verdict = restartVerdict(state, facts());
      if (verdict.ok && !state.installing && client) installWith(client, true);
      return verdict;
    },
    beforeQuit(event) {
      if (holdsQuit || !client || quitVerdict(state, facts()) === "quit") return false;
      event.prevent();
      holdsQuit = true;
      timers.push(setTimeout(quit, QUIT_INSTALL_TIMEOUT_MS));
      installWith(client, false);
      return true;
    },
    acceptsPaidWork: () => !state.installing,
    stop() {
      for (const timer of timers) clearTimeout(timer);
    },
  };
}

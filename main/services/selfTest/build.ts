/*
 * Checks that a built desk behaves as a creator's desk and that what ships beside it works. The
 * checks share one BuildFacts, compare what the desk reports with what is expected, and hand a
 * mismatch to fail. Those on development knobs first go through ignores, which needs the knob to
 * be set in the environment and absent from the overrides. The last ones turn to the sample shows
 * and to the two helper programs, one of which is started here.
 */
import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { promisify } from "node:util";
import type { Overrides } from "../../desk/overrides.ts";
import { FEED_URL, STATS } from "../../maker.ts";
import { programPath } from "../../programPath.ts";
import type { Apple } from "../../providers/appleIntelligence.ts";
import { type Endpoints, HOSTED } from "../../providers/hosts.ts";
import type { MenuItem, Shell } from "../../shell/types.ts";
import { readManifest, sampleBundle, sampleProblems } from "../../store/samples.ts";
import type { Stats } from "../counts/service.ts";
import { FEED_KNOB, feedConfigured, isGivenOut, type UpdateFeed } from "../updates/feed.ts";
import { fail } from "./failure.ts";

/** What was built and ships: a creator's desk, which no setting of a developer's changes. Each check answers its progress line. */

export interface BuildFacts {
  shell: Pick<Shell, "facts" | "paths" | "menuItems">;
  env: Readonly<Record<string, string | undefined>>;
  /** Built for release. */
  release: boolean;
  overrides: Overrides;
  endpoints: Endpoints;
  feed: UpdateFeed;
  stats: Pick<Stats, "destination" | "view" | "choose" | "preview" | "flush" | "queued">;
  apple: Pick<Apple, "access" | "check">;
}

/**
 * Entries must be in lower case, because rolesOf lowers each role before creatorsMenu compares it.
 * An entry with capitals would match nothing.
 */
const DEVELOPER_ROLES = ["reload", "forcereload", "toggledevtools"];
const POSTHOG_EU = "https://eu.i.posthog.com/batch/";
const VERSION_MS = 10_000;

/** Whether the application's own code runs in a shell that was not packaged with it. */
const underStockShell = ({ env }: Pick<BuildFacts, "env">): boolean => env.MIVO_SMOKE_STOCK === "1";

/**
 * The shell must be packaged exactly when no stock shell was announced, so equal values are the
 * mismatch. With MIVO_SMOKE_STOCK at "1" and a packaged shell both are true, and the message says
 * that a packaged application was reported but a stock shell announced.
 */
export function builtForRelease({ shell, env, release }: BuildFacts): string {
  const isStock = underStockShell({ env });
  const words = (packaged: boolean) => (packaged ? "a packaged application" : "a stock shell");
  if (shell.facts.packaged === isStock) {
    fail(`the shell reports ${words(shell.facts.packaged)}, but ${words(!isStock)} was announced`);
  }
  if (!release) {
    fail("the desk took itself for a development desk: this bundle was not built for release");
  }
  return isStock
    ? "the release archive under the stock shell: still a creator’s desk, by how it was built"
    : "a creator’s desk";
}

/**
 * The paths are compared as plain strings, so another spelling of the same folder fails, and so
 * does a variable that is not set.
 */
export function throwawayProfile({ shell, env }: BuildFacts): string {
  const { userData } = shell.paths;
  if (env.MIVO_USER_DATA !== userData) {
    fail(`the data folder is ${userData}, not the throwaway one`);
  }
  return "throwaway data folder in use";
}

/**
 * Walks the menu to any depth and returns one flat list. An item without a role still passes on
 * the roles of its submenu, so a role nested under a plain heading is found too.
 */
const rolesOf = (items: readonly MenuItem[]): string[] =>
  items.flatMap((item) => {
    if (item.type === "separator") return [];
    const below = rolesOf(item.submenu ?? []);
    return item.role ? [item.role.toLowerCase(), ...below] : below;
  });

export function creatorsMenu({ shell }: BuildFacts): string {
  const roles = rolesOf(shell.menuItems());
  const offending = roles.filter((role) => DEVELOPER_ROLES.includes(role));
  if (offending.length > 0) fail(`the packaged menu offers ${offending.join(", ")}`);
  // Asking for a role that must be there also catches an empty menu, which would pass the search
  // for developer roles.
  if (!roles.includes("zoomin")) fail(`the packaged menu has no zoom (${roles.join(", ")})`);
  return "the menu has zoom, and no Reload or developer tools";
}

/* Development knobs */

/** A knob that is not set shows nothing. */
function ignores({ env, overrides }: BuildFacts, knob: string, member: keyof Overrides): void {
  const value = env[knob];
  if (!value) {
    fail(`${knob} is not set, so the smoke cannot show that a packaged desk ignores it`);
  }
  // Looks for the key and not its value: a member that is present but undefined counts as
  // honoured.
  if (member in overrides) fail(`the packaged desk honoured ${knob} (${value})`);
}

export function hostedProviders(build: BuildFacts): string {
  ignores(build, "MIVO_MOCK_PROVIDERS", "mockProviders");
  // Compared as JSON text, so the order of the keys counts as well as the addresses.
  const endpoints = JSON.stringify(build.endpoints);
  if (endpoints !== JSON.stringify(HOSTED)) {
    fail(`the packaged desk reaches the providers at ${endpoints}`);
  }
  if (globalThis.mivoRefused) fail("the mock network guard is on in a packaged desk");
  return "mock providers ignored: the providers’ own APIs";
}

/**
 * What isGivenOut says of the shell decides which feed is right: the production address for a
 * build that is given out, a local source without an address for any other.
 */
export function releaseFeed({ shell, env, feed }: BuildFacts): string {
  const expected = isGivenOut(shell)
    ? { source: "production", url: FEED_URL }
    : { source: "local", url: null };
  if (feed.source !== expected.source || feed.url !== expected.url) {
    fail(`the update feed is ${JSON.stringify(feed)}, not ${JSON.stringify(expected)}`);
  }
  // Without a knob in the environment there would be nothing to ignore, so this comes before the
  // look at feed.ignored.
  if (!env[FEED_KNOB]) fail(`${FEED_KNOB} is not set: the build’s self-test script sets it`);
  if (!feed.ignored) fail(`${FEED_KNOB} was not reported as ignored`);
  if (feed.source === "local") {
    return `update feed: none — a packaged build that is not a release never checks; ${FEED_KNOB} ignored`;
  }
  const address = feedConfigured(feed) ? feed.url : "not configured yet";
  return `update feed: the production one (${address}); ${FEED_KNOB} ignored`;
}

/**
 * Returns no progress line; it passes by not failing.
 */
export function clockAndCommits(build: BuildFacts): void {
  ignores(build, "MIVO_NOW", "now");
  ignores(build, "MIVO_COMMIT_FAULT", "commitFault");
}

export async function countsDestination(build: BuildFacts): Promise<string> {
  ignores(build, "MIVO_STATS_SINK", "statsSink");
  const { stats } = build;
  // The key decides what is checked. A blank one leads to countsStayHere, which tries each way a
  // count could leave; any other key requires the destination to be exactly the expected address.
  if (STATS.key.trim() === "") {
    await countsStayHere(stats);
    return "counts: none can be sent — the shipped project key is empty; nothing asked, a yes refused; MIVO_STATS_SINK ignored";
  }
  const url = stats.destination?.url;
  if (url !== POSTHOG_EU) fail(`the counts go to ${url ?? "nowhere"}, not PostHog’s EU project`);
  return "counts: PostHog’s EU project only; MIVO_STATS_SINK ignored";
}

/**
 * The yes is tried before the preview, the flush and the queue are looked at, so one that took
 * hold in spite of the refusal could still show there. The flush must both send nothing and name
 * the missing destination as its reason.
 */
async function countsStayHere(stats: BuildFacts["stats"]): Promise<void> {
  const { destination } = stats;
  if (destination) fail(`with the shipped empty key, the counts would go to ${destination.url}`);
  const view = stats.view();
  if (view.ready || view.ask || view.on) {
    fail(`with the shipped empty key, the counts read ${JSON.stringify(view)}`);
  }
  if (!refusesYes(stats)) fail("a yes to the counts was taken with nowhere to send them");
  if (stats.preview()) fail("a message was built with nowhere to send it");
  const flushed = await stats.flush();
  if (flushed.sent !== 0 || flushed.why !== "no_destination") {
    fail(`a flush with the shipped empty key answered ${JSON.stringify(flushed)}`);
  }
  if (stats.queued() > 0) fail("a message was queued with nowhere to send it");
}

/**
 * Only the error "stats_not_ready" counts as a refusal; any other error answers false, just as an
 * accepted yes does. The method is called apart from its object, so it must not rely on this.
 */
function refusesYes({ choose }: BuildFacts["stats"]): boolean {
  try {
    choose({ on: true, mode: "auto", source: "connections" });
    return false;
  } catch (error) {
    return error instanceof Error && error.message === "stats_not_ready";
  }
}

/* What ships beside the desk */

export function sampleShows({ shell, env }: BuildFacts): string {
  const bundle = sampleBundle({ packaged: shell.facts.packaged, ...shell.paths });
  // A missing bundle is passed over unless MIVO_SMOKE_SAMPLES is "required"; then the check goes
  // on and sampleProblems is run on that path all the same.
  if (!existsSync(bundle) && env.MIVO_SMOKE_SAMPLES !== "required") {
    return "no sample shows in this build (not a release)";
  }
  const problems = sampleProblems(bundle);
  if (problems.length > 0) {
    const advice = "make them with `npm run samples` on the machine that builds them";
    fail(`the sample shows: ${problems.join("; ")} — ${advice}`);
  }
  const ids = readManifest(bundle).map(({ id }) => id);
  return `the sample shows open as the desk reads them (${ids.join(", ")})`;
}

export async function appleHelper({ apple }: BuildFacts): Promise<string> {
  if (apple.access() === null) return "no Apple Intelligence helper in this build";
  const { models } = await apple.check();
  const words = Object.entries(models).map(([id, model]) => {
    if (model.available) return `${id} available`;
    // These two reasons count against the helper itself. Any other reason is a proper answer, so a
    // model that is not available still passes and its reason goes into the line.
    if (model.reason === "helperFailed" || model.reason === "noHelper") {
      fail(`the Apple Intelligence helper answered ${JSON.stringify(models)}`);
    }
    return `${id} ${model.reason}`;
  });
  return `Apple Intelligence helper answers from the package (${words.join(", ")})`;
}

export async function cutHelper({ shell, env }: BuildFacts): Promise<string> {
  if (underStockShell({ env })) return "the cut helper is checked in the packaged application";
  // Packaged is fixed to true because the stock shell has already returned above.
  const helper = programPath("mivo-cut", { packaged: true, ...shell.paths });
  if (!existsSync(helper)) fail("the package has no mivo-cut helper");
  // A helper that exits with an error or runs past ten seconds rejects here, so that failure does
  // not go through fail.
  const { stdout } = await promisify(execFile)(helper, ["--version"], { timeout: VERSION_MS });
  const answer = stdout.trim();
  // The dot belongs to the test: "mivo-cut 1.4" passes, while "mivo-cut 10.0" and "mivo-cut 2.0"
  // do not.
  if (!answer.startsWith("mivo-cut 1.")) fail(`the cut helper answered ${answer}`);
  return `the cut helper answers from the package (${answer})`;
}

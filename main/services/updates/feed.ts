import { accessSync, constants, existsSync } from "node:fs";
import { dirname, join, sep } from "node:path";
import type { UpdateMode } from "../../../shared/updates.ts";
import { FEED_URL, isKnown } from "../../maker.ts";
import type { Shell } from "../../shell/types.ts";

/** Where new versions come from, and whether they can be installed where the application lies. */

/** What the maker gives out has it among its resources. */
export const isGivenOut = ({ paths }: Pick<Shell, "paths">): boolean =>
  existsSync(join(paths.resourcesPath, "app-update.yml"));

/** Nothing follows a feed that is named here. */
export const FEED_KNOB = "MIVO_UPDATE_FEED";

export interface UpdateFeed {
  /** A development build has none, and neither has a build that is no release. */
  source: "none" | "local" | "production";
  url: string | null;
  /** The environment names another one. */
  ignored: boolean;
}

export interface FeedFacts {
  env: Readonly<Record<string, string | undefined>>;
  /** Built for release. */
  release: boolean;
  shell: Pick<Shell, "facts" | "paths">;
}

export function updateFeed({ env, release, shell }: FeedFacts): UpdateFeed {
  const ignored = Boolean(env[FEED_KNOB]);
  if (!release) return { source: "none", url: null, ignored };
  return shell.facts.packaged && isGivenOut(shell)
    ? { source: "production", url: FEED_URL, ignored }
    : { source: "local", url: null, ignored };
}

export const feedConfigured = ({ url }: UpdateFeed): boolean => url !== null && isKnown(url);

export function updateMode(feed: UpdateFeed, misplaced: boolean): UpdateMode {
  if (feed.source === "none") return "development";
  if (feed.source === "local") return "local";
  if (!feedConfigured(feed)) return "no-feed";
  return misplaced ? "misplaced" : "on";
}

type MayWrite = (folder: string) => boolean;

const mayWriteIn: MayWrite = (folder) => {
  try {
    accessSync(folder, constants.W_OK);
    return true;
  } catch {
    return false;
  }
};

/** The system runs a download from a folder that only looks like the one where it lies. */
const cannotUpdateHere = (bundle: string, mayWrite: MayWrite): boolean =>
  bundle.split(sep).includes("AppTranslocation") || !mayWrite(dirname(bundle));

export function isMisplaced(
  { facts, paths }: Pick<Shell, "facts" | "paths">,
  feed: UpdateFeed,
  mayWrite = mayWriteIn,
): boolean {
  const bundle = join(paths.executable, "../../..");
  return (
    facts.packaged &&
    facts.platform === "darwin" &&
    feed.source === "production" &&
    cannotUpdateHere(bundle, mayWrite)
  );
}

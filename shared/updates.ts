/** What the updater tells of itself. */

export type UpdateRing = "latest" | "beta";

/** Whether the updater works, or why it doesn't. */
export type UpdateMode = "development" | "local" | "no-feed" | "misplaced" | "on";

export interface UpdateState {
  /** The version that runs. */
  current: string;
  ring: UpdateRing;
  mode: UpdateMode;
  /** Whether it looks for new versions by itself. */
  auto: boolean;
  outcome: "idle" | "checking" | "downloading" | "up-to-date" | "error";
  /** A newer version on its way. */
  available: string | null;
  /** A version that is ready to install. */
  downloaded: string | null;
  /** When the feed last answered. */
  checkedAt: string | null;
  installing: boolean;
  error: string | null;
}

export type UpdateRefusal = "nothing-ready" | "jobs-running" | "development";

export type InstallAnswer = { ok: true } | { ok: false; reason: UpdateRefusal };

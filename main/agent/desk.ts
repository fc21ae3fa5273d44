import type { EventChannel } from "../../shared/bridge.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { ProjectFile } from "../../shared/records.ts";
import type { AgentTask } from "../../shared/task.ts";
import type { CrewLibrary } from "../crews/library.ts";
import type { CutRenderer } from "../cut/client.ts";
import type { AppSettings } from "../desk/settings.ts";
import type { CatalogCache } from "../providers/catalog.ts";
import type { Connections } from "../providers/connections.ts";
import type { Endpoints } from "../providers/hosts.ts";
import type { Vault } from "../providers/vault.ts";
import type { Jobs } from "../runner/jobs.ts";
import type { Mac } from "../runner/notices.ts";
import type { PrepaidLedger } from "../runner/purses.ts";
import type { Runner } from "../runner/runner.ts";
import type { Applier } from "../store/applier.ts";
import type { FolderLocks } from "../store/locks.ts";
import type { ProjectStore } from "../store/store.ts";
import type { Rescue } from "./answersWaiting.ts";

/** The desk as the writer sees it. */
export interface Desk {
  /** Of the open folder. */
  store(): ProjectStore | undefined;
  catalog(): CatalogCache;
  settings(): AppSettings;

  connections: Connections;
  vault: Vault;
  runner: Runner;
  jobs: Jobs;
  locks: FolderLocks;
  applier: Applier;
  crews: CrewLibrary;
  prepaidTakes: PrepaidLedger;
  mac: Mac;
  rescue: Rescue;
  cut: CutRenderer;
  endpoints: Endpoints;

  /** Whether a run may start in the open folder: the code of the refusal, or null. */
  judge(
    task: AgentTask,
    modelKey: string | undefined,
    usd: number | null | undefined,
  ): string | null;
  /** Whether the creator chose how a folder without a budget spends. */
  spendingAnswered(file: ProjectFile): boolean;
  /** Sends the window the open folder as it reads now. */
  pushState(): ProjectView | null;
  send<Payload>(channel: EventChannel<Payload>, payload: Payload): void;
  /** Makes the poster of a folder's picture or video, where it has none yet. Null for a sound. */
  posterOf(root: string, path: string): Promise<string | null>;

  version: string;
  /** Where files lie that are needed only on the way. */
  temp: string;
  /** In milliseconds. */
  now(): number;
  /** Whether this is the self-test. */
  smoke: boolean;
}

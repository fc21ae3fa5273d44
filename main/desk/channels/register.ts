/*
 * Joins every group of channels to the parts of the desk that answer them. One `calls` object
 * serves all groups, each of which takes the fields it needs. Calls that spend money are
 * registered through `handlePaid`, which is built around the same `handle`. The page starts from
 * one synchronous snapshot, and its later request for the app's facts also tells the desk that the
 * page works.
 */
import { type AppInfo, type BootSnapshot, CHANNELS, SYNC } from "../../../shared/bridge.ts";
import type { Desk } from "../../agent/desk.ts";
import type { Writer } from "../../agent/writer.ts";
import { registerShowHandlers } from "../../handlers/register.ts";
import type { Stats } from "../../services/counts/service.ts";
import type { Feedback } from "../../services/feedback/feedback.ts";
import type { Updates } from "../../services/updates/updater.ts";
import type { Shell } from "../../shell/types.ts";
import { mainLanguage } from "../../strings/lookup.ts";
import { createBatch } from "../batch.ts";
import type { Folders } from "../folders/opening.ts";
import type { Handle } from "../gate/gate.ts";
import { createHandlePaid } from "../gate/paid.ts";
import { createExportKept } from "../keptTakes.ts";
import { createKeptWords } from "../keptWords.ts";
import type { Overrides } from "../overrides.ts";
import { type ShowCalls, showDeps } from "../showDeps.ts";
import { type AccountCalls, answerAccounts } from "./accounts.ts";
import { answerCounts } from "./counts.ts";
import { answerFeedback } from "./feedback.ts";
import { answerFolders, type FolderCalls } from "./folders.ts";
import { answerPreferences, type PreferenceCalls } from "./preferences.ts";
import { answerUpdates } from "./updates.ts";

/** Everything that the window may ask of the desk. */

export interface Calls extends FolderCalls, AccountCalls, PreferenceCalls, ShowCalls {
  /**
   * The groups ask for narrow picks of these fields. Naming the full types here lets one object
   * satisfy them all.
   */
  shell: Shell;
  desk: Desk;
  folders: Folders;
  writer: Writer;
  overrides: Overrides;
  updates: Updates;
  feedback: Feedback;
  stats: Stats;
  /** Told as soon as the window's page works. */
  pageCame(): void;
}

export function registerChannels(handle: Handle, calls: Calls): void {
  const { shell, desk, folder, settings, overrides } = calls;
  // Built before the show handlers and the batch, which both register through it.
  const handlePaid = createHandlePaid(handle, calls.updates);
  const words = createKeptWords(shell.paths.userData);

  function appInfo(): AppInfo {
    // Read anew at each call, so a preference saved since then is in the answer. The saved wish
    // goes out as `languagePreference`, apart from the language the desk speaks now.
    const { language: languagePreference, hideAccount, previews } = settings.read();
    return {
      version: desk.version,
      name: "Mivo",
      platform: shell.facts.platform,
      language: mainLanguage(),
      languagePreference,
      hideAccount,
      previews,
      vaultAvailable: desk.vault.available(),
      dataDir: shell.paths.userData,
      home: shell.paths.home,
      mode: desk.smoke ? "smoke" : "packaged",
      ...(overrides.mockProviders !== undefined && { standIn: true }),
      ...(overrides.testCrewUpdate && { testCrewUpdate: true }),
    };
  }

  /** A folder that went since it was opened must not keep the window from starting. */
  function openNow(): Pick<BootSnapshot, "project" | "undos"> {
    const store = folder.store();
    try {
      // Both the view and the undos have to succeed. When either throws, the snapshot has no
      // project at all and not one half filled.
      if (store) return { project: folder.view(), undos: desk.applier.rewriteUndos(store) };
    } catch (error) {
      console.error("The open folder can't be read:", error);
    }
    // Reached in two cases: no folder is open, or reading the open one failed.
    return { project: null, undos: [] };
  }

  registerShowHandlers(handle, handlePaid, showDeps(calls));
  handle(CHANNELS.appInfo, () => {
    // Tied to this call and not to the boot snapshot, which also carries `appInfo()` but doesn't
    // report the page as working.
    calls.pageCame();
    return appInfo();
  });
  // The function runs at each request, so a page that loads again gets the current folder,
  // providers and catalog.
  shell.answerSync(
    SYNC.boot,
    (): BootSnapshot => ({
      language: mainLanguage(),
      ...openNow(),
      providers: desk.connections.list(),
      info: appInfo(),
      catalog: desk.catalog().get(),
      words: words.read(),
    }),
  );
  handle(CHANNELS.keepWords, words.keep);
  answerFolders(handle, calls);
  handle(CHANNELS.exportWork, createExportKept(calls));
  answerAccounts(handle, calls);
  answerPreferences(handle, calls);
  answerUpdates(handle, calls.updates);
  answerFeedback(handle, calls.feedback);
  answerCounts(handle, calls.stats);
  // A press for several takes goes through `handlePaid` as one call; the batch decides on all of
  // them before it sends the first.
  handlePaid(CHANNELS.generateMany, createBatch(calls));
}

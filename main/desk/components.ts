/*
 * Builds the parts of the desk in one pass and returns them with the `desk` object that the rest
 * of the program works with. Parts that need each other are tied by functions that look up the
 * other part when called, not when built. The folder, the runner, the locks and the jobs form such
 * a ring, and so do the catalog and the call that announces it. Results flow out through `send`,
 * `postNotice` and the callbacks in `deps`, and overrides can replace the clock, the providers and
 * the crew releases.
 */
import { join } from "node:path";
import { EVENTS, type EventChannel } from "../../shared/bridge.ts";
import { DIRECT_PRICES } from "../../shared/catalog/prices.ts";
import { CREW_RELEASES } from "../../shared/crews/crews.ts";
import { withTestReleases } from "../../shared/crews/offers.ts";
import { ownShowCopy } from "../../shared/crews/ownFile.ts";
import type { Take } from "../../shared/records.ts";
import { PREPAID } from "../../shared/takes/purse.ts";
import { createRescue } from "../agent/answersWaiting.ts";
import type { Desk } from "../agent/desk.ts";
import { createCrewLibrary } from "../crews/library.ts";
import { createCutRenderer } from "../cut/client.ts";
import { createTimingReader } from "../cut/timingReader.ts";
import { createHiddenFolders } from "../exports/hiddenFolder.ts";
import { FEEDBACK_URL, STATS } from "../maker.ts";
import { createApple, helperPath } from "../providers/appleIntelligence.ts";
import { createCatalog } from "../providers/catalog.ts";
import { createConnections } from "../providers/connections.ts";
import type { Media } from "../providers/contracts.ts";
import { HOSTED, mockEndpoints } from "../providers/hosts.ts";
import { mediaAdapters } from "../providers/registry.ts";
import { createVault } from "../providers/vault.ts";
import { createJobs } from "../runner/jobs.ts";
import { findModel } from "../runner/models.ts";
import { createMac, createMacWords, type Notice } from "../runner/notices.ts";
import { createPriceHolds } from "../runner/priceHolds.ts";
import { createPrepaidLedger } from "../runner/purses.ts";
import { restartWouldCut } from "../runner/quitSheet.ts";
import { createRunner } from "../runner/runner.ts";
import { destinationOf } from "../services/counts/destination.ts";
import { countedFolders } from "../services/counts/folders.ts";
import { createStats } from "../services/counts/service.ts";
import { createFeedback, type FeedbackDeps } from "../services/feedback/feedback.ts";
import { isMisplaced, updateFeed } from "../services/updates/feed.ts";
import { createUpdates } from "../services/updates/updater.ts";
import type { SecureStorage, Shell } from "../shell/types.ts";
import { sleep } from "../sleep.ts";
import { createApplier } from "../store/applier.ts";
import { bootToken, processAlive } from "../store/lockFile.ts";
import { createFolderLocks } from "../store/locks.ts";
import { asksNewerDesk } from "../store/projectFile.ts";
import { projectFileIn } from "../store/projectFileIn.ts";
import { newId, now } from "../store/recordFiles.ts";
import { refusalWords } from "../store/refusalWords.ts";
import { amountText, spentText } from "../strings/amounts.ts";
import { mainLanguage, tm } from "../strings/lookup.ts";
import { createGate, type GateFacts, judge } from "./gate/gate.ts";
import { RUN_AGENT, ruleOf } from "./gate/rules.ts";
import { createOpenFolder } from "./openFolder.ts";
import type { Overrides } from "./overrides.ts";
import { workOf } from "./quit.ts";
import { createSessions } from "./sessionAnswers.ts";
import { createSettings } from "./settings.ts";

/** What the desk consists of, each part built once and handed what it rests on. */

export interface ComponentDeps {
  /**
   * `keyof SecureStorage` adds the shell's encryption calls, which the vault is given along with
   * the shell.
   */
  shell: Pick<Shell, "facts" | "paths" | "handle" | "updater" | "quit" | keyof SecureStorage>;
  overrides: Overrides;
  /** A release build. */
  release: boolean;
  /** The self-test. */
  smoke: boolean;
  /** Tells the window, where there is one. */
  send<Payload>(channel: EventChannel<Payload>, payload: Payload): void;
  /** Whether the creator looks at the window. */
  inFront(): boolean;
  /**
   * Called through `mac`, which also gets `inFront` and so knows whether the creator is looking.
   */
  postNotice(notice: Notice): void;
  /** Told what a look for answers to the creator's notes brought. */
  feedbackRound: FeedbackDeps["told"];
  /** The name of a folder's show, also of one that is not open. */
  channelOf(folder: string): string;
  /** Told every take record that is written, or that should have been. */
  takeNews(take: Take, root: string): void;
  /** The sound of a folder's clip. */
  audioOf?: (root: string, path: string) => Promise<Media>;
  posterOf: Desk["posterOf"];
}

export type Components = ReturnType<typeof createComponents>;

/**
 * Several callbacks below name constants that are declared further down. That works as long as no
 * part calls them while it is being built: a call before the declaration has run throws a
 * ReferenceError. Keep this in mind when moving a part or making its constructor do more.
 */
export function createComponents(deps: ComponentDeps) {
  const { shell, overrides, release, smoke, send, inFront, postNotice, channelOf } = deps;
  const profile = shell.paths.userData;
  const { version } = shell.facts;
  // A fixed time from the overrides stands still for the whole run, and `??` lets 0 count as one.
  // The stats and the desk use this clock; the runner and the locks are given the real `Date.now`.
  const clock = () => overrides.now ?? Date.now();
  // One choice for all: the connections, the catalog, the runner and the desk share these
  // endpoints, so a mock origin redirects them together.
  const endpoints = overrides.mockProviders ? mockEndpoints(overrides.mockProviders) : HOSTED;
  const settings = createSettings(profile);
  const newer = (root: string) => asksNewerDesk(root, version);

  const vault = createVault(profile, shell);
  const apple = createApple(
    helperPath({ packaged: shell.facts.packaged, ...shell.paths }),
    shell.facts,
  );
  const connections = createConnections({ vault, apple, endpoints });
  const sessions = createSessions(profile);
  const rescue = createRescue(profile);
  // The second callback joins two sources of take ids: what the runner lists as without room and
  // what the rescue holds for this folder. `runner` is declared later and is looked up when the
  // callback runs.
  const folder = createOpenFolder(
    (view) => send(EVENTS.onProject, view),
    (store) => [...runner.withoutRoom(store), ...rescue.forFolder(store.root).map(({ id }) => id)],
    () => runner.fetchedAgain(),
  );
  // Both arguments are functions, so the path and the list of priced keys are worked out when
  // asked for.
  const priceHolds = createPriceHolds(
    () => join(profile, "broken-prices.json"),
    () => Object.keys(DIRECT_PRICES),
  );
  // The preview setting and the price holds are read through functions, so a change to either
  // counts without building the catalog again.
  const catalog = createCatalog(
    profile,
    endpoints,
    () => tellCatalog(),
    () => settings.read().previews,
    () => priceHolds.keys(),
  );
  // Declared after the catalog because it reads from it; the catalog in turn reaches it through an
  // arrow function.
  const tellCatalog = () => send(EVENTS.onCatalog, catalog.get());
  const mac = createMac(
    { focused: inFront, post: postNotice },
    createMacWords({ tm, catalog: () => catalog.get(), channelOf, spentText, amountText }),
  );
  const releases = overrides.testCrewUpdate ? withTestReleases(CREW_RELEASES) : CREW_RELEASES;
  const crews = createCrewLibrary({ dir: join(profile, "crews"), now });

  const applier = createApplier({
    store: folder.store,
    revs: folder.revs,
    clock: folder.clock,
    // Tells whether this desk may write to a folder. Three things must hold: it isn't the open
    // folder in read-only access, the lock is ours, and the folder doesn't ask for a newer desk. A
    // folder that isn't open passes the first test and still needs the other two.
    writer(root) {
      const isReadHere = folder.store()?.root === root && folder.access().readOnly;
      return !isReadHere && locks.ours(root) && !newer(root);
    },
    session: (root) => locks.session(root),
    writing: (root) => jobs.writingIn(root),
    now,
    newId,
    words: (refusal) => refusalWords(refusal, tm),
    releases,
    catalog: () => catalog.get(),
    // A crew that the library doesn't have comes back as the missing value itself; one that is
    // found is turned into a show's own copy first.
    ownCrew(id, format) {
      const file = crews.get(id, format);
      return file && ownShowCopy(file);
    },
    ...(overrides.commitFault !== undefined && { afterWrite: endAfter(overrides.commitFault) }),
  });
  // The process id, the boot token and the test for a living process go in together, as an id
  // alone may be used again after a restart.
  const locks = createFolderLocks({
    userData: profile,
    version,
    pid: process.pid,
    now: Date.now,
    alive: processAlive,
    boot: bootToken(shell.facts.bootSession),
  });
  const runner = createRunner({
    store: folder.store,
    vault,
    catalog: () => catalog.get(),
    adapters: mediaAdapters(),
    endpoints,
    newer,
    changed: folder.changed,
    // The hold has to be added before the catalog is sent, since the catalog reads
    // `priceHolds.keys()`. In the other order the window would get a catalog made without this
    // hold.
    priceBroken(key, billedUsd, priceUsd) {
      priceHolds.add(key, billedUsd, priceUsd);
      tellCatalog();
    },
    emit: deps.takeNews,
    ...(deps.audioOf && { audioOf: deps.audioOf }),
    now: Date.now,
    sleep,
  });
  const jobs = createJobs({ runner, locks });
  // Worked out at each call from the open folder, the jobs and the rescue, so the updater and the
  // caller of this function judge by the work of that moment.
  const workNow = () => workOf(folder, jobs, rescue);
  const prepaidTakes = createPrepaidLedger(PREPAID);
  const cut = createCutRenderer(shell);

  const feed = updateFeed({ env: process.env, release, shell });
  const misplaced = isMisplaced(shell, feed);
  const updates = createUpdates({
    version,
    userData: profile,
    feed,
    misplaced,
    packaged: shell.facts.packaged,
    inert: smoke,
    updater: shell.updater,
    // Asked anew each time, so takes that began after the updater was built are counted too.
    jobsRunning: () => restartWouldCut(workNow()),
    publish: (state) => send(EVENTS.onUpdate, state),
    quit: shell.quit,
    ...(!release && { note: console.log }),
  });

  const stats = createStats({
    dir: join(profile, "stats"),
    clock,
    clockFixed: overrides.now !== undefined,
    destination: destinationOf(STATS, overrides),
    app: {
      version,
      macos: shell.facts.systemVersion,
      cpu: shell.facts.processor,
      memoryBytes: shell.facts.memoryBytes,
    },
    language: mainLanguage,
    // The keys of all four kinds go into one set, so a key listed under two kinds appears once.
    models() {
      const { image, video, voice, music } = catalog.get();
      return new Set([image, video, voice, music].flat().map(({ key }) => key));
    },
    // Reads the recent folders at the time of asking, so one opened since the start is counted as
    // well.
    facts: () => countedFolders(settings.read().recent, shell.paths.home, vault),
    publish: (view) => send(EVENTS.onStats, view),
  });

  // With mock providers the notes go to a path on the same mock origin, so a test run sends none
  // to the real address.
  const feedback = createFeedback({
    dir: profile,
    base: overrides.mockProviders ? `${overrides.mockProviders}/feedback` : FEEDBACK_URL,
    version,
    language: mainLanguage,
    mac: {
      macos: shell.facts.systemVersion,
      chip: shell.facts.arch === "arm64" ? "arm64" : "x64",
    },
    told: deps.feedbackRound,
  });

  // Shared by the gate and by `desk.judge`, so a call from the window and an agent's run are
  // judged by the same facts. The members are functions where the answer can change while the desk
  // runs.
  const gateFacts: GateFacts = {
    folder: folder.access,
    context: {
      // No open folder counts as no show. With one open, the project file is asked for at each
      // call, and an error from it goes on to the gate.
      show() {
        const store = folder.store();
        return store !== undefined && projectFileIn(store.root).show !== undefined;
      },
      // Gives undefined for a key that the catalog doesn't have.
      modelKind: (key) => findModel(catalog.get(), key)?.kind,
    },
    packaged: release,
  };
  const gate = createGate(gateFacts, ruleOf, (channel, answer) => shell.handle(channel, answer));

  const desk: Desk = {
    store: folder.store,
    // Hands out the catalog itself, where the applier and the runner get its current content from
    // a function of the same name. Users of the desk therefore write `catalog().get()`.
    catalog: () => catalog,
    settings: settings.read,
    connections,
    vault,
    runner,
    jobs,
    locks,
    applier,
    crews,
    prepaidTakes,
    mac,
    rescue,
    cut,
    endpoints,
    // The rule and the facts are fixed here; the caller passes just the arguments of the run.
    judge: (...run) => judge(RUN_AGENT, run, gateFacts),
    spendingAnswered: sessions.spendingAnswered,
    pushState: folder.push,
    send,
    posterOf: deps.posterOf,
    version,
    temp: shell.paths.temp,
    now: clock,
    smoke,
  };

  return {
    desk,
    folder,
    settings,
    gate,
    apple,
    releases,
    priceHolds,
    timing: createTimingReader(),
    inHiddenFolder: createHiddenFolders(profile),
    tellCatalog,
    workNow,
    feed,
    misplaced,
    updates,
    feedback,
    stats,
  };
}

/** Ends the process in the middle of a change, once it has written so many records. */
function endAfter(records: number): () => void {
  // The count lives as long as the returned function, so it adds up over all changes of the run.
  // With `records` 2 the first write leaves it at 1 and the second ends the process; 0 and 1 both
  // end it at the first write.
  let written = 0;
  return () => {
    written += 1;
    if (written >= records) process.exit(1);
  };
}

/** The desk on its shell: its parts joined, and what happens at its start. */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { EVENTS } from "../shared/bridge.ts";
import { DEFAULT_TEXT_MODEL, FEATURED_TEXT } from "../shared/catalog/entries.ts";
import { MEDIA_SCHEME } from "../shared/mediaAddress.ts";
import { createWriter } from "./agent/writer.ts";
import { registerChannels } from "./desk/channels/register.ts";
import { createComponents } from "./desk/components.ts";
import { createAsking } from "./desk/folders/asking.ts";
import { createMenuOpening } from "./desk/folders/menuOpening.ts";
import { channelOf, listed } from "./desk/folders/names.ts";
import { createFolders } from "./desk/folders/opening.ts";
import { createPlaces } from "./desk/folders/places.ts";
import { createStartMark } from "./desk/folders/startMark.ts";
import { serveMedia } from "./desk/media.ts";
import { createMenu } from "./desk/menu.ts";
import { offerMove } from "./desk/moveOffer.ts";
import { createNotices } from "./desk/notices.ts";
import type { Overrides } from "./desk/overrides.ts";
import { createPickers } from "./desk/pickers.ts";
import { createPosters, servePoster, thumbnailBy } from "./desk/posters.ts";
import { createQuit } from "./desk/quit.ts";
import { serveSampleMedia } from "./desk/sampleMedia.ts";
import { createSender } from "./desk/sender.ts";
import { giveFirstKey, guardNetwork } from "./desk/standIn.ts";
import { createDeskWindow } from "./desk/window.ts";
import { originOf } from "./providers/addresses.ts";
import { runSmoke } from "./services/selfTest/run.ts";
import { macLocale } from "./shell/locale.ts";
import type { Shell } from "./shell/types.ts";
import { BEAT_MS } from "./store/lockFile.ts";
import { sampleBundle } from "./store/samples.ts";
import { applyLanguage } from "./strings/lookup.ts";

/** Set by the build. */
declare const RELEASE_BUILD: boolean;

export interface Launch {
  readonly shell: Shell;
  readonly overrides: Overrides;
  /** The folder of what the build made. */
  readonly built: string;
  /** Whether the desk runs for its self-test. */
  readonly smoke: boolean;
  /** Whether services stand in for the providers'. */
  readonly standIn: boolean;
  /** Whether the profile is the creator's own. */
  readonly isOwnProfile: boolean;
}

/**
 * The parts are built first, and the shell's events are joined to them after that. Windows and the
 * menu wait for `startWhenReady`, because the shell allows them only once it is ready.
 */
export function startDesk(launch: Launch): void {
  const { shell, overrides, built, smoke, standIn, isOwnProfile } = launch;
  const { facts, paths } = shell;
  const sender = createSender();

  const posters = createPosters(join(paths.userData, "posters"), thumbnailBy(shell));
  const components = createComponents({
    shell,
    overrides,
    release: RELEASE_BUILD,
    smoke,
    send: sender.send,
    // `window`, `settings`, `writer` and `notices` get their values only further down. The arrow
    // functions put off the read until they are called; a call from within `createComponents`
    // would throw a ReferenceError.
    inFront: () => window.inFront(),
    postNotice: (notice) => notices.postNotification(notice),
    feedbackRound: (round, state) => notices.feedbackRound(round, state),
    channelOf: (root) => channelOf(root, settings.read().recent),
    takeNews: (take, root) => writer.emit(take, root),
    audioOf: (root, path) => writer.audioOf(root, path),
    posterOf: posters.posterOf,
  });
  const { desk, folder, settings, workNow, updates, feedback, stats } = components;
  const writer = createWriter(desk);
  const places = createPlaces(paths, standIn);
  const folders = createFolders({
    folder,
    desk,
    settings,
    places,
    writer,
    changed: () => buildMenu(),
  });
  const window = createDeskWindow({
    shell,
    // `npm run dev` serves the page itself, and changes it as its sources are saved.
    page: (!RELEASE_BUILD && process.env.MIVO_PAGE) || join(built, "renderer", "index.html"),
    now: Date.now,
    quitting: () => quit.quitting(),
    askToQuit: (event) => quit.askToQuit(event),
    // Listeners belong to one window and go with it, so they are attached here for the window that
    // was opened, not once at the start.
    opened(win) {
      sender.follow(win);
      win.on("focus", cameBack);
      win.on("blur", writer.wentAway);
    },
  });
  const startMark = createStartMark(paths.userData);
  const openFromMenuOrBridge = createAsking({
    dialogs: shell,
    window: window.current,
    folders,
    places,
  });
  const notices = createNotices({
    shell,
    window,
    // Read at each call, as the open folder changes while the desk runs; undefined when none is
    // open.
    openRoot: () => folder.store()?.root,
    openForNews: folders.openForNews,
    send: sender.send,
    file: overrides.notices,
  });
  const quit = createQuit({ shell, window, workNow, updates });
  const buildMenu = createMenu({
    shell,
    recent: () => listed(settings.read().recent),
    openFrom: createMenuOpening({ dialogs: shell, window, open: openFromMenuOrBridge }),
    command: (command) => window.withWindow(() => sender.send(EVENTS.onMenu, command)),
  });

  // `ready` is told once. If the shell is ready by now, a listener would wait for good, so the
  // start is made directly.
  if (shell.isReady()) void startWhenReady();
  else shell.on("ready", startWhenReady);
  // Before `ready` no window may be opened, and none needs to be: the start opens one itself.
  shell.on("secondInstance", () => {
    if (shell.isReady()) window.withWindow();
  });
  shell.on("beforeQuit", quit.beforeQuit);
  // The windows are closed and the process ends right after this, so these calls have to finish
  // their work at once: nothing here waits for a promise.
  shell.on("willQuit", () => {
    startMark.quit();
    updates.stop();
    feedback.stop();
    stats.stop();
    desk.locks.releaseAll();
    desk.jobs.stopAll();
  });
  // On macOS the application stays without a window, and `activate` opens one again.
  shell.on("windowAllClosed", () => {
    if (facts.platform !== "darwin") shell.quit();
  });

  function cameBack(): void {
    writer.cameBack();
    if (smoke) return;
    folders.cameBack();
    inBackground(renewPrices());
    stats.used();
    void feedback.focus();
  }

  // Nothing is awaited up to the offer to move, so no other event can come between: the media
  // scheme, the channels and the menu are in place before a second launch can open a window.
  async function startWhenReady(): Promise<void> {
    if (overrides.mockProviders) {
      const { mockProviders, statsSink = "" } = overrides;
      guardNetwork(shell, [mockProviders, statsSink].map(originOf));
      giveFirstKey(paths.userData, desk.vault);
    }
    const icon = join(paths.resourcesPath, "icon.png");
    if (facts.platform === "darwin" && existsSync(icon)) shell.setDockIcon(icon);
    applyLanguage(settings.read().language, macLocale(facts));
    const samples = sampleBundle({ packaged: facts.packaged, ...paths });
    // The folder is looked up for each request, so an address is answered from whichever folder is
    // open at that moment. The host of the address picks who answers.
    shell.handleScheme(MEDIA_SCHEME, async (request) => {
      const root = folder.store()?.root ?? null;
      const { host } = new URL(request.url);
      if (host === "sample") return serveSampleMedia(request, samples);
      const answer =
        host === "thumb"
          ? await servePoster(request, root, posters)
          : await serveMedia(request, root);
      // A sample has returned above, so a missing one is never taken for a file that the folder
      // lost.
      if (answer.status === 404) folders.missesFile();
      return answer;
    });
    registerChannels(components.gate.handle, {
      ...components,
      shell,
      folders,
      openFromMenuOrBridge,
      places,
      samples,
      writer,
      pickers: createPickers({ shell, window: window.current }),
      overrides,
      languageChanged: buildMenu,
      pageCame: startMark.pageCame,
    });
    buildMenu();
    // Moved, the application starts again from its new place.
    if (components.misplaced && isOwnProfile && !smoke && (await offerMove(shell))) return;
    if (!smoke) openLast();
    if (window.current()) {
      // A second launch opened it while the move was offered: its page may have loaded by now.
      askServices();
    } else {
      // Its first frame waits for no service.
      const stopWaiting = window.openWindow().on("loaded", () => {
        // `loaded` comes again after every reload; without this the services would be asked each
        // time.
        stopWaiting();
        if (!smoke) askServices();
      });
    }
    updates.start();
    shell.on("resume", updates.wake);
    if (!smoke) {
      feedback.start();
      stats.start();
      shell.on("resume", stats.tick);
      shell.on("resume", () => inBackground(renewPrices()));
    }
    // The timer alone keeps no process alive. It stands still while the machine sleeps, hence the
    // extra beat on `resume`.
    setInterval(folders.heartbeat, BEAT_MS).unref();
    shell.on("resume", folders.heartbeat);
    shell.on("activate", () => {
      const open = window.current();
      if (!open) window.openWindow();
      // The Dock brings back no window of its own accord that was put away into it.
      else if (open.isMinimized()) open.restore();
    });
    if (smoke) {
      const { apple, feed } = components;
      const { endpoints } = desk;
      const { open } = folders;
      const build = { shell, env: process.env, release: RELEASE_BUILD, overrides, endpoints };
      void runSmoke({ ...build, feed, stats, apple, open, window: window.current });
    }
  }

  function openLast(): void {
    const { last } = settings.read();
    if (last === undefined) return;
    // Asked before `leave()`, or this start would find its own mark. When an earlier one is found,
    // the folder is forgotten and the desk starts without it.
    if (startMark.isLeft()) {
      folders.forgetLast();
      return;
    }
    // Left before the folder is opened, so that a process that dies while opening it leaves the
    // mark for the next start to find.
    startMark.leave();
    folders.openForNews(last);
  }

  // Starts its readings side by side, none waiting for another. The balance is read only when the
  // vault holds a key for `openrouter`.
  function askServices(): void {
    inBackground(readCatalog());
    if (desk.vault.get("openrouter") !== null) writer.balanceRead();
    inBackground(testConnections());
  }

  /** What fails here is read again when it is asked for. */
  function inBackground(reading: Promise<void>): void {
    // Without a handler, Node.js by default ends the process at a rejected promise.
    reading.catch(() => {});
  }

  async function readCatalog(): Promise<void> {
    const catalog = desk.catalog();
    await catalog.load();
    // The featured ids get their prefix here, so `a/b` is asked for as `openrouter:a/b`; the
    // default model is passed as it stands.
    await catalog.readPrices([
      DEFAULT_TEXT_MODEL,
      ...FEATURED_TEXT.map((id) => `openrouter:${id}`),
    ]);
  }

  /** A desk may stay open for weeks, and what is made is charged at the prices of its day. */
  async function renewPrices(): Promise<void> {
    // Read before `load`, which may replace it. When both times are equal the load brought nothing
    // newer, and nobody is told.
    const before = desk.catalog().get().fetchedAt;
    const { fetchedAt } = await desk.catalog().load();
    if (fetchedAt !== before) components.tellCatalog();
  }

  async function testConnections(): Promise<void> {
    await desk.connections.testAll();
    // Listed only after the tests have ended, so that the page gets their results; when `testAll`
    // rejects, nothing is sent.
    sender.send(EVENTS.onProviders, desk.connections.list());
  }
}

// The commands of package.json. Each makes the clone ready first, so that none needs another before
// it; what needs the packages is therefore imported only after that.
import { createHash } from "node:crypto";
import { once } from "node:events";
import { mkdirSync } from "node:fs";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { Worker } from "node:worker_threads";
import { findElectron, runElectron } from "./electron.mjs";
import {
  checkNode,
  checkOwner,
  hasDisplay,
  installPackages,
  ROOT,
  SetUpProblem,
  setUp,
} from "./setup.mjs";

/** @type {Record<string, () => Promise<void>>} */
const COMMANDS = {
  /** On stand-in services: without an account, a cost or a network. */
  async start() {
    const electron = await makeReady({ anywhere: true });
    await openStandIn();
    await openScreen();
    await openDesk(electron);
  },

  /** On the providers' own services, with the creator's own accounts. */
  async live() {
    await openDesk(await makeReady());
  },

  async dev() {
    const electron = setUpWindow({ anywhere: true });
    const [{ build, windowConfig }, vite] = await Promise.all([
      import("./build.mjs"),
      import("vite"),
    ]);
    await build();
    const server = await vite.createServer({
      ...(await windowConfig()),
      // Not the page of the drawings too, which this server can't build.
      optimizeDeps: { entries: "index.html" },
      server: { host: "127.0.0.1" },
    });
    await server.listen();
    process.env.MIVO_PAGE = server.resolvedUrls?.local[0];
    await openStandIn();
    await openScreen();
    await openDesk(electron);
  },

  /** The stand-in for the providers' services. */
  async mock() {
    installPackages();
    const { buildIfChanged } = await import("./build.mjs");
    await buildIfChanged();
    await import(pathToFileURL(join(ROOT, "dist", "mock", "index.js")).href);
  },

  async build() {
    installPackages();
    const { build } = await import("./build.mjs");
    await build();
  },

  async check() {
    installPackages();
    const { check, report } = await import("./test.mjs");
    report(check());
  },

  async format() {
    installPackages();
    const { format } = await import("./test.mjs");
    format();
  },

  /** All of them, or those that are named. */
  async test() {
    setUp({ anywhere: true });
    const { report, test, testFiles } = await import("./test.mjs");
    const files = process.argv.slice(3);
    report(await (files.length > 0 ? testFiles(files) : test()));
  },

  /** What a `*.gallery.tsx` file draws, as pictures. */
  async pictures() {
    installPackages();
    const { takePictures } = await import("./gallery.mjs");
    await takePictures(...process.argv.slice(3));
  },

  /** The sample shows that ship, drawn, scored and rendered anew. */
  async samples() {
    setUp();
    const { makeSamples } = await import("./samples.mjs");
    await makeSamples();
  },

  /** Each measurement is a program of its own in bench/, with the limits that it keeps. */
  async bench() {
    setUp({ anywhere: true });
    const { bench } = await import("./bench.mjs");
    await bench(process.argv.slice(3));
  },
};

/** @typedef {Pick<import("./setup.mjs").Use, "anywhere">} Where */

async function makeReady(/** @type {Where} */ where = {}) {
  const electron = setUpWindow(where);
  const { buildIfChanged } = await import("./build.mjs");
  await buildIfChanged();
  return electron;
}

/** Answers Electron's program where the window opens in it. */
function setUpWindow(/** @type {Where} */ { anywhere = false } = {}) {
  if (!anywhere && !hasDisplay()) {
    throw new SetUpProblem(
      "Mivo opens a window, and there is no display here: start it from a desktop session.",
    );
  }
  installPackages();
  // Asked before the rest, which names a Chromium itself.
  const electron = findElectron();
  setUp({ anywhere, inElectron: electron !== null });
  return electron;
}

/** The stand-in services, for a caller who names no others. They end with this process. */
async function openStandIn() {
  if (process.env.MIVO_MOCK_PROVIDERS) return;
  const profile = standInProfile();
  if (profile === join(ROOT, "stand-in")) checkOwner(profile);
  const port = portOf(profile);
  const thread = new Worker(join(ROOT, "dist", "mock", "thread.js"), {
    workerData: { port, folder: join(profile, "services") },
  });
  thread.unref();
  await once(thread, "message");
  process.env.MIVO_MOCK_PROVIDERS = `http://127.0.0.1:${port}`;
}

/** Where there is no display, Mivo opens on a virtual one, and says how to see it. */
async function openScreen() {
  if (hasDisplay()) return;
  const { inspectorAddress, openPicturedDisplay } = await import("./display.mjs");
  const profile = standInProfile();
  mkdirSync(profile, { recursive: true });
  const picture = join(profile, "window.png");
  await openPicturedDisplay(picture);
  console.log(
    `There is no display here, so Mivo opens on a virtual screen: ${picture} shows it as it is now.`,
  );
  // Never unasked: whoever reaches that port has the creator's hands.
  const port = process.argv.join(" ").match(/--remote-debugging-port=([1-9]\d*)/)?.[1];
  if (!port) return;
  inspectorAddress(port).then((address) =>
    console.log(`A browser to which port ${port} is forwarded shows and uses it at ${address}`),
  );
}

function standInProfile() {
  const given = process.argv.find((word) => word.startsWith("--user-data-dir="));
  return given ? resolve(given.slice(given.indexOf("=") + 1)) : join(ROOT, "stand-in");
}

/**
 * The same one at each start of a profile: the desk asks about a clip only where it was sent. Systems hand out no
 * ports of this range by themselves.
 */
function portOf(/** @type {string} */ profile) {
  return 20_000 + (createHash("sha256").update(profile).digest().readUInt16BE() % 10_000);
}

/** Chromium is driven from this process: a second one would only start later. */
async function openDesk(/** @type {string | null} */ electron) {
  if (electron) {
    const code = await runElectron(electron, ROOT, ...process.argv.slice(3));
    if (code !== null) process.exit(code);
    setUp();
  }
  await import(pathToFileURL(join(ROOT, "dist", "main", "index.js")).href);
}

try {
  const command = COMMANDS[process.argv[2] ?? "start"];
  if (!command) throw new SetUpProblem(`The commands are ${Object.keys(COMMANDS).join(", ")}.`);
  checkNode(process.versions.node);
  await command();
} catch (error) {
  if (!(error instanceof SetUpProblem)) throw error;
  console.error(error.message);
  process.exitCode = 1;
}

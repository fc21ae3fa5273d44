// The commands of package.json. Each makes the clone ready first, so that none needs another before
// it; what needs the packages is therefore imported only after that.
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { checkNode, hasDisplay, installPackages, ROOT, SetUpProblem, setUp } from "./setup.mjs";

/** @type {Record<string, () => Promise<void>>} */
const COMMANDS = {
  async start() {
    setUpWindow();
    const { buildIfChanged } = await import("./build.mjs");
    await buildIfChanged();
    await openDesk();
  },

  async dev() {
    setUpWindow();
    const [{ build, windowConfig }, vite] = await Promise.all([
      import("./build.mjs"),
      import("vite"),
    ]);
    await build();
    const server = await vite.createServer({
      ...(await windowConfig()),
      server: { host: "127.0.0.1" },
    });
    await server.listen();
    process.env.MIVO_PAGE = server.resolvedUrls?.local[0];
    await openDesk();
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

  async test() {
    setUp({ forTests: true });
    const { report, test } = await import("./test.mjs");
    report(await test());
  },

  /** Each measurement is a program of its own in bench/, with the limits that it keeps. */
  async bench() {
    setUp({ forTests: true });
    const { bench } = await import("./bench.mjs");
    await bench(process.argv.slice(3));
  },
};

function setUpWindow() {
  if (!hasDisplay()) {
    throw new SetUpProblem(
      "Mivo opens a window, and there is no display here: start it from a desktop session.",
    );
  }
  setUp();
}

/** In this process: a second one would only start later. */
async function openDesk() {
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

// Builds what runs into dist/, and the programs that ship beside the desk into resources/bin/.
// Node.js 20 runs no TypeScript, so whatever Node.js runs is bundled too.
import {
  chmodSync,
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { basename, join } from "node:path";
import { checkOwner, ROOT } from "./setup.mjs";

const DIST = join(ROOT, "dist");
const BIN = join(ROOT, "resources", "bin");
const SOURCES = ["shared", "main", "bridge", "renderer", "helpers", "mock", "scripts"];

/** Builds only when a source changed since the last build. */
export async function buildIfChanged() {
  const built = join(DIST, "sources");
  if (!existsSync(built) || readFileSync(built, "utf8") !== sources()) await build();
}

/** Every source file with its size and time: cheap enough to look at on each start. */
function sources() {
  return SOURCES.flatMap(filesIn)
    .concat("package-lock.json")
    .filter((file) => !/\.(test|fixture|gallery)\.tsx?$/.test(file))
    .map((file) => {
      // An editor's passing file may be gone by now.
      const stat = statSync(`${ROOT}/${file}`, { throwIfNoEntry: false });
      return `${file} ${stat?.size} ${stat?.mtimeMs}\n`;
    })
    .join("");
}

/** @returns {string[]} */
function filesIn(/** @type {string} */ folder) {
  return readdirSync(`${ROOT}/${folder}`, { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`;
    return entry.isDirectory() ? filesIn(path) : path;
  });
}

export async function build() {
  checkOwner(DIST, BIN);
  const vite = await import("vite");
  const built = sources();
  // Built aside, then moved in whole: a build that fails or is stopped leaves the last one alone.
  const next = mkdtempSync(join(ROOT, "dist-"));
  const { NODE_ENV } = process.env;
  // A test runner says "test" here, and packages would give the desk their slow development builds.
  process.env.NODE_ENV = "production";
  try {
    const output = { outDir: join(next, "renderer"), emptyOutDir: false };
    await Promise.all([
      vite.build({ ...(await windowConfig()), build: output }),
      buildBridge(next),
      buildProgram(join(ROOT, "main", "index.ts"), join(next, "main"), "index.js"),
      ...["index", "thread"].map((name) =>
        buildProgram(join(ROOT, "mock", `${name}.ts`), join(next, "mock"), `${name}.js`),
      ),
      // Each folder of helpers/ is a program that ships under the folder's name.
      ...readdirSync(join(ROOT, "helpers")).map((name) => buildHelper(name, join(next, "bin"))),
    ]);
    mkdirSync(BIN, { recursive: true });
    rmSync(join(BIN, "fonts"), { recursive: true, force: true });
    for (const built of readdirSync(join(next, "bin"))) {
      renameSync(join(next, "bin", built), join(BIN, built));
    }
    writeFileSync(join(next, "sources"), built);
    rmSync(DIST, { recursive: true, force: true });
    renameSync(next, DIST);
  } finally {
    if (NODE_ENV === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = NODE_ENV;
    rmSync(next, { recursive: true, force: true });
  }
}

/** One program, also for tests and measurements that need a process of their own. Answers its path. */
export async function buildProgram(
  /** @type {string} */ entry,
  /** @type {string} */ outDir,
  /** @type {string} */ name,
  release = FOR_RELEASE,
) {
  const vite = await import("vite");
  await vite.build(programConfig(entry, outDir, name, release));
  return join(outDir, name);
}

/** A program that ships beside the desk, with the fonts that its fonts.json names beside it. */
export async function buildHelper(/** @type {string} */ name, /** @type {string} */ outDir) {
  const source = join(ROOT, "helpers", name);
  await buildProgram(join(source, "index.ts"), outDir, name);
  chmodSync(join(outDir, name), 0o755);
  const fonts = join(source, "fonts.json");
  if (!existsSync(fonts)) return;
  mkdirSync(join(outDir, "fonts"), { recursive: true });
  /** @type {Record<string, string>} */
  const files = JSON.parse(readFileSync(fonts, "utf8"));
  for (const file of Object.values(files)) {
    copyFileSync(join(ROOT, "node_modules", file), join(outDir, "fonts", basename(file)));
  }
}

const FOR_RELEASE = process.env.MIVO_RELEASE === "1";

const COMMON = /** @satisfies {import("vite").InlineConfig} */ ({
  configFile: false,
  logLevel: "warn",
  define: {
    RELEASE_BUILD: JSON.stringify(FOR_RELEASE),
    // The codec would look for a native part of its own, which a bundle can't hold.
    "process.env.CBOR_NATIVE_ACCELERATION_DISABLED": '"true"',
  },
});

/** The window's page, for the build and for the server that `npm run dev` starts. */
export async function windowConfig() {
  const { default: react } = await import("@vitejs/plugin-react");
  return /** @satisfies {import("vite").InlineConfig} */ ({
    ...COMMON,
    root: join(ROOT, "renderer"),
    base: "./",
    plugins: [react(), { name: "early-fonts", transformIndexHtml: earlyFonts }],
  });
}

/**
 * Has the fonts of the first frame fetched beside the script. No more than these three: Chromium
 * opens six connections to a server, and the page's first question to main needs one.
 */
function earlyFonts(
  /** @type {string} */ _html,
  /** @type {import("vite").IndexHtmlTransformContext} */ { bundle = {} },
) {
  return Object.keys(bundle)
    .filter((file) => /(grotesque|instrument-sans|literata)-latin-wght-normal.*\.woff2$/.test(file))
    .map((file) => ({
      tag: "link",
      injectTo: /** @type {const} */ ("head"),
      attrs: { rel: "preload", as: "font", href: `./${file}`, crossorigin: true },
    }));
}

/** The bridge script, and Electron's preload script, which hands it over to the page as a function. */
async function buildBridge(/** @type {string} */ outDir) {
  const vite = await import("vite");
  await Promise.all([
    vite.build(scriptConfig(outDir, "bridge", "index.ts", "iife")),
    vite.build(scriptConfig(outDir, "preload", "preload.ts", "cjs")),
  ]);
  const textOf = (/** @type {string} */ name) => readFileSync(join(outDir, name), "utf8");
  const preload = `function bridgeScript(mivoHost) {\n${textOf("bridge.js")}}\n${textOf("preload.js")}`;
  writeFileSync(join(outDir, "preload.js"), preload);
}

/** One classic script, since it must have run before the page's first script. */
function scriptConfig(
  /** @type {string} */ outDir,
  /** @type {string} */ name,
  /** @type {string} */ source,
  /** @type {"iife" | "cjs"} */ format,
) {
  return /** @satisfies {import("vite").InlineConfig} */ ({
    ...COMMON,
    build: {
      outDir,
      emptyOutDir: false,
      lib: {
        entry: join(ROOT, "bridge", source),
        formats: [format],
        name,
        fileName: () => `${name}.js`,
      },
      rolldownOptions: { external: "electron" },
    },
  });
}

/** A Node.js program with all its packages inside, so that it starts fast and ships as it is. */
function programConfig(
  /** @type {string} */ entry,
  /** @type {string} */ outDir,
  /** @type {string} */ entryFileNames,
  /** @type {boolean} */ release,
) {
  return /** @satisfies {import("vite").InlineConfig} */ ({
    ...COMMON,
    define: { ...COMMON.define, RELEASE_BUILD: JSON.stringify(release) },
    // Electron has that one built in; in Node.js the package of that name would fetch it.
    ssr: { noExternal: true, external: ["electron"] },
    build: {
      outDir,
      emptyOutDir: false,
      ssr: entry,
      target: "node20",
      // The times of single plugins are no news to whoever starts Mivo.
      rolldownOptions: {
        // A program may lie in a folder that says nothing of its modules' kind.
        output: { entryFileNames, chunkFileNames: "[name]-[hash].mjs" },
        checks: { pluginTimings: false },
      },
    },
  });
}

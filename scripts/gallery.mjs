// The gallery: pieces and screens of the window, each drawn alone in a real browser, on a page that never
// ships. Tests use it, and `npm run pictures` takes its pictures.
import { execFileSync } from "node:child_process";
import { existsSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, extname, join, relative, resolve } from "node:path";
import { chromium } from "playwright-core";
import { windowConfig } from "./build.mjs";
import { ROOT, SetUpProblem, setUp } from "./setup.mjs";

/** As the window opens, and as small as it gets. */
const SIZES = { wide: { width: 1520, height: 960 }, narrow: { width: 1180, height: 720 } };

/** In milliseconds. A busy machine may take long over a start or a press, and only what hangs is to end here. */
const LIMIT = 120_000;

/** @typedef {{ size?: keyof typeof SIZES, language?: "en" | "fr" }} Look */

const ORIGIN = "http://gallery.localhost";
const TYPES = new Map([
  [".html", "text/html"],
  [".js", "text/javascript"],
  [".css", "text/css"],
  [".svg", "image/svg+xml"],
  [".woff2", "font/woff2"],
]);

/** A page for what a `*.gallery.tsx` file draws. It hands on whatever fails there. */
export async function openGallery(
  /** @type {string} */ file,
  /** @type {(complaint: string) => void} */ complain = console.error,
) {
  setUp({ anywhere: true });
  const files = await buildPage(file);
  const executablePath = process.env.MIVO_CHROMIUM ?? "";
  const browser = await chromium.launch({ executablePath, timeout: LIMIT });
  const recordings = mkdtempSync(join(tmpdir(), "mivo-gallery-"));
  // One for all drawings: a new page takes a busy machine seconds.
  const page = await browser.newPage({ reducedMotion: "reduce" });
  page.setDefaultTimeout(LIMIT);
  page.on("pageerror", (error) => complain(String(error)));
  page.on("console", (said) => {
    if (said.type() === "error") complain(said.text());
  });
  await page.route("**", (route) => {
    const address = new URL(route.request().url());
    if (address.origin !== ORIGIN) return route.fulfill(mediumAt(address, recordings));
    const { pathname } = address;
    const body = files.get(pathname.slice(1));
    if (body === undefined) return route.fulfill({ status: 404 });
    return route.fulfill({ body, contentType: TYPES.get(extname(pathname)) ?? "" });
  });

  const open = (/** @type {Record<string, string>} */ asked) =>
    page.goto(`${ORIGIN}/gallery.html?${new URLSearchParams(asked)}`);

  return {
    /** @returns {Promise<string[]>} */
    async names() {
      await open({});
      return page.evaluate("names");
    },
    /** In place of the drawing before. */
    async draw(
      /** @type {string} */ name,
      /** @type {Look} */ { size = "wide", language = "en" } = {},
    ) {
      await page.setViewportSize(SIZES[size]);
      if (page.url().startsWith(ORIGIN)) await page.evaluate("sessionStorage.clear()");
      await open({ name, language });
      await page.evaluate("drawn");
      return page;
    },
    async close() {
      await browser.close();
      rmSync(recordings, { recursive: true });
    },
  };
}

/**
 * Of the sample shows, the medium itself. Of the open folder, pictures and posters are named for the still that stands
 * for them; every clip counts its seconds, and every sound is the same tone.
 */
function mediumAt(/** @type {URL} */ { hostname, pathname }, /** @type {string} */ recordings) {
  const sample = join(ROOT, "resources", "samples", pathname);
  if (hostname === "sample" && existsSync(sample)) return { path: sample };
  const ending = extname(pathname).toLowerCase();
  const sources = SOURCES.get(ending);
  if (sources && hostname !== "thumb") {
    return { path: record(join(recordings, `own${ending}`), sources) };
  }
  const still = join(ROOT, "e2e", "stills", `${basename(pathname, extname(pathname))}.svg`);
  return existsSync(still) ? { path: still } : { body: "" };
}

const CLIP = ["testsrc=size=270x480:rate=24:duration=4", "sine=f=220:duration=4"];
const SOURCES = new Map([
  [".mp4", CLIP],
  [".mp3", ["sine=f=220:duration=3"]],
]);

/** Made when the first one is asked for. */
function record(/** @type {string} */ file, /** @type {string[]} */ sources) {
  if (!existsSync(file)) {
    const inputs = sources.flatMap((source) => ["-f", "lavfi", "-i", source]);
    execFileSync("ffmpeg", ["-v", "error", ...inputs, "-pix_fmt", "yuv420p", file]);
  }
  return file;
}

/** Kept in memory, since several tests build at the same time. */
async function buildPage(/** @type {string} */ file) {
  const vite = await import("vite");
  const config = await windowConfig();
  const built = await vite.build({
    ...config,
    // React says more of what is wrong with a component in its development build.
    define: { ...config.define, "process.env.NODE_ENV": '"development"' },
    plugins: [
      ...config.plugins,
      { name: "drawings", resolveId: (id) => (id === "gallery:drawings" ? file : null) },
    ],
    build: {
      write: false,
      minify: false,
      rolldownOptions: { input: join(ROOT, "renderer", "gallery.html") },
    },
  });
  const { output } = /** @type {import("vite").Rolldown.RolldownOutput} */ (built);
  return new Map(
    output.map((part) => [
      part.fileName,
      Buffer.from(part.type === "chunk" ? part.code : part.source),
    ]),
  );
}

/** Pictures of a file's drawings, or of those that are named, at both sizes and in both languages. */
export async function takePictures(/** @type {string[]} */ ...[file, ...names]) {
  if (!file?.endsWith(".gallery.tsx") || !existsSync(file)) {
    throw new SetUpProblem(
      "Name the file of drawings: npm run pictures renderer/ui/Press.gallery.tsx",
    );
  }
  const folder = join(ROOT, "dist-pictures");
  mkdirSync(folder, { recursive: true });
  const gallery = await openGallery(resolve(file));
  const looks = /** @type {Required<Look>[]} */ ([
    { size: "wide", language: "en" },
    { size: "wide", language: "fr" },
    { size: "narrow", language: "en" },
    { size: "narrow", language: "fr" },
  ]);
  try {
    for (const name of names.length > 0 ? names : await gallery.names()) {
      for (const look of looks) {
        const page = await gallery.draw(name, look);
        await page.waitForLoadState("networkidle");
        await forceStates(page);
        const picture = [basename(file, ".gallery.tsx"), name, look.size, look.language].join("-");
        const path = join(folder, `${picture}.png`);
        await page.screenshot({ path, fullPage: true });
        console.log(relative(process.cwd(), path));
      }
    }
  } finally {
    await gallery.close();
  }
}

/** What is marked `data-forced="hover"` looks as if it were pointed at, and so on. */
async function forceStates(/** @type {import("playwright-core").Page} */ page) {
  const states = {
    hover: ["hover"],
    active: ["hover", "active"],
    focus: ["focus", "focus-visible"],
  };
  const devTools = await page.context().newCDPSession(page);
  await devTools.send("DOM.enable");
  await devTools.send("CSS.enable");
  const { nodeId } = (await devTools.send("DOM.getDocument")).root;
  for (const [state, forcedPseudoClasses] of Object.entries(states)) {
    const selector = `[data-forced="${state}"]`;
    const { nodeIds } = await devTools.send("DOM.querySelectorAll", { nodeId, selector });
    for (const nodeId of nodeIds) {
      await devTools.send("CSS.forcePseudoState", { nodeId, forcedPseudoClasses });
    }
  }
}

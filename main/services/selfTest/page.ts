/*
 * Runs expressions in the application's window and compares the answers with what the main process
 * knows: the name, the project's folder, the version, the files on disk. A check that does not
 * hold calls fail, whose throw ends the run; one that holds returns a sentence for runSmoke to
 * print. pageLoads has to come first, since the others need a page with its bridge, and the
 * picture checks need the files that writeShow laid down. until sets itself a limit, while
 * nextLoad has none and leans on the budget of the whole run.
 */
import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import type { Language } from "../../../shared/bridge.ts";
import type { UpdateMode } from "../../../shared/updates.ts";
import { fieldsOf } from "../../providers/fields.ts";
import type { Shell, ShellWindow } from "../../shell/types.ts";
import { sleep } from "../../sleep.ts";
import { fail } from "./failure.ts";
import { CHANNEL } from "./show.ts";

/** What the window's page gets from the desk, asked in the page itself. Each check answers its progress line. */

const POLL_MS = 250;
const LIMIT_MS = 30_000;
/** The title of the page that stands in for a screen that failed. */
const TRIPPED = ["This room tripped", "Cette salle a trébuché"];
const FONTS = [
  "Bricolage Grotesque Variable",
  "Literata Variable",
  "Instrument Sans Variable",
  "JetBrains Mono Variable",
];
const HEADER = `document.querySelector("[data-show-shell] .showHeader")?.textContent`;

/**
 * Settles at the next load only, and drops its listener then. A load that is already over is not
 * seen, so ask for this before whatever starts the load.
 */
const nextLoad = (window: ShellWindow): Promise<void> =>
  new Promise((resolve) => {
    const stop = window.on("loaded", () => {
      stop();
      resolve();
    });
  });

/** The expression's value, once it is truthy. */
async function until(
  window: ShellWindow,
  expression: string,
  description: string,
): Promise<unknown> {
  const deadline = Date.now() + LIMIT_MS;
  for (;;) {
    // Asked before the deadline is looked at, so the expression runs at least once and a truthy
    // value that comes late still counts. The deadline does not cut short an evaluation that
    // hangs.
    const value = await window.evaluate(expression);
    if (value) return value;
    if (Date.now() >= deadline) {
      fail(`${description}: still ${JSON.stringify(value)} after ${LIMIT_MS / 1000} s`);
    }
    await sleep(POLL_MS);
  }
}

async function setLanguage(window: ShellWindow, language: Language): Promise<void> {
  await window.evaluate(`mivo.setLanguage(${JSON.stringify(language)})`);
  // The listener has to be in place before the reload, or a quick load could pass unheard and the
  // wait would not end.
  const loaded = nextLoad(window);
  window.reload();
  await loaded;
}

export async function pageLoads(window: ShellWindow): Promise<string> {
  // Waits only while a load is under way; on a page that has already loaded, nextLoad would wait
  // for an event that is past.
  if (window.isLoading()) await nextLoad(window);
  const type = await window.evaluate("typeof mivo");
  if (type !== "object") fail(`the page’s bridge is of type ${type}, not object`);
  return "the window’s page loaded, the bridge is present";
}

export async function callComesBack(window: ShellWindow, { name }: Shell["facts"]) {
  const told = await window.evaluate("mivo.appInfo().then(({ name }) => name)");
  if (told !== name) fail(`IPC round trip returned ${JSON.stringify(told)}`);
  return "a call through the bridge came back";
}

export async function showInBothLanguages(window: ShellWindow, root: string): Promise<string> {
  await setLanguage(window, "en");
  const header = String(await until(window, HEADER, "the show"));
  if (!header.includes(CHANNEL)) fail(`the show header reads ${JSON.stringify(header)}`);
  // The header outlives a screen that failed below it.
  const shown = String(await window.evaluate("document.body.textContent"));
  if (TRIPPED.some((title) => shown.includes(title))) fail("the show tripped its error boundary");
  // Read after the reload, so this is the snapshot that the new page was given. Without an open
  // project the root is undefined, which does not equal the expected folder and fails below.
  const boot = fieldsOf(
    await window.evaluate("({ language: mivo.boot.language, root: mivo.boot.project?.root })"),
  );
  if (boot.language !== "en" || boot.root !== root) {
    fail(`the boot snapshot reads ${JSON.stringify([boot.language, boot.root])}`);
  }
  await setLanguage(window, "fr");
  await until(window, HEADER, "the French show");
  // Back to English, so that the checks after this one meet the page in the language they started
  // with.
  await setLanguage(window, "en");
  return "the show and its boot snapshot, in French and English";
}

/** The picture's size as the page sees it, or "error". */
const sizeOf = (window: ShellWindow, address: string): Promise<unknown> =>
  window.evaluate(`new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(picture.naturalWidth + "x" + picture.naturalHeight);
    picture.onerror = () => resolve("error");
    picture.src = ${JSON.stringify(address)};
  })`);

export async function mediaServed(window: ShellWindow): Promise<string> {
  const size = await sizeOf(window, "tarn://project/media/smoke.png");
  // The pixel that writeShow saved measures 1x1, so another picture served in its place fails as
  // surely as "error" does.
  if (size !== "1x1") fail(`tarn:// gave the image as ${JSON.stringify(size)}`);
  return "project media served by tarn://";
}

export async function postersServed(window: ShellWindow, { userData }: Shell["paths"]) {
  const size = await sizeOf(window, "tarn://thumb/media/smoke-poster.png");
  // Any size with a width above zero will do, as the poster may be scaled: "64x36" passes, "0x0"
  // and "error" do not.
  if (!/^[1-9]\d*x\d+$/.test(String(size))) {
    fail(`tarn://thumb/ gave the poster as ${JSON.stringify(size)}`);
  }
  const kept = join(userData, "posters");
  // A folder that is missing counts as empty, so the check ends with its own sentence and not with
  // a file system error. The search goes into subfolders.
  const files = existsSync(kept) ? readdirSync(kept, { recursive: true, encoding: "utf8" }) : [];
  if (!files.some((file) => file.endsWith(".jpg"))) {
    fail("no poster was kept in the data folder");
  }
  // The slash is encoded because a plain "../" would be resolved away when the address is parsed.
  // The name leads to the picture that writeShow put beside the project, which exists and can be
  // decoded, so "error" here means that it was refused.
  if ((await sizeOf(window, "tarn://thumb/..%2Foutside.png")) !== "error") {
    fail('tarn://thumb/ "served" a picture outside the project');
  }
  return `a poster made by Quick Look and served by tarn://thumb/ (${size})`;
}

export async function fontsLoad(window: ShellWindow): Promise<string> {
  // The family is quoted twice: once for CSS, as a name with spaces, and once by JSON.stringify,
  // as a string in the page's script. If no face matches, the list of faces is empty and the
  // answer is false, which fails too.
  for (const family of FONTS) {
    const font = JSON.stringify(`16px "${family}"`);
    const loaded = await window.evaluate(
      `document.fonts.load(${font}).then((faces) => faces.some(({ status }) => status === "loaded"))`,
    );
    if (loaded !== true) fail(`font ${family} did not load from the package`);
  }
  return "the fonts that ship in the package loaded";
}

export async function updaterAnswers(
  window: ShellWindow,
  { facts, paths }: Pick<Shell, "facts" | "paths">,
  mode: UpdateMode,
): Promise<string> {
  const state = fieldsOf(await window.evaluate("mivo.updateState()"));
  // Idle and without a time of checking means that the updater has not yet looked for a version in
  // this run.
  if (state.mode !== mode || state.outcome !== "idle" || state.checkedAt !== null) {
    fail(`the updater says ${JSON.stringify(state)}`);
  }
  if (state.current !== facts.version) fail(`the updater reads version ${state.current}`);
  if (existsSync(join(paths.userData, ".updaterId"))) fail("a per-install staging id was written");
  return `updater answers through the bridge (${mode}) and asked no one`;
}

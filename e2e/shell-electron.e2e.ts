// The built desk on its Electron host. Electron itself runs on a Mac alone, so a stand-in takes its place here.
import { type ChildProcess, fork } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { lockInstance } from "../main/shell/instance.ts";
import { series } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { LOCK_FILE } from "../main/store/lockFile.ts";
import { buildProgram } from "../scripts/build.mjs";
import { ROOT } from "./desk.ts";
import { temporaryFolder } from "./home.ts";

/**
 * The built desk runs in a forked process, and the tests steer it by sending it lines of code and
 * waiting for their value. They share one process and one window and build on each other: a folder
 * opened in one test is still open in the later ones. The last test ends the process, so the order
 * must stay.
 */
const folder = temporaryFolder();
const root = join(folder, "Harbour");
let desk: ChildProcess;
/**
 * Calls without an answer yet, by id. Answers may come in another order than the calls, and the id
 * brings each to its own promise.
 */
const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
let lastId = 0;

/** Runs lines beside the application, with the stand-in's parts in reach. */
function run(lines: string): Promise<unknown> {
  const id = ++lastId;
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject });
    // A message that can't be sent gets no answer, so its call is rejected here instead of waiting
    // for good.
    desk.send({ id, lines }, (error) => {
      if (error) reject(error);
    });
  });
}

/** The value of an expression in the window's page. */
const inPage = (expression: string) =>
  run(`return BrowserWindow.open[0].webContents.executeJavaScript(${JSON.stringify(expression)})`);

beforeAll(async () => {
  writeFolder(root, series());
  const source = join(import.meta.dirname, "shell", "electron.ts");
  const electron = await buildProgram(source, folder, "electron.mjs");
  // The switch is given with a value of its own, so that a test can tell whether this one or the
  // application's is in force.
  const given = [`--user-data-dir=${join(folder, "profile")}`, "--use-mock-keychain=given"];
  // Advanced serialization carries values that JSON would drop or change, such as undefined.
  desk = fork(electron, [ROOT, ...given], {
    // Nobody answers there.
    env: { ...process.env, HOME: folder, MIVO_MOCK_PROVIDERS: "http://127.0.0.1:9" },
    serialization: "advanced",
  });
  // Success is told by the missing `error`, as `value` may well be undefined.
  desk.on("message", ({ id, value, error }: { id: number; value?: unknown; error?: string }) => {
    if (error === undefined) waiting.get(id)?.resolve(value);
    else waiting.get(id)?.reject(new Error(error));
    waiting.delete(id);
  });
  // Without this, calls that were waiting when the process ended would hang until the test's time
  // is up.
  desk.on("exit", () => {
    for (const { reject } of waiting.values()) reject(new Error("The desk has ended"));
  });
  await run("while (!BrowserWindow.open[0]?.isVisible()) await sleep(20)");
});
// The question mark is for a `beforeAll` that failed before the fork.
afterAll(() => void desk?.kill("SIGKILL"));

test("the page begins with what main knows, and its calls are answered", async () => {
  // Null holds only as long as no folder has been opened, so this has to come before the tests
  // that open one.
  expect(await inPage("mivo.boot.project")).toBeNull();
  expect(await inPage("mivo.appInfo()")).toEqual(await inPage("mivo.boot.info"));
});

test("only the application itself can have keys kept on a mock keychain, not who starts it", async () => {
  // The desk was started with the value "given". An empty value shows that the application has put
  // its own switch in its place.
  const added = await run(`
    const { hasSwitch, getSwitchValue } = app.commandLine;
    return [hasSwitch("use-mock-keychain"), getSwitchValue("use-mock-keychain")];`);
  expect(added).toEqual([true, ""]);
});

test("a refusal arrives in its exact words", async () => {
  // Electron wraps the message of an error that crosses from main to the page in words of its own;
  // here the bare word has to arrive.
  expect(await inPage("mivo.apply(1).catch((error) => error.message)")).toBe("invalid_payload");
});

test("a member without a value arrives as one, and the folder's new state without it", async () => {
  // Were `line: undefined` dropped on the way, the patch would be empty and the line would stay.
  // The listener is set before the change and takes only a view with a higher `rev`, so an older
  // state can't pass for the new one.
  const line = await inPage(`(async () => {
    const { rev, file } = await mivo.openProject(${JSON.stringify(root)});
    const told = new Promise((tell) => mivo.onProject((view) => view.rev > rev && tell(view)));
    const shot = { productionId: "prod_one", shotId: "shot_a" };
    const intent = { type: "editShowShot", ...shot, patch: { line: undefined } };
    await mivo.apply({ intent, rev, folder: file.id });
    return (await told).productions[0].sequences[0].shots[0].line ?? "none";
  })()`);
  expect(line).toBe("none");
});

test("a film answers a range, which the page may read", async () => {
  mkdirSync(join(root, "media"), { recursive: true });
  writeFileSync(join(root, "media", "film.mp4"), "0123456789");
  // Both ends of a range count: 4-7 of ten digits are the four characters 4567, answered with 206
  // for a part.
  const answer = await run(`
    const film = "tarn://project/media/film.mp4";
    const answer = await session.defaultSession.fetch(film, { Range: "bytes=4-7" });
    return [answer.status, await answer.text(), answer.headers.get("Access-Control-Allow-Origin")];`);
  expect(answer).toEqual([206, "4567", "mivo://desk"]);
});

test("a picture is made smaller in a page of its own, which is gone afterwards", async () => {
  mkdirSync(join(root, "media"), { recursive: true });
  writeFileSync(join(root, "media", "drawn.png"), "as it was drawn");
  const poster = await run(`
    const answer = await session.defaultSession.fetch("tarn://thumb/media/drawn.png");
    return answer.text();`);
  expect(poster).toBe("as it was drawn");
  // One window left means that the page for the picture was closed again.
  await expect.poll(() => run("return BrowserWindow.open.length")).toBe(1);
});

test("Undo in the menu is the page's first, then its text's, or that of a panel", async () => {
  // Gives the page a focused element that can take the key. As in the DOM, `dispatchEvent` returns
  // false when the event was taken, here while `isTaking` holds.
  await inPage(`
    KeyboardEvent = class { constructor(type, key) { Object.assign(this, key); } };
    document.activeElement = { dispatchEvent: ({ key, metaKey }) => !(isTaking && metaKey && key === "z") };
    0`);
  // Three clicks leave two entries in `asked`. The first is taken by the page itself, the second
  // falls to the page's text, and the third, without a window, goes to a panel.
  const undone = await run(`
    const [, items] = asked.findLast(([what]) => what === "menu");
    const undo = items.flatMap(({ submenu = [] }) => submenu).find(({ label }) => label === "Undo");
    const [window] = BrowserWindow.open;
    const before = asked.length;
    for (const isTaking of [true, false]) {
      await window.webContents.executeJavaScript("isTaking = " + isTaking);
      await undo.click(undo, window);
    }
    await undo.click(undo, undefined);
    return [undo.accelerator, undo.role, ...asked.slice(before).flat()];`);
  expect(undone).toEqual(["CmdOrCtrl+Z", undefined, "undo in the page", "undo: in a panel"]);
});

test("a crashed page comes back with the folder, and asks before it does so again", async () => {
  const crash = "BrowserWindow.open[0].webContents.crash()";
  // While the page is down the call fails. The empty answer keeps the poll going until the page is
  // back.
  const opened = () => inPage("mivo.boot.project.root").catch(() => "");
  await run(crash);
  await expect.poll(opened).toBe(root);
  // Two at once, since a minute may have passed since the first.
  const [question] = (await run(`
    asked.length = 0;
    ${crash};
    ${crash};
    while (asked.length === 0) await sleep(20);
    return asked;`)) as unknown[];
  // Escape presses no button: the second one quits.
  expect(question).toMatchObject(["message", { defaultId: 0, cancelId: -1 }]);
  await expect.poll(opened).toBe(root);
});

test("a start of the same profile in Chromium brings the desk forward, and ends", async () => {
  // Kept on `globalThis` so that a later `run` can wait for it, and set up first so that the focus
  // isn't missed.
  await run(
    "globalThis.forward = new Promise((shown) => BrowserWindow.open[0].once('focus', shown))",
  );
  // Null says that the running desk already holds this profile. The attempt itself is what brings
  // that desk forward.
  expect(lockInstance(join(folder, "profile"), () => {}, "darwin")).toBeNull();
  await run("await forward");
});

test("a quit that is held leaves everything open", async () => {
  // A page that answers false here holds the quit. The setting stays until the next test turns it
  // round.
  await inPage("finishChanges = () => false; 0");
  // What could not be saved is shown.
  await run("app.quit(); await new Promise((shown) => BrowserWindow.open[0].once('focus', shown))");
  expect(await inPage("mivo.appInfo().then(() => 1)")).toBe(1);
});

test("the desk stays when its window is closed, opens a new one, and quits in order", async () => {
  // Without this the page would still hold, and the window wouldn't close.
  await inPage("finishChanges = () => true; 0");
  await run("BrowserWindow.open[0].close(); while (BrowserWindow.open[0]) await sleep(20)");
  // The page loads itself anew before it is there, as the development server has it do.
  await run("app.emit('activate'); BrowserWindow.open[0].webContents.reload()");
  // The new window shows the same folder, so the desk kept it open while it had no window.
  await expect.poll(() => inPage("mivo.boot.project.root").catch(() => "")).toBe(root);
  const ended = once(desk, "exit");
  desk.kill("SIGTERM");
  // SIGTERM is handled as a quit: code 0 and no signal. A process felled by the signal would give
  // null and SIGTERM.
  expect(await ended).toEqual([0, null]);
  // An orderly end also gives the folder free, by removing its lock file.
  expect(existsSync(join(root, LOCK_FILE))).toBe(false);
});

// The window and its bridge: what the page reaches, and what it can't do.
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { ORIGIN } from "../main/shell/chromium/server.ts";
import { type Desk, next, openDesk, shows } from "./shell/desk.ts";
import { WINDOW } from "./shell/page.ts";

let desk: Desk;
/**
 * How often the boot snapshot was asked for: 1 after the first load and 2 after the reload. The
 * first test relies on no reload before it.
 */
let boots = 0;

beforeAll(async () => {
  desk = await openDesk(({ bridge }) => {
    // `project` is there without a value on purpose: JSON would drop such a member, and the page
    // looks for its name.
    bridge.answerSync("pb:boot", () => ({ boots: ++boots, project: undefined }));
    // Gives the arguments back, so one call shows both directions.
    bridge.handle("pb:appInfo", (...args) => ({ args, without: undefined }));
    bridge.handle("pb:open", () => {
      throw new Error("This folder is not a Mivo folder.");
    });
  });
});
afterAll(() => desk.end());

test("the first script finds the boot snapshot, and a reload reads it afresh", async () => {
  const { window } = desk;
  const boot = "[bootAtFirstScript.boots, 'project' in bootAtFirstScript]";
  expect(await window.evaluate(boot)).toEqual([boots, true]);
  window.reload();
  // `boots` is read after the page has answered, so it already counts the reload. A snapshot kept
  // from the first load would still say 1.
  expect(await window.evaluate(boot)).toEqual([boots, true]);
  expect(boots).toBe(2);
});

test("members and arguments without a value arrive, both ways", async () => {
  // Plain JSON would turn the first argument into null and lose `line` and `without`; each of the
  // four values checks one of these.
  const answer = await desk.window.evaluate(`
    mivo.appInfo(undefined, { line: undefined }).then(({ args, ...rest }) => [
      args.length, args[0] === undefined, "line" in args[1], "without" in rest,
    ])`);
  expect(answer).toEqual([2, true, true, true]);
});

test("a refused call rejects with the handler's bare words", async () => {
  const refusal = await desk.window.evaluate("mivo.openProject().catch((error) => error.message)");
  expect(refusal).toBe("This folder is not a Mivo folder.");
});

test("a command sent while the page loads reaches the listener that comes later", async () => {
  const { window } = desk;
  window.reload();
  // Sent before the new page has a listener, so it must be kept for it. The second is sent after
  // the load, and the list shows that the order holds too.
  window.send("pb:menu", "go:connections");
  await next(window, "loaded");
  window.send("pb:menu", "go:feedback");
  await shows(window, "menuCommands", ["go:connections", "go:feedback"]);
});

test.each([
  ["a link", "document.getElementById('away').click()"],
  ["a script", "location.href = 'https://example.com/away'"],
  [
    "a form",
    "document.body.appendChild(Object.assign(document.createElement('form'), { action: 'https://example.com/' })).submit()",
  ],
])("%s can't navigate the page away", async (_, leave) => {
  const { window } = desk;
  // The mark lives in this document's globals, so it would be gone if the page were left, even if
  // it came back. The closing 0 gives evaluate a plain value instead of the result of the attempt.
  await window.evaluate(`globalThis.stays = true; ${leave}; 0`);
  // That nothing happens can't be awaited, so a navigation gets 300 ms to show itself.
  await window.evaluate("new Promise((resolve) => setTimeout(resolve, 300))");
  expect(await window.evaluate("[location.href, stays]")).toEqual([`${ORIGIN}/`, true]);
});

test("a mouse's back button finds nothing before the page", async () => {
  // The reloads and refused navigations of the tests above must have added no entry.
  expect(await desk.window.evaluate("history.length")).toBe(1);
});

test.each([
  ["a link aside", "document.getElementById('aside').click()", "https://example.com/aside"],
  ["window.open", "open('https://example.com/opened')", "https://example.com/opened"],
])("%s opens no window and tells its address", async (_, ask, address) => {
  const { window, core } = desk;
  // Listens before the page asks; an event that came between the two would be lost.
  const told = next(window, "newWindow");
  await window.evaluate(`${ask}; 0`);
  expect(await told).toEqual([address]);
  expect(core.windows.windows()).toEqual([window]);
});

test("keys that only mean something to a browser do nothing, and the others stay", async () => {
  // dispatchEvent gives false when a listener prevented the event, so the filter keeps the keys
  // that nobody took. Names of one letter are sent with Ctrl, the longer ones without.
  const kept = await desk.window.evaluate(`
    ["r", "n", "F5", "F12", "BrowserRefresh", "c", "v", "z", "a", "Enter"].filter((key) =>
      dispatchEvent(new KeyboardEvent("keydown", { key, ctrlKey: key.length === 1, cancelable: true })))`);
  expect(kept).toEqual(["c", "v", "z", "a", "Enter"]);
});

test("a dropped folder gives its path, and a file made by the page none", async () => {
  const { window, page, folder } = desk;
  const show = join(folder, "A show");
  mkdirSync(show);
  const data = { items: [], files: [show], dragOperationsMask: 1 };
  // In the order in which a person's drag sends them.
  for (const type of ["dragEnter", "dragOver", "drop"] as const) {
    await page.session.send("Input.dispatchDragEvent", { type, x: 400, y: 400, data });
  }
  expect(await window.evaluate("dropped")).toEqual([show]);
  // A file that a script made lies on no disk, so the path is empty.
  expect(await window.evaluate("mivo.pathForFile(new File([], 'made'))")).toBe("");
});

test("a crashed page is told, and comes back by a reload with its guards", async () => {
  const { window, page } = desk;
  const gone = next(window, "pageGone");
  // The page may be gone before it can answer this command, so it is not awaited and its failure
  // is dropped.
  page.session.send("Page.crash").catch(() => {});
  expect(await gone).toEqual([{ reason: "crashed" }]);
  window.reload();
  // The renderer is a new one, so the bridge has to be set up again, and so has the guard that the
  // next lines try.
  expect(await window.evaluate("mivo.appInfo(1).then(({ args }) => args)")).toEqual([1]);
  await window.evaluate("location.href = 'https://example.com/'; 0");
  await window.evaluate("new Promise((resolve) => setTimeout(resolve, 300))");
  expect(await window.evaluate("typeof mivo")).toBe("object");
});

test("the window closes only when nobody prevents it", async () => {
  const { window, page } = desk;
  // `on` gives back the function that takes the listener away again; as long as it is there, each
  // close is prevented.
  const stop = window.on("close", (event) => event.prevent());
  const asked = next(window, "close");
  // What the window's own close button does.
  await page.session.send("Page.close");
  await asked;
  // The page still answers, so the window did outlast the request.
  expect(await window.evaluate("document.title")).toBe("Mivo");
  // From here on nobody prevents it, and the same command closes the window for good. The tests
  // above need that window, so this one has to come after them.
  stop();

  const closed = next(window, "closed");
  await page.session.send("Page.close");
  await closed;
  expect(window.isDestroyed()).toBe(true);
});

test("after the last window has closed, two open at once", async () => {
  const { core, folder } = desk;
  const open = () => core.windows.open({ ...WINDOW, show: true, page: join(folder, "index.html") });
  // Both open before either is awaited, and the titles are asked for without waiting for "loaded".
  const titles = [open(), open()].map((window) => window.evaluate("document.title"));
  expect(await Promise.all(titles)).toEqual(["Mivo", "Mivo"]);
});

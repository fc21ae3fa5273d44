/*
 * Runs the updater against a fake client, a temporary profile folder and fake timers, so hours
 * pass at once and nothing is really installed. Each test builds its own desk, drives it through
 * the public methods or the client's events, and then looks at the state, the client's fields and
 * the calls made. The client's listeners exist only after a first check, so tests that need a
 * version ready begin with one.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { Emitter } from "../../shell/emitter.ts";
import type { UpdateClient, UpdateClientEvents } from "../../shell/types.ts";
import { createUpdates, type UpdatesDeps } from "./updater.ts";

// This comes before `createUpdates`, which takes hold of `Date.now` when it is called; the timers
// and the clock then move together.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `autoDownload` and `autoInstallOnQuit` start as the opposite of what the updater sets, and
 * `quitAndInstall` does nothing, so a quit that waits for it ends by the timeout alone.
 */
function fakeClient() {
  const events = new Emitter<UpdateClientEvents>();
  return {
    events,
    on: (event, listener) => events.on(event, listener),
    autoDownload: false,
    autoInstallOnQuit: true,
    runAfterInstall: false,
    allowDowngrade: true,
    channel: null,
    stagingId: "",
    log: null,
    setFeed: vi.fn<UpdateClient["setFeed"]>(),
    checkForUpdates: vi.fn<UpdateClient["checkForUpdates"]>(async () => {}),
    quitAndInstall: vi.fn<UpdateClient["quitAndInstall"]>(),
  } satisfies UpdateClient & Record<string, unknown>;
}

function desk(deps: Partial<UpdatesDeps> = {}, files: Record<string, string> = {}) {
  const userData = mkdtempSync(join(tmpdir(), "mivo-updates-"));
  onTestFinished(() => rmSync(userData, { recursive: true, force: true }));
  // The files must be there before `createUpdates`, which reads the ring and the switch while it
  // builds its first state.
  for (const [name, text] of Object.entries(files)) writeFileSync(join(userData, name), text);
  const client = fakeClient();
  const publish = vi.fn<UpdatesDeps["publish"]>();
  const quit = vi.fn();
  const updates = createUpdates({
    version: "1.0.0",
    userData,
    feed: { source: "production", url: "https://example.com/updates", ignored: false },
    misplaced: false,
    packaged: true,
    inert: false,
    updater: () => client,
    jobsRunning: () => false,
    publish,
    quit,
    ...deps,
  });
  // The order matters: the check creates the client and attaches the listeners. Without it the
  // event would reach nobody, and `install` would have no client to use.
  const ready = async () => {
    await updates.check();
    client.events.emit("downloaded", "1.1.0");
  };
  return { updates, client, publish, quit, ready, userData };
}

const HOUR = 60 * 60_000;

test("new versions are looked for soon after the start, every six hours, and after a long sleep", async () => {
  const { updates, client } = desk();
  const checks = () => client.checkForUpdates.mock.calls.length;
  updates.start();
  expect(checks()).toBe(0);
  await vi.advanceTimersByTimeAsync(5000);
  expect(checks()).toBe(1);
  updates.wake();
  expect(checks()).toBe(1);
  // This moves the clock without firing a timer, as a sleeping machine would. Nine hours since the
  // last check is more than the six that `wake` asks for, whereas the wake right after the first
  // check found no time gone.
  vi.setSystemTime(Date.now() + 9 * HOUR);
  updates.wake();
  expect(checks()).toBe(2);
  await vi.advanceTimersByTimeAsync(6 * HOUR);
  expect(checks()).toBe(3);
  updates.stop();
  await vi.advanceTimersByTimeAsync(12 * HOUR);
  expect(checks()).toBe(3);
});

// Before any check the last one counts as infinitely long ago, so `wake` isn't held back by time
// here: only the switch or the missing address keeps it from asking.
test.each([
  ["switched off", { "updates.json": '{ "auto": false }' }, {}],
  ["damaged settings", { "updates.json": "{" }, {}],
  ["a misplaced application", {}, { misplaced: true }],
  ["the self-test", {}, { inert: true }],
])("%s: nobody is asked unbidden", async (_, files, deps) => {
  const { updates, client } = desk(deps, files);
  updates.start();
  updates.wake();
  await vi.advanceTimersByTimeAsync(12 * HOUR);
  expect(client.checkForUpdates).not.toHaveBeenCalled();
});

test("a press looks although nothing is looked for unasked, and a failure is told in the client's words", async () => {
  const { updates, client, userData } = desk();
  updates.setAuto(false);
  expect(JSON.parse(readFileSync(join(userData, "updates.json"), "utf8"))).toEqual({ auto: false });
  // The client tells the failure twice, by its event and by its rejection. `check` swallows the
  // rejection and resolves with the state that the event left.
  client.checkForUpdates.mockImplementationOnce(async () => {
    client.events.emit("checking");
    client.events.emit("error", "the network is gone");
    throw new Error("the network is gone");
  });
  const failed = { auto: false, outcome: "error", error: "the network is gone" };
  expect(await updates.check()).toMatchObject(failed);
});

test("a switch that can't be saved stays as it was", () => {
  const { updates, userData } = desk();
  // A folder in the file's place makes the write fail. The updater writes before it changes its
  // state, so the throw leaves `auto` true.
  mkdirSync(join(userData, "updates.json"));
  expect(() => updates.setAuto(false)).toThrow();
  expect(updates.state().auto).toBe(true);
});

test("the ring is the one that the marker names at each check, and leaving it takes nothing back", async () => {
  const { updates, client, userData } = desk(
    {},
    { "update-channel": " Beta \n", ".updaterId": "x" },
  );
  expect(await updates.check()).toMatchObject({ ring: "beta" });
  expect(client).toMatchObject({ channel: "beta", allowDowngrade: false });
  expect(() => readFileSync(join(userData, ".updaterId"))).toThrow();
  rmSync(join(userData, "update-channel"));
  // Set by hand, so the false expected below can only come from the second check, where the
  // channel changes from beta to latest. An unchanged channel would leave the field alone.
  client.allowDowngrade = true;
  expect(await updates.check()).toMatchObject({ ring: "latest" });
  expect(client).toMatchObject({ channel: "latest", allowDowngrade: false });
});

test("a restart installs, and no paid work starts in between", async () => {
  const { updates, client, ready } = desk();
  await ready();
  expect(updates.install()).toEqual({ ok: true });
  expect(updates.acceptsPaidWork()).toBe(false);
  expect(client.quitAndInstall).not.toHaveBeenCalled();
  // The second press is still answered with ok but starts nothing, because `installing` is already
  // true; hence the single call below. The client is called in the next turn, which is why it
  // hasn't been called yet at this point.
  updates.install();
  await vi.runAllTimersAsync();
  expect(client.quitAndInstall).toHaveBeenCalledOnce();
  expect(client.runAfterInstall).toBe(true);
  // The client's own quit passes.
  expect(updates.beforeQuit({ prevent: vi.fn() })).toBe(false);
  // A late failure clears `installing`, which lets paid work start again.
  client.events.emit("error", "damaged");
  expect(updates.acceptsPaidWork()).toBe(true);
});

test("a restart that would cut work installs nothing", async () => {
  const { updates, client, ready } = desk({ jobsRunning: () => true });
  await ready();
  expect(updates.install()).toEqual({ ok: false, reason: "jobs-running" });
  expect(updates.beforeQuit({ prevent: vi.fn() })).toBe(false);
  await vi.runAllTimersAsync();
  expect(client.quitAndInstall).not.toHaveBeenCalled();
});

// The quit is held at 0 s and the client is called in the next turn. At 59 s nothing has ended
// yet; at 60 s the timeout quits, and that quit passes because the updater holds only one.
test("a quit installs first, and ends within a minute whatever the client does", async () => {
  const { updates, client, ready, quit } = desk();
  await ready();
  const prevent = vi.fn();
  expect(updates.beforeQuit({ prevent })).toBe(true);
  expect(prevent).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(59_000);
  expect(client.quitAndInstall).toHaveBeenCalledOnce();
  expect(client.runAfterInstall).toBe(false);
  expect(quit).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(quit).toHaveBeenCalledOnce();
  expect(updates.beforeQuit({ prevent })).toBe(false);
});

test("a quit whose installation fails goes on at once", async () => {
  const { updates, client, ready, quit } = desk();
  await ready();
  client.quitAndInstall.mockImplementationOnce(() => {
    throw new Error("no client");
  });
  updates.beforeQuit({ prevent: vi.fn() });
  // Zero milliseconds are enough to run the deferred call. Its throw becomes an error event, which
  // quits without waiting for the minute. The version is still ready, so only the remembered hold
  // lets the next quit through.
  await vi.advanceTimersByTimeAsync(0);
  expect(quit).toHaveBeenCalledOnce();
  expect(updates.beforeQuit({ prevent: vi.fn() })).toBe(false);
});

/*
 * Starts a desk for each test, sends it the events that a system or a user would cause, and checks
 * what became of its windows, its open project and its prices. Events go in through `shell.events`
 * or a window. The outcome is read back from the window list, from "pb:boot" or from the events
 * told. Whatever a profile needs is written to disk before the desk starts.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { startMock } from "../mock/server.ts";
import { EVENTS } from "../shared/bridge.ts";
import { startDesk, tempFolder } from "./desk/desk.fixture.ts";
import { series } from "./store/commands/commands.fixture.ts";
import { writeFolder } from "./store/desk.fixture.ts";

/** A profile whose last folder is a show. */
function profileWithShow(): { profile: string; root: string } {
  const profile = tempFolder();
  const root = join(profile, "Rain");
  writeFolder(root, series());
  // `last` is how a test gets an open project without opening one: the desk reads it at its start.
  writeFileSync(join(profile, "settings.json"), JSON.stringify({ last: root }));
  return { profile, root };
}

test("on a Mac a closed window leaves the desk and its folder open for the next one", async () => {
  const { profile, root } = profileWithShow();
  const { shell } = await startDesk({ profile });
  shell.windows()[0]?.close();
  expect(shell.quit).not.toHaveBeenCalled();
  shell.events.emit("activate");
  // The second "activate" finds a window already there and must not add another, hence the length
  // of 1.
  shell.events.emit("activate");
  expect(shell.windows()).toHaveLength(1);
  expect(shell.read("pb:boot")).toMatchObject({ project: { root, folder: { writer: true } } });
});

test("a click in the Dock brings back the window that was put away there", async () => {
  const { shell } = await startDesk({ profile: tempFolder() });
  const [window] = shell.windows();
  window?.minimize();
  shell.events.emit("activate");
  expect(window?.isVisible()).toBe(true);
});

test("the self-test opens no show of the profile", async () => {
  const { profile } = profileWithShow();
  // It ends at once, since this is no release build, and would say so among the results.
  const said = [process.stdout, process.stderr].map((stream) =>
    vi.spyOn(stream, "write").mockReturnValue(true),
  );
  const env = { MIVO_SMOKE: "1", MIVO_USER_DATA: profile };
  const { shell } = await startDesk({ env });
  // The profile does name a last show, so `project: null` can't come from an empty profile.
  expect(shell.read("pb:boot")).toMatchObject({
    project: null,
    info: { mode: "smoke", dataDir: profile },
  });
  for (const stream of said) stream.mockRestore();
});

test("a desk that stays open shows the prices of the day to whoever comes back", async () => {
  const mock = await startMock();
  onTestFinished(mock.close);
  const { shell, call, told } = await startDesk({ env: { MIVO_MOCK_PROVIDERS: mock.origin } });
  const { fetchedAt } = await call("catalog");
  const catalogs = () => told(EVENTS.onCatalog).map((catalog) => catalog.fetchedAt);
  const known = (at: string) => at === fetchedAt;
  shell.windows()[0]?.events.emit("focus");
  // No other price date may be told while the catalog is fresh. An empty list passes too.
  expect(catalogs().every(known)).toBe(true);

  // Only the date is moved, by 13 hours. Timers stay real, so the poll below can wait for the new
  // catalog.
  vi.setSystemTime(Date.now() + 13 * 60 * 60 * 1000);
  onTestFinished(() => void vi.useRealTimers());
  shell.windows()[0]?.events.emit("focus");
  await expect.poll(() => catalogs().every(known)).toBe(false);
});

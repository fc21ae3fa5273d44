/*
 * Drives a sender through a fake window that loads, crashes and loads again, and reads what the
 * window was sent at each stage. Views of the folder wait for a page, while other channels go
 * straight through.
 */
import { expect, test } from "vitest";
import { EVENTS } from "../../shared/bridge.ts";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { tempFolder } from "./desk.fixture.ts";
import { createSender } from "./sender.ts";

const WINDOW = { width: 0, height: 0, minWidth: 0, minHeight: 0, title: "", page: "" } as const;
const LOOK = { titleBar: "hidden", buttons: { x: 0, y: 0 }, background: "", show: false } as const;

test("a page that was away is told the newest view of the folder, and every command", () => {
  const sender = createSender();
  const window = createFakeShell().open({ ...WINDOW, ...LOOK });
  // Empties the list of calls as it reads, so each check sees only what was sent since the one
  // before.
  const told = () => window.send.mock.calls.splice(0).map(([, payload]) => payload);
  const root = tempFolder();
  writeFolder(root, series());
  const state = new ProjectStore(root).state();
  const view = (rev: number): void =>
    sender.send(EVENTS.onProject, { ...state, rev, folder: { writer: true } });

  // Sent before any window is followed, and `follow` drops it, so the first load tells nothing.
  view(1);
  sender.follow(window);
  window.events.emit("loaded");
  expect(told()).toEqual([]);

  view(2);
  window.events.emit("pageGone", { reason: "crashed" });
  view(3);
  sender.send(EVENTS.onMenu, "go:feedback");
  view(4);
  expect(told()).toMatchObject([{ rev: 2 }, "go:feedback"]);
  window.events.emit("loaded");
  // A second load tells nothing more, since the kept view is cleared once told.
  window.events.emit("loaded");
  expect(told()).toMatchObject([{ rev: 4 }]);
});

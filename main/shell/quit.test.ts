/*
 * Checks the order in which a quit asks and tells: the application first, then its windows, and
 * willQuit once they are closed. Listeners write each event's name into one list, so order and
 * absence can both be compared. All but the last test go through the fake shell; that one gives
 * createQuit its own events, windows and end.
 */
import { expect, test, vi } from "vitest";
import { Emitter } from "./emitter.ts";
import { createFakeShell } from "./fake.fixture.ts";
import { createQuit } from "./quit.ts";
import type { ApplicationEvents } from "./types.ts";

const WINDOW = {
  width: 1520,
  height: 960,
  minWidth: 1180,
  minHeight: 720,
  title: "Mivo",
  titleBar: "hidden",
  buttons: { x: 18, y: 17 },
  background: "#102030",
  show: true,
  page: "/app/index.html",
} as const;

function deskWithWindow() {
  const shell = createFakeShell();
  const window = shell.open(WINDOW);
  const told: string[] = [];
  for (const event of ["beforeQuit", "willQuit", "windowAllClosed"] as const) {
    shell.on(event, () => told.push(event));
  }
  // The window's events go into the same list as the application's, which shows how the two
  // interleave.
  for (const event of ["close", "closed"] as const) window.on(event, () => told.push(event));
  return { shell, window, told };
}

test("a quit asks the application, then each window, before anything ends", () => {
  const { shell, told } = deskWithWindow();
  shell.quit();
  expect(told).toEqual(["beforeQuit", "close", "closed", "willQuit"]);
});

test("a last window that closes outside a quit leaves it to the application", () => {
  const { shell, window, told } = deskWithWindow();
  // Closing the last window ends nothing by itself here; this listener asks for the quit. No
  // window is left to ask by then, so beforeQuit is followed directly by willQuit.
  shell.on("windowAllClosed", () => shell.quit());
  window.close();
  expect(told).toEqual(["close", "closed", "windowAllClosed", "beforeQuit", "willQuit"]);
});

test.each([
  ["the application", ["beforeQuit"]],
  ["a window", ["beforeQuit", "close"]],
])("a quit that %s stops leaves every window open", (who, expected) => {
  // An application that prevents the quit keeps the windows from being asked at all, so "close" is
  // missing from its row. Neither row has "closed" or "willQuit".
  const { shell, window, told } = deskWithWindow();
  if (who === "a window") window.on("close", (event) => event.prevent());
  else shell.on("beforeQuit", (event) => event.prevent());
  shell.quit();
  expect(told).toEqual(expected);
  expect(shell.windows()).toEqual([window]);
});

test("a quit that failed can be asked for again", () => {
  const { shell, told } = deskWithWindow();
  const stop = shell.on("beforeQuit", () => {
    throw new Error("a listener failed");
  });
  // The error reaches the caller, and no window has been asked to close.
  expect(shell.quit).toThrow("a listener failed");
  expect(told).toEqual(["beforeQuit"]);
  stop();
  // With the failing listener gone, this quit runs to its end, so the failed one must not leave
  // the quit marked as under way.
  shell.quit();
  expect(told.at(-1)).toBe("willQuit");
});

test("nothing that fails once every window is closed keeps the process running", () => {
  const events = new Emitter<ApplicationEvents>();
  const end = vi.fn();
  events.on("willQuit", () => {
    throw new Error("a listener failed");
  });
  // With no windows the quit comes straight to willQuit. The listener's error is still thrown to
  // the caller, but end has to be called all the same, and once.
  expect(createQuit(events, () => [], end).quit).toThrow("a listener failed");
  expect(end).toHaveBeenCalledOnce();
});

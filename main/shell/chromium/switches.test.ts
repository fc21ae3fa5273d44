import { expect, test } from "vitest";
import { createSwitches } from "./switches.ts";

test("reads the command line and passes on what the application added", () => {
  const given = ["--user-data-dir=/a=b/c", "--quiet", "-x", "--use-mock-keychain"];
  const switches = createSwitches(["node", "mivo", ...given]);
  expect(switches.value("user-data-dir")).toBe("/a=b/c");
  expect(switches.has("quiet")).toBe(true);
  expect(switches.has("x")).toBe(false);
  switches.append("lang", "fr");
  // Whoever starts a release build can't make it keep its keys in the open.
  expect(switches.isAppended("use-mock-keychain")).toBe(false);
  switches.append("use-mock-keychain");
  expect(switches.isAppended("use-mock-keychain")).toBe(true);
  // A second Chromium on the person's own folder would be the wrong one.
  expect(switches.forBrowser()).toEqual(["--lang=fr", "--use-mock-keychain"]);
});

test("passes on what opens the window in a container, and by which port it is reached", () => {
  const given = ["--no-sandbox", "--remote-debugging-port=9222"];
  expect(createSwitches(["node", "mivo", ...given]).forBrowser()).toEqual(given);
});

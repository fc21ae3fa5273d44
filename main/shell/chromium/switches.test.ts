import { expect, test } from "vitest";
import { createSwitches } from "./switches.ts";

test("reads the command line and passes on what the application added", () => {
  const switches = createSwitches(["node", "mivo", "--user-data-dir=/a=b/c", "--quiet", "-x"]);
  expect(switches.value("user-data-dir")).toBe("/a=b/c");
  expect(switches.has("quiet")).toBe(true);
  expect(switches.has("x")).toBe(false);
  switches.append("lang", "fr");
  switches.append("use-mock-keychain");
  expect(switches.has("use-mock-keychain")).toBe(true);
  // A second Chromium on the person's own folder would be the wrong one.
  expect(switches.forBrowser()).toEqual(["--lang=fr", "--use-mock-keychain"]);
});

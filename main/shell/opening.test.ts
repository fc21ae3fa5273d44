/*
 * Puts a script named xdg-open first on the PATH, so the Linux way of opening starts a real
 * program, and reads back from a file what that was given. Timeouts are faked and never advanced,
 * so only the script's end or a failure to start it settles an opening, not the three seconds'
 * patience.
 */
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createOpening } from "./opening.ts";

let folder: string;
/**
 * Throws as long as the script has never run, since only the script creates this file.
 */
const opened = () => readFileSync(join(folder, "opened"), "utf8");

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "mivo-opening-"));
  const opener = join(folder, "xdg-open");
  writeFileSync(
    opener,
    `#!/bin/sh\nprintf '%s\\n' "$@" >> '${folder}/opened'\nexit \${OPENER:-0}\n`,
  );
  chmodSync(opener, 0o755);
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  // However slow the opener is, it is waited for.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

test("an address reaches the browser whole, and a failure is told", async () => {
  const { openExternal } = createOpening("linux");
  await openExternal("https://example.org/?a=1&b=$(touch x)`id`;'");
  // Parsing the address turns the space into %20 and the quote into %27. The rest arrives
  // unchanged because no shell reads the argument.
  expect(opened()).toBe("https://example.org/?a=1&b=$(touch%20x)`id`;%27\n");
  vi.stubEnv("OPENER", "3");
  await expect(openExternal("https://example.org/")).rejects.toThrow("answered 3");
});

test.each(["file:///etc/passwd", "javascript:alert(1)", "--help", "/usr/bin/id"])(
  "%s is not given to the desktop",
  async (url) => {
    // The first two parse as addresses and fail on their protocol; the last two are no absolute
    // addresses, so the URL constructor throws.
    await expect(createOpening("linux").openExternal(url)).rejects.toThrow();
    expect(opened).toThrow();
  },
);

test("a file is shown by its folder and never opened", async () => {
  const { revealFile, openFolder } = createOpening("linux");
  const film = join(folder, "-film; $(id)", "film.mp4");
  mkdirSync(join(film, ".."));
  writeFileSync(film, "");
  await revealFile(film);
  expect(opened()).toBe(`${join(film, "..")}\n`);
  // The film exists, so it is the check for a folder that refuses it.
  await expect(openFolder(film)).rejects.toThrow("not a folder");
});

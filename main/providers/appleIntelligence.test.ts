/*
 * Runs the reader against real child processes: small shell scripts that print what a helper might
 * say, or fail in the ways a program can. The first tests check how a single run is read, with the
 * result squeezed into one line. The later ones check how `createApple` shares and remembers a
 * reading, and on which machines it starts nothing.
 */
import { chmodSync, existsSync } from "node:fs";
import { dirname, join } from "node:path";
import { expect, test } from "vitest";
import { helper, noHelper, print } from "./appleHelper.fixture.ts";
import { appleAvailability, createApple } from "./appleIntelligence.ts";

/**
 * The 7 is no language and must be dropped: the rows below expect "en,fr".
 */
const ready = { available: true, contextSize: 4096, languages: ["en", 7, "fr"] };
/**
 * `more` is spread last, so a row can replace the protocol.
 */
const answer = (onDevice: unknown, more: object = {}) => ({
  protocol: 1,
  os: "26.1",
  models: { "on-device": onDevice, "private-cloud": { available: false, reason: "noHelper" } },
  ...more,
});

/** In one line: "4096 en,fr", or the reason and its detail. */
async function onDevice(path: string, limitMs?: number): Promise<string> {
  const { models } = await appleAvailability(path, limitMs);
  const model = models["on-device"];
  if (!model.available) return [model.reason, model.detail].filter(Boolean).join(": ");
  const { contextSize, languages, quota } = model;
  return `${contextSize} ${languages}${quota ? ` ${JSON.stringify(quota)}` : ""}`;
}

/**
 * "yes" is not `true`, so `limitReached` is expected as false, while `approaching` stays true.
 */
const quota = { limitReached: "yes", approaching: true, resetAt: "tomorrow" };

// Each row holds the end of the test's name, the printed lines and the expected text. The last
// line that parses as an object wins: "[1]" and "{half" are passed over, but a later answer with
// protocol 2 beats the good one before it.
test.each([
  ["can write", [answer(ready)], "4096 en,fr"],
  [
    "tells its quota",
    [answer({ ...ready, quota })],
    '4096 en,fr {"limitReached":false,"approaching":true,"resetAt":"tomorrow"}',
  ],
  ["holds other lines", ["starting", answer(ready), "[1]", "{half"], "4096 en,fr"],
  [
    "speaks another protocol",
    [answer(ready), answer(ready, { protocol: 2 })],
    "helperFailed: protocol 2",
  ],
  ["has no window", [answer({ ...ready, contextSize: 0 })], "helperFailed: no context size"],
  ["says why not", [answer({ available: false, reason: "modelNotReady" })], "modelNotReady"],
  ["says something else", [answer({ available: false, reason: "tired" })], "helperFailed: tired"],
  ["leaves a model out", [{ protocol: 1 }], "helperFailed"],
  ["says nothing", [""], "helperFailed: no answer"],
])("a helper that %s", async (_way, lines, expected) => {
  // The script prints only when its first argument is "availability". It ends with status 3, which
  // must not spoil the answer.
  expect(
    await onDevice(helper(`[ "$1" = availability ] || exit\n${print(...lines)}\nexit 3`)),
  ).toBe(expected);
});

test("a helper that is missing, can't run or never answers", async () => {
  expect(await onDevice(noHelper)).toBe("noHelper");
  // `exec` puts sleep in the shell's place, so the kill reaches it directly. The limit of 600 ms
  // is rounded to "1 s" in the message.
  expect(await onDevice(helper("exec sleep 60"), 600)).toBe("helperFailed: no answer in 1 s");
  const locked = helper("");
  // The file is there but may not be executed, so the reason must differ from that of a missing
  // helper.
  chmodSync(locked, 0o600);
  expect(await onDevice(locked)).toMatch(/^helperFailed: spawn .*EACCES/);
});

const tahoe = { platform: "darwin", kernelRelease: "25.0.0" } as const;

test("the desk asks once at a time and remembers the answer", async () => {
  const path = helper(`echo . >> asked\n${print(answer(ready))}`);
  const apple = createApple(path, tahoe);
  expect([apple.state(), apple.access()]).toEqual([undefined, path]);
  // Two checks in the same turn must share one run. A second run would make another object, and
  // `toBe` would fail.
  const [first, second] = await Promise.all([apple.check(), apple.check()]);
  expect(second).toBe(first);
  expect(apple.state()).toBe(first);
  expect(first).toMatchObject({ os: "26.1", checkedAt: expect.stringMatching(/^\d{4}-.*Z$/) });
  expect(createApple(noHelper, tahoe).access()).toBeNull();
});

// The Linux release is higher than the one required, so the platform must be checked as well as
// the number.
test.each([
  ["an older Mac", { ...tahoe, kernelRelease: "24.6.0" }],
  ["another system", { platform: "linux", kernelRelease: "30.1.0" } as const],
])("%s never starts the helper", async (_system, machine) => {
  const path = helper("touch started");
  const apple = createApple(path, machine);
  const unsupported = { available: false, reason: "unsupportedOS" };
  expect((await apple.check()).models).toEqual({
    "on-device": unsupported,
    "private-cloud": unsupported,
  });
  expect(apple.access()).toBeNull();
  // The script would leave this file in its own folder, so its absence shows that it never ran.
  expect(existsSync(join(dirname(path), "started"))).toBe(false);
});

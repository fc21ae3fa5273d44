import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, expect, test } from "vitest";
import { startMock } from "../../mock/server.ts";
import { buildProgram } from "../../scripts/build.mjs";
import type { Draft } from "../../shared/records.ts";
import { event, STALL, scriptedService } from "../providers/text/scripted.fixture.ts";
import { ProjectStore } from "../store/store.ts";

/** By then a desk has saved what it was sent, however busy its machine is. */
const SAVED_MS = 60_000;

const WORDS = Array.from({ length: 100 }, (_, i) => `${i} bells ring at night. `);

const mock = await startMock();
/** Falls silent after its last word: no desk comes to an end here, however late it is looked at. */
const silentService = await scriptedService();
silentService.pieces = [
  ...WORDS.map((content) => event({ choices: [{ delta: { content } }] })),
  STALL,
];
const folder = mkdtempSync(join(tmpdir(), "mivo-killed-"));
let desk: string;
beforeAll(async () => {
  const source = fileURLToPath(new URL("killed.fixture.ts", import.meta.url));
  desk = await buildProgram(source, folder, "desk.mjs");
});
afterAll(async () => {
  await mock.close();
  rmSync(folder, { recursive: true, force: true });
});

/** Has a show written, and kills the desk as soon as its draft is as the moment wants it. */
async function killedAt(
  name: string,
  moment: (draft: Draft) => boolean,
  origin = silentService.base,
) {
  const root = join(folder, name);
  const [heard, saved] = [join(folder, `${name}.heard`), join(folder, `${name}.saved`)];
  mkdirSync(root);
  // The desk may be killed before it notes anything.
  writeFileSync(saved, "");
  writeFileSync(join(root, "mivo.json"), "{}");
  const child = spawn(process.execPath, [desk, root, origin, "key", heard, saved], {
    stdio: "inherit",
  });
  const gone = once(child, "exit");
  const store = new ProjectStore(root);
  const draftNow = () => store.draft("run_1");
  for (let draft = draftNow(); child.exitCode === null; draft = draftNow()) {
    if (draft && moment(draft)) child.kill("SIGKILL");
    if (child.killed) break;
    await sleep(1);
  }
  await gone;
  const lines = readFileSync(saved, "utf8").trim().split("\n");
  return { draft: draftNow(), heard, lastSaved: Number(lines.at(-1)) };
}

test("what had arrived is on disk, whenever the desk is killed", async () => {
  const lengths = Array.from({ length: 12 }, (_, i) => i * 120);
  const desks = lengths.map(async (length) => {
    const died = await killedAt(`at${length}`, ({ text }) => text.length >= length);
    const { status, text = "" } = died.draft ?? {};
    expect([status, text.length >= length]).toEqual(["streaming", true]);
    expect(text.length).toBeGreaterThanOrEqual(died.lastSaved);
    if (length > 0) expect(readFileSync(died.heard, "utf8").startsWith(text)).toBe(true);
  });
  await Promise.all(desks);
});

test("nothing that arrived is missing when the desk is killed in a silence, or after the answer", async () => {
  const whole = WORDS.join("");
  const late = Date.now() + SAVED_MS;
  const silent = await killedAt("silent", ({ text }) => text === whole || Date.now() > late);
  expect(silent.draft).toMatchObject({ status: "streaming", text: whole });

  const landed = await killedAt("landed", ({ status }) => status === "landed", mock.origin);
  expect(landed.draft).toMatchObject({
    status: "landed",
    text: readFileSync(landed.heard, "utf8"),
  });
  expect(JSON.parse(landed.draft?.text ?? "")).toHaveProperty("plan");
});

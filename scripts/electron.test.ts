/*
 * Tries findElectron and runElectron on small shell scripts in Electron's place, so nothing is
 * downloaded and no window opens. A fresh folder for each test serves as the package's folder: the
 * install.js written there plays the fetching, and may leave path.txt and dist/Electron.
 * console.log is silenced for the whole file, and its last call shows what the user was told. The
 * interrupt is tried in a separate process, since it must reach a whole process group.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { findElectron, runElectron } from "./electron.mjs";
import { ROOT } from "./setup.mjs";

/** What the package's own program leaves: where Electron lies, and that one. */
const fetched = (program: string) => `
  const { mkdirSync, writeFileSync } = require("fs");
  mkdirSync(__dirname + "/dist");
  writeFileSync(__dirname + "/dist/Electron", "#!/bin/sh\\n${program}", { mode: 0o755 });
  writeFileSync(__dirname + "/path.txt", "Electron");`;

let folder: string;
const said = vi.spyOn(console, "log").mockImplementation(() => {});
const lastWords = () => said.mock.lastCall?.[0];

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "mivo-electron-"));
  vi.stubEnv("MIVO_CHROMIUM", "");
});
afterEach(() => {
  rmSync(folder, { recursive: true });
  vi.unstubAllEnvs();
  // Forgets the calls but stays silent. A test below expects that nothing has been said yet.
  said.mockClear();
});

function program(text: string): string {
  const file = join(folder, "program");
  writeFileSync(file, `#!/bin/sh\n${text}\n`, { mode: 0o755 });
  return file;
}

test.each([
  ["a Mac opens Mivo in Electron", "darwin", "", true],
  ["a Mac whose creator names a Chromium fetches nothing", "darwin", "/chromium", false],
  ["Linux fetches nothing", "linux", "", false],
] as const)("%s", (_, platform, chromium, inElectron) => {
  vi.stubEnv("MIVO_CHROMIUM", chromium);
  writeFileSync(join(folder, "install.js"), fetched("exit 0"));
  const found = inElectron ? join(folder, "dist", "Electron") : null;
  expect(findElectron(folder, platform)).toBe(found);
  // Only install.js writes path.txt, so its absence shows that nothing was fetched.
  expect(existsSync(join(folder, "path.txt"))).toBe(inElectron);
});

// In the second case the fetch succeeds, but the program aborts itself when asked for its version.
// A signal leaves the status null, which is not 0, so it counts as not running.
test.each([
  ["can't fetch Electron", "process.exit(1)", "Electron could not be fetched"],
  ["is too old for Electron", fetched("kill -ABRT $$"), "Mivo could not open in Electron"],
])("a Mac that %s opens Mivo in Chromium, and says so", (_, install, words) => {
  writeFileSync(join(folder, "install.js"), install);
  expect(findElectron(folder, "darwin")).toBeNull();
  expect(lastWords()).toMatch(new RegExp(`^${words}, so .+ in Chromium this time.$`));
});

test("what is fetched is checked against the package's own checksums, whatever npm is set to", () => {
  vi.stubEnv("npm_config_electron_use_remote_checksums", "true");
  vi.stubEnv("electron_use_remote_checksums", "1");
  const remote =
    "Object.entries(process.env).some(([name, on]) => /remote_checksums$/.test(name) && on)";
  // The install ends with 1 when either variable still holds a value, and findElectron would then
  // answer null.
  writeFileSync(join(folder, "install.js"), `if (${remote}) process.exit(1); ${fetched("exit 0")}`);
  expect(findElectron(folder, "darwin")).not.toBeNull();
});

test("a terminal inside another Electron program has the desk start all the same", async () => {
  vi.stubEnv("ELECTRON_RUN_AS_NODE", "1");
  // The script ends with 0 only if the variable is gone. Otherwise it ends with 1, which
  // runElectron answers as null.
  expect(await runElectron(program('[ -z "$ELECTRON_RUN_AS_NODE" ]'))).toBe(0);
});

test("only a desk that never opened a window is opened again in Chromium", async () => {
  expect(await runElectron(program('[ "$1" = /clone ] && exit 0'), "/clone")).toBe(0);
  expect(await runElectron(program("exit 3"))).toBe(3);
  // SIGKILL leaves no code, so the answer is 2, and it is not among CRASHES, so nothing is
  // printed. SIGTRAP is among them and brings the hint about MIVO_CHROMIUM.
  expect(await runElectron(program("kill -9 $$"))).not.toBeNull();
  expect(lastWords()).toBeUndefined();
  expect(await runElectron(program("kill -TRAP $$"))).not.toBeNull();
  expect(lastWords()).toContain("set MIVO_CHROMIUM");
  expect(await runElectron(program("exit 1"))).toBeNull();
  // A missing program raises "error" instead of "exit", and is answered like the code 1.
  expect(await runElectron(join(folder, "missing"))).toBeNull();
  expect(lastWords()).toContain("so it opens in Chromium this time");
});

test("an interrupt in the terminal leaves it to the desk when both end", async () => {
  const desk = program("trap 'sleep 0.3; exit 7' INT; echo up; while :; do sleep 0.05; done");
  const lines = `import(${JSON.stringify(join(ROOT, "scripts", "electron.mjs"))})
    .then(({ runElectron }) => runElectron(${JSON.stringify(desk)}))
    .then((code) => process.exit(code))`;
  const start = spawn(process.execPath, ["-e", lines], {
    detached: true,
    stdio: ["ignore", "pipe", "inherit"],
  });
  await once(start.stdout, "data");
  // The negative id reaches the whole group that detached created, as Ctrl+C would. The desk takes
  // 0.3 seconds to end, and the process around it must outlast that to pass on the 7.
  process.kill(-Number(start.pid), "SIGINT");
  expect(await once(start, "exit")).toEqual([7, null]);
});

// The desk checks itself as it ships: built for release, with every setting of a developer's in its way.
import { spawnSync } from "node:child_process";
import { join } from "node:path";
import { expect, test } from "vitest";
import { buildProgram } from "../scripts/build.mjs";
import { fetchElectron } from "../scripts/electron.mjs";
import { ROOT } from "./desk.ts";
import { temporaryFolder } from "./home.ts";

const folder = temporaryFolder();

// Nobody answers there.
const NOWHERE = "http://127.0.0.1:9";

// A Mac that has Electron opens Mivo in it.
const electron = process.platform === "darwin" ? fetchElectron() : null;
const HOSTS: [name: string, program: string][] = [["Chromium", process.execPath]];
if (electron) HOSTS.push(["Electron", electron]);

function selfTest(program: string, name: string, host = process.execPath) {
  const profile = join(folder, name);
  return spawnSync(host, [program], {
    encoding: "utf8",
    // For a desk that hangs before its own budget counts. It would take a gentler signal for a quit.
    timeout: 300_000,
    killSignal: "SIGKILL",
    env: {
      ...process.env,
      TMPDIR: folder,
      MIVO_SMOKE: "1",
      MIVO_SMOKE_STOCK: "1",
      MIVO_USER_DATA: profile,
      MIVO_SMOKE_SAMPLES: "required",
      MIVO_MOCK_PROVIDERS: NOWHERE,
      MIVO_NOW: "2030-01-01T00:00:00Z",
      MIVO_COMMIT_FAULT: "1",
      MIVO_STATS_SINK: NOWHERE,
      MIVO_UPDATE_FEED: NOWHERE,
    },
  });
}

test.each(HOSTS)("a release build passes its self-test in %s", async (name, host) => {
  const main = join(ROOT, "main", "index.ts");
  const program = await buildProgram(main, join(ROOT, "dist", "release"), "index.js", true);
  const { status, stdout, stderr } = selfTest(program, name, host);
  expect(stderr).not.toContain("smoke: FAIL");
  expect(stdout).toMatch(/^smoke: PASS$/m);
  expect(status).toBe(0);
});

test("a development build fails it, and says why", () => {
  const { status, stdout, stderr } = selfTest(
    join(ROOT, "dist", "main", "index.js"),
    "development",
  );
  expect(stderr).toContain(
    "smoke: FAIL — the desk took itself for a development desk: this bundle was not built for release\n",
  );
  expect(stdout).not.toContain("PASS");
  expect(status).toBe(1);
});

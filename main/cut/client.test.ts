/*
 * Runs the cut renderer's client against real child processes, with small shell scripts in place
 * of the program. Each test writes its script into a fresh folder, calls the client and looks at
 * the answer or the error. The render tests also check that the temp folder is empty afterwards.
 * The last cases feed single lines straight to the parser.
 */
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { type CutRenderer, createCutRenderer } from "./client.ts";
import { episode, scene } from "./episode.fixture.ts";
import { parseCutLine } from "./events.ts";
import { renderSpec } from "./timeline.ts";

let folder: string;
let cut: CutRenderer;

beforeEach(() => {
  // The folder serves as the app's path and holds temp, so both the program and the work folders
  // vanish with it after the test.
  folder = mkdtempSync(join(tmpdir(), "mivo-client-test-"));
  const temp = join(folder, "temp");
  mkdirSync(temp);
  cut = createCutRenderer(createFakeShell({ paths: { appPath: folder, temp } }));
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

/** Puts a shell script in the renderer's place. */
function program(script: string) {
  const bin = join(folder, "resources", "bin");
  mkdirSync(bin, { recursive: true });
  writeFileSync(join(bin, "mivo-cut"), `#!/bin/sh\n${script}\n`);
  // Without the execute bit neither cutAvailable nor spawn would accept the script.
  chmodSync(join(bin, "mivo-cut"), 0o755);
}

const spec = renderSpec(episode("series", [scene([{}])], { out: "/movie.mp4" }), "cut");
const print = (...lines: object[]) =>
  lines.map((line) => `printf '%s\\n' '${JSON.stringify(line)}'`).join("\n");
const done = { type: "done", out: "/movie.mp4", durationSec: 2 };

test("a render tells its progress, also where a line or a letter comes in two pieces", async () => {
  const onProgress = vi.fn();
  // The script first checks its arguments and the spec file. It then splits the two bytes of é
  // (octal 303 and 251) over two writes, sends a blank line, and ends its last line without a
  // newline.
  program(`
    test "$1" = render && grep -q '"version":1' "$2" || exit 3
    printf '{"type":"progress","note":"\\303'; sleep 0.1; printf '\\251","done":0.5}\\n\\n'
    printf '%s' '${JSON.stringify(done)}'`);
  expect(await cut.renderCut(spec, onProgress)).toEqual({ out: "/movie.mp4", durationSec: 2 });
  expect(onProgress.mock.calls).toEqual([[0.5]]);
  expect(readdirSync(join(folder, "temp"))).toEqual([]);
});

/**
 * One character more than the longest unfinished line the client accepts, 1,048,576.
 */
const long = `head -c 1048577 /dev/zero | tr '\\0' x`;

// Each row holds a name, a script and the expected message. Where a script sleeps, exec puts sleep
// in the shell's own process, so that the kill reaches it; a separate child would keep the output
// open and hold up the test. In the last row 8,192 characters are kept: 8,187 of x and the five of
// " last", while "first" is lost.
test.each([
  [
    "says what went wrong, then tidies up",
    print({ type: "error", message: "No such clip" }, done),
    "No such clip",
  ],
  [
    "met a full disk",
    print({ type: "error", message: "Error writing trailer", diskFull: true }),
    "ENOSPC: ",
  ],
  ["talks of something else", print({ type: "done", out: "/movie.mp4" }), "Invalid mivo-cut event"],
  ["answers twice", `${print(done, done)}\nexec sleep 9`, "mivo-cut returned more than one result"],
  ["never ends its line", `${long}\nexec sleep 9`, "mivo-cut returned an oversized event"],
  [
    "names another movie",
    print({ ...done, out: "/other.mp4" }),
    "mivo-cut returned an unexpected output",
  ],
  ["says nothing", "exit 0", "mivo-cut exited without a result"],
  ["fails without a word", `${print(done)}\nexit 4`, "mivo-cut stopped (4)"],
  [
    "is killed half-way",
    `${print({ type: "progress", done: 0.5 })}\nkill -KILL $$`,
    "mivo-cut stopped (SIGKILL)",
  ],
  [
    "complains at length",
    `printf 'first' >&2; ${long} >&2; printf ' last' >&2; exit 1`,
    /^x{8187} last$/,
  ],
])("a render fails when the program %s", async (_, script, message) => {
  program(script);
  await expect(cut.renderCut(spec, () => {})).rejects.toThrow(message);
  expect(readdirSync(join(folder, "temp"))).toEqual([]);
});

test("what the program's last child says still counts", async () => {
  // The shell exits at once, but its background child still holds the output. Settling on the exit
  // rather than on the close would miss the result.
  program(`{ sleep 0.2; ${print(done)}; } &\nexit 0`);
  expect(await cut.renderCut(spec, () => {})).toEqual({ out: "/movie.mp4", durationSec: 2 });
});

test("without the program nothing is made, and it says so", async () => {
  // No script has been written yet, so the file is not there. An empty one is enough to count as
  // available, since only the right to execute is tested.
  expect(cut.cutAvailable()).toBe(false);
  await expect(cut.probe("/clip.mp4")).rejects.toThrow("ENOENT");
  program("");
  expect(cut.cutAvailable()).toBe(true);
});

const probed = { durationSec: 2, hasAudio: true, hasVideo: false, width: null, height: null };

test("a probe answers what the program measured, and nothing else", async () => {
  // The extra codec passes the event's rule but must not reach the caller.
  program(print({ type: "probe", ...probed, codec: "aac" }));
  expect(await cut.probe("/clip.mp4")).toEqual(probed);
  program(print(done));
  await expect(cut.probe("/clip.mp4")).rejects.toThrow("mivo-cut returned no probe");
});

// The second row shows that width and height must be present, if only as null. The type
// "constructor" would be found on a plain object, though no rule has that name.
test.each([
  { type: "probe", ...probed, width: 0 },
  { type: "probe", durationSec: 2, hasAudio: true, hasVideo: false },
  { type: "progress", done: 1.1 },
  { type: "error", message: "" },
  { type: "constructor" },
  ["done"],
  null,
])("%j is no event", (event) => {
  expect(() => parseCutLine(JSON.stringify(event))).toThrow("Invalid mivo-cut event");
});

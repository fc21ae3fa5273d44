/*
 * Starts mivo-cut as a child process for each request and turns its lines of JSON into one
 * promise. Renders, stills and sound extracts go through a shared step that checks that the answer
 * names the file asked for, while a probe takes the measurements from its answer. Progress is
 * passed on as it arrives, but success waits until the program has ended and closed its output.
 * Requests share no state here.
 */
import { spawn } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { CutEvent, Probe } from "../../shared/cut/events.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { type ProgramPlaces, programPath } from "../programPath.ts";
import type { Facts, Paths } from "../shell/types.ts";
import { diskFull } from "../store/recordFiles.ts";
import { parseCutLine } from "./events.ts";
import { inWorkFolder } from "./workFolder.ts";

/** Runs the cut renderer, a program of its own that makes every movie, still and sound extract of the desk. */

interface WrittenMovie {
  out: string;
  durationSec: number;
}

export interface CutRenderer {
  /**
   * Tells only whether the file may be executed, not whether it works.
   */
  cutAvailable(): boolean;
  /** Progress goes from 0 to 1. */
  renderCut(spec: RenderSpec, onProgress: (done: number) => void): Promise<WrittenMovie>;
  probe(file: string): Promise<Probe>;
  /** Writes a JPEG of the video at that second. */
  still(file: string, atSec: number, out: string): Promise<void>;
  /** Writes the video's sound as MPEG-4 audio. */
  extractAudio(file: string, out: string): Promise<void>;
}

const cutHelperPath = (places: ProgramPlaces): string => programPath("mivo-cut", places);

export function createCutRenderer(shell: {
  facts: Pick<Facts, "packaged">;
  paths: Pick<Paths, "appPath" | "resourcesPath" | "temp">;
}): CutRenderer {
  // Worked out anew for each call, so a program put in place later is found without creating the
  // renderer again.
  const program = () => cutHelperPath({ packaged: shell.facts.packaged, ...shell.paths });

  async function write(
    args: readonly string[],
    out: string,
    onProgress?: (done: number) => void,
  ): Promise<WrittenMovie> {
    // A probe's answer or another file's name is refused, so the caller never takes a different
    // movie for its own.
    const result = await run(program(), args, onProgress);
    if (result.type !== "done" || result.out !== out) {
      throw new Error("mivo-cut returned an unexpected output");
    }
    return { out, durationSec: result.durationSec };
  }

  return {
    cutAvailable() {
      try {
        accessSync(program(), constants.X_OK);
        return true;
      } catch {
        return false;
      }
    },
    renderCut: (spec, onProgress) =>
      inWorkFolder(shell.paths.temp, "cut-spec", async (folder) => {
        const file = join(folder, "spec.json");
        // The spec goes through a file that only its owner may read and write. The program reads
        // it from the work folder, so the callback must not finish before the render does.
        await writeFile(file, JSON.stringify(spec), { mode: 0o600 });
        return await write(["render", file], spec.out, onProgress);
      }),
    async probe(file) {
      const result = await run(program(), ["probe", file]);
      if (result.type !== "probe") throw new Error("mivo-cut returned no probe");
      // Copies the five measurements by name, since the event may carry further members.
      const { durationSec, hasAudio, hasVideo, width, height } = result;
      return { durationSec, hasAudio, hasVideo, width, height };
    },
    async still(file, atSec, out) {
      await write(["still", file, String(atSec), out], out);
    },
    async extractAudio(file, out) {
      await write(["audio", file, out], out);
    },
  };
}

type Result = Extract<CutEvent, { type: "done" | "probe" }>;

/**
 * Counts characters of a line that has not ended yet, so output without a newline cannot pile up.
 */
const LINE_MAX = 1_048_576;
const ERROR_TAIL = 8192;

/** Settles only once the program has closed its output: what it says last may be what counts. */
function run(
  program: string,
  args: readonly string[],
  onProgress?: (done: number) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { stdio: ["ignore", "pipe", "pipe"] });
    let pending = "";
    let errors = "";
    let result: Result | undefined;
    let failure: unknown;

    // Keeps the first failure and asks the program to stop. The promise is rejected later, on
    // close, so a second failure cannot replace the cause.
    const fail = (error: unknown) => {
      failure ??= error;
      child.kill();
    };
    const read = (line: string) => {
      // After a failure the remaining lines no longer matter. Blank lines are skipped, as is the
      // empty rest when the output ended in a newline.
      if (failure !== undefined || line.trim() === "") return;
      try {
        // Bad JSON, an unknown event and an error thrown by onProgress all land in the catch
        // below, which stops the program.
        const event = parseCutLine(line);
        // The program ends by itself after an error, once it has tidied up.
        if (event.type === "error")
          failure = event.diskFull ? diskFull() : new Error(event.message);
        else if (event.type === "progress") onProgress?.(event.done);
        else if (result) throw new Error("mivo-cut returned more than one result");
        else result = event;
      } catch (error) {
        fail(error);
      }
    };

    // Decoding on the stream holds back half a letter until its other bytes arrive.
    child.stdout.setEncoding("utf8").on("data", (text: string) => {
      // The piece after the last newline waits for more: "ab\ncd" gives the line "ab" and leaves
      // "cd" pending.
      const lines = (pending + text).split("\n");
      pending = lines.pop() ?? "";
      for (const line of lines) read(line);
      if (pending.length > LINE_MAX) {
        pending = "";
        fail(new Error("mivo-cut returned an oversized event"));
      }
    });
    child.stderr.setEncoding("utf8").on("data", (text: string) => {
      // Keeps the end of what the program complained about, where the last words are.
      errors = (errors + text).slice(-ERROR_TAIL);
    });
    child.on("error", (error) => {
      failure ??= error;
      // Without a pid the program never started, so there is nothing to wait for. Otherwise the
      // close settles it.
      if (child.pid === undefined) reject(error);
    });
    child.on("close", (code, signal) => {
      // The last line may lack its newline, so the rest is read before anything is decided.
      read(pending);
      // A reported failure comes before the exit code, and the code before a result: a "done"
      // followed by exit 4 is still a failure. On a kill the code is null and the signal is named
      // instead.
      if (failure !== undefined) reject(failure);
      else if (code !== 0) {
        reject(new Error(errors.trim() || `mivo-cut stopped (${signal ?? code})`));
      } else if (result) resolve(result);
      else reject(new Error("mivo-cut exited without a result"));
    });
  });
}

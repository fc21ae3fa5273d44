/** Runs ffmpeg and ffprobe, which do the decoding and encoding. */
import { spawn } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { createInterface } from "node:readline";
import type { Readable } from "node:stream";

/** Where package managers put programs that an application started from the Dock has no PATH to. */
const USUAL_FOLDERS = ["/opt/homebrew/bin", "/usr/local/bin", "/usr/bin"];
const ERROR_TAIL = 4000;

interface RunOptions {
  cwd?: string;
  /** Gets each line of standard output as it comes; without it the output is gathered. */
  onLine?: (line: string) => void;
  input?: Readable;
}

export interface Tools {
  /** Answers what the program wrote; fails with a `ToolFailure` when it did not end well. */
  ffmpeg(args: readonly string[], options?: RunOptions): Promise<Buffer>;
  ffprobe(args: readonly string[]): Promise<Buffer>;
}

/** A program that ended badly. */
export class ToolFailure extends Error {
  /** The first thing that it complained of: the rest follows from that. */
  override readonly cause: string;
  constructor(errors: string) {
    super(errors);
    const [first = ""] = errors.split("\n");
    this.cause = first.replace(/^\[[^\]]* @ 0x[0-9a-f]+\] |^file:.*: /, "").replace(/\.+$/, "");
  }
}

/** Every program started through these tools ends when the job is stopped. */
export function createTools(env: NodeJS.ProcessEnv, { signal }: AbortController): Tools {
  const run = (program: "ffmpeg" | "ffprobe", args: readonly string[], options?: RunOptions) =>
    runProgram(find(program, env), ["-v", "error", ...args], signal, options);
  return {
    ffmpeg: (args, options) => run("ffmpeg", ["-nostdin", "-y", ...args], options),
    ffprobe: (args) => run("ffprobe", args),
  };
}

/** Has ffmpeg write frames, and answers how many: it calls it a success when there were none. */
export async function writeFrames(
  tools: Tools,
  args: readonly string[],
  { cwd, onFrames }: { cwd?: string; onFrames?: (written: number) => void } = {},
): Promise<number> {
  let written = 0;
  await tools.ffmpeg(["-progress", "pipe:1", "-stats_period", "0.5", "-nostats", ...args], {
    ...(cwd ? { cwd } : {}),
    onLine(line) {
      const [, frames] = /^frame=\s*(\d+)/.exec(line) ?? [];
      if (frames === undefined) return;
      written = Number(frames);
      onFrames?.(written);
    },
  });
  return written;
}

function find(program: "ffmpeg" | "ffprobe", env: NodeJS.ProcessEnv): string {
  const setting = `MIVO_${program.toUpperCase()}`;
  const named = env[setting];
  const folders = [...(env.PATH ?? "").split(delimiter).filter(Boolean), ...USUAL_FOLDERS];
  const found = named ? [named] : folders.map((folder) => join(folder, program));
  const path = found.find(isExecutable);
  if (path) return path;
  throw new Error(
    named
      ? `${setting} names ${named}, which can't be run.`
      : `${program} was not found. Install FFmpeg, or set ${setting} to the program's path.`,
  );
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function runProgram(
  program: string,
  args: readonly string[],
  signal: AbortSignal,
  { cwd, onLine, input }: RunOptions = {},
): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    // Nothing that it leaves behind is kept, so it need not end in good order.
    const child = spawn(program, args, {
      cwd,
      signal,
      killSignal: "SIGKILL",
      stdio: [input ? "pipe" : "ignore", "pipe", "pipe"],
    });
    const output: Buffer[] = [];
    let errors = "";
    let failure: Error | undefined;
    if (onLine && child.stdout) createInterface(child.stdout).on("line", onLine);
    else child.stdout?.on("data", (data: Buffer) => output.push(data));
    child.stderr?.on("data", (data: Buffer) => {
      errors = (errors + data.toString("utf8")).slice(-ERROR_TAIL);
    });
    if (input && child.stdin) {
      // When the program ends early its own words say why.
      child.stdin.on("error", () => input.destroy());
      input.on("error", (error) => {
        failure = error;
        child.kill("SIGKILL");
      });
      input.pipe(child.stdin);
    }
    child.on("error", (error) => {
      failure = error;
      if (child.pid === undefined) reject(error);
    });
    child.on("close", (code, endedBy) => {
      if (signal.aborted) reject(signal.reason);
      else if (failure) reject(failure);
      else if (code === 0) resolve(Buffer.concat(output));
      else reject(new ToolFailure(errors.trim() || `it stopped (${endedBy ?? code})`));
    });
  });
}

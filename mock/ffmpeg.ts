import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Makes media with the programs of this machine, a few at a time, and nothing twice. */

const AT_ONCE = 4;
let running = 0;
const waiting: (() => void)[] = [];

/** A board asks for a hundred pictures at once. */
async function inTurn<T>(work: () => Promise<T>): Promise<T> {
  if (running >= AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve));
  else running++;
  try {
    return await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
}

function run(program: string, args: readonly string[], cwd: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { cwd });
    let said = "";
    child.stderr.on("data", (chunk) => {
      said += chunk;
    });
    child.on("error", reject);
    child.on("close", (code) => {
      if (code === 0) resolve();
      else reject(new Error(`${program} failed: ${said.trim()}`));
    });
  });
}

/**
 * Runs ffmpeg in a folder that holds the given files, and answers the file that it wrote there. Another program may
 * write a file for it first.
 */
export const make = (
  output: string,
  files: Readonly<Record<string, string | Uint8Array>>,
  args: readonly string[],
  before?: readonly [program: string, ...args: string[]],
): Promise<Buffer> =>
  inTurn(async () => {
    const folder = await mkdtemp(join(tmpdir(), "mivo-mock-"));
    try {
      for (const [name, content] of Object.entries(files)) {
        await writeFile(join(folder, name), content);
      }
      if (before) await run(before[0], before.slice(1), folder);
      await run("ffmpeg", ["-nostdin", "-v", "error", "-y", ...args, output], folder);
      return await readFile(join(folder, output));
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  });

const KEPT_BYTES = 256 * 1024 * 1024;
const kept = new Map<string, Promise<Buffer>>();
let keptBytes = 0;

/** What was made before is not made again. */
export async function once(order: unknown, work: () => Promise<Buffer>): Promise<Buffer> {
  const key = createHash("sha256").update(JSON.stringify(order)).digest("hex");
  const before = kept.get(key);
  if (before) return before;
  const made = work();
  kept.set(key, made);
  try {
    keptBytes += (await made).length;
  } catch (error) {
    kept.delete(key);
    throw error;
  }
  for (const [oldest, media] of kept) {
    if (keptBytes <= KEPT_BYTES) break;
    kept.delete(oldest);
    keptBytes -= (await media).length;
  }
  return made;
}

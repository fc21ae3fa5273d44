#!/usr/bin/env node
/**
 * The cut renderer. It is told what to do on its command line and answers with one JSON object a
 * line on standard output.
 */
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import type { CutEvent } from "../../shared/cut/events.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { extractAudio, still } from "./extract.ts";
import { createTools } from "./ffmpeg.ts";
import { probe } from "./probe.ts";
import { readSpec } from "./readSpec.ts";
import { render } from "./render.ts";

const VERSION = "mivo-cut 1.0";
const USAGE = `Usage: mivo-cut render <spec.json>
       mivo-cut probe <file>
       mivo-cut still <file> <atSec> <out.jpg>
       mivo-cut audio <file> <out.m4a>
       mivo-cut --version`;

const answer = (line: CutEvent) => process.stdout.write(`${JSON.stringify(line)}\n`);

/** Ends all that runs; whoever waits for it then removes what it had begun to write. */
const stop = new AbortController();
const tools = createTools(process.env, stop);
const fonts = join(dirname(fileURLToPath(import.meta.url)), "fonts");

async function run([command, ...args]: string[]): Promise<CutEvent | null> {
  const [file, second, third] = args;
  if (command === "render" && file !== undefined) {
    const spec = await readSpec(file);
    return { type: "done", out: spec.out, durationSec: await renderAloud(spec) };
  }
  if (command === "probe" && file !== undefined) {
    return { type: "probe", ...(await probe(tools, file)) };
  }
  if (command === "still" && file !== undefined && third !== undefined) {
    const atSec = Number(second);
    if (!(atSec >= 0)) return null;
    await still(tools, file, atSec, third);
    return { type: "done", out: third, durationSec: 0 };
  }
  if (command === "audio" && file !== undefined && second !== undefined) {
    await extractAudio(tools, file, second);
    return { type: "done", out: second, durationSec: (await probe(tools, second)).durationSec };
  }
  return null;
}

/** Tells every second how far it is, also when nothing moved: so a reader that went away is noticed. */
async function renderAloud(spec: RenderSpec): Promise<number> {
  let done = 0;
  const tell = () => answer({ type: "progress", done });
  const onProgress = (now: number) => {
    done = Math.max(done, Math.min(1, now));
  };
  tell();
  const clock = setInterval(tell, 1000);
  try {
    return await render(spec, { tools, stop, fonts, onProgress });
  } finally {
    clearInterval(clock);
  }
}

async function main(): Promise<void> {
  const args = process.argv.slice(2);
  if (args[0] === "--version") {
    process.stdout.write(`${VERSION}\n`);
    return;
  }
  let endedBy: NodeJS.Signals | undefined;
  for (const signal of ["SIGTERM", "SIGINT", "SIGHUP"] as const) {
    process.once(signal, () => {
      endedBy = signal;
      stop.abort(new Error("The render was stopped."));
    });
  }
  process.stdout.on("error", () => stop.abort(new Error("Nobody reads the answer.")));
  try {
    const result = await run(args);
    if (result) answer(result);
    else {
      process.stderr.write(`${USAGE}\n`);
      process.exitCode = 2;
    }
  } catch (error) {
    // Ended from outside, it says so the way a program without these clean-ups would.
    if (endedBy) {
      process.kill(process.pid, endedBy);
      return;
    }
    const message = error instanceof Error ? error.message : String(error);
    // The second is what a shared disk says to who has used up their part of it.
    const isFull = /no space left on device|dis[ck] quota exceeded/i.test(message);
    answer({ type: "error", message, ...(isFull && { diskFull: true }) });
    process.exitCode = 1;
  }
}

await main();

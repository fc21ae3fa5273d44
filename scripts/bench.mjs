// Runs the measurements of bench/: all of them, or those that are named.
import { spawnSync } from "node:child_process";
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { buildIfChanged, buildProgram } from "./build.mjs";
import { ROOT } from "./setup.mjs";

export async function bench(/** @type {string[]} */ names) {
  await buildIfChanged();
  const folder = join(ROOT, "bench");
  // Fixtures and limits.ts are passed over here alone: names given by the caller don't go through
  // this filter.
  const all = readdirSync(folder)
    .filter((file) => file.endsWith(".ts") && !file.endsWith(".fixture.ts") && file !== "limits.ts")
    .map((file) => basename(file, ".ts"));
  const programs = mkdtempSync(join(tmpdir(), "mivo-bench-"));
  try {
    for (const name of names.length > 0 ? names : all) {
      console.log(`\n— ${name}`);
      const program = await buildProgram(join(folder, `${name}.ts`), programs, `${name}.mjs`);
      // Blocks until the measurement's process ends, so that one never runs beside the next.
      const { status } = spawnSync(process.execPath, [program], { cwd: ROOT, stdio: "inherit" });
      // A failure marks the exit code and lets the rest run. A program ended by a signal has the
      // status null, and counts as failed too.
      if (status !== 0) process.exitCode = 1;
    }
  } finally {
    rmSync(programs, { recursive: true, force: true });
  }
}

// What `npm test` and `npm run check` run, and how their results are counted.
import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "./build.mjs";
import { ROOT } from "./setup.mjs";

/** @typedef {{ passed: number, failed: number, skipped: number }} Count */

/** Types, lint and format: each command is one check that passes or fails. */
export function check() {
  return total([
    command("Types of the shared rules", "tsc", "-p", "shared"),
    command("Types of the main process", "tsc", "-p", "."),
    command("Types of the window", "tsc", "-p", "renderer"),
    command("Types of the bridge", "tsc", "-p", "bridge"),
    command("Lint and format", "biome", "check", "--error-on-warnings"),
  ]);
}

/** Every stage runs, whatever the ones before it found; only the built desk needs its build. */
export async function test() {
  const counts = [check(), tests("Unit tests", "vitest.config.ts")];
  const built = await buildCheck();
  counts.push(built);
  if (built.failed === 0) counts.push(tests("The built desk", "vitest.e2e.config.ts"));
  return total(counts);
}

/** Says the sum in the last line, and fails the process when anything failed. */
export function report(/** @type {Count} */ { passed, failed, skipped }) {
  console.log(`\n${passed} passed, ${failed} failed${skipped > 0 ? `, ${skipped} skipped` : ""}`);
  process.exitCode = failed > 0 ? 1 : 0;
}

/** @returns {Count} */
function command(
  /** @type {string} */ title,
  /** @type {string} */ program,
  /** @type {string[]} */ ...args
) {
  return outcome(run(title, program, args));
}

async function buildCheck() {
  announce("Build");
  try {
    await build();
    return outcome(true);
  } catch (error) {
    console.error(error);
    return outcome(false);
  }
}

/** @returns {Count} */
function tests(/** @type {string} */ title, /** @type {string} */ config) {
  const folder = mkdtempSync(join(tmpdir(), "mivo-tests-"));
  const file = join(folder, "results.json");
  try {
    const args = ["run", "--config", config, "--reporter=default", "--reporter=json"];
    // What the tests leave in the temporary folder goes with this one.
    const good = run(title, "vitest", [...args, `--outputFile.json=${file}`], { TMPDIR: folder });
    return testCount(good, JSON.parse(readFileSync(file, "utf8")));
  } catch {
    return outcome(false);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/**
 * A run can fail with no failed test: a file that doesn't load, an error outside the tests. That
 * counts as a failure too.
 * @returns {Count}
 */
function testCount(
  /** @type {boolean} */ good,
  /** @type {{ numPassedTests: number, numFailedTests: number, numPendingTests: number, numTodoTests: number }} */ results,
) {
  return {
    passed: results.numPassedTests,
    failed: good ? results.numFailedTests : Math.max(results.numFailedTests, 1),
    skipped: results.numPendingTests + results.numTodoTests,
  };
}

function run(
  /** @type {string} */ title,
  /** @type {string} */ program,
  /** @type {string[]} */ args,
  /** @type {Record<string, string>} */ settings = {},
) {
  announce(title);
  const path = join(ROOT, "node_modules", ".bin", program);
  const env = { ...process.env, ...settings };
  return spawnSync(path, args, { cwd: ROOT, env, stdio: "inherit" }).status === 0;
}

function announce(/** @type {string} */ title) {
  console.log(`\n— ${title}`);
}

/** @returns {Count} */
function outcome(/** @type {boolean} */ good) {
  return { passed: good ? 1 : 0, failed: good ? 0 : 1, skipped: 0 };
}

/** @returns {Count} */
function total(/** @type {Count[]} */ counts) {
  const sum = (/** @type {keyof Count} */ key) => counts.reduce((all, one) => all + one[key], 0);
  return { passed: sum("passed"), failed: sum("failed"), skipped: sum("skipped") };
}

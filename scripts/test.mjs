// What `npm test` and `npm run check` run, and how their results are counted.
import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, normalize, relative } from "node:path";
import { build } from "./build.mjs";
import { ROOT } from "./setup.mjs";

/**
 * What failed, and what failed at first and passed then, is told by name and reason.
 * @typedef {{ passed: number, failed: string[], retried: string[], skipped: number }} Count
 */

/**
 * @typedef {{
 *   numPassedTests: number,
 *   numPendingTests: number,
 *   numTodoTests: number,
 *   testResults: {
 *     name: string,
 *     status: string,
 *     message: string,
 *     assertionResults: { status: string, fullName: string, failureMessages: string[] }[],
 *   }[],
 * }} TestResults
 */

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

/** Mends what the lint and the format complain of, where that can be done by itself. */
export function format() {
  if (!run("Lint and format", "biome", ["check", "--write"])) process.exitCode = 1;
}

/** Every stage runs, whatever the ones before it found; only the built desk needs its build. */
export async function test() {
  const counts = [check(), tests("Unit tests", "vitest.config.ts")];
  const built = await buildCheck();
  counts.push(built);
  if (built.failed.length === 0) counts.push(tests("The built desk", "vitest.e2e.config.ts"));
  return total(counts);
}

/** These files alone: a `*.e2e.ts` runs on the built desk. */
export function testFiles(/** @type {string[]} */ files) {
  const isRun = (/** @type {string} */ file) => file.endsWith(".e2e.ts");
  const [runs, units] = [files.filter(isRun), files.filter((file) => !isRun(file))];
  return total([
    ...(units.length > 0 ? [tests("Unit tests", "vitest.config.ts", units)] : []),
    ...(runs.length > 0 ? [tests("The built desk", "vitest.e2e.config.ts", runs)] : []),
  ]);
}

/**
 * Says the sum in the last line, and fails the process when anything failed. What failed is told once
 * more before it: of a long run, often only the end is kept.
 */
export function report(/** @type {Count} */ { passed, failed, retried, skipped }) {
  for (const failure of retried) console.log(`\n↻ passed on its second try: ${failure}`);
  for (const failure of failed) console.log(`\n✗ ${failure}`);
  const rest = skipped > 0 ? `, ${skipped} skipped` : "";
  console.log(`\n${passed} passed, ${failed.length} failed${rest}`);
  process.exitCode = failed.length > 0 ? 1 : 0;
}

/** @returns {Count} */
function command(
  /** @type {string} */ title,
  /** @type {string} */ program,
  /** @type {string[]} */ ...args
) {
  return outcome(title, run(title, program, args));
}

async function buildCheck() {
  announce("Build");
  try {
    await build();
    return outcome("Build", true);
  } catch (error) {
    console.error(error);
    return outcome("Build", false);
  }
}

/** @returns {Count} */
function tests(
  /** @type {string} */ title,
  /** @type {string} */ config,
  /** @type {string[]} */ files = [],
) {
  const folder = mkdtempSync(join(tmpdir(), "mivo-tests-"));
  const file = join(folder, "results.json");
  try {
    const args = ["run", "--config", config, "--reporter=default", "--reporter=json", ...files];
    // What the tests leave in the temporary folder goes with this one.
    const good = run(title, "vitest", [...args, `--outputFile.json=${file}`], { TMPDIR: folder });
    return testCount(title, good, JSON.parse(readFileSync(file, "utf8")), files);
  } catch {
    return outcome(title, false);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/**
 * A run can fail with no failed test: a file that doesn't load, an error outside the tests. That
 * counts as a failure too, and so does a name among others that no file has.
 * @returns {Count}
 */
function testCount(
  /** @type {string} */ title,
  /** @type {boolean} */ good,
  /** @type {TestResults} */ results,
  /** @type {string[]} */ named,
) {
  const hasRun = (/** @type {string} */ name) =>
    results.testResults.some((file) => file.name.includes(normalize(name.replace(/:\d+$/, ""))));
  const failed = [
    ...results.testResults.flatMap((file) => [
      ...failures(file, "failed"),
      ...(file.status === "failed" && file.message
        ? [`${relative(ROOT, file.name)}\n${file.message}`]
        : []),
    ]),
    ...named.filter((name) => !hasRun(name)).map((name) => `${name}: there is no such test`),
  ];
  return {
    passed: results.numPassedTests,
    failed: good || failed.length > 0 ? failed : [`${title}: an error outside the tests`],
    retried: results.testResults.flatMap((file) => failures(file, "passed")),
    skipped: results.numPendingTests + results.numTodoTests,
  };
}

/** A test that passed has failures where it needed a second try. */
function failures(
  /** @type {TestResults["testResults"][number]} */ { name, assertionResults },
  /** @type {"passed" | "failed"} */ outcome,
) {
  return assertionResults
    .filter(({ status, failureMessages }) => status === outcome && failureMessages.length > 0)
    .map((one) => `${relative(ROOT, name)}: ${one.fullName}\n${ownLines(one.failureMessages)}`);
}

/** Without the test runner's own lines of the stack. */
function ownLines(/** @type {string[]} */ messages) {
  const lines = messages.flatMap((message) => message.split("\n"));
  return lines.filter((line) => !/^ +at (.*node_modules|new Promise)/.test(line)).join("\n");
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
function outcome(/** @type {string} */ title, /** @type {boolean} */ good) {
  return { passed: good ? 1 : 0, failed: good ? [] : [title], retried: [], skipped: 0 };
}

/** @returns {Count} */
function total(/** @type {Count[]} */ counts) {
  const sum = (/** @type {"passed" | "skipped"} */ key) =>
    counts.reduce((all, one) => all + one[key], 0);
  return {
    passed: sum("passed"),
    failed: counts.flatMap(({ failed }) => failed),
    retried: counts.flatMap(({ retried }) => retried),
    skipped: sum("skipped"),
  };
}

/*
 * Starts the helper with "availability", takes the last JSON object it prints and checks it field
 * by field into one state for each of the two models. A run that fails, hangs or makes no sense
 * becomes a model that is not available, with a reason, instead of a rejected promise.
 * `createApple` adds the memory on top: it keeps the last reading, lets simultaneous checks share
 * one run, and starts nothing on a system that can't run the helper.
 */
import { spawn } from "node:child_process";
import { existsSync } from "node:fs";
import type { APPLE_ON_DEVICE, APPLE_PRIVATE_CLOUD } from "../../shared/catalog/entries.ts";
import { APPLE_REASONS, type AppleQuota, type AppleReason } from "../../shared/connections.ts";
import { isRecord } from "../../shared/values.ts";
import { type ProgramPlaces, programPath } from "../programPath.ts";
import type { Facts } from "../shell/types.ts";
import { codeOf, now, reasonOf } from "../store/recordFiles.ts";
import { type Fields, fieldsOf, num, text, texts } from "./fields.ts";

/** Whether the Mac's own models can write now. A native helper knows; it is started once for each question. */

type AppleModelId = typeof APPLE_ON_DEVICE | typeof APPLE_PRIVATE_CLOUD;

export type AppleModel =
  | {
      available: true;
      /** In tokens. */
      contextSize: number;
      languages: string[];
      quota?: AppleQuota;
    }
  | { available: false; reason: AppleReason; detail?: string };

export interface AppleAvailability {
  /** The system's version, as the helper names it. */
  os?: string;
  /**
   * Both ids are present even when the whole run failed; they then hold the same state.
   */
  models: Record<AppleModelId, AppleModel>;
}

export interface AppleReading extends AppleAvailability {
  checkedAt: string;
}

export interface Apple {
  /** The last reading; none before the first. */
  state(): AppleReading | undefined;
  /**
   * Starts a reading, or joins the one under way.
   */
  check(): Promise<AppleReading>;
  /** The helper's path, when this system can run it and it is there. */
  access(): string | null;
}

/**
 * An answer with another number is refused whole, before its models are looked at.
 */
const APPLE_PROTOCOL = 1;
const AVAILABILITY_MS = 15_000;
/** macOS 26. */
const HELPER_DARWIN = 25;

export const helperPath = (places: ProgramPlaces): string =>
  programPath("mivo-apple-intelligence", places);

/** The helper prints one JSON object a line; whatever else it prints is not for the desk. */
export function parseHelperLine(line: string): Fields | null {
  // Valid JSON that is no object, such as "[1]", stops here. A broken "{half" gets past and fails
  // in the parser; both give null.
  if (!line.trimStart().startsWith("{")) return null;
  try {
    return fieldsOf(JSON.parse(line));
  } catch {
    return null;
  }
}

/* One reading */

const both = (model: AppleModel): AppleAvailability => ({
  models: { "on-device": model, "private-cloud": model },
});

const failed = (detail?: string): AppleModel => ({
  available: false,
  reason: "helperFailed",
  ...(detail !== undefined && { detail }),
});

/** What the helper prints until it ends; how it ends does not matter. */
const printed = (helper: string, limitMs: number): Promise<string> =>
  new Promise((resolve, reject) => {
    const child = spawn(helper, ["availability"], { stdio: ["ignore", "pipe", "ignore"] });
    let output = "";
    // After the rejection the killed child still emits "close", but resolving a settled promise
    // does nothing. `unref` keeps the timer from holding the process open.
    const limit = setTimeout(() => {
      child.kill("SIGKILL");
      reject(new Error(`no answer in ${Math.round(limitMs / 1000)} s`));
    }, limitMs).unref();
    // A helper that can't be started ends here: ENOENT when it is missing, EACCES when it may not
    // be executed.
    child.on("error", reject);
    // With the encoding set, a character cut between two pieces arrives whole.
    child.stdout.setEncoding("utf8").on("data", (piece: string) => {
      output += piece;
    });
    // "close" comes after the output has ended, whereas at "exit" some of it could still be on its
    // way.
    child.on("close", () => {
      clearTimeout(limit);
      resolve(output);
    });
  });

function quotaOf(quota: unknown): AppleQuota | undefined {
  if (!isRecord(quota)) return undefined;
  const resetAt = text(quota.resetAt);
  // Only a literal `true` counts: "yes" is read as false.
  return {
    limitReached: quota.limitReached === true,
    approaching: quota.approaching === true,
    ...(resetAt !== undefined && { resetAt }),
  };
}

function modelOf(answer: unknown): AppleModel {
  const { available, contextSize, languages, quota: told, reason } = fieldsOf(answer);
  if (available !== true) {
    // A reason that the desk doesn't know becomes the detail: "tired" gives "helperFailed" with
    // "tired".
    const known = APPLE_REASONS.find((each) => each === reason);
    return known ? { available: false, reason: known } : failed(text(reason));
  }
  // A missing size counts as 0, so it is refused like any size that is not positive.
  const size = num(contextSize) ?? 0;
  if (size <= 0) return failed("no context size");
  const quota = quotaOf(told);
  return {
    available: true,
    contextSize: size,
    languages: texts(languages) ?? [],
    ...(quota && { quota }),
  };
}

function availabilityOf(output: string): AppleAvailability {
  // Later objects replace earlier ones, so the helper may print other lines before its answer.
  const answer = output
    .split("\n")
    .map(parseHelperLine)
    .findLast((line) => line !== null);
  if (!answer) return both(failed("no answer"));
  if (answer.protocol !== APPLE_PROTOCOL) return both(failed(`protocol ${answer.protocol}`));
  const models = fieldsOf(answer.models);
  const os = text(answer.os);
  // Each model is judged alone: one that is left out fails without touching the other.
  return {
    ...(os !== undefined && { os }),
    models: {
      "on-device": modelOf(models["on-device"]),
      "private-cloud": modelOf(models["private-cloud"]),
    },
  };
}

export async function appleAvailability(
  helper: string,
  limitMs = AVAILABILITY_MS,
): Promise<AppleAvailability> {
  try {
    return availabilityOf(await printed(helper, limitMs));
  } catch (error) {
    // Only a missing file means "noHelper". A timeout or a refused start is "helperFailed", with
    // the message as its detail.
    if (codeOf(error) === "ENOENT") {
      return both({ available: false, reason: "noHelper" });
    }
    return both(failed(reasonOf(error)));
  }
}

/* The desk's knowledge */

type Machine = Pick<Facts, "platform" | "kernelRelease">;

/** A Mac that does not tell its release counts as new enough. */
const runsHelper = ({ platform, kernelRelease }: Machine): boolean =>
  platform === "darwin" && !(Number.parseInt(kernelRelease, 10) < HELPER_DARWIN);

export function createApple(helper: string, machine: Machine): Apple {
  // `last` outlives a run, while `reading` is set only during one.
  let last: AppleReading | undefined;
  let reading: Promise<AppleReading> | undefined;

  async function read(): Promise<AppleReading> {
    const models = runsHelper(machine)
      ? await appleAvailability(helper)
      : both({ available: false, reason: "unsupportedOS" });
    // A failed reading is remembered too, and replaces a good one.
    last = { ...models, checkedAt: now() };
    return last;
  }

  return {
    state: () => last,
    check() {
      // The promise is stored before anything is awaited, so a second call finds it. It is cleared
      // once the run settles, after `last` is set, and the next check starts the helper anew.
      reading ??= read().finally(() => {
        reading = undefined;
      });
      return reading;
    },
    // Looks at the disk on each call and needs no check first.
    access: () => (runsHelper(machine) && existsSync(helper) ? helper : null),
  };
}

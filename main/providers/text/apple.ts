/*
 * Runs a native helper as a child process, writes it one JSON request and reads its answer as one
 * event per line. `hear` gathers the events in a single `Heard`, and `end` decides from that
 * whether the promise gives a run or an error. The deadline, the caller's stop, an error thrown by
 * a listener and the child's own end all lead to `leave`, after which no further output is read.
 */
import { spawn } from "node:child_process";
import { APPLE_REASONS, type AppleReason } from "../../../shared/connections.ts";
import { codeOf } from "../../store/recordFiles.ts";
import { parseHelperLine } from "../appleIntelligence.ts";
import { type Fields, num, text } from "../fields.ts";
import type { TextListener, TextMessage, TextRun } from "../textRun.ts";

/** An answer of the Mac's own models, which a native helper writes. It costs nothing, however it ends. */

export const APPLE_REASONING = { low: "light", medium: "moderate", high: "deep" } as const;

const APPLE_ERROR_CODES = [
  "unavailable",
  "context",
  "guardrail",
  "refusal",
  "language",
  "busy",
  "rateLimited",
  /** It stopped, did not start or took too long. */
  "helper",
  "network",
  "service",
  "quota",
  "failed",
] as const;
export type AppleErrorCode = (typeof APPLE_ERROR_CODES)[number];

export interface AppleErrorFacts {
  promptTokens?: number | undefined;
  contextSize?: number | undefined;
  minTokens?: number | undefined;
  reason?: AppleReason | undefined;
  /** When the requests of the private cloud begin anew. */
  resetAt?: string | undefined;
}

const MESSAGE_MAX = 500;

export class AppleIntelligenceError extends Error {
  override readonly name = "AppleIntelligenceError";
  readonly code: AppleErrorCode;
  readonly facts: AppleErrorFacts;

  constructor(
    code: AppleErrorCode,
    message: string,
    facts: AppleErrorFacts = {},
    options?: ErrorOptions,
  ) {
    // The cap covers the prefix too: its 20 characters leave 480 for the message.
    super(`Apple Intelligence: ${message}`.slice(0, MESSAGE_MAX), options);
    this.code = code;
    this.facts = facts;
  }
}

/* What the helper says */

interface Heard {
  text: string;
  promptTokens?: number | undefined;
  done?: Fields;
  failure?: AppleIntelligenceError;
}

function failureOf(event: Fields): AppleIntelligenceError {
  // An unknown code becomes "failed", but its word is kept if there is no message: "tired" alone
  // gives code "failed" with the message "tired".
  const code = APPLE_ERROR_CODES.find((known) => known === event.code) ?? "failed";
  return new AppleIntelligenceError(code, text(event.message) ?? text(event.code) ?? code, {
    promptTokens: num(event.promptTokens),
    contextSize: num(event.contextSize),
    minTokens: num(event.minTokens),
    reason: APPLE_REASONS.find((known) => known === event.reason),
    resetAt: text(event.resetAt),
  });
}

function hear(line: string, heard: Heard, { onToken, onThinking }: TextListener): void {
  const event = parseHelperLine(line);
  switch (event?.type) {
    case "start":
      heard.promptTokens = num(event.promptTokens);
      break;
    case "thinking":
      // Thinking is reported only until the first text.
      if (heard.text === "") onThinking?.();
      break;
    case "delta": {
      const piece = text(event.text);
      if (piece === undefined) break;
      heard.text += piece;
      onToken(piece);
      break;
    }
    case "done":
      heard.done = event;
      break;
    case "error":
      // The first failure stays; a later one does not replace it.
      heard.failure ??= failureOf(event);
  }
}

/**
 * The input count in `done` goes before the one that `start` gave, which only fills in when it is
 * absent.
 */
function runOf({ text: answer, promptTokens }: Heard, done: Fields, model: string): TextRun {
  const reasoning = num(done.reasoningTokens);
  return {
    text: answer,
    model,
    tokens: {
      input: num(done.inputTokens) ?? promptTokens,
      output: num(done.outputTokens),
      ...(reasoning !== undefined && { reasoning }),
    },
    ...(done.capped === true && { cappedAtMax: true }),
  };
}

/* The run */

export interface AppleCall extends TextListener {
  model: string;
  messages: readonly TextMessage[];
  maxTokens: number;
  minTokens?: number | undefined;
  reasoning?: (typeof APPLE_REASONING)[keyof typeof APPLE_REASONING];
  /** The run's own stop. */
  signal?: AbortSignal | undefined;
}

const ANSWER_DEADLINE_MS = 10 * 60_000;
/** Between the polite stop and the forced one. */
const REAP_MS = 2000;

const ERRORS_KEPT = 1000;
const ERRORS_SHOWN = 200;

function notStarted(cause: Error): AppleIntelligenceError {
  return codeOf(cause) === "ENOENT"
    ? new AppleIntelligenceError(
        "unavailable",
        "this build has no helper.",
        { reason: "noHelper" },
        { cause },
      )
    : new AppleIntelligenceError("helper", cause.message, {}, { cause });
}

function stoppedEarly(exit: number | null, errors: string): AppleIntelligenceError {
  // The end of the error output is shown, where the last complaint stands: exit 1 with "no memory"
  // gives "exit 1: no memory". The exit is null when a signal ended the helper.
  const said = errors.trim().slice(-ERRORS_SHOWN);
  const why = `exit ${exit ?? "signal"}${said && `: ${said}`}`;
  return new AppleIntelligenceError(
    "helper",
    `the helper stopped before its answer ended (${why}).`,
  );
}

export async function streamApple(
  helper: string,
  call: AppleCall,
  { answerMs, reapMs } = { answerMs: ANSWER_DEADLINE_MS, reapMs: REAP_MS },
): Promise<TextRun> {
  const { model, messages, maxTokens, minTokens = 1, reasoning, signal } = call;
  // Comes before `spawn`, so a run that is already stopped starts no helper. An abort listener
  // added later would not hear of a past stop.
  signal?.throwIfAborted();

  return new Promise((resolve, reject) => {
    const child = spawn(helper, ["respond"]);
    const heard: Heard = { text: "" };
    let line = "";
    let errors = "";
    let over = false;

    const leave = () => {
      over = true;
      clearTimeout(deadline);
      signal?.removeEventListener("abort", stop);
    };
    // A failure outweighs a `done`, and `unfinished` counts only if neither was heard. It may run
    // again when `close` follows the deadline or an abandoned run; a promise settles once, so that
    // changes nothing.
    const end = (unfinished: AppleIntelligenceError) => {
      leave();
      if (heard.failure) reject(heard.failure);
      else if (heard.done) resolve(runOf(heard, heard.done, model));
      else reject(unfinished);
    };
    // Rejects without waiting for the process to go. The second kill is for a helper that ignores
    // the first, and its timer does not keep the program running.
    const abandon = (reason: unknown) => {
      leave();
      child.kill();
      setTimeout(() => child.kill("SIGKILL"), reapMs).unref();
      reject(reason);
    };
    // After `done` the kill brings on `close`, and `end` resolves the run from there. Otherwise
    // the caller gets the signal's own reason.
    const stop = () => {
      // Whoever has said the last word is only slow to leave.
      if (heard.done) child.kill("SIGKILL");
      else abandon(signal?.reason);
    };
    // A helper that said `done` but lingers still gives its run here, since `end` looks first at
    // what was heard.
    const deadline = setTimeout(() => {
      child.kill("SIGKILL");
      end(new AppleIntelligenceError("helper", "the answer did not finish in ten minutes."));
    }, answerMs).unref();
    signal?.addEventListener("abort", stop);

    // Lines of the same piece may still be waiting when a listener throws or stops the run;
    // without this check `onToken` would be called after the end.
    const read = (said: string) => {
      if (over) return;
      try {
        hear(said, heard, call);
      } catch (error) {
        abandon(error);
      }
    };
    child.on("error", (error) => end(notStarted(error)));
    child.on("close", (exit) => {
      // `close` comes once the output streams have ended, so what is left in `line` is a last
      // record without its newline.
      read(line);
      end(stoppedEarly(exit, errors));
    });
    child.stdout.setEncoding("utf8").on("data", (piece: string) => {
      // The last part is an unfinished line and waits for the next piece: "a\nb" reads "a" and
      // keeps "b". `setEncoding` likewise holds back a letter cut between two pieces.
      const lines = (line + piece).split("\n");
      line = lines.pop() ?? "";
      lines.forEach(read);
    });
    child.stderr.setEncoding("utf8").on("data", (piece: string) => {
      errors = (errors + piece).slice(-ERRORS_KEPT);
    });
    // A helper that is gone tells why by its exit.
    child.stdin.on("error", () => {});
    child.stdin.end(JSON.stringify({ model, messages, maxTokens, minTokens, reasoning }));
  });
}

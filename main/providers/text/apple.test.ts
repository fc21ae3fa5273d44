/*
 * Runs `streamApple` with small shell scripts in the helper's place, so that real processes, pipes
 * and signals are at work. The scripts print events, fail, hang or ignore a polite stop, and the
 * tests look at the run or the error that comes out. Some scripts leave files beside themselves,
 * by which a test learns what the helper was asked and how far it got.
 */
import { existsSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { afterEach, expect, test, vi } from "vitest";
import { helper, noHelper, print } from "../appleHelper.fixture.ts";
import { ending } from "../endings.fixture.ts";
import { type AppleCall, AppleIntelligenceError, streamApple } from "./apple.ts";

afterEach(() => void vi.useRealTimers());

const call = (more: Partial<AppleCall> = {}): AppleCall => ({
  model: "on-device",
  messages: [{ role: "user", content: "Hello" }],
  maxTokens: 100,
  onToken() {},
  ...more,
});

const start = { type: "start", promptTokens: 7 };
const says = (text: string) => ({ type: "delta", text });
const done = { type: "done", outputTokens: 3 };

test("an answer arrives as it is written", async () => {
  // Two edges are in this script: "é" is cut between its bytes \303 and \251, with a pause that
  // sends them apart, and the last record has no newline, so it is read only when the helper
  // closes.
  const path = helper(`
    cat > asked
    ${print(start, { type: "thinking" }, { type: "other" }, "noise")}
    printf '{"type":"delta","text":"n\\303'; sleep 0.1; printf '\\251"}\\n'
    ${print({ type: "thinking" })}
    printf '%s' '${JSON.stringify({ ...done, reasoningTokens: 1, capped: true })}'`);
  const heard: string[] = [];
  const run = await streamApple(
    path,
    call({ onToken: (text) => heard.push(text), onThinking: () => heard.push("…") }),
  );
  // One "…" for two `thinking` events: the second follows text and is not passed on. "other" and
  // "noise" leave no trace.
  expect(heard).toEqual(["…", "né"]);
  expect(run).toEqual({
    text: "né",
    model: "on-device",
    tokens: { input: 7, output: 3, reasoning: 1 },
    cappedAtMax: true,
  });
  expect(JSON.parse(readFileSync(join(dirname(path), "asked"), "utf8"))).toEqual({
    model: "on-device",
    messages: [{ role: "user", content: "Hello" }],
    maxTokens: 100,
    minTokens: 1,
  });
});

/**
 * Anything but an `AppleIntelligenceError` is thrown on, a run that ended well included, so a
 * wrong ending fails the test instead of being compared as text.
 */
async function failureOf(asked: Promise<unknown>): Promise<string> {
  const failure = await asked.catch((error: unknown) => error);
  if (!(failure instanceof AppleIntelligenceError)) throw failure;
  return `${failure.code} ${failure.message.replace("Apple Intelligence: ", "")}`;
}

const STOPPED = "the helper stopped before its answer ended";

test.each([
  ["fails", print({ type: "error", code: "busy", message: "later" }), "busy later"],
  [
    "fails, then ends well",
    print({ type: "error", code: "guardrail" }, done),
    "guardrail guardrail",
  ],
  ["fails in a new way", print({ type: "error", code: "tired" }), "failed tired"],
  [
    "stops",
    `${print(says("Hi"))}\necho 'no memory' >&2\nexit 1`,
    `helper ${STOPPED} (exit 1: no memory).`,
  ],
  ["is killed", "kill -9 $$", `helper ${STOPPED} (exit signal).`],
])("a helper that %s", async (_way, script, expected) => {
  expect(await failureOf(streamApple(helper(script), call()))).toBe(expected);
});

test("a helper that takes too long", async () => {
  // With `exec` the sleep takes over the shell's own process, so the kill hits it directly and no
  // child is left holding the pipes open.
  const asked = streamApple(helper("exec sleep 60"), call(), { answerMs: 200, reapMs: 100 });
  expect(await failureOf(asked)).toBe("helper the answer did not finish in ten minutes.");
});

test("a failure carries its facts, as far as they are known ones", async () => {
  // The "9" is no number and "tired" no known reason, so both come out undefined.
  const facts = { promptTokens: 5000, contextSize: 4096, minTokens: "9", reason: "tired" };
  const failing = helper(print({ type: "error", code: "context", ...facts }));
  await expect(streamApple(failing, call())).rejects.toMatchObject({
    facts: { promptTokens: 5000, contextSize: 4096, minTokens: undefined, reason: undefined },
  });
  await expect(streamApple(noHelper, call())).rejects.toMatchObject({
    code: "unavailable",
    facts: { reason: "noHelper" },
  });
});

test("a stop ends the run at once, and the helper soon", async () => {
  const stop = new Error("stopped");
  const run = new AbortController();
  // The trap notes the polite stop and lets the loop go on, so only SIGKILL ends this helper. The
  // sleeps are short because a shell runs its trap after the current command.
  const path = helper(`trap 'echo asked > stopping' TERM
    echo $$ > pid
    ${print(says("Hi"), says("you"))}
    while :; do sleep 0.05; done`);
  const heard: string[] = [];
  const asked = streamApple(
    path,
    call({
      signal: run.signal,
      onToken(text) {
        heard.push(text);
        // The forced stop waits for the test: a slow machine may take long over the polite one.
        vi.useFakeTimers({ toFake: ["setTimeout"] });
        run.abort(stop);
      },
    }),
    { answerMs: 60_000, reapMs: 500 },
  );
  await expect(asked).rejects.toBe(stop);
  // `abort` calls its listener at once, so the run is over before "you" is read, even if both
  // lines came in one piece.
  expect(heard).toEqual(["Hi"]);
  const pid = Number(readFileSync(join(dirname(path), "pid"), "utf8"));
  // A poll would have the clock go on.
  while (!existsSync(join(dirname(path), "stopping"))) await sleep(20);
  // At 499 of the 500 ms the helper must still live; one more sends the forced stop. Its death
  // takes real time, hence the poll.
  vi.advanceTimersByTime(499);
  expect(alive(pid)).toBe(true);
  vi.advanceTimersByTime(1);
  await expect.poll(() => alive(pid)).toBe(false);

  // A run stopped beforehand starts no process: otherwise the absent helper would end it as
  // "unavailable".
  expect(await ending(streamApple(noHelper, call({ signal: run.signal })))).toBe("Error: stopped");
});

test("an answer that is whole when its run is stopped is kept", async () => {
  const run = new AbortController();
  // In one piece: the stop comes after both.
  const said = [says("Hi"), done].map((event) => JSON.stringify(event)).join("\n");
  const path = helper(`printf '%s\\n' '${said}'\nexec sleep 60`);
  // The timer puts the stop off to a later turn, when `done`, in the same piece as the text, has
  // been heard.
  const onToken = () => setTimeout(() => run.abort());
  const answer = await streamApple(path, call({ signal: run.signal, onToken }));
  expect(answer.text).toBe("Hi");
});

function alive(pid: number): boolean {
  try {
    // Signal 0 only asks whether the process exists; `kill` throws if it does not.
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

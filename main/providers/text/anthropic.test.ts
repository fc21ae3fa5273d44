/*
 * Runs `streamAnthropic` against a scripted service and compares how each answer ends. A test sets
 * `service.pieces` before it calls `stream`, since all of them share the one service. The table
 * tells a failure before the first good event, a plain `Error`, from one after it, which is
 * `Uncertain`.
 */
import { expect, test } from "vitest";
import { ending } from "../endings.fixture.ts";
import { streamAnthropic } from "./anthropic.ts";
import { DROP, event, type Scripted, STALL, scriptedService } from "./scripted.fixture.ts";

const service = await scriptedService();

const start = event({ type: "message_start", message: { usage: { input_tokens: 7 } } });
const says = (text: string) =>
  event({ type: "content_block_delta", delta: { type: "text_delta", text } });
const thinks = event({
  type: "content_block_delta",
  delta: { type: "thinking_delta", thinking: "Hm" },
});
const ends = (stop_reason: string) =>
  event({ type: "message_delta", delta: { stop_reason }, usage: { output_tokens: 3 } });
const STOP = event({ type: "message_stop" });
const failed = event({ type: "error", error: { message: "busy: Bearer abc" } });

const stream = (onToken: (text: string) => void = () => {}, signal?: AbortSignal) =>
  streamAnthropic("key", {
    model: "one",
    messages: [{ role: "user", content: "Hello" }],
    maxTokens: 100,
    endpoints: { anthropic: service.base },
    onToken,
    signal,
  });

/**
 * The run as text, so the order of its keys counts too. The 7 comes from `start`, the 3 from
 * `ends`.
 */
const HI = '{"text":"Hi","tokens":{"input":7,"output":3},"model":"one"}';

test.each<[way: string, sent: Scripted["pieces"], ending: string]>([
  ["is whole", [start, thinks, says("Hi"), ends("end_turn"), STOP], HI],
  ["loses the connection at its end", [start, says("Hi"), ends("end_turn"), STOP, DROP], HI],
  ["keeps the connection at its end", [start, says("Hi"), ends("end_turn"), STOP, STALL], HI],
  [
    "stops at its cap",
    [start, says("Hi"), ends("max_tokens"), STOP],
    HI.replace(',"model"', ',"cappedAtMax":true,"model"'),
  ],
  [
    "lacks its last word",
    [start, says("Hi"), ends("end_turn"), "data: [DONE]\n\n"],
    "Uncertain: Anthropic: the answer was cut off before its end.",
  ],
  ["fails at once", [failed], "Error: Anthropic: busy: Bearer ***"],
  ["fails without a word", [event({ type: "error" })], "Error: Anthropic: stream error"],
  ["fails in a word", [event({ type: "error", error: "busy" })], "Error: Anthropic: busy"],
  [
    "fails at length",
    [event({ type: "error", error: { message: "x".repeat(9000) } })],
    `Error: Anthropic: ${"x".repeat(500)}`,
  ],
  ["fails once it began", [start, failed], "Uncertain: Anthropic: busy: Bearer ***"],
])("an answer that %s", async (_way, sent, expected) => {
  service.pieces = sent;
  expect(await ending(stream())).toBe(expected);
});

test("an answer that is whole when its run is stopped is kept", async () => {
  // Text and stop reason travel in one piece because the stop comes from within `onToken`: the
  // `message_delta` behind the text is then already there to be heard, and the answer counts as
  // said although no `message_stop` follows.
  service.pieces = [start, says("Hi") + ends("end_turn"), STALL];
  const run = new AbortController();
  expect(await ending(stream(() => run.abort(), run.signal))).toBe(HI);
});

test("letters cut in two arrive whole", async () => {
  const bytes = Buffer.from(says("né 海"));
  // In UTF-8 "é" takes two bytes and "海" three. The first cut falls after one byte of "é", the
  // second after two bytes of "海", so no piece holds either letter whole.
  const [first, second] = [bytes.indexOf("é") + 1, bytes.indexOf("海") + 2];
  const pieces = [bytes.subarray(0, first), bytes.subarray(first, second), bytes.subarray(second)];
  service.pieces = [start, ...pieces, STOP];
  const heard: string[] = [];
  await stream((text) => heard.push(text));
  expect(heard).toEqual(["né 海"]);
});

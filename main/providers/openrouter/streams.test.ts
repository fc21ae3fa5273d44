/*
 * Runs text and music streams against a scripted service and checks how each one ends. A test sets
 * the status and the pieces to send, starts the call, and often turns its result or error into one
 * string with `ending`. The service is shared by the whole file and keeps its settings between
 * tests, so they cannot run at the same time. The cases circle one rule: after the end was told,
 * later trouble takes nothing away; before it, the outcome is uncertain and carries the cost heard
 * so far.
 */
import { expect, test } from "vitest";
import { mediaModel } from "../../../shared/catalog/fixtures.ts";
import { ending } from "../endings.fixture.ts";
import { collectGarbage } from "../garbage.fixture.ts";
import { DROP, event, type Scripted, STALL, scriptedService } from "../text/scripted.fixture.ts";
import { type ChatCall, chatOpenRouter, streamChat } from "./chat.ts";
import { generateMusic } from "./sound.ts";

const service = await scriptedService();

const DONE = "data: [DONE]\n\n";
/**
 * The message holds a bearer token so that the cases can show it masked, as "Bearer ***".
 */
const failed = event({ error: { message: "no: Bearer abc" } });

/* Texts */

const says = (content: string, more: object = {}) =>
  event({ model: "maker/one", choices: [{ delta: { content }, ...more }] });
/**
 * Cost and counts come in an event without choices, so a reader that expects a choice in each
 * event would fail on it.
 */
const counted = event({
  choices: [],
  usage: {
    cost: 0.02,
    prompt_tokens: 7,
    completion_tokens: 3,
    completion_tokens_details: { reasoning_tokens: 2 },
  },
});

/**
 * `more` is spread last, so a test can replace any default, even the base and provider that
 * `chatOpenRouter` sets.
 */
const call = (more: Partial<ChatCall> = {}): ChatCall => ({
  ...chatOpenRouter("key", service.base),
  model: "maker/one",
  messages: [{ role: "user", content: "Hello" }],
  maxTokens: 100,
  onToken() {},
  ...more,
});

/**
 * `tokens` is empty and no cost appears because these streams end without a usage event.
 */
const HI = '{"text":"Hi","tokens":{},"model":"maker/one"}';
const COUNTS = '"tokens":{"input":7,"output":3,"reasoning":2}';
const CUT = "OpenRouter: the answer was cut off before its end.";
const DROPPED = "OpenRouter: the connection dropped during the answer.";

// Either the closing mark or a finish reason makes a text whole, and an error, a drop or a stall
// after it changes nothing. Without both, the ending is Uncertain, with $0.02 if `counted` came
// first. A mark that lacks its blank line does not count for texts. An error before any content or
// usage is a plain Error, while the same error after `counted` is Uncertain.
test.each<[way: string, sent: Scripted["pieces"], ending: string]>([
  ["ends with its mark alone", [says("Hi"), DONE], HI],
  ["ends with its reason alone", [says("Hi", { finish_reason: "stop" })], HI],
  ["fails once it is whole", [says("Hi", { finish_reason: "stop" }), failed], HI],
  ["loses the connection once all was said", [says("Hi"), DONE, DROP], HI],
  ["keeps the connection once all was said", [says("Hi"), DONE, STALL], HI],
  [
    "stops at its cap",
    [says("Hi", { finish_reason: "length" }), counted, DONE],
    `{"text":"Hi",${COUNTS},"model":"maker/one","cappedAtMax":true,"costUsd":0.02}`,
  ],
  [
    "is refused",
    [event({ choices: [{ delta: {}, finish_reason: "content_filter" }] }), DONE],
    '{"text":"","tokens":{},"refused":true}',
  ],
  ["ends too early", [says("Hi"), counted], `Uncertain $0.02: ${CUT}`],
  ["breaks off in its mark", [says("Hi"), "data: [DONE]"], `Uncertain: ${CUT}`],
  ["drops", [says("Hi"), counted, DROP], `Uncertain $0.02: ${DROPPED}`],
  ["fails at once", [": busy\n\n", failed], "Error: OpenRouter: no: Bearer ***"],
  [
    "fails in a record alone",
    ['{"error":{"message":"no credit"}}'],
    "Error: OpenRouter: no credit",
  ],
  ["is a record alone", ['{"choices":[]}'], `Uncertain: ${CUT}`],
  ["fails later", [counted, failed], "Uncertain $0.02: OpenRouter: no: Bearer ***"],
  ["holds other lines", ["event: x\r\n: y\ndata: {half\n", says("Hi"), "data: 7\n", DONE], HI],
])("a text that %s", async (_way, sent, expected) => {
  service.status = 200;
  service.pieces = sent;
  expect(await ending(streamChat(call()))).toBe(expected);
});

test("a text arrives in its pieces, letters cut in two among them", async () => {
  const bytes = Buffer.from(says("né"));
  // "é" takes two bytes in UTF-8, and adding 1 to its index cuts between them. Decoding each piece
  // by itself would give broken characters instead of "né".
  const middle = bytes.indexOf("é") + 1;
  service.pieces = [
    event({ choices: [{ delta: { content: "", reasoning: "Hm" } }] }),
    event({ choices: [{ delta: { reasoning_details: [{ text: "Hm" }] } }] }),
    bytes.subarray(0, middle),
    bytes.subarray(middle),
    says(" tôt"),
    DONE,
  ];
  const heard: string[] = [];
  const run = await streamChat(
    call({ onToken: (text) => heard.push(text), onThinking: () => heard.push("…") }),
  );
  // Both forms of reasoning are heard as thinking, and the empty content beside the first one
  // brings no token.
  expect(heard).toEqual(["…", "…", "né", " tôt"]);
  expect(run.text).toBe("né tôt");
});

test.each<[where: string, answered: number, sent: Scripted["pieces"]]>([
  ["before it is answered", 200, [STALL]],
  ["while it is answered", 200, [says("Hi"), STALL]],
  ["within an error", 500, ['{"error":', STALL]],
])("a run stopped %s ends with its stop", async (_where, answered, sent) => {
  service.status = answered;
  service.pieces = sent;
  const stop = new Error("stopped");
  const run = new AbortController();
  const stopped = streamChat(call({ signal: run.signal }));
  // The 50 ms let the run reach its stall. Garbage is collected just before the abort, so a stop
  // signal that hangs on something already collected would show up as a run that never ends.
  setTimeout(() => {
    collectGarbage();
    run.abort(stop);
  }, 50);
  // `toBe` asks for the very same error object: a stop must not come out wrapped as a dropped
  // connection.
  await expect(stopped).rejects.toBe(stop);
});

test("a text that is whole when its run is stopped is kept, without what it cost", async () => {
  service.status = 200;
  service.pieces = [says("Hi", { finish_reason: "stop" }), STALL];
  const run = new AbortController();
  // The token and the finish reason share one event, so the text is already whole when its own
  // callback aborts the run. The usage would have come later, hence no cost in the result.
  const text = streamChat(call({ signal: run.signal, onToken: () => run.abort() }));
  expect(await ending(text)).toBe(HI);
});

test("an error status costs nothing, and a service that is not there was sent nothing", async () => {
  service.status = 500;
  service.pieces = ['{"error":{"message":"oops"}}'];
  expect(await ending(streamChat(call()))).toBe("Error: OpenRouter 500: oops");
  // The port stays the same but the host becomes the IPv6 loopback, where the connection is
  // expected to fail before a request goes out.
  expect(await ending(streamChat(call({ base: service.base.replace("127.0.0.1", "[::1]") })))).toBe(
    "Error: OpenRouter: could not reach the service.",
  );
});

test("each service is asked in its own way, and OpenRouter alone sees pictures", async () => {
  service.status = 200;
  service.pieces = [DONE];
  const messages = [
    {
      role: "user",
      content: [
        { type: "text", text: "Look" },
        { type: "image", mediaType: "image/jpeg", data: "anBn" },
      ],
    },
  ] as const;
  await streamChat(call({ messages, json: true, extra: { reasoning: { effort: "low" } } }));
  // The picture's bare base64 has become a data address, and `json` and `extra` show up as fields
  // of the body.
  expect(service.asked).toEqual({
    model: "maker/one",
    messages: [
      {
        role: "user",
        content: [
          { type: "text", text: "Look" },
          { type: "image_url", image_url: { url: "data:image/jpeg;base64,anBn" } },
        ],
      },
    ],
    max_tokens: 100,
    stream: true,
    usage: { include: true },
    response_format: { type: "json_object" },
    reasoning: { effort: "low" },
  });

  // Another provider gets its own name for the token cap, and no `usage` field.
  const openAi = { provider: "OpenAI", capField: "max_completion_tokens" } as const;
  await streamChat(call(openAi));
  expect(service.asked).toEqual({
    model: "maker/one",
    messages: [{ role: "user", content: "Hello" }],
    max_completion_tokens: 100,
    stream: true,
  });
  // Cleared first, because the body of the previous request would otherwise still be there and
  // hide that nothing was sent.
  service.asked = undefined;
  expect(await ending(streamChat(call({ ...openAi, messages })))).toBe(
    "Error: OpenAI: image parts in text runs require OpenRouter.",
  );
  expect(service.asked).toBeUndefined();
});

/* Music */

const plays = (data: string, more: object = {}) =>
  event({ choices: [{ delta: { audio: { data } }, ...more }] });
/**
 * The cost is a string here, yet the endings below show it as the number 0.04.
 */
const charged = event({ usage: { cost: "0.04" } });
const INCOMPLETE = "Uncertain $0.04: OpenRouter: the music answer was incomplete.";

// "bXAz" is base64 for "mp3". Unlike a text, music accepts a closing mark without its blank line.
// "bXAzb" has five letters, one more than a full group of four, and two pieces of "bXA=" put
// padding in the middle, so both are incomplete. With `charged` sent before the trouble, the error
// still tells the $0.04.
test.each<[way: string, sent: Scripted["pieces"], ending: string]>([
  [
    "ends with its mark alone",
    [plays("bXA"), plays("z"), charged, DONE],
    '{"data":"mp3","costUsd":0.04}',
  ],
  ["breaks off after its mark", [plays("bXAz"), "data: [DONE]"], '{"data":"mp3"}'],
  ["ends with its reason alone", [plays("bXAz", { finish_reason: "stop" })], '{"data":"mp3"}'],
  ["fails once it is whole", [plays("bXAz", { finish_reason: "stop" }), failed], '{"data":"mp3"}'],
  ["loses the connection once all was played", [plays("bXAz"), DONE, DROP], '{"data":"mp3"}'],
  ["keeps the connection once all was played", [plays("bXAz"), DONE, STALL], '{"data":"mp3"}'],
  ["never tells its end", [plays("bXAz"), charged], INCOMPLETE],
  ["is silent", [charged, DONE], INCOMPLETE],
  ["comes in padded pieces", [plays("bXA="), plays("bXA="), charged, DONE], INCOMPLETE],
  ["lacks a letter", [plays("bXAzb"), charged, DONE], INCOMPLETE],
  [
    "holds no bytes",
    [plays("=="), charged, DONE],
    "Uncertain $0.04: OpenRouter returned empty music.",
  ],
  [
    "drops",
    [plays("bXAz"), charged, DROP],
    "Uncertain $0.04: OpenRouter: the music stream was cut off.",
  ],
  [
    "is no JSON",
    [charged, "data: {half\n"],
    "Uncertain $0.04: OpenRouter: the music stream was cut off.",
  ],
  [
    "fails",
    [charged, failed],
    "Uncertain $0.04: OpenRouter: the music stream was cut off. It says: no: Bearer ***",
  ],
])("music that %s", async (_way, sent, expected) => {
  service.status = 200;
  service.pieces = sent;
  const model = mediaModel("music", "google/lyria-3-clip-preview", { kind: "unknown" });
  const made = generateMusic({ key: "key", base: service.base }, { model, prompt: "A waltz" });
  expect(await ending(made)).toBe(expected);
});

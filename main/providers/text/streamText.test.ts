/*
 * Runs `streamText` for four providers against one mock server and checks what an answer or a
 * failure becomes, what request goes out, and which calls fail before one does. `call` builds the
 * arguments from a row of `SERVICES`, and `ending` gives the outcome as a text to compare. The
 * mock's list of requests is emptied before each test, so that a test can take the first entry as
 * its own.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import { type Mock, startMock } from "../../../mock/server.ts";
import { ending } from "../endings.fixture.ts";
import { mockEndpoints } from "../hosts.ts";
import { streamText, type TextCall } from "./streamText.ts";

const mock = await startMock();
beforeEach(() => {
  mock.requests.length = 0;
});
afterAll(() => mock.close());

const SERVICES = [
  { provider: "openrouter", name: "OpenRouter", model: "anthropic/claude-sonnet-5.5" },
  { provider: "openai", name: "OpenAI", model: "gpt-6.1-sol" },
  { provider: "anthropic", name: "Anthropic", model: "claude-sonnet-5-5" },
  { provider: "ollama", name: "Ollama", model: "qwen3:8b" },
] as const;
type Service = (typeof SERVICES)[number];

const SYSTEM = 'Write.\nAnswer: {"storySoFar":""}';
const MESSAGES: TextCall["messages"] = [
  { role: "system", content: SYSTEM },
  {
    role: "user",
    content: [
      { type: "text", text: "One" },
      { type: "text", text: "Two" },
    ],
  },
];

/**
 * For Ollama the access is an address: `streamText` takes off its closing slash before it adds
 * `/v1`, so `/ollama/` becomes `/ollama/v1`. `more` is spread last and so replaces any default,
 * the provider and the access too.
 */
const call = ({ provider, model }: Service, more: Partial<TextCall> = {}): TextCall => ({
  provider,
  access: provider === "ollama" ? `${mock.origin}/ollama/` : "key",
  model,
  messages: MESSAGES,
  maxTokens: 100,
  json: true,
  endpoints: mockEndpoints(mock.origin),
  onToken() {},
  ...more,
});

/** A busy machine may take its time to begin an answer. */
const SILENCE_MS = 1500;

// The two silences of 1.5 s are waited out by the services side by side. Each test scripts its own
// provider only, and awaits one ending before it scripts the next turn.
test.concurrent.each(SERVICES)("$name: each way an answer can end", async (service) => {
  const { provider, name, model } = service;
  let heard = "";
  const run = await streamText(call(service, { onToken: (text) => (heard += text) }));
  expect(JSON.parse(run.text)).toHaveProperty("storySoFar");
  expect(run).toMatchObject({ text: heard, model });

  const scripted = (turn: Parameters<Mock["script"]>[2], more?: Partial<TextCall>) => {
    mock.script(provider, "text", turn);
    return ending(streamText(call(service, more)));
  };
  // What differs is whether an answer had begun: "dropped" when it had, "lost" when the request
  // left and none came.
  const dropped = `Uncertain: ${name}: the connection dropped during the answer.`;
  const lost = `Uncertain: ${name}: the answer was lost after the request left.`;
  expect(await scripted({ ends: "cut" })).toBe(dropped);
  expect(await scripted({ ends: "stall" }, { silenceMs: SILENCE_MS })).toBe(dropped);
  expect(await scripted({ ends: "silent" }, { silenceMs: SILENCE_MS })).toBe(lost);
  expect(await scripted({ ends: "reset-after" })).toBe(lost);
  // The request is posted with `redirect: "error"`, so a redirect fails it after it was sent, and
  // that counts as lost.
  expect(await scripted({ redirect: "/elsewhere" })).toBe(lost);
  // The refusal repeats the access, which for Ollama is the address, and `callWith` must put "…"
  // in its place: "no to key" becomes "no to …".
  const refusal = { error: { message: `no to ${call(service).access}` } };
  expect(await scripted({ status: 401, body: refusal })).toBe(`Error: ${name} 401: no to …`);
  expect(await scripted({ status: 500 })).toBe(`Error: ${name} 500: scripted failure`);
  const processed = "— the request may have been processed.";
  // A 500 that is read to its end is a plain error, but one cut short leaves open what happened. A
  // 502 stays uncertain even with its whole body.
  expect(await scripted({ status: 500, ends: "cut" })).toBe(
    `Uncertain: ${name} 500: the service did not finish saying why. ${processed}`,
  );
  expect(await scripted({ status: 502, body: "Bad gateway" })).toBe(
    `Uncertain: ${name} 502: {"value":"Bad gateway"} ${processed}`,
  );

  // The stall keeps the answer open after its first token, so the abort meets a run still under
  // way. `toBe` asks for the very same error object, not a copy or a wrapper.
  const stop = new Error("stopped");
  const stopped = new AbortController();
  mock.script(provider, "text", { ends: "stall" });
  const asked = streamText(
    call(service, { signal: stopped.signal, onToken: () => stopped.abort(stop) }),
  );
  await expect(asked).rejects.toBe(stop);
});

/**
 * The two text parts of the user's message, joined by a line break, as the providers other than
 * OpenRouter get them.
 */
const FLAT = { role: "user", content: "One\nTwo" };
const JSON_ASKED = { response_format: { type: "json_object" } };

test.each<[Service["provider"], path: string, headers: object, body: object]>([
  [
    "openrouter",
    "/api/v1/chat/completions",
    { authorization: "Bearer key", "x-title": "Mivo" },
    {
      messages: MESSAGES,
      max_tokens: 100,
      usage: { include: true },
      ...JSON_ASKED,
      reasoning: { effort: "low" },
      provider: { max_price: { prompt: 3, completion: 15 } },
    },
  ],
  [
    "openai",
    "/v1/chat/completions",
    { authorization: "Bearer key" },
    {
      messages: [{ role: "system", content: SYSTEM }, FLAT],
      max_completion_tokens: 100,
      ...JSON_ASKED,
      stream_options: { include_usage: true },
    },
  ],
  [
    "ollama",
    "/v1/chat/completions",
    {},
    { messages: [{ role: "system", content: SYSTEM }, FLAT], max_tokens: 100 },
  ],
  [
    "anthropic",
    "/v1/messages",
    { "x-api-key": "key", "anthropic-version": "2023-06-01" },
    { messages: [FLAT], system: SYSTEM, max_tokens: 100 },
  ],
])("%s is asked in its own way", async (provider, path, headers, body) => {
  const [service] = SERVICES.filter((each) => each.provider === provider);
  if (!service) throw new Error(provider);
  // All four are given the price limit and `json: true`, yet the limit is expected in OpenRouter's
  // body alone, and `response_format` in neither Ollama's nor Anthropic's.
  await streamText(call(service, { maxPrice: { prompt: 3, completion: 15 } }));
  const [asked] = mock.requests;
  expect(asked).toMatchObject({ path, headers });
  // Path and headers may come with more than is listed, but the body must match whole: a field too
  // many fails here.
  expect(asked?.body).toEqual({ model: service.model, stream: true, ...body });
});

test.each<[why: string, more: Partial<TextCall>, ending: string]>([
  ["no key", { provider: "anthropic", access: null }, "Error: missing_key"],
  ["no helper", { provider: "apple", access: null }, "Error: missing_helper"],
  ["no texts", { provider: "runware" }, "Error: runware does not serve text models."],
  [
    "pictures",
    {
      provider: "ollama",
      messages: [
        { role: "user", content: [{ type: "image", mediaType: "image/jpeg", data: "anBn" }] },
      ],
    },
    "Error: ollama: image parts in text runs require OpenRouter.",
  ],
])("nothing is sent: %s", async (_why, more, expected) => {
  // The Ollama row is only the base: "no texts" keeps its address but changes the provider to
  // `runware`, which reaches the default case.
  expect(await ending(streamText(call(SERVICES[3], more)))).toBe(expected);
  expect(mock.requests).toEqual([]);
});

/*
 * Runs download against HTTP servers on loopback and checks what it returns, which failures it
 * repeats and where the key goes. A scripted server plays its answers in order and records the
 * Authorization header of each request, so that list also counts the requests. The waits are
 * recorded instead of slept, and a throw becomes text, so both outcomes compare as plain values.
 * Servers and the replaced dispatcher are undone after each test through one shared list.
 */
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import { getGlobalDispatcher, setGlobalDispatcher } from "undici";
import { afterEach, expect, test } from "vitest";
import { download } from "./download.ts";

const stops: (() => void)[] = [];

afterEach(() => {
  // Emptying the list while running it keeps the next test from stopping the same things again.
  for (const stop of stops.splice(0)) stop();
});

/** Answers each request with the next of the listeners, and the last one from there on. */
async function serve(...answers: RequestListener[]) {
  const keys: (string | undefined)[] = [];
  const server = createServer((request, response) => {
    // The length is read before this request is added, so it is the answer's index: with two
    // listeners, requests one, two and three get 0, 1 and 1.
    const answer = answers[Math.min(keys.length, answers.length - 1)];
    keys.push(request.headers.authorization);
    answer?.(request, response);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  stops.push(() => server.close());
  return { keys, origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}` };
}

const status =
  (code: number, body = ""): RequestListener =>
  (_request, response) => {
    response.writeHead(code).end(body);
  };
const redirect =
  (location: string): RequestListener =>
  (_request, response) => {
    response.writeHead(302, { Location: location }).end();
  };
const cutShort: RequestListener = (request, response) => {
  response.writeHead(200, { "Content-Length": "100" });
  // Four of the promised 100 bytes go out before the socket dies, so the client sees a broken body
  // and not a short but complete one.
  response.write("half", () => request.socket.destroy());
};
const streamed: RequestListener = (_request, response) => {
  for (let part = 0; part < 40; part++) response.write(Buffer.alloc(5000, part));
  response.end();
};

const endless: RequestListener = (_request, response) => {
  // Only four bytes come and the response never ends, so the refusal has to rest on the declared
  // length.
  response.writeHead(200, { "Content-Length": "2000000000" }).write("half");
};

const headers = { Authorization: "Bearer key" };

async function fetchOutput(address: string, plain: string) {
  const waits: number[] = [];
  const wait = async (ms: number) => void waits.push(ms);
  try {
    return { bytes: await download(address, headers, undefined, plain, wait), waits };
  } catch (error) {
    return { failure: String(error), waits };
  }
}

// The last column counts requests. A failure worth repeating uses up all four waits, while a 403
// or a Refusal ends the download at once. A redirect loop costs 20 requests in each of 4 tries, so
// 80.
test.each<[way: string, answers: RequestListener[], failure: string, tries: number]>([
  ["refused", [status(403)], "Error: The output could not be downloaded (download 403).", 1],
  ["failing", [status(503)], "Error: The output could not be downloaded (download 503).", 4],
  ["slowed down", [status(429)], "Error: The output could not be downloaded (download 429).", 4],
  ["empty", [status(200)], "Error: The output could not be downloaded (empty download).", 4],
  ["cut short", [cutShort], "Error: The output could not be downloaded (terminated).", 4],
  [
    "sent on to plain http",
    [redirect("http://files.example/a.mp4")],
    "Refusal: The provider returned an unsafe media address.",
    1,
  ],
  [
    "sent round in circles",
    [redirect("/")],
    "Error: The output could not be downloaded (too many redirects).",
    4 * 20,
  ],
  ["larger than any output", [endless], "Refusal: The service sent more than any output holds.", 1],
])("an output that is %s", async (_way, answers, failure, requests) => {
  const { keys, origin } = await serve(...answers);
  expect((await fetchOutput(origin, origin)).failure).toBe(failure);
  expect(keys).toHaveLength(requests);
});

test("an output is asked for as it is: a few megabytes would unfold to gigabytes", async () => {
  const { origin } = await serve((request, response) => {
    response.end(request.headers["accept-encoding"]);
  });
  expect((await fetchOutput(origin, origin)).bytes).toEqual(Buffer.from("identity"));
});

test("an output comes whole once the service recovers", async () => {
  const { origin } = await serve(status(500), cutShort, streamed);
  const { bytes, waits } = await fetchOutput(origin, origin);
  const expected = Buffer.concat(Array.from({ length: 40 }, (_, part) => Buffer.alloc(5000, part)));
  expect(expected.equals(bytes ?? Buffer.of())).toBe(true);
  // The third try succeeds, so the fourth wait, 10000, is not reached.
  expect(waits).toEqual([0, 2000, 5000]);
});

test("the key follows a redirect on its own origin, and never leaves it", async () => {
  const { keys, origin } = await serve(redirect("/file"), status(200, "bytes"));
  expect((await fetchOutput(origin, origin)).bytes).toEqual(Buffer.from("bytes"));
  expect(keys).toEqual(["Bearer key", "Bearer key"]);

  const storage = await serve(status(200, "bytes"));
  const service = await serve(redirect(`${storage.origin}/file`));
  // Only one origin may answer over plain http, so the other stands in for a service over https.
  const network = getGlobalDispatcher();
  const https = "https://storage.example";
  setGlobalDispatcher(
    network.compose((dispatch) => (asked, handler) => {
      // The request is rerouted beneath the client: download still sees an https address on
      // another origin, while a local server answers.
      const origin = String(asked.origin);
      return dispatch({ ...asked, origin: origin === https ? storage.origin : origin }, handler);
    }),
  );
  stops.push(() => setGlobalDispatcher(network));
  const sentOn = await serve(redirect(`${https}/file`));
  expect((await fetchOutput(sentOn.origin, sentOn.origin)).bytes).toEqual(Buffer.from("bytes"));
  expect(sentOn.keys).toEqual(["Bearer key"]);
  // The one request that reached the storage carried no key, because the headers are dropped as
  // soon as the origin changes.
  expect(storage.keys).toEqual([undefined]);
  // This target is on loopback too, but its port makes it another origin than the one that may
  // answer over plain http.
  expect((await fetchOutput(service.origin, service.origin)).failure).toMatch(/unsafe/);
});

test.each([
  ["nowhere", "invalid"],
  ["http://files.example/a.mp4", "unsafe"],
  ["https://user@files.example/a.mp4", "unsafe"],
  ["file:///etc/passwd", "unsafe"],
  ["http://127.0.0.1:1/a.mp4", "unsafe"],
])("%s is not fetched", async (address, kind) => {
  // No wait is recorded, not even the first one of 0, because the address is checked before any
  // try.
  expect(await fetchOutput(address, "http://127.0.0.1:2")).toEqual({
    failure: `Refusal: The provider returned an ${kind} media address.`,
    waits: [],
  });
});

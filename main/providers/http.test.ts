import { createServer, type RequestListener } from "node:http";
import { createServer as createTlsServer } from "node:https";
import { type AddressInfo, getDefaultAutoSelectFamilyAttemptTimeout, type Server } from "node:net";
import { afterEach, expect, test, vi } from "vitest";
import { ending } from "./endings.fixture.ts";
import { audioBytes, getJson, paidMedia, postPaid } from "./http.ts";
import { NOBODY } from "./standIn.fixture.ts";
import { holdTimeouts } from "./timeouts.fixture.ts";
import { failedBeforeSend } from "./transport.ts";

const servers: Server[] = [];

async function listen(server: Server, host = "127.0.0.1"): Promise<number> {
  servers.push(server);
  await new Promise<void>((resolve) => server.listen(0, host, resolve));
  return (server.address() as AddressInfo).port;
}

const serve = async (listener: RequestListener): Promise<string> =>
  `http://127.0.0.1:${await listen(createServer(listener))}`;

afterEach(() => {
  vi.restoreAllMocks();
  for (const server of servers.splice(0)) server.close();
});

const headers = { Authorization: "Bearer key" };
const OPERATIONS = {
  getJson: (url: string) => getJson(url, headers, "Maker", 300_000),
  postPaid: (url: string) => postPaid(url, headers, { a: 1 }, "Maker", 300_000),
  paidMedia: (url: string) => paidMedia(url, headers, "{}", "Maker", audioBytes("Maker")),
};

const UNREACHED = "Error: Maker: could not reach the service; nothing was sent.";
const LOST =
  "Uncertain: Maker: the answer was lost after sending. The request may have been billed; check your Maker account before trying again.";
const CUT =
  "Uncertain: Maker: the answer was cut off. The request may have been billed; check your Maker account before trying again.";
const MEDIA_LOST =
  "Uncertain: Maker: the answer was lost after sending; check the account before trying again.";

type Endings = Record<keyof typeof OPERATIONS, string>;
const everywhere = (words: string): Endings => ({
  getJson: words,
  postPaid: words,
  paidMedia: words,
});

const answer =
  (status: number, body: string, more: Record<string, string> = {}): RequestListener =>
  (_request, response) => {
    response.writeHead(status, more).end(body);
  };

const cutShort =
  (status: number): RequestListener =>
  (request, response) => {
    response.writeHead(status, { "Content-Length": "100" });
    response.write("{", () => request.socket.destroy());
  };

const WAYS: [way: string, listener: RequestListener, endings: Endings][] = [
  [
    "a reset after the request",
    (request) => request.on("end", () => request.socket.resetAndDestroy()).resume(),
    { getJson: "TypeError: fetch failed", postPaid: LOST, paidMedia: MEDIA_LOST },
  ],
  [
    "silence",
    () => {},
    {
      getJson: "TimeoutError: The operation was aborted due to timeout",
      postPaid: LOST,
      paidMedia: MEDIA_LOST,
    },
  ],
  [
    "silence within the answer",
    (_request, response) => void response.writeHead(200).write("{"),
    {
      getJson: "TimeoutError: The operation was aborted due to timeout",
      postPaid: CUT,
      paidMedia: "Uncertain: Maker: the media answer was cut off.",
    },
  ],
  [
    "a redirect",
    answer(307, "", { Location: "/elsewhere" }),
    { getJson: "TypeError: fetch failed", postPaid: LOST, paidMedia: MEDIA_LOST },
  ],
  [
    "an answer cut short",
    cutShort(200),
    {
      getJson: "TypeError: terminated",
      postPaid: CUT,
      paidMedia: "Uncertain: Maker: the media answer was cut off.",
    },
  ],
  [
    "an error cut short",
    cutShort(500),
    {
      getJson: "TypeError: terminated",
      postPaid: CUT,
      paidMedia: "Uncertain: Maker: the answer was cut off.",
    },
  ],
  [
    "a refusal",
    answer(400, '{"error":{"message":"bad"}}'),
    everywhere("Refusal 400: Maker 400: bad"),
  ],
  ["a refused key", answer(401, '{"message":"no"}'), everywhere("Refusal 401: Maker 401: no")],
  ["a call to slow down", answer(429, '{"error":"slow"}'), everywhere("Error: Maker 429: slow")],
  ["a call to come again", answer(408, '{"error":"late"}'), everywhere("Error: Maker 408: late")],
  [
    "the wrong server",
    answer(421, '{"error":"lost"}'),
    { getJson: "Error: Maker 421: lost", postPaid: UNREACHED, paidMedia: UNREACHED },
  ],
  [
    "a server error",
    answer(500, '{"error":"oops"}'),
    {
      getJson: "Error: Maker 500: oops",
      postPaid:
        "Uncertain: Maker 500: oops — the request may have been processed; check the account before retrying.",
      paidMedia: "Uncertain: Maker 500: oops — the request may have been processed.",
    },
  ],
  [
    "an empty answer",
    answer(200, ""),
    {
      getJson: '{"response":""}',
      postPaid: '{"response":""}',
      paidMedia: "Uncertain: The provider returned empty audio.",
    },
  ],
  [
    "success",
    answer(200, "7"),
    {
      getJson: '{"value":7}',
      postPaid: '{"value":7}',
      paidMedia: '{"data":"7"}',
    },
  ],
  [
    "a recording of the wrong type",
    answer(200, "ID3", { "Content-Type": "application/json" }),
    {
      getJson: '{"response":"ID3"}',
      postPaid: '{"response":"ID3"}',
      paidMedia: '{"data":"ID3"}',
    },
  ],
  [
    "a failure of the type of a recording",
    answer(200, '{"error":"oops","usage":{"cost":0.2}}', { "Content-Type": "audio/mpeg" }),
    {
      getJson: '{"error":"oops","usage":{"cost":0.2}}',
      postPaid: '{"error":"oops","usage":{"cost":0.2}}',
      paidMedia:
        "Uncertain $0.2: Maker accepted the request but returned no recording. It says: oops",
    },
  ],
];

test.each(WAYS)("%s says what it means for money", async (way, listener, endings) => {
  const passTimeouts = way.startsWith("silence") ? holdTimeouts() : undefined;
  let answered = 0;
  const url = await serve((request, response) => {
    listener(request, response);
    answered += 1;
  });
  const asked = Promise.all([
    ending(OPERATIONS.getJson(url)),
    ending(OPERATIONS.postPaid(url)),
    ending(OPERATIONS.paidMedia(url)),
  ]);
  await passTimeouts?.(() => answered, 3);
  const [getJson, postPaid, paidMedia] = await asked;
  expect({ getJson, postPaid, paidMedia }).toEqual(endings);
});

// A certificate of nobody, for "localhost", good until 2126.
const nobody = {
  key: `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQg8yCbXO7OWY0X64/T
DAaa5HrYQWwpeyciKWTkdU+EPVGhRANCAASbFj2d0lar2KPGJWDPyZki+2zgmQEj
sdPStUtRYQ3jJpFGxpus4LwybvNA6r4bDKXJ+CaN0ckjcK9ovQYLBjZq
-----END PRIVATE KEY-----`,
  cert: `-----BEGIN CERTIFICATE-----
MIIBljCCATugAwIBAgIUL5CMwYNgDMpmNR2/bG2MLGxCNj0wCgYIKoZIzj0EAwIw
FDESMBAGA1UEAwwJbG9jYWxob3N0MCAXDTI2MTIzMTA2NTIxN1oYDzIxMjYxMjA3
MDY1MjE3WjAUMRIwEAYDVQQDDAlsb2NhbGhvc3QwWTATBgcqhkjOPQIBBggqhkjO
PQMBBwNCAASbFj2d0lar2KPGJWDPyZki+2zgmQEjsdPStUtRYQ3jJpFGxpus4Lwy
bvNA6r4bDKXJ+CaN0ckjcK9ovQYLBjZqo2kwZzAdBgNVHQ4EFgQUh6To+NPaJfO7
RMOGDwEiywMWya8wHwYDVR0jBBgwFoAUh6To+NPaJfO7RMOGDwEiywMWya8wDwYD
VR0TAQH/BAUwAwEB/zAUBgNVHREEDTALgglsb2NhbGhvc3QwCgYIKoZIzj0EAwID
SQAwRgIhAO4dqo13GU0728nUNiqz5rQSExdfUhdxpAE3XlmUkD+fAiEAo4UyUatI
6J+a7+NDqyWNUa2PC1YNLxNDU6CHqQYcExg=
-----END CERTIFICATE-----`,
};

test("a service that is not reached was sent nothing", async () => {
  const tls = await listen(createTlsServer(nobody));
  const unreached = [
    NOBODY,
    // Two addresses, both dead.
    NOBODY.replace("127.0.0.1", "localhost"),
    `https://localhost:${tls}`,
    `https://127.0.0.1:${tls}`,
  ];
  for (const url of unreached) {
    expect(await ending(OPERATIONS.postPaid(url))).toBe(UNREACHED);
    expect(await ending(OPERATIONS.paidMedia(url))).toBe(UNREACHED);
    expect(await ending(OPERATIONS.getJson(url))).toBe("TypeError: fetch failed");
  }
});

test("a connection may take as long as one whose first packet was lost", () => {
  expect(getDefaultAutoSelectFamilyAttemptTimeout()).toBeGreaterThan(2000);
});

const failure = (code: string, more: object = {}) => Object.assign(new Error(), { code, ...more });

test.each([
  [true, "an unknown host", failure("ENOTFOUND")],
  [true, "an expired certificate", failure("CERT_HAS_EXPIRED")],
  [true, "an unknown issuer", failure("UNABLE_TO_VERIFY_LEAF_SIGNATURE")],
  [true, "a connection that timed out", failure("ETIMEDOUT", { syscall: "connect" })],
  [false, "an answer that timed out", failure("ETIMEDOUT", { syscall: "read" })],
  [false, "a certificate asked of the desk", failure("ERR_SSL_TLSV13_ALERT_CERTIFICATE_REQUIRED")],
  [
    false,
    "one address that may have answered",
    Object.assign(new AggregateError([failure("ECONNREFUSED"), failure("ECONNRESET")]), {
      code: "ECONNREFUSED",
    }),
  ],
])("before sending is %s for %s", (before, _what, cause) => {
  expect(failedBeforeSend(new TypeError("fetch failed", { cause }))).toBe(before);
});

test("each paid request has a connection of its own", async () => {
  const server = createServer((_request, response) => response.end("{}"));
  let connections = 0;
  server.on("connection", () => connections++);
  const url = `http://127.0.0.1:${await listen(server)}`;
  for (let asked = 0; asked < 3; asked++) await OPERATIONS.postPaid(url);
  expect(connections).toBe(3);
});

test("a key that no request can carry is not quoted, and nothing is sent", async () => {
  const asked = vi.fn();
  const url = await serve(asked);
  const failed = await ending(postPaid(url, { "xi-api-key": "clé\n☃" }, {}, "Maker", 1000));
  expect(failed).toMatch(/^Error: Maker: .*nothing was sent/);
  expect(failed).not.toContain("clé");
  expect(asked).not.toHaveBeenCalled();
});

test("an answer that came while the computer slept is read when it wakes", async () => {
  const timeout = new AbortController();
  const timeouts = vi.spyOn(AbortSignal, "timeout").mockReturnValueOnce(timeout.signal);
  const url = await serve((_request, response) => {
    response.end('{"made":true}');
    // The night passes at once, before anything is read.
    vi.spyOn(performance, "now").mockReturnValue(performance.now() + 8 * 3_600_000);
    timeout.abort();
  });
  expect(await postPaid(url, headers, {}, "Maker", 300_000)).toEqual({ made: true });
  expect(timeouts).toHaveBeenCalledTimes(2);
});

test("a large request has the time that it takes to leave on a slow line", async () => {
  const timeouts = vi.spyOn(AbortSignal, "timeout");
  const url = await serve((request, response) => {
    request.resume().on("end", () => response.end("{}"));
  });
  for (const length of [1, 1_000_000]) {
    await postPaid(url, headers, { picture: "p".repeat(length) }, "Maker", 300_000);
  }
  const [small = 0, large = 0] = timeouts.mock.calls.map(([ms]) => ms);
  expect(small).toBeLessThan(301_000);
  // A megabyte at half a megabit a second.
  expect(large - small).toBeGreaterThan(16_000);
});

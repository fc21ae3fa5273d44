// Whoever finds the window's address, on this machine or in this browser, gets nothing by it.
import { createServer, request } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, test } from "vitest";
import { ORIGIN } from "../main/shell/chromium/server.ts";
import { type Desk, openDesk } from "./shell/desk.ts";

let desk: Desk;
/** The secret of a window's line, which in truth only its bridge script has. */
let secret: string;

beforeAll(async () => {
  desk = await openDesk(({ media }) => {
    media.registerScheme("tarn");
    media.handleScheme("tarn", () => new Response("a picture"));
  });
  // A line of its own next to the one of the page, so these tests hold a valid secret without
  // reading the page's.
  secret = desk.core.bridge.openLine({}).secret;
});
afterAll(() => desk.end());

interface Attempt {
  readonly method?: string;
  readonly path: string;
  /** What differs from a request of the page itself; null leaves a header out. */
  readonly headers: Record<string, string | null>;
}

/** Sends a request of another process, and answers with the status or "connected". */
function send({ method = "GET", path, headers }: Attempt): Promise<number | "connected"> {
  // The attempt's headers come last and replace the page's, but only under the same lower-case
  // names: "Origin" would stand beside "origin". With { origin: null } the default is replaced
  // first and then dropped in the next step.
  const given = Object.entries({ host: new URL(ORIGIN).host, origin: ORIGIN, ...headers });
  const sentHeaders = Object.fromEntries(given.flatMap(([k, v]) => (v === null ? [] : [[k, v]])));
  return new Promise((resolve, reject) => {
    const { port } = desk.core.server;
    // The connection goes to this machine whatever the host header says, so an attempt can claim
    // any host.
    const sent = request({ host: "127.0.0.1", port, path, method, headers: sentHeaders });
    // A refused upgrade arrives here too, as an ordinary answer with a status. Its body is read
    // away unused, so that the connection can finish.
    sent.on("response", (answer) => resolve(answer.resume().statusCode ?? 0));
    // Node gives a switched connection to this listener instead of "response". The socket is ours
    // from then on, and is closed because the answer is all that counts.
    sent.on("upgrade", (_answer, socket) => {
      socket.destroy();
      resolve("connected");
    });
    sent.on("error", reject);
    sent.end();
  });
}

/**
 * The path names the channel "pb:boot", percent-encoded.
 */
const boot = (headers: Attempt["headers"]): Attempt => ({
  method: "POST",
  path: "/boot/pb%3Aboot",
  headers,
});
/**
 * A WebSocket handshake written out as plain headers. The secret travels as a second subprotocol,
 * because a page's WebSocket can set no headers of its own.
 */
const socket = (protocols: string, headers: Attempt["headers"] = {}): Attempt => ({
  path: "/",
  headers: {
    Connection: "Upgrade",
    Upgrade: "websocket",
    "Sec-WebSocket-Version": "13",
    "Sec-WebSocket-Key": "AAAAAAAAAAAAAAAAAAAAAA==",
    "Sec-WebSocket-Protocol": protocols,
    ...headers,
  },
});
const wrong = "0".repeat(64);
/**
 * What a browser would send if a foreign name were made to point at this machine: the connection
 * arrives here, but under that name.
 */
const foreignHost = { host: "rebound.example:80" };
const foreignOrigin = { origin: "http://127.0.0.1:1" };

// The measure for the refusals below: the same two requests with nothing wrong in them pass, so a
// 403 there comes from the one thing that differs.
test("the page's own requests pass", async () => {
  expect(await send(boot({ Authorization: secret }))).toBe(200);
  expect(await send(socket(`mivo, ${secret}`))).toBe("connected");
});

// The attempts are functions because this table is built when the file is read, while `secret` is
// set only later, in beforeAll.
test.each<[string, () => Attempt]>([
  ["the boot snapshot without the secret", () => boot({})],
  ["the boot snapshot with a guessed secret", () => boot({ Authorization: wrong })],
  ["the boot snapshot under another host", () => boot({ Authorization: secret, ...foreignHost })],
  ["the boot snapshot from another page", () => boot({ Authorization: secret, ...foreignOrigin })],
  ["the socket without the secret", () => socket("mivo")],
  ["the socket with a guessed secret", () => socket(`mivo, ${wrong}`)],
  ["the socket under another host", () => socket(`mivo, ${secret}`, foreignHost)],
  ["the socket from another page", () => socket(`mivo, ${secret}`, foreignOrigin)],
  ["the socket from no page", () => socket(`mivo, ${secret}`, { origin: null })],
  ["media without the secret", () => ({ path: "/media/tarn%3A%2F%2Fproject%2Fa", headers: {} })],
  [
    "media with the page's secret",
    () => ({ path: `/media/${secret}/tarn%3A%2F%2Fa`, headers: {} }),
  ],
  ["a page's read of media", () => ({ path: "/fetched/tarn%3A%2F%2Fproject%2Fa", headers: {} })],
  ["the page under another host", () => ({ path: "/", headers: foreignHost })],
])("another process is refused %s", async (_, attempt) => {
  expect(await send(attempt())).toBe(403);
});

test("another page in the same browser is refused everything", async () => {
  const { core } = desk;
  // A page of another origin: the same machine, but a port of its own.
  const site = createServer((_request, response) => {
    response.writeHead(200, { "Content-Type": "text/html" }).end("<title>elsewhere</title>");
  });
  // Port 0 lets the system choose, so the address can be read only once the server listens.
  await new Promise<void>((listening) => site.listen(0, "127.0.0.1", listening));
  const address = `http://127.0.0.1:${(site.address() as AddressInfo).port}/`;
  const panel = await core.windows.pages.openPanel({
    title: "elsewhere",
    width: 400,
    height: 300,
    background: "#ffffff",
  });
  await panel.session.send("Page.navigate", { url: address });

  // The page is handed the real secret, so what refuses it is where it stands and not what it
  // knows. Each attempt settles as "passed" or "refused" rather than throwing, so one does not cut
  // off the rest. Without awaitPromise and returnByValue the answer would be a handle and not the
  // object.
  const { result, exceptionDetails } = await panel.session.send("Runtime.evaluate", {
    awaitPromise: true,
    returnByValue: true,
    expression: `(async () => {
      const origin = ${JSON.stringify(ORIGIN)};
      const secret = ${JSON.stringify(secret)};
      const refused = (attempt) => attempt.then(() => "passed", () => "refused");
      const settles = (object, good) => new Promise((resolve, reject) => {
        object[good] = resolve;
        object.onerror = reject;
      });
      if (document.readyState !== "complete") await new Promise((done) => (onload = done));
      const frame = document.createElement("iframe");
      frame.src = origin;
      document.body.append(frame);
      await new Promise((resolve) => (frame.onload = resolve));
      return {
        page: await refused(fetch(origin)),
        boot: await refused(fetch(origin + "/boot/pb%3Aboot", {
          method: "POST", headers: { Authorization: secret },
        })),
        socket: await refused(settles(new WebSocket(origin.replace("http", "ws"), ["mivo", secret]), "onopen")),
        own: await refused(fetch("tarn://project/a")),
        bridge: typeof mivo,
      };
    })()`,
  });
  // If the script itself threw, this shows its words, where the next comparison would just show a
  // missing value.
  expect(exceptionDetails?.exception?.description).toBeUndefined();
  expect(result.value).toEqual({
    page: "refused",
    boot: "refused",
    socket: "refused",
    own: "refused",
    bridge: "undefined",
  });
  const { frameTree } = await panel.session.send("Page.getFrameTree");
  // A frame that was not let in holds the browser's error page, and unreachableUrl keeps the
  // address that it was meant to show.
  expect(frameTree.childFrames?.map(({ frame }) => frame.unreachableUrl)).toEqual([`${ORIGIN}/`]);
  panel.close();
  site.close();
});

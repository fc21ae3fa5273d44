/*
 * Runs a real server and bridge on the loopback address and checks that one failed request leaves
 * the next one answered. Both tests share the server and end by reading the boot snapshot, where
 * 200 shows that it still works.
 */
import { once } from "node:events";
import { request } from "node:http";
import { connect } from "node:net";
import { beforeAll, expect, test, vi } from "vitest";
import { createBridge } from "./bridge.ts";
import { createLoopbackServer, ORIGIN } from "./server.ts";

const server = createLoopbackServer();
const bridge = createBridge(server);
const { secret } = bridge.openLine({});
const { host } = new URL(ORIGIN);

beforeAll(() => server.listen());

async function readBoot(): Promise<number | undefined> {
  // The real port differs from the one in ORIGIN, so Host is set by hand; otherwise the server
  // answers 403.
  const headers = { host, origin: ORIGIN, authorization: secret };
  const asked = request({ port: server.port, path: "/boot/pb%3Aboot", method: "POST", headers });
  const [answer] = await once(asked.end(), "response");
  return answer.resume().statusCode;
}

test("a snapshot that fails is refused, and the next one is answered", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  bridge.answerSync("pb:boot", () => {
    throw new Error("the folder has gone");
  });
  expect(await readBoot()).toBe(500);
  bridge.answerSync("pb:boot", () => ({}));
  expect(await readBoot()).toBe(200);
});

test("whoever asks for a socket and is gone before the refusal does no harm", async () => {
  for (let i = 0; i < 20; i++) {
    const visitor = connect(server.port, "127.0.0.1");
    await once(visitor, "connect");
    // Host fits but Origin is absent, so the server's upgrade check refuses this.
    visitor.write(
      `GET / HTTP/1.1\r\nHost: ${host}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`,
    );
    visitor.resetAndDestroy();
  }
  expect(await readBoot()).toBe(200);
});

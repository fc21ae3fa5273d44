/*
 * Checks that calls are rejected once the line has closed, both one still queued in `openSocket`
 * and one made afterwards.
 */
import { expect, test, vi } from "vitest";
import { openSocket } from "./socket.ts";
import { createTransport } from "./transport.ts";

/** A socket that the test closes. */
class Socket {
  static last: Socket;
  /**
   * Replaced when the transport starts to listen; the test calls it to close the line.
   */
  onclose = () => {};
  constructor() {
    Socket.last = this;
  }
}

test("no call is left waiting when the line closes before it ever opened", async () => {
  vi.stubGlobal("location", { host: "" });
  vi.stubGlobal("WebSocket", Socket);
  const { invoke } = createTransport(openSocket(""));

  const early = invoke("pb:appInfo");
  Socket.last.onclose();
  await expect(early).rejects.toThrow("closed");
  await expect(invoke("pb:appInfo")).rejects.toThrow("closed");
});

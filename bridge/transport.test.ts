import { expect, test, vi } from "vitest";

/** A socket that the test opens and closes. */
class Socket {
  static readonly OPEN = 1;
  static last: Socket;
  readyState = 0;
  onclose = () => {};
  constructor() {
    Socket.last = this;
  }
}

test("no call is left waiting when the line closes before it ever opened", async () => {
  vi.stubGlobal("mivoHost", { secret: "", schemes: [] });
  vi.stubGlobal("location", { host: "" });
  vi.stubGlobal("WebSocket", Socket);
  const { invoke } = await import("./transport.ts");

  const early = invoke("pb:appInfo");
  Socket.last.onclose();
  await expect(early).rejects.toThrow("closed");
  await expect(invoke("pb:appInfo")).rejects.toThrow("closed");
});

/*
 * Runs a connection over two in-memory streams: one takes what is sent, the other lets the test
 * speak as the browser, in JSON messages that each end with a zero byte.
 */
import { PassThrough } from "node:stream";
import { expect, test } from "vitest";
import { connect } from "./pipe.ts";

/** A browser that says what the test writes, and hears nothing. */
function pipes() {
  const output = new PassThrough();
  const { browser, session } = connect(new PassThrough(), output);
  const say = (...messages: object[]) =>
    Buffer.from(messages.map((message) => `${JSON.stringify(message)}\0`).join(""));
  return { browser, session, output, say };
}

test("reads messages however the pipe cuts them", async () => {
  const { browser, output, say } = pipes();
  const titles: string[] = [];
  browser.on("Target.targetInfoChanged", ({ targetInfo }) => titles.push(targetInfo.title));
  const event = (title: string) => ({
    method: "Target.targetInfoChanged",
    params: { targetInfo: { title } },
  });
  const bytes = say(event("Épisode"), event("二"));
  // Even "É", two bytes in UTF-8, is split here, so decoding must wait for a whole message.
  for (const byte of bytes) output.write(Buffer.of(byte));
  // One chunk with four messages; with the two above, that makes three rounds of both titles.
  output.write(Buffer.concat([bytes, bytes]));
  await expect.poll(() => titles).toEqual(Array(3).fill(["Épisode", "二"]).flat());
});

test("a page that goes ends what was asked of it, and nothing else", async () => {
  const { browser, session, output, say } = pipes();
  const page = session("page");
  const lost = page.send("Page.reload");
  const version = browser.send("Browser.getVersion");
  output.write(say({ method: "Target.detachedFromTarget", params: { sessionId: "page" } }));
  await expect(lost).rejects.toThrow("closed");
  await page.ended;
  await expect(page.send("Page.reload")).rejects.toThrow("closed");
  // Ids are counted across all sessions: the reload took 1, so this answers the version request.
  output.write(say({ id: 2, result: { product: "Chromium" } }));
  expect((await version).product).toBe("Chromium");
});

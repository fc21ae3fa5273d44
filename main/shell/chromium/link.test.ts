/*
 * Plays pages that come and go on one link and compares what each of them decodes. News sent while
 * no page is there has to wait for the next one, and an answer owed to an earlier page has to be
 * dropped.
 */
import { EventEmitter } from "node:events";
import { expect, test } from "vitest";
import type { WebSocket } from "ws";
import { createNewsDecoder, encode, type News } from "../../../shared/wire.ts";
import { createLink } from "./link.ts";

/** A page's end of the line. */
class Page extends EventEmitter {
  readonly heard: News[] = [];
  /**
   * One per page, because the link starts a new encoder whenever a page's socket ends.
   */
  private readonly decode = createNewsDecoder();
  send(bytes: Uint8Array): void {
    this.heard.push(this.decode(bytes));
  }
  terminate(): void {
    this.emit("close");
  }
  ask(id: number): void {
    this.emit("message", encode([id, "pb:open", []]));
  }
}
const socketOf = (page: Page) => page as unknown as WebSocket;

const rain = Object.freeze({ id: "rain" });
const fog = Object.freeze({ id: "fog" });
const tells = (...list: object[]): News => ["event", "pb:project", { list }];

test("each page hears everything, whatever the one before it had heard", async () => {
  let answer = (_: unknown): void => {};
  const link = createLink(() => new Promise((resolve) => (answer = resolve)));
  link.send("pb:project", { list: [rain] });
  link.send("pb:project", { list: [rain, fog] });

  const first = new Page();
  link.connect(socketOf(first));
  link.send("pb:project", { list: [fog] });
  expect(first.heard).toEqual([tells(rain), tells(rain, fog), tells(fog)]);
  first.ask(1);

  const second = new Page();
  link.connect(socketOf(second));
  // The first page asked, but the second is current by now, so this answer is neither encoded nor
  // sent.
  answer({ list: [fog] });
  // Lets the awaited answer run its course before the next event.
  await new Promise(setImmediate);
  link.send("pb:project", { list: [fog] });
  expect(second.heard).toEqual([tells(fog)]);

  second.terminate();
  link.send("pb:project", { list: [fog, rain] });
  const third = new Page();
  link.connect(socketOf(third));
  // Sent between two pages, so it was queued and is told on connecting.
  expect(third.heard).toEqual([tells(fog, rain)]);
  expect(first.heard).toHaveLength(3);
});

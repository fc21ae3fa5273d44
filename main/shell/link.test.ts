/*
 * Leads one link through three pages in turn, each with a decoder of its own that the link's
 * encoder has to match from the first message on. News sent while no page is there is kept, in
 * order, for the next one. A page that was replaced or has closed hears nothing more.
 */
import { expect, test } from "vitest";
import { createNewsDecoder, encode, type News } from "../../shared/wire.ts";
import { createLink, type PageEnd } from "./link.ts";

function createPage() {
  const heard: News[] = [];
  const decode = createNewsDecoder();
  let [hear, closed]: Parameters<PageEnd["listen"]> = [() => {}, () => {}];
  return {
    heard,
    post: (message) => void heard.push(decode(message)),
    close: () => closed(),
    listen(...listeners) {
      [hear, closed] = listeners;
    },
    ask: (id: number) => hear(encode([id, "pb:open", []])),
  } satisfies PageEnd & Record<string, unknown>;
}

const rain = Object.freeze({ id: "rain" });
const fog = Object.freeze({ id: "fog" });
const tells = (...list: object[]): News => ["event", "pb:project", { list }];

test("each page hears everything, whatever the one before it had heard", async () => {
  let answer = (_: unknown): void => {};
  const link = createLink(() => new Promise((resolve) => (answer = resolve)));
  link.send("pb:project", { list: [rain] });
  link.send("pb:project", { list: [rain, fog] });

  const first = createPage();
  link.connect(first);
  link.send("pb:project", { list: [fog] });
  expect(first.heard).toEqual([tells(rain), tells(rain, fog), tells(fog)]);
  // The answer is still pending when the second page takes over, so it belongs to a page that is
  // no longer current and is dropped: first stays at three messages.
  first.ask(1);

  const second = createPage();
  link.connect(second);
  answer({ list: [fog] });
  // The answer passes through promise callbacks, which have run by the time setImmediate fires.
  await new Promise(setImmediate);
  link.send("pb:project", { list: [fog] });
  expect(second.heard).toEqual([tells(fog)]);

  second.close();
  link.send("pb:project", { list: [fog, rain] });
  const third = createPage();
  link.connect(third);
  expect(third.heard).toEqual([tells(fog, rain)]);
  expect(first.heard).toHaveLength(3);
});

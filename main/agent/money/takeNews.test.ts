import { expect, test, vi } from "vitest";
import { PAUSED } from "../../../shared/takes/phase.ts";
import { take } from "../../store/commands/commands.fixture.ts";
import { openWritersDesk } from "../writer.fixture.ts";
import { createTakeNews } from "./takeNews.ts";

test("a take's end makes its poster and has its balance read, once", async () => {
  const { desk, store, told } = await openWritersDesk();
  const read = vi.fn();
  const posterOf = vi.fn(() => Promise.reject(new Error("no room for it")));
  const news = createTakeNews({ ...desk, posterOf }, { read });

  const { output: _, ...developing } = take("gen_new", { status: "running" });
  news(developing, store.root);
  expect(read).not.toHaveBeenCalled();
  expect(desk.prepaidTakes.on("openrouter", undefined)).toEqual([developing]);

  const landed = take("gen_new");
  news(landed, store.root);
  news(landed, "/another/folder");
  news(take("gen_postpaid", { provider: "byteplus", status: "failed" }), store.root);
  expect(read.mock.calls).toEqual([["openrouter"]]);
  expect(posterOf.mock.calls).toEqual([[store.root, "media/lab/gen_new.png"]]);
  expect(told).toEqual(Array.from({ length: 4 }, () => "pb:generation"));
});

test.each([
  ["the key", PAUSED.keyRefused],
  ["an account without credit", PAUSED.noCredit],
])(
  "a clip whose provider refuses %s has that looked at, and once more when all is well again",
  async (_, refused) => {
    const { desk, store } = await openWritersDesk();
    const read = vi.fn();
    const news = createTakeNews(desk, { read });
    const clip = { provider: "byteplus", status: "running" } as const;
    news(take("gen_paused", { ...clip, phase: refused }), store.root);
    expect(read.mock.calls).toEqual([["byteplus"]]);
    for (const phase of ["running", "downloading"]) {
      news(take("gen_paused", { ...clip, phase }), store.root);
    }
    expect(read.mock.calls).toEqual([["byteplus"], ["byteplus"]]);
  },
);

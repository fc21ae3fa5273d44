/*
 * Runs the notices with their real wording but a faked window and a recorder in place of the
 * system, to show when one is posted, what it says and what a click on it gets.
 */
import { expect, test, vi } from "vitest";
import { take } from "../../shared/takes/takes.fixture.ts";
import { tm } from "../strings/lookup.ts";
import { createMac, createMacWords, type Notice } from "./notices.ts";

const words = createMacWords({
  tm,
  // Without a catalog the model's name has to come from the take alone.
  catalog: () => undefined,
  channelOf: () => "Harbour Lights",
  spentText: (usd) => `$${usd}`,
  amountText: (usd) => `$${usd}`,
});

test("a take is announced once, and not at all when it landed before the creator's eyes", () => {
  // Asked anew at each call, so changing it later moves the window to the back.
  let focused = true;
  const post = vi.fn<(notice: Notice) => void>();
  const mac = createMac({ focused: () => focused, post }, words);
  // Posts nothing, yet uses up the id: the same take stays silent below.
  mac.take(take({ id: "gen_seen" }), "/show");
  focused = false;
  mac.take(take({ id: "gen_seen" }), "/show");
  mac.take(take({ status: "running" }), "/show");
  expect(post).not.toHaveBeenCalled();
  expect(mac.take(take({ costUsd: 0.4, costSource: "provider" }), "/show")).toBe(true);
  expect(mac.take(take(), "/show")).toBe(false);
  expect(mac.run("run_1", "recap", "/show")).toBe(true);
  expect(post.mock.calls).toEqual([
    [
      {
        title: "Model · take landed",
        body: "Harbour Lights: billed $0.4 — over its $0.1 price.",
        about: { take: "gen_1", folder: "/show" },
      },
    ],
    [
      {
        title: "Story so far · answer arrived",
        body: "Harbour Lights: the writing is ready.",
        about: { run: "run_1", task: "recap", folder: "/show" },
      },
    ],
  ]);
});

/*
 * Checks which settings yield a destination at all, and how each way in which a server can answer,
 * or fail to, is sorted into three outcomes. The sending runs against a mock server that is
 * started anew for each row and scripted with one turn.
 */
import { expect, onTestFinished, test } from "vitest";
import type { Turn } from "../../../mock/exchange.ts";
import { startMock } from "../../../mock/server.ts";
import { type Destination, destinationOf, sendMessage } from "./destination.ts";

const HOST = "https://eu.i.posthog.com";
const ORIGIN = "http://127.0.0.1:1";
const EU: Destination = { url: `${HOST}/batch/`, key: "phc_1", to: "posthog-eu" };

test.each<[string, Parameters<typeof destinationOf>, Destination | null]>([
  ["no project key", [{ host: HOST, key: " " }, {}], null],
  ["a project key", [{ host: `${HOST}/`, key: " phc_1 " }, {}], EU],
  ["another host", [{ host: "https://us.i.posthog.com", key: "phc_1" }, {}], null],
  ["an open line", [{ host: "http://eu.i.posthog.com", key: "phc_1" }, {}], null],
  ["no address", [{ host: "", key: "phc_1" }, {}], null],
  ["stand-in providers", [{ host: HOST, key: "phc_1" }, { mockProviders: ORIGIN }], null],
  [
    "a sink",
    [
      { host: HOST, key: "phc_1" },
      { mockProviders: ORIGIN, statsSink: ORIGIN },
    ],
    { url: `${ORIGIN}/batch/`, key: "phc_1", to: "local" },
  ],
])("with %s", (_, facts, destination) => {
  expect(destinationOf(...facts)).toEqual(destination);
});

/**
 * The same long body shows which rule comes first: with a 401 the status decides and the message
 * is refused, while with a 200 the unread answer leaves it unanswered.
 */
const LONG = { filler: "x".repeat(20_000) };

test.each<[string, Turn, string]>([
  ["taken", {}, "accepted"],
  ["refused", { status: 400 }, "refused"],
  ["refused at length", { status: 401, body: LONG }, "refused"],
  ["busy", { status: 429 }, "unanswered"],
  ["broken", { status: 502 }, "unanswered"],
  ["sent elsewhere", { redirect: "/elsewhere" }, "unanswered"],
  ["answered at length", { status: 200, body: LONG }, "unanswered"],
  ["cut", { ends: "cut" }, "unanswered"],
  ["lost", { ends: "reset-after" }, "unanswered"],
  ["late", { ends: "silent" }, "unanswered"],
  ["answered by half", { ends: "stall" }, "unanswered"],
])("a message that is %s", async (_, turn, outcome) => {
  const mock = await startMock();
  onTestFinished(mock.close);
  mock.script("counts", "month", turn);
  const body = JSON.stringify({ api_key: "phc_1", batch: [{}] });
  // These two turns never finish by themselves, so they get 300 ms. For the others undefined lets
  // the default of ten seconds apply.
  const waits = turn.ends === "silent" || turn.ends === "stall";
  const sending = sendMessage(
    `${mock.origin}/counts/batch/`,
    body,
    undefined,
    waits ? 300 : undefined,
  );
  expect(await sending).toBe(outcome);
});

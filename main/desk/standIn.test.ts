import { afterAll, beforeAll, expect, test } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import { getJson } from "../providers/http.ts";
import { failedBeforeSend } from "../providers/transport.ts";
import { createFakeShell } from "../shell/fake.ts";
import { guardNetwork } from "./standIn.ts";

let allowed: Mock;
let other: Mock;
beforeAll(async () => {
  [allowed, other] = await Promise.all([startMock(), startMock()]);
});
afterAll(() => Promise.all([allowed.close(), other.close()]));

test("a desk on stand-in services reaches them alone, and its window this machine alone", async () => {
  const shell = createFakeShell();
  guardNetwork(shell, [allowed.origin]);
  const models = ({ origin }: Mock) =>
    getJson(`${origin}/openrouter/api/v1/models`, {}, "OpenRouter");
  await models(allowed);
  const refused = await models(other).catch((error: unknown) => error);
  expect(failedBeforeSend(refused)).toBe(true);
  expect([allowed, other].map(({ requests }) => requests.length)).toEqual([1, 0]);

  const [[passes] = []] = shell.blockRequests.mock.calls;
  const asked = (url: string, session: "window" | "other" = "window") =>
    passes?.({ url, method: "GET", session });
  expect(asked("http://127.0.0.1:6486/index.js")).toBe(true);
  expect(asked("data:font/woff2;base64,AA==", "other")).toBe(true);
  expect(asked("https://example.com/")).toBe(false);
  expect(asked("http://127.0.0.1:6486/", "other")).toBe(false);
  expect(globalThis.mivoRefused?.map(({ url }) => new URL(url).host)).toEqual([
    new URL(other.origin).host,
    "example.com",
    "127.0.0.1:6486",
  ]);
});

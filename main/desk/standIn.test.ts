import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import { getJson } from "../providers/http.ts";
import { failedBeforeSend } from "../providers/transport.ts";
import { createVault } from "../providers/vault.ts";
import { createFakeShell } from "../shell/fake.fixture.ts";
import type { SecureStorage } from "../shell/types.ts";
import { giveFirstKey, guardNetwork } from "./standIn.ts";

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
  // The refused server counted no request, so the guard stopped the call before it left.
  expect([allowed, other].map(({ requests }) => requests.length)).toEqual([1, 0]);

  // The fake shell only records the predicate it was given, so the test takes it from there and
  // calls it itself.
  const [[passes] = []] = shell.blockRequests.mock.calls;
  const asked = (url: string, session: "window" | "other" = "window") =>
    passes?.({ url, method: "GET", session });
  expect(asked("http://127.0.0.1:6486/index.js")).toBe(true);
  // A `data:` address asks nobody over the network, so it passes in either session.
  expect(asked("data:font/woff2;base64,AA==", "other")).toBe(true);
  expect(asked("https://example.com/")).toBe(false);
  expect(asked("http://127.0.0.1:6486/", "other")).toBe(false);
  // Both guards write to the same list in the order of refusal: first main's request, then the two
  // of the shell.
  expect(globalThis.mivoRefused?.map(({ url }) => new URL(url).host)).toEqual([
    new URL(other.origin).host,
    "example.com",
    "127.0.0.1:6486",
  ]);
});

test("a desk on stand-in services has a key from the start, also under another host, and keeps a creator's own", () => {
  const profile = mkdtempSync(join(tmpdir(), "mivo-stand-in-"));
  onTestFinished(() => rmSync(profile, { recursive: true }));
  /** Reads only what it saved itself. */
  const storage = (mark: string): SecureStorage => ({
    canEncrypt: () => true,
    encrypt: (text) => Buffer.from(mark + text),
    decrypt(bytes) {
      const text = Buffer.from(bytes).toString();
      // Text encrypted as `here:` makes `elsewhere` throw, as a key does that was saved under
      // another host.
      if (!text.startsWith(mark)) throw new Error("not encrypted here");
      return text.slice(mark.length);
    },
  });
  const [here, elsewhere] = [storage("here:"), storage("elsewhere:")];
  function keyUnder(host: SecureStorage): string | null {
    const vault = createVault(profile, host);
    giveFirstKey(profile, vault);
    return vault.get("openrouter");
  }
  expect(keyUnder(here)).toBe("sk-or-v1-stand-in");
  // The saved hint is that of the first key but the key can't be read, so it is set again under
  // this host.
  expect(keyUnder(elsewhere)).toBe("sk-or-v1-stand-in");

  createVault(profile, here).set("openrouter", "sk-or-v1-0123456789abcdef", "oauth");
  // This key has another hint, so it is left alone though unreadable here, and the first host can
  // still read it below.
  expect(keyUnder(elsewhere)).toBeNull();
  expect(keyUnder(here)).toBe("sk-or-v1-0123456789abcdef");

  createVault(profile, here).remove("openrouter");
  // The vault's file is still there after the removal, and that keeps the first key from being
  // given again.
  expect(keyUnder(here)).toBeNull();
});

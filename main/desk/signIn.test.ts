/*
 * Runs the sign-in of a started desk against one mock server that all the tests share. The fake
 * shell only records the pages it was asked to open, and `authorize` plays the creator's part with
 * plain requests. The tests cover a finished sign-in, cancelled ones and a machine that can't keep
 * a key.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import { EVENTS } from "../../shared/bridge.ts";
import { type StartedDesk, startDesk } from "./desk.fixture.ts";

let mock: Mock;
beforeAll(async () => {
  mock = await startMock();
});
afterAll(() => mock.close());

const start = () => startDesk({ env: { MIVO_MOCK_PROVIDERS: mock.origin } });

/** The pages that the browser was sent to. */
const pages = ({ shell }: StartedDesk) => shell.openExternal.mock.calls.map(([url]) => url);

/** Lets Mivo in, as the creator does in the browser, and answers the page that this leads to. */
async function authorize(page = ""): Promise<string> {
  const consent = await (await fetch(page)).text();
  const [, link = ""] = /href="([^"]+)">Authorize/.exec(consent) ?? [];
  // The address comes out of HTML, where `&` is written `&amp;`, so it has to be turned back
  // before the request.
  return (await fetch(link.replaceAll("&amp;", "&"))).text();
}

test("signing in anew ends the sign-in before, and its key is kept, tested and told of", async () => {
  const desk = await start();
  await desk.call("removeKey", "openrouter");
  const first = desk.call("signInOpenRouter");
  // Waits until the first attempt has opened its page, so that the second replaces one that is
  // truly under way.
  await expect.poll(() => pages(desk)).toHaveLength(1);
  const second = desk.call("signInOpenRouter");
  expect(await first).toEqual({ ok: false, error: "cancelled" });
  await expect.poll(() => pages(desk)).toHaveLength(2);
  const page = await authorize(pages(desk)[1]);
  expect(page).toMatch(/^<!doctype html>\n<html lang="en">/);
  expect(page).toContain("<p>Connected. You can return to Mivo.</p>");
  expect(await second).toEqual({ ok: true });
  expect(desk.told(EVENTS.onProviders).at(-1)).toContainEqual(
    expect.objectContaining({
      id: "openrouter",
      origin: "oauth",
      account: expect.arrayContaining([{ key: "balance", usd: 100 }]),
    }),
  );
});

test("the sign-in under way can be cancelled, also when it replaced another", async () => {
  const desk = await start();
  const attempts = [desk.call("signInOpenRouter"), desk.call("signInOpenRouter")];
  // The end of the replaced attempt must not clear the newer one as under way, or the cancel below
  // would reach nothing and the last attempt would go on waiting.
  await attempts[0];
  await desk.call("cancelSignIn");
  expect(await attempts[1]).toEqual({ ok: false, error: "cancelled" });
  // With nothing under way, cancelling is allowed and does nothing.
  await desk.call("cancelSignIn");
});

test("no key is asked for where none can be kept", async () => {
  const desk = await start();
  desk.shell.canEncrypt.mockReturnValue(false);
  await expect(desk.call("signInOpenRouter")).rejects.toThrow(/^keychain_unavailable$/);
  // The check for the keychain comes before the browser is opened, so the creator never sees a
  // page.
  expect(pages(desk)).toEqual([]);
});

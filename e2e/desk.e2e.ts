// The built desk as a creator starts it: by the start command, with a profile of its own.
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { type Desk, ROOT, start } from "./desk.ts";
import { makeHome } from "./home.ts";
import { choose } from "./menu.ts";

const home = makeHome();
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
});

test("the window greets in its own fonts, with what main tells", async () => {
  const { page } = desk;
  await page.getByRole("heading", { level: 1 }).waitFor();
  const { version } = JSON.parse(readFileSync(join(ROOT, "package.json"), "utf8"));
  await page.getByText(`v${version}`).waitFor();
  // document.fonts also lists faces that are declared but not used. A face counts here only once
  // it is loaded, which happens some time after the text appears, hence the poll.
  const fonts = () =>
    page.evaluate(
      "[...document.fonts].filter((face) => face.status === 'loaded').map((face) => face.family)",
    );
  await expect
    .poll(fonts)
    .toEqual(
      expect.arrayContaining([
        "Bricolage Grotesque Variable",
        "Instrument Sans Variable",
        "JetBrains Mono Variable",
        "Literata Variable",
      ]),
    );
});

test("main answers through the bridge, for the profile that was asked for", async () => {
  const info = await desk.call("appInfo");
  expect(info).toMatchObject({ name: "Mivo", dataDir: home.profile, languagePreference: "system" });
  // The page holds the same facts from its start that main gives when it is asked, and the two
  // must agree in full.
  expect(await desk.page.evaluate("mivo.boot.info")).toEqual(info);
});

test("a desk on stand-in services says so, and has an account there from the start", async () => {
  await desk.page.getByText("Stand-in services: nothing here").waitFor();
  expect(await desk.page.title()).toContain("Stand-in services");
  await expect
    .poll(() => desk.call("providers"))
    .toContainEqual(
      expect.objectContaining({
        id: "openrouter",
        account: expect.arrayContaining([{ key: "balance", usd: 1000 }]),
      }),
    );
});

test("a second start leaves the profile to the first", async () => {
  // The second process has to end by itself and with code 0, as giving way is no error. The
  // heading is then looked for in the first window, to see that it is still there.
  const [code] = await once(start(home.profile), "exit");
  expect(code).toBe(0);
  await desk.page.getByRole("heading", { level: 1 }).waitFor();
});

test("a page that dies comes back", async () => {
  const { page } = desk;
  const line = await page.context().newCDPSession(page);
  // The wait is set up before the crash is sent, or the event could pass unheard.
  const crashed = page.waitForEvent("crash");
  // The page ends before it can answer.
  line.send("Page.crash").catch(() => {});
  await crashed;
  await desk.lookAgain();
  // This has to be desk.page: the page taken from the desk at the top of the test is the one that
  // died, while lookAgain puts a new one behind the getter.
  await desk.page.getByRole("heading", { level: 1 }).waitFor();
});

test("the menu speaks the desk's language, leads into the window, and closes it, which ends the desk", async () => {
  const { page } = desk;
  await desk.call("setLanguage", "fr");
  // Not awaited yet, because the promise is fulfilled only by the menu choice that follows.
  // Awaiting it here would hang the test.
  const heard = page.evaluate("new Promise((heard) => mivo.onMenu(heard))");
  await choose(page, "Aide", "Envoyer un commentaire…");
  expect(await heard).toBe("go:feedback");

  // The exit is listened for before the window is closed. Code 0 with no signal means that the
  // desk ended by itself. Nothing that needs the desk can come after this test.
  const ended = once(desk.process, "exit");
  await choose(page, "Fichier", "Fermer la fenêtre");
  expect(await ended).toEqual([0, null]);
});

// The development network guard: what the window may ask for is decided in main.
import { afterAll, beforeAll, expect, test } from "vitest";
import { ORIGIN } from "../main/shell/chromium/server.ts";
import { createPictures } from "../main/shell/pictures.ts";
import type { WebRequest } from "../main/shell/types.ts";
import { type Desk, openDesk } from "./shell/desk.ts";

let desk: Desk;
const refused: WebRequest[] = [];

beforeAll(async () => {
  desk = await openDesk(({ windows }) =>
    windows.blockRequests((request) => {
      // Two things are refused: the page's stylesheet, and whatever a session other than the
      // window's asks for. The refusals are kept for the first test to compare.
      const passes = request.session === "window" && !request.url.endsWith("/page.css");
      if (!passes) refused.push(request);
      return passes;
    }),
  );
});
afterAll(() => desk.end());

test("a refused request fails in the page, and everything else passes", async () => {
  const { window } = desk;
  const url = `${ORIGIN}/page.css`;
  // The one entry also shows that no other session had asked for anything by then.
  expect(refused).toEqual([{ url, method: "GET", session: "window" }]);
  expect(await window.evaluate("typeof mivo.boot")).toBe("object");
  // Black is the browser's default, so the stylesheet did not arrive.
  expect(await window.evaluate("getComputedStyle(document.body).color")).toBe("rgb(0, 0, 0)");
});

test("a picture is still decoded where every session but the window's is shut off", async () => {
  const pictures = createPictures(desk.core.windows.pages.openWorkPage);
  const size = { width: 3, height: 2 };
  // Four bytes for each pixel: 3 × 2 × 4 = 24.
  const png = await pictures.encodePng(size, new Uint8Array(24));
  // A request outside the window's session would be refused by the guard above, so decoding has to
  // do without one.
  expect(await pictures.decodeIsolated(png, "image/png")).toEqual(size);
});

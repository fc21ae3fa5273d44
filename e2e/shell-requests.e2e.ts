// The development network guard: what the window may ask for is decided in main.
import { afterAll, beforeAll, expect, test } from "vitest";
import type { WebRequest } from "../main/shell/types.ts";
import { type Desk, openDesk } from "./shell/desk.ts";

let desk: Desk;
const refused: WebRequest[] = [];

beforeAll(async () => {
  desk = await openDesk(({ windows }) =>
    windows.blockRequests((request) => {
      const passes = !request.url.endsWith("/page.css");
      if (!passes) refused.push(request);
      return passes;
    }),
  );
});
afterAll(() => desk.end());

test("a refused request fails in the page, and everything else passes", async () => {
  const { window, core } = desk;
  const url = `${core.server.origin}/page.css`;
  expect(refused).toEqual([{ url, method: "GET", session: "window" }]);
  expect(await window.evaluate("typeof mivo.boot")).toBe("object");
  expect(await window.evaluate("getComputedStyle(document.body).color")).toBe("rgb(0, 0, 0)");
});

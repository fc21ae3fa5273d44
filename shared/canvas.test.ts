import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { CANVAS } from "./canvas.ts";

test("the page stands on the ground that its window had before it", () => {
  const theme = new URL("../renderer/app/theme.css", import.meta.url);
  expect(readFileSync(theme, "utf8")).toContain(`--canvas: ${CANVAS};`);
});

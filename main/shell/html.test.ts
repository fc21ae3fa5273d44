/*
 * Checks that html escapes a value once, even when it is nested in other markup.
 */
import { expect, test } from "vitest";
import { html } from "./html.ts";

test("a value stays text inside markup and inside an attribute", () => {
  const name = `"><img src=x onerror='press()'>&`;
  const { text } = html`<b title="${name}">${[html`${name}`]}</b>`;
  expect(text).not.toMatch(/<img|"">|&(?!#\d+;)/);
  // The opening and closing tags of `b`.
  expect(text.match(/</g)).toHaveLength(2);
});

/*
 * Pins down which parts of a service's failure text are hidden, which of its fields supplies the
 * words, and how cutting to length and hiding a key work together.
 */
import { expect, test } from "vitest";
import { errorText, scrub } from "./scrub.ts";
import { withoutKey } from "./withoutKey.ts";

// The two plain phrases guard against hiding too much: "ark-of-the-covenant" has no digit, and the
// "sk-" in "risk-" follows a letter. In the authorization row two patterns act in turn, hence two
// sets of stars.
test.each([
  ["key sk-or-v1-0123456789abcdef.", "key sk-or-v1-…."],
  ["key rw_0123456789abcdefABCDEF0123456789 or", "key rw_012345… or"],
  ["key ark-0a1b2c3d-4e5f-6a7b-8c9d-0e1f2a3b4c5d", "key ark-0a1b2c…"],
  ["the ark-of-the-covenant-in-the-desert", "the ark-of-the-covenant-in-the-desert"],
  ["a risk-assessment-of-the-task", "a risk-assessment-of-the-task"],
  ["Bearer abc.def, again", "Bearer *** again"],
  ["authorization: Bearer abc", "authorization: *** ***"],
  ['{"xi-api-key":"abc","a":1}', '{"xi-api-key":"***","a":1}'],
  ['"{\\"api_key\\": \\"abc\\"}"', '"{\\"api_key\\": \\"***\\"}"'],
  [
    "see https://a.example/x.mp4?Expires=1&X-Tos-Signature=ab12 or https://b.example/?a=1",
    "see [signed url] or https://b.example/?a=1",
  ],
  ["https://a.example/x.mp4?Expires=1\\u0026Signature=ab12", "[signed url]"],
  ["https:\\/\\/a.example\\/x.mp4?X-Amz-Signature=ab12", "[signed url]"],
])("%s reads %s", (text, shown) => {
  expect(scrub(text)).toBe(shown);
});

// The last row shows that the limit of 500 includes the prefix: "Maker 400: " takes 11 characters,
// so 489 of the 600 remain.
test.each([
  [{ error: "no credit" }, "no credit"],
  [{ error: { message: "bad" }, message: "other" }, "bad"],
  [{ detail: [{ msg: "short" }], message: "other" }, '[{"msg":"short"}]'],
  [{ detail: "text", message: "other" }, "other"],
  [{ errors: [{ code: "invalidPrompt", message: "too long" }] }, "too long"],
  [{ errors: [{ code: "invalidPrompt" }] }, "invalidPrompt"],
  [{ code: 7 }, '{"code":7}'],
  [{ error: "x".repeat(600) }, "x".repeat(500 - "Maker 400: ".length)],
])("the words of %j", (answer, words) => {
  expect(errorText("Maker", 400, answer)).toBe(`Maker 400: ${words}`);
});

test("a key is hidden also where a long answer was cut within it", () => {
  const key = "a1b2c3d4-e5f6-4a7b-8c9d-0e1f2a3b4c5d";
  // Prefix, filler and space take 11 + 460 + 1 = 472 characters, so the cut at 500 leaves 28 of
  // the key's 36.
  const quoting = { error: `${"x".repeat(460)} ${key}` };
  const words = `${errorText("Maker", 400, quoting)} — check the account.`;
  expect(withoutKey(words, key)).toMatch(/x … — check the account\.$/);
});

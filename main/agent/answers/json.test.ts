import { expect, test } from "vitest";
import { readAnswerJson } from "./json.ts";

const ANSWER = '{"shots":[{"n":1},{"n":2}]}';
const value = { shots: [{ n: 1 }, { n: 2 }] };

test.each([
  ["alone", ` ${ANSWER}\n`, value],
  [
    "in a fence, between sentences",
    `Here {it} is:\n\`\`\`json\n${ANSWER}\n\`\`\`\nDone {}.`,
    value,
  ],
  ["in a fence that never closes", `\`\`\`json\n${ANSWER}`, value],
  ["between sentences", `Here it is: ${ANSWER} I hope you like it.`, value],
  ["with a bracket too many at its end", `${ANSWER}}`, value],
  ["with brackets too many inside", '{"shots":[{"n":1}},{"n":2}]]}}', value],
  [
    "with words that read like a parser's message",
    '{"a":"fails at position 3"}}',
    { a: "fails at position 3" },
  ],
])("an answer is found %s", (_, text, found) => {
  expect(readAnswerJson(text)).toEqual(found);
});

test.each([
  ["is a sentence", "I would rather not."],
  ["closes five brackets too many", `${ANSWER}}}}}}`],
  ["was cut short", '{"shots":[{"n":1},{"n":'],
  ["nests without end", "[".repeat(1e5) + "]".repeat(1e5)],
])("no answer is found in a text that %s", (_, text) => {
  expect(() => readAnswerJson(text)).toThrow();
});

test("half a character, which only parsing brings out, goes; a whole one stays", () => {
  const text = String.raw`{"a":["Hm\ud83d","\ud83d\ude00"],"b\udc00":1}`;
  expect(readAnswerJson(text)).toEqual({ a: ["Hm", "😀"], b: 1 });
});

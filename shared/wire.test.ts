/*
 * Sends values through both ends of the wire and expects them back as they were. The first tests
 * use `encode` and `decode` alone. The later ones join a news encoder to a news decoder: both
 * remember the last list of each name, so they agree only while every encoded message is also
 * decoded, in order.
 */
import { expect, test } from "vitest";
import { createNewsDecoder, createNewsEncoder, decode, encode, type News } from "./wire.ts";

const roundTrip = (value: unknown) => decode(encode(value));

test("keeps members and arguments without a value apart from absent ones, at any depth", () => {
  const args = [undefined, { line: undefined, shots: [{ note: undefined }, undefined, null] }];
  expect(roundTrip(args)).toStrictEqual(args);
  expect(roundTrip([])).toStrictEqual([]);
});

test.each([
  ["whole numbers past 32 bits", [Date.UTC(2027, 0), 2 ** 53 - 1, -(2 ** 40)]],
  ["amounts and odd numbers", [0.1, 1e-7, Number.NaN, Number.POSITIVE_INFINITY]],
  ["words of every script", ["é\u202f!", "😀", "\u0000", "x".repeat(100_000)]],
  ["names that objects know already", { constructor: 1, toString: "x", 7: "seven" }],
])("brings back %s", (_, value) => {
  expect(roundTrip(value)).toStrictEqual(value);
});

test("a member named __proto__ changes no object's prototype", () => {
  // Parsing makes `__proto__` an own member; in an object literal it would set the prototype
  // instead.
  const value = roundTrip(JSON.parse('{"__proto__": {"admin": true}}'));
  expect(value).not.toHaveProperty("admin");
});

test("refuses what has no meaning on the other side", () => {
  expect(() => encode({ run: () => 1 })).toThrow();
});

/* Lists that are told again */

const record = (id: string, words = "") => Object.freeze({ id, words: words.repeat(1000) });

function line() {
  const [send, receive] = [createNewsEncoder(), createNewsDecoder()];
  const sizes: number[] = [];
  const told = (news: News): unknown => {
    const bytes = send(news);
    sizes.push(bytes.length);
    return receive(bytes)[2];
  };
  return { told, sizes };
}

test("a record that was in the last list is sent no more, and is the same object at the other end", () => {
  const { told, sizes } = line();
  const [a, b, c] = [record("a", "rain "), record("b", "fog "), record("c", "wind ")];
  const view = { rev: 1, generations: [a, b], file: { note: undefined } };
  const first = told(["event", "pb:project", view]);
  expect(first).toStrictEqual(view);

  const next = { generations: [c, b, a], rev: 2 };
  const second = told(["answer", 7, next]) as typeof next;
  expect(second).toStrictEqual(next);
  // `a` travelled as the number 0, its place in the first list, so the decoder hands out the
  // object it already held.
  expect(second.generations[2]).toBe((first as typeof view).generations[0]);
  // Only `c` is spelled out, 5 letters times 1000; `b` and `a` are two small numbers.
  expect(sizes[1]).toBeLessThan(5100);

  // Reverses the receiver's own copy. The decoder still remembers c, b, a, so places 0 and 2 bring
  // back `c` and `a`.
  second.generations.reverse();
  expect(told(["event", "pb:project", { generations: [c, a] }])).toEqual({ generations: [c, a] });
  expect(sizes[2]).toBeLessThan(60);
});

test("a record that may have changed is sent again", () => {
  const { told } = line();
  const item = { n: 1 };
  told(["event", "pb:catalogChanged", { image: [item] }]);
  item.n = 2;
  expect(told(["event", "pb:catalogChanged", { image: [item] }])).toEqual({ image: [{ n: 2 }] });
});

test.each([
  ["bare values, among them numbers", { list: [3, "1", null, undefined, [0]] }],
  ["lists in lists", { list: [[1, 2], Object.freeze([3])] }],
  ["a list alone", [1, { list: [2] }]],
  ["nothing", undefined],
])("%s arrives as it is, each time", (_, value) => {
  const { told } = line();
  // The second pass meets lists that are remembered. A bare 3 travels as [3], so it is not taken
  // for place 3.
  for (let time = 0; time < 2; time++) {
    expect(told(["event", "pb:stats", value])).toStrictEqual(value);
  }
});

test("a value that can't be sent leaves both ends of one mind", () => {
  const { told } = line();
  const [a, b] = [record("a"), record("b")];
  told(["event", "pb:project", { list: [a, b] }]);
  // The function makes `encode` throw before the places are replaced. Were [b] remembered here,
  // `b` would next travel as 0, which the decoder reads as `a`.
  expect(() => told(["answer", 1, { list: [b], run: () => 1 }])).toThrow();
  expect(told(["event", "pb:project", { list: [b] }])).toEqual({ list: [b] });
});

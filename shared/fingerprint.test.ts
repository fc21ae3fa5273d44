import { expect, test } from "vitest";
import { canonical, fnv, twoWay } from "./fingerprint.ts";

test("a print is taken over UTF-16 code units", () => {
  expect(["", "abc", "é"].map(fnv)).toEqual(["811c9dc5", "1a47e90b", "6c0b6c44"]);
});

test("the second half of a two-way print reverses whole code points", () => {
  expect(twoWay("")).toBe("811c9dc5811c9dc5");
  expect(twoWay("abc")).toBe("1a47e90b016d9863");
  expect(twoWay("a😀")).toBe(fnv("a😀") + fnv("😀a"));
});

test("a value has one canonical text, whatever the order and absence of its members", () => {
  const value = {
    b: [undefined, 1e21, 3.5],
    10: "\u2028\ud800\n",
    a: { z: undefined, é: null, Z: true },
  };
  expect(canonical(value)).toBe(
    '{"10":"\u2028\\ud800\\n","a":{"Z":true,"é":null},"b":[null,1e+21,3.5]}',
  );
});

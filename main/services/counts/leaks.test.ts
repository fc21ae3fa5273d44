/*
 * Runs short texts through the leak check against one set of known paths, secrets and words. The
 * kinds are compared in order, the general shapes before the known texts.
 */
import { expect, test } from "vitest";
import { leaks } from "./leaks.ts";

const KNOWN = {
  paths: ["/Shows/Rain", "/a"],
  secrets: ["sk-or-v1-secret", "short"],
  words: [" Harbour Lights ", "fog"],
};

test.each([
  ["/Users/ada/x", ["path"]],
  ['"~/Films"', ["home"]],
  ["a~/b", []],
  ["TARN://media", ["file"]],
  ["ada.l+1@example.org", ["email"]],
  ["bytedance:seedream@5.0-pro", []],
  ["file:///Shows/Rain", ["file", "known_path"]],
  ["key sk-or-v1-secret.", ["secret"]],
  ["short /a fog", []],
  ["the HARBOUR LIGHTS", ["word"]],
])("%s", (body, kinds) => {
  expect(leaks(body, KNOWN)).toEqual(kinds);
});

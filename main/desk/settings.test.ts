import { expect, test } from "vitest";
import { parseSettings } from "./settings.ts";

test.each([
  ['{"language":"fr","hideAccount":true,"previews":"yes"}', { language: "fr", hideAccount: true }],
  ['{"language":"constructor"}', {}],
  ["null", {}],
  ["[1", {}],
  ["", {}],
])("the settings %s", (text, set) => {
  const unset = { language: "system", hideAccount: false, previews: false };
  expect(parseSettings(text)).toEqual({ ...unset, ...set });
});

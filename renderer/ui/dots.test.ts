import { expect, test } from "vitest";
import { joinWithDots, tidyDots, withoutEndPunctuation } from "./dots.ts";

test("a part never starts a line with its dot", () => {
  expect(joinWithDots(["8 episodes", "", undefined, "60 s"])).toBe("8 episodes\u00a0·\u00a060 s");
  expect(tidyDots("On · shown to you, a·b")).toBe("On\u00a0·\u00a0shown to you, a·b");
});

test.each([
  ["Last Boat Home… ", "Last Boat Home"],
  [" Who, me?! ", "Who, me"],
  [" … ", "…"],
])("a sentence that ends with “%s” quotes “%s”", (name, quoted) => {
  expect(withoutEndPunctuation(name)).toBe(quoted);
});

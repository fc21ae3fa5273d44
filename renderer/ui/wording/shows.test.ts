import { afterEach, expect, test } from "vitest";
import { applyWindowLanguage } from "../../app/words.ts";
import { showTitleText } from "./shows.ts";

afterEach(() => applyWindowLanguage("en"));

const plan = [{ n: 1, title: "", summary: "" }];

test.each([
  [{ title: " Last Boat Home ", plan: [] }, "Last Boat Home"],
  [{ title: "Untitled", plan: [] }, "Sans titre"],
  [{ title: "Untitled", plan }, "Untitled"],
  [{ title: " ", plan }, "Sans titre"],
])("in French %j is called %s", async (show, title) => {
  await applyWindowLanguage("fr");
  expect(showTitleText(show)).toBe(title);
});

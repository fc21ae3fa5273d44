/*
 * Checks the text that goes with a posted video, from titles with stray spaces and line breaks.
 */
import { expect, test } from "vitest";
import { postText } from "./postText.ts";

const post = (title: string, logline: string) =>
  postText({
    show: { title: "Harbour \n Lights " },
    production: { title, logline },
    madeWith: "Made with AI",
  });

test("a post names the show and the episode once, what it is about, and that models made it", () => {
  expect(post("The Bell", "A bell\nrings.")).toBe(
    "Harbour Lights\nThe Bell\nA bell rings.\n\nMade with AI\n",
  );
  // A title equal to the show's and a blank logline add no line.
  expect(post("Harbour Lights", " ")).toBe("Harbour Lights\n\nMade with AI\n");
});

import { fileURLToPath } from "node:url";
import type { Page } from "playwright-core";
import { afterAll, afterEach, expect } from "vitest";
import { type Look, openGallery } from "../../scripts/gallery.mjs";
import type { Drawings } from "./drawings.ts";

/** For tests that need layout, focus or whatever else only a browser has. */

type Gallery = Awaited<ReturnType<typeof openGallery>>;

const galleries = new Map<string, Promise<Gallery>>();
const complaints: string[] = [];

let drawn: Page | undefined;

/** A line of the page as a screen reader has it, for something that has to have a name. */
const NAMELESS =
  /^\s*- (button|checkbox|combobox|dialog|link|menu|menuitem\w*|radio|radiogroup|slider|tab|textbox)(?!\w| ")/;

/** For a test that has the page complain. */
export const takeComplaints = (): string[] => complaints.splice(0);

/** In place of the drawing before. A test fails when its page complains. */
export async function draw<Name extends string>(
  { from }: Drawings<Name>,
  name: Name,
  look?: Look,
): Promise<Page> {
  const gallery =
    galleries.get(from) ??
    openGallery(fileURLToPath(from), (complaint) => complaints.push(complaint));
  galleries.set(from, gallery);
  drawn = await (await gallery).draw(name, look);
  return drawn;
}

afterEach(async () => {
  expect(takeComplaints(), "what the page complained about").toEqual([]);
  const read = await drawn?.locator("body").ariaSnapshot();
  drawn = undefined;
  expect(read?.split("\n").filter((line) => NAMELESS.test(line)) ?? [], "what has no name").toEqual(
    [],
  );
});

afterAll(async () => {
  for (const gallery of galleries.values()) await (await gallery).close();
});

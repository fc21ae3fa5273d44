/*
 * Checks which pictures of the creator's own are taken, and with which words the others are
 * refused. Real files are written once into a temporary folder, and the tests only read them.
 */
import { mkdirSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { drawPicture } from "../../mock/media.ts";
import { readOwnPicture } from "./readOwnPicture.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-own-"));
afterAll(() => rmSync(folder, { recursive: true, force: true }));
const picture = (width: number, height: number) =>
  drawPicture({ prompt: "A pier", note: "", width, height });

const vertical = { format: "vertical" } as const;
/**
 * 108 by 192 is exactly 9:16. The drawn bytes are a JPEG, whatever name they are saved under
 * below.
 */
const tall = await picture(108, 192);
const files: Record<string, Uint8Array | string> = {
  "tall.png": tall,
  "tall.JPG": tall,
  "wide.png": await picture(478, 200),
  "thin.png": await picture(100, 190),
  "half.png": tall.subarray(0, tall.length / 2),
  "words.png": "A pier",
  "tall.gif": tall,
};
for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content);
mkdirSync(join(folder, "folder.png"));
writeFileSync(join(folder, "huge.png"), "");
// Stretches the empty file past the limit of 64 MB without 70 MB having to be made in memory.
truncateSync(join(folder, "huge.png"), 70 * 1024 * 1024);

test.each(["tall.png", "tall.JPG"])("%s is taken for what its bytes are", async (name) => {
  expect(await readOwnPicture(join(folder, name), vertical)).toEqual({
    ok: true,
    data: tall,
    type: "jpeg",
    width: 108,
    height: 192,
  });
});

// `tall.gif` holds a good JPEG and fails by its name alone; `words.png` has a good name and fails
// by its bytes.
test.each([
  ["thin.png", "shape", "This picture is 1:1.9; this show is filmed in 9:16"],
  ["half.png", "unreadable", "cut short or damaged"],
  ["huge.png", "unreadable", "larger than 64 MB"],
  ["folder.png", "unreadable", "cannot be read where it is"],
  ["gone.png", "unreadable", "cannot be read where it is"],
  ["words.png", "type", "Mivo takes a PNG, JPEG or WebP"],
  ["tall.gif", "type", "Mivo takes a PNG, JPEG or WebP"],
])("%s is refused for its %s", async (name, code, words) => {
  const message = expect.stringContaining(words);
  expect(await readOwnPicture(join(folder, name), vertical)).toEqual({
    ok: false,
    code,
    message,
  });
});

// 478 by 200 is 2.39:1, wider than 16:9. The advice depends on whether the film is shown with bars
// of its own.
test.each([
  ["cropped by its bars", { format: "film" }, "add bars above and below it"],
  ["whole", { format: "film", frame: "full" }, "crop it"],
] as const)("a wide picture for a film whose frame is shown %s", async (_, film, advice) => {
  const message = expect.stringContaining(
    `This picture is 2.39:1; this show is filmed in 16:9: ${advice}`,
  );
  expect(await readOwnPicture(join(folder, "wide.png"), film)).toMatchObject({ message });
});

// A file of this name does exist in the test's folder, but a relative path is refused before the
// disk is looked at.
test("a path that says nothing of where it begins is refused", async () => {
  expect(await readOwnPicture("tall.png", vertical)).toMatchObject({ code: "type" });
});

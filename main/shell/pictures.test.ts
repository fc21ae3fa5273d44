/*
 * Drives the sharing of work pages with a fake page whose jobs finish only when the test says so,
 * which keeps several pictures in progress at once. The second test checks that a file's size is
 * looked at before its content.
 */
import { mkdtempSync, truncateSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { createPictures, type WorkPage } from "./pictures.ts";

test("a picture that doesn't decode takes none with it that is made smaller on its page", async () => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-pictures-"));
  // One entry for each picture that is being worked on; calling it lets that picture finish.
  const finishing: (() => void)[] = [];
  const page: WorkPage = {
    run: async (_, bytes) => {
      if (String(bytes) === "broken") throw new Error("no picture");
      await new Promise<void>((finish) => finishing.push(finish));
      return { width: 1, height: 1, jpeg: Buffer.from(bytes).toString("base64") };
    },
    close: vi.fn(),
  };
  const open = vi.fn(async () => page);
  const { toJpeg } = createPictures(open);
  const smaller = (text: string) => {
    const file = join(folder, text);
    writeFileSync(file, Buffer.from(text));
    return toJpeg(file, { longestSide: 10, quality: 80 });
  };

  const whole = smaller("whole");
  await expect.poll(() => finishing.length).toBe(1);
  // It joins the page that "whole" is still using, hence one opening so far. Its failure stops the
  // sharing of that page but doesn't close it, as one user is left.
  expect(await smaller("broken")).toBeNull();
  expect(open).toHaveBeenCalledTimes(1);
  // No page is shared any more, so this picture opens the second one.
  const next = smaller("next");
  await expect.poll(() => finishing.length).toBe(2);
  expect(open).toHaveBeenCalledTimes(2);
  expect(page.close).not.toHaveBeenCalled();
  for (const finish of finishing) finish();
  expect([String(await whole), String(await next)]).toEqual(["whole", "next"]);
});

test("a picture of gigabytes is not read", async () => {
  const run = vi.fn<WorkPage["run"]>();
  const { toJpeg } = createPictures(async () => ({ run, close() {} }));
  const file = join(mkdtempSync(join(tmpdir(), "mivo-pictures-")), "endless.png");
  writeFileSync(file, "");
  // Extends the empty file to its size without writing content. Too large by its stat, it counts
  // as empty bytes, for which no page is opened.
  truncateSync(file, 1.9e9);
  expect(await toJpeg(file, { longestSide: 10, quality: 80 })).toBeNull();
  expect(run).not.toHaveBeenCalled();
});

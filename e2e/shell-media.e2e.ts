// The application's own scheme in the window: pictures, films with seeks, and a page's own reads.
import { execFileSync } from "node:child_process";
import { createReadStream, readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import { Readable } from "node:stream";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Desk, openDesk } from "./shell/desk.ts";

let desk: Desk;
/** What the players asked for, as they wrote it. */
const asked: { url: string; range: string | null }[] = [];

beforeAll(async () => {
  desk = await openDesk(({ media }) => {
    // The scheme has to be named before the browser is ready; openDesk calls this function before
    // it waits for that.
    media.registerScheme("tarn");
    media.handleScheme("tarn", ({ url, headers }) => {
      // The tests share this list and nothing empties it. The picture test expects exactly one
      // entry, so it has to stay ahead of the films.
      asked.push({ url, range: headers.get("range") });
      // The name in the address is percent-encoded, the one on disk is not:
      // "/a%20picture%20%C3%A9.png" becomes "a picture é.png". A query is no part of the pathname,
      // so "film.mp4?3" is still the same file.
      const file = join(desk.folder, decodeURIComponent(new URL(url).pathname));
      const size = statSync(file).size;
      // "bytes=4-7" gives 4 and 7; "bytes=100-" gives 100 and an empty text, which means up to the
      // last byte. Without the header nothing matches, and the whole file goes out with 200
      // instead of 206.
      const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(headers.get("range") ?? "") ?? [];
      const start = Number(first ?? 0);
      const end = last ? Number(last) : size - 1;
      // Both ends are inclusive, as in the header, hence the + 1 in the length: 4 to 7 are 4
      // bytes.
      const body = Readable.toWeb(createReadStream(file, { start, end })) as ReadableStream;
      return new Response(body, {
        status: first === undefined ? 200 : 206,
        headers: {
          "Content-Type": file.endsWith(".svg") ? "image/svg+xml" : "",
          "Accept-Ranges": "bytes",
          "Content-Length": String(end - start + 1),
          ...(first === undefined ? {} : { "Content-Range": `bytes ${start}-${end}/${size}` }),
        },
      });
    });
  });
  // The tests below rely on these numbers: a width of 640 and a duration of 60 seconds.
  const film = ["-f", "lavfi", "-i", "testsrc2=size=640x360:rate=25:duration=60"];
  ffmpeg(...film, "-g", "50", "-pix_fmt", "yuv420p", join(desk.folder, "film.mp4"));
  ffmpeg(...film, "-frames:v", "1", join(desk.folder, "a picture é.png"));
});
afterAll(() => desk.end());

function ffmpeg(...args: string[]): void {
  execFileSync("ffmpeg", ["-y", "-loglevel", "error", ...args]);
}

test("a picture is shown, and its handler gets the address that the page wrote", async () => {
  const url = "tarn://project/a%20picture%20%C3%A9.png";
  const width = await desk.window.evaluate(`new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(picture.naturalWidth);
    picture.onerror = () => resolve("error");
    picture.src = ${JSON.stringify(url)};
  })`);
  expect(width).toBe(640);
  expect(asked).toEqual([{ url, range: null }]);
});

test("ten films play at once and seek to a part that is not loaded", async () => {
  // Film n seeks to 50 - n, so the ten land on 50 down to 41 seconds. The query makes ten
  // addresses of one file, and readyState 2 or more means that the frame there has been decoded.
  const times = await desk.window.evaluate(`Promise.all(
    Array.from({ length: 10 }, (_, n) => new Promise((resolve, reject) => {
      const film = document.body.appendChild(document.createElement("video"));
      film.onerror = () => reject(new Error(film.error.message));
      film.onloadedmetadata = () => (film.currentTime = 50 - n);
      film.onseeked = () => resolve([film.currentTime, film.duration, film.readyState >= 2]);
      film.src = "tarn://project/film.mp4?" + n;
    })))`);
  expect(times).toEqual(Array.from({ length: 10 }, (_, n) => [50 - n, 60, true]));
  // Playing from the start asks for "bytes=0-"; any other range shows that a seek reached the
  // handler.
  expect(asked.some(({ range }) => range !== null && range !== "bytes=0-")).toBe(true);
});

test("the page's fetch reads a range of a file", async () => {
  const read = await desk.window.evaluate(`
    fetch("tarn://project/film.mp4", { headers: { Range: "bytes=4-7" } }).then(async (answer) =>
      [answer.status, await answer.text()])`);
  // In an MP4 file the first four bytes are the length of the first box and the next four its
  // type.
  expect(read).toEqual([206, "ftyp"]);
});

test("what was shown leaves no copy in the profile", async () => {
  const cache = join(desk.folder, "chromium", "Default", "Cache", "Cache_Data");
  // Chromium clears away behind itself, a moment later.
  const left = () => readdirSync(cache).filter((name) => !name.startsWith("index"));
  await expect.poll(left).toEqual([]);
});

/*
 * Writes a small project into a new temporary folder and checks what opening it left behind.
 * writeShow runs first and returns the folder; once the desk has opened that, opensToWrite judges
 * the answer and lockTaken reads the lock from disk. The page's checks use the same pictures and
 * the same CHANNEL, which is the name of the folder, the channel and the show at once.
 */
import { mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { hostname, userInfo } from "node:os";
import { join } from "node:path";
import type { OpenedFolder } from "../../../shared/folder.ts";
import type { Shell } from "../../shell/types.ts";
import { LOCK_FILE, readLock } from "../../store/lockFile.ts";
import { MIVO_DIR } from "../../store/paths.ts";
import { ProjectStore } from "../../store/store.ts";
import { fail } from "./failure.ts";

/** The throwaway show that the self-test opens, and the lock that the desk takes of it. */

export const CHANNEL = "Smoke channel";
/** One pixel, of a half-transparent blue. */
const PIXEL =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNgYPjfAAACgwGAnOXqEwAAAABJRU5ErkJggg==";
const POSTER = { width: 64, height: 36 };

/** Answers its folder. Beside it lies a picture that the show must not reach. */
export async function writeShow({ paths, encodePng }: Pick<Shell, "paths" | "encodePng">) {
  // A new folder for each run, so the project starts fresh. The project lies one level down, which
  // leaves room beside it for the picture outside.
  const scratch = mkdtempSync(join(paths.temp, "mivo-smoke-"));
  const root = join(scratch, CHANNEL);
  // Has to come before the pictures, as writing a file does not create the media folder that they
  // go into.
  const store = ProjectStore.create(root, {
    name: CHANNEL,
    tagline: "Made by the packaged-app smoke.",
    audience: "",
    promise: "",
    voice: "",
    destinations: [],
  });
  // Four bytes to a pixel: 64 × 36 × 4 = 9,216 bytes, each 128.
  const grey = new Uint8Array(POSTER.width * POSTER.height * 4).fill(128);
  const poster = await encodePng(POSTER, grey);
  writeFileSync(join(root, "media", "smoke.png"), Buffer.from(PIXEL, "base64"));
  writeFileSync(join(root, "media", "smoke-poster.png"), poster);
  // The same bytes as the poster inside, so if the page cannot show this one, the cause is its
  // place and not the picture.
  writeFileSync(join(scratch, "outside.png"), poster);
  store.saveFile({
    show: {
      format: "series",
      title: CHANNEL,
      logline: "A show for the packaged smoke.",
      idea: "",
      style: "noir",
      language: "en",
      targetSec: 180,
      seasonSize: 2,
      plan: [],
      places: [],
      resolution: "720p",
    },
  });
  return root;
}

export function opensToWrite(opened: OpenedFolder): string {
  // fail never returns, so below this the compiler knows that the project was opened and has a
  // file and a folder.
  if ("held" in opened) {
    fail(`the fresh project reads as held by another desk (${opened.held.since})`);
  }
  const { name } = opened.file.channel;
  if (name !== CHANNEL) fail(`opened "${name}"`);
  if (!opened.folder.writer) fail("the desk does not write to the project it opened");
  return "project written and opened";
}

export function lockTaken(root: string, { platform, bootSession }: Shell["facts"]): string {
  const text = readFileSync(join(root, LOCK_FILE), "utf8");
  const lock = readLock(text);
  if (lock === "unreadable") fail(`the folder's lock reads ${JSON.stringify(text)}`);
  // The members' names are no secret, whoever is called "app".
  const told = Object.values(lock).join("\n");
  if ([hostname(), userInfo().username].some((name) => told.includes(name))) {
    fail("the folder’s lock names the Mac or the person");
  }
  // On macOS the token is required even when the shell knows no boot session; elsewhere only when
  // it knows one. A lock without a token fails the pattern of 32 hex digits.
  const tellsBoot = platform === "darwin" || bootSession !== undefined;
  if (tellsBoot && !/^[0-9a-f]{32}$/.test(lock.boot ?? "")) {
    fail("the folder’s lock carries no boot token");
  }
  if (readFileSync(join(root, MIVO_DIR, ".gitignore"), "utf8").trim() !== "*") {
    fail("the folder’s .mivo/ is not ignored by git");
  }
  return "the folder’s writer lock taken, the Mac unnamed, its boot token in; MIVO_COMMIT_FAULT ignored";
}

/*
 * Pins down how text becomes a show's folder: an idea is cut to its first phrase, text is cleaned
 * into a folder name, a taken name gets a number, and a chosen folder is accepted or refused.
 * Taken paths and folder facts are passed in as plain functions, so no case depends on the disk.
 */
import { expect, test } from "vitest";
import { firstPhrase, folderName, freeFolder, hereRefusal } from "./placement.ts";

test.each([
  ["A detective, alone in Paris", "A detective"],
  ["Rain — a love story", "Rain"],
  [
    "\n  The old lighthouse keeper never sleeps again\nscene 1",
    "The old lighthouse keeper never sleeps",
  ],
  ["Half- and half", "Half- and half"],
  ["— …", ""],
  ["INT. LAMP ROOM - NIGHT\r\n\r\nMira holds a wet logbook.", "Mira holds a wet logbook"],
  ["FADE IN:\n\n1. EXT./INT. FERRY\n\nInes counts, again.", "Ines counts"],
  ["LAST BOAT HOME\n\nINT. FERRY", "LAST BOAT HOME"],
  ["Titre : Le dernier bateau\nINT. BAC – NUIT", "Le dernier bateau"],
  ["Interior designers fall out", "Interior designers fall out"],
  ["Fade in, fade out", "Fade in"],
  ["老いた灯台守が、明日の日付の手紙を受け取る。", "老いた灯台守が"],
  ["「またね。」と2、3人が言う。誰も来ない。", "「またね。」と2、3人が言う"],
  ["タイトル：最後の船\n○港・夜", "最後の船"],
  ["一位守灯塔的人收到一封信。信是他自己写的。", "一位守灯塔的人收到一封信"],
])("the first phrase of %j is %j", (idea, phrase) => {
  expect(firstPhrase(idea)).toBe(phrase);
});

// Two limits cut here: 80 characters leave 79 "é" and a blank, which is trimmed afterwards; at 4
// bytes each, 57 flames make 228 bytes, while 58 would pass the 230 allowed.
test.each([
  ["..My: show?. ", "My show"],
  ["a/b\\c\u0007\td", "a b c d"],
  [" . . ", ""],
  [`${"é".repeat(79)} x`, "é".repeat(79)],
  ["🔥".repeat(80), "🔥".repeat(57)],
])("%j makes the folder name %j", (text, name) => {
  expect(folderName(text)).toBe(name);
});

test("a taken name is counted up", () => {
  const taken = ["/home/Mivo/Rain", "/home/Mivo/Rain 2"];
  expect(freeFolder("/home/Mivo", "Rain", (path) => taken.includes(path))).toBe(
    "/home/Mivo/Rain 3",
  );
});

// The media row is refused by walking up from "old" through "media" to the show.
test.each([
  ["relative", "not_a_folder"],
  ["/home/me/file", "not_a_folder"],
  ["/home/me/show", "already_mivo"],
  ["/", "too_wide"],
  ["/home/me/", "too_wide"],
  ["/home/me/show/media/old", "inside_mivo"],
  ["/home/me/ideas", undefined],
])("the folder %s as a show: %s", (root, refusal) => {
  const facts = {
    home: "/home/me",
    // True for "relative" too, so only the absolute-path check refuses that row.
    isDirectory: (path: string) => !path.endsWith("file"),
    isProject: (path: string) => path === "/home/me/show",
  };
  expect(hereRefusal(root, facts)).toBe(refusal);
});

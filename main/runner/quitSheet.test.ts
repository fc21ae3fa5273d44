/*
 * Pins down what the creator is told when quitting with open work, which work is worth asking
 * about at all, and which would be cut by a restart. The cases build a desk from a few takes, and
 * compare the sheet's message and paragraphs word for word. Quitting and restarting are judged
 * differently: a clip that its provider goes on making is mentioned at a quit, but doesn't stand
 * in the way of a restart.
 */
import { expect, test } from "vitest";
import type { Take } from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import { tm } from "../strings/lookup.ts";
import { anyWork, type DeskWork, quitSheet, quitWork, restartWouldCut } from "./quitSheet.ts";

const remote = { id: "job", submittedAt: "" };
/**
 * Has a remote job, by which it can be found again after a restart; the picture below is given
 * none.
 */
const clip = take({
  ...{ id: "gen_clip", kind: "video", provider: "byteplus" },
  ...{ status: "running", remote },
});
const picture = take({ id: "gen_picture", status: "submitting" });
const waiting = take({ id: "gen_waiting", status: "submitting", phase: "queued" });
const lost = take({ id: "gen_lost", status: "uncertain", remote });

/**
 * Null for the open takes stands for a folder that doesn't read.
 */
const work = (open: Take[] | null, active: Take[] = [], paid = 0, free = 0): DeskWork => ({
  open,
  active,
  unsaved: [],
  answers: 0,
  runs: { paid, free },
});
const list = (names: string[]) => names.join(" and ");
const sheet = (desk: DeskWork) => {
  // The detail is cut at its blank lines, so each expected text is one paragraph and their order
  // counts as well.
  const { message, detail = "" } = quitSheet(quitWork(desk), tm, list);
  return [message, ...detail.split("\n\n")];
};

const CLIP =
  "1 video take keeps developing at BytePlus ModelArk. Mivo picks it up when it opens again; nothing is sent twice. Open it within a day: BytePlus ModelArk keeps a finished clip no longer.";
const PICTURE =
  "1 take is being sent right now. If Mivo quits before its answer comes back, the take is kept as uncertain (it may be billed) and is never sent again.";

// A take that is both open and active is counted once. An uncertain one counts as developing while
// it is followed, and a take that couldn't be saved is told of only as that, no longer as being
// sent. Paragraphs about work that could be lost come before those about work that goes on.
test.each<[string, DeskWork, string[]]>([
  [
    "a clip and a picture, each listed twice",
    work([clip, picture], [picture, clip]),
    ["Paid work is still running.", CLIP, PICTURE],
  ],
  [
    "an uncertain take that is asked about",
    work([lost], [lost, clip]),
    [
      "Paid work is still running.",
      "2 video takes keep developing at OpenRouter and BytePlus ModelArk. Mivo picks them up when it opens again; nothing is sent twice. Open it within a day: BytePlus ModelArk keeps a finished clip no longer.",
    ],
  ],
  [
    "a picture that a full disk did not take",
    { ...work([picture, clip]), unsaved: [picture.id] },
    [
      "Paid work is still running.",
      "1 take was made (and billed) but could not be saved on this Mac yet. If Mivo quits now, it is lost: make room on the disk, and Mivo saves it by itself.",
      CLIP,
    ],
  ],
  [
    "a clip that found no room, and that its provider has for a day",
    work([{ ...clip, status: "uncertain", errorCode: "not_saved" }]),
    ["Paid work is still running.", CLIP],
  ],
  [
    "an answer of the writer that a full disk did not take",
    { ...work([]), answers: 1 },
    [
      "Paid work is still running.",
      "1 answer of the writer arrived but could not be saved on this Mac yet. If Mivo quits now, it is lost: make room on the disk, and Mivo saves it by itself.",
    ],
  ],
  [
    "a free writer run alone",
    work([], [], 0, 1),
    [
      "Work is still running.",
      "Mivo’s writing, or its check, stops where it is: what it wrote is kept in the folder as a draft, all but its last few seconds. It costs nothing.",
    ],
  ],
])("quitting with %s", (_, desk, words) => {
  expect(sheet(desk)).toEqual(words);
});

// The uncertain take is only in the open list here; in the active list, as above, it does count. A
// take still queued has not been sent, so quitting costs nothing.
test.each([
  ["an uncertain take that nobody asks about", lost],
  ["a clip that found no room, and that its provider keeps", { ...lost, errorCode: "not_saved" }],
  ["a take that waits to be sent", waiting],
])("%s holds up no quit", (_, left) => {
  expect(anyWork(quitWork(work([left])))).toBe(false);
});

// A folder that doesn't read counts as work, since nobody can tell what is open in it. The same
// clip may be left to its provider when it is merely open, but not while the desk is following it.
test.each<[string, DeskWork, boolean]>([
  ["a folder that does not read", work(null), true],
  ["a take being sent", work([picture]), true],
  ["a job that nobody would pick up", work([take({ status: "running" })]), true],
  ["a job that is picked up again", work([clip]), false],
  ["a job that is followed now", work([], [clip]), true],
  ["a free writer run", work([], [], 0, 1), true],
  ["a take that a full disk did not take", { ...work([]), unsaved: [picture.id] }, true],
  ["an answer that a full disk did not take", { ...work([]), answers: 1 }, true],
  ["ended takes", work([take(), lost]), false],
])("whether a restart would cut %s", (_, desk, cut) => {
  expect(restartWouldCut(desk)).toBe(cut);
});

import { expect, test } from "vitest";
import type { FinishedTake } from "../../takes/slots.ts";
import { landed } from "../../takes/takes.fixture.ts";
import { wishedRead, wishToHear } from "./wishToHear.ts";

const read = (id: string) => landed(id) as FinishedTake;
const slotOf = (takes: string[], chosen?: string, running?: string) => ({
  takes: takes.map(read),
  running: running === undefined ? undefined : read(running),
  held: ({ id }: { id: string }) => id === chosen,
  shown: undefined,
  newest: undefined,
  lost: undefined,
  failed: undefined,
});

const wish = wishToHear(slotOf(["old"], "old"));
const sent = { ...wish, sent: true };

test.each([
  ["is being sent", wish, slotOf(["old"], "old"), "waits"],
  ["is being read", sent, slotOf(["old"], "old", "new"), "waits"],
  ["is about to be chosen", sent, slotOf(["new", "old"], "old"), "waits"],
  ["is there", sent, slotOf(["new", "old"], "new"), { play: "media/lab/new" }],
  ["is there before its call is answered", wish, slotOf(["new"], "new"), { play: "media/lab/new" }],
  ["failed", sent, slotOf(["old"], "old"), "over"],
])("a read that was asked for %s", (_, asked, slot, came) => {
  expect(wishedRead(asked, slot)).toEqual(came);
});

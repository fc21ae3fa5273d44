import { expect, test } from "vitest";
import type { Take } from "../../../shared/records.ts";
import { landed, production } from "../../takes/takes.fixture.ts";
import { musicStatus } from "./musicStatus.ts";

const piece = (id: string, members: Partial<Take> = {}): Take =>
  landed(id, {
    kind: "music",
    modelLabel: id,
    createdAt: `2026-12-14T21:0${id.length}:00.000Z`,
    links: { role: "music", productionId: "prod_1" },
    output: { path: `media/${id}.mp3`, mediaType: "audio/mpeg" },
    ...members,
  });
const first = piece("A");
const failed = piece("BB", { status: "failed" });
const lost = piece("BB", { status: "uncertain" });
const settled = { ...lost, settled: "not-billed", settledBy: "you" } as const;

test.each<[string, string | undefined, Take[], ReturnType<typeof musicStatus>]>([
  ["nothing", undefined, [], undefined],
  ["a silence that was chosen", "", [first], undefined],
  ["a composed piece", "media/A.mp3", [first], { by: "A", own: false }],
  ["a file of one's own", "media/mine.mp3", [first], { own: true }],
  [
    "a newer piece that failed",
    "media/A.mp3",
    [first, failed],
    { by: "A", own: false, missed: failed },
  ],
  ["a first piece that was lost", undefined, [lost], { own: false, missed: lost }],
  ["a lost piece that was settled", undefined, [settled], undefined],
  [
    "an older failure",
    "media/BB.mp3",
    [piece("BB"), { ...first, status: "failed" }],
    { by: "BB", own: false },
  ],
])("the music is %s", (_, music, takes, status) => {
  const episode = production([], {}, music === undefined ? {} : { sound: { music } });
  expect(musicStatus(episode, takes)).toEqual(status);
});

import { expect, test } from "vitest";
import { applyWindowLanguage } from "../../app/words.ts";
import { landed, shot } from "../../takes/takes.fixture.ts";
import { billedSeconds, formatSeconds, upToHalfSecond } from "./seconds.ts";

test.each([
  [6.04, false],
  [6.06, true],
  [undefined, false],
])("a read of %s s on a shot of 6 s", (readSec, longer) => {
  const read = landed("read", { kind: "voice" });
  const lengths = readSec === undefined ? {} : { "media/lab/read": readSec };
  const billed = billedSeconds(
    undefined,
    shot("a", { durationSec: 6, read: "read" }),
    [read],
    lengths,
  );
  expect(billed).toEqual({ readSec, filmedSec: 6, shotSec: 6, longer });
});

test("a clip's line in another voice is not longer than its shot, and asks for no longer clip", () => {
  const read = landed("read", {
    kind: "voice",
    links: { role: "revoice" },
    params: { durationSec: 5 },
  });
  const spoken = shot("a", { durationSec: 3, read: "read" });
  const billed = billedSeconds(undefined, spoken, [read], { "media/lab/read": 5.04 });
  expect(billed).toMatchObject({ readSec: 5, longer: false });
});

test("seconds are shown with a tenth at most, in the creator's language", async () => {
  expect([2, 2.04, 2.05, 6.96].map(formatSeconds)).toEqual(["2", "2", "2.1", "7"]);
  await applyWindowLanguage("fr");
  expect(formatSeconds(2.05)).toBe("2,1");
  await applyWindowLanguage("en");
});

test("a picture is held to the next half second", () => {
  expect([4.1, 4.5, 6.06, 6.96].map(upToHalfSecond)).toEqual([4.5, 4.5, 6.5, 7]);
});

import { expect, test } from "vitest";
import { projectMediaUrl, sampleMediaUrl, thumbUrl } from "./mediaAddress.ts";

test("folder paths become addresses segment by segment", () => {
  expect(projectMediaUrl("media/my clip.mp4")).toBe("tarn://project/media/my%20clip.mp4");
  expect(projectMediaUrl("media/a#b?.png", 0)).toBe("tarn://project/media/a%23b%3F.png?v=0");
  expect(thumbUrl("media/é.png")).toBe("tarn://thumb/media/%C3%A9.png");
  expect([projectMediaUrl(""), thumbUrl(undefined)]).toEqual([undefined, undefined]);
});

test("a name that no encoding knows gives an address all the same", () => {
  expect(thumbUrl("media/\ud83d.png")).toBe("tarn://thumb/media/%EF%BF%BD.png");
});

test("a sample is one segment of its address, and its path keeps its own", () => {
  expect(sampleMediaUrl("night/shift #1", "media/cut 1.mp4")).toBe(
    "tarn://sample/night%2Fshift%20%231/media/cut%201.mp4",
  );
});

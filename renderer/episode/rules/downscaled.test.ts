import { expect, test } from "vitest";
import type { Shot } from "../../../shared/records.ts";
import { landed, shot } from "../../takes/takes.fixture.ts";
import { downscaledTakes } from "./downscaled.ts";

test("counts the clips that were filmed smaller than the show", () => {
  const filmed = ["720p", "480p", "480p", "1080p", "odd", undefined];
  const takes = filmed.map((resolution, n) =>
    landed(`${n}`, { kind: "video", params: resolution ? { resolution } : {} }),
  );
  // A record that was edited by hand may have lost them.
  takes.push(Object.assign(landed("old", { kind: "video" }), { params: undefined }));
  const lengths = Object.fromEntries(takes.map(({ output }) => [output?.path, 4]));
  const shots: Shot[] = takes.map(({ id }) => shot(id, { selectedTake: id }));
  const still = shot("still", { selectedTake: "1", still: true });
  const attached = shot("own", { attached: { kind: "video", path: "media/lab/1" } });
  expect(
    downscaledTakes({ resolution: "1080p" }, [...shots, still, attached], takes, lengths),
  ).toEqual({ count: 3, sizes: ["480p", "720p"] });
});

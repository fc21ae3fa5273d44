/*
 * Builds a folder of samples on disk for each row of a table, asks for one address in it and
 * compares status and body. The rows cover a film that is there, one that is gone, malformed
 * paths, a sample missing from the manifest and two links that lead outside.
 */
import { mkdirSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { tempFolder } from "./desk.fixture.ts";
import { serveSampleMedia } from "./sampleMedia.ts";

const show = (id: string): SampleShow => ({
  id,
  title: id,
  format: "vertical",
  logline: "",
  poster: "media/poster.png",
  episodes: [{ n: 1, title: "One", seconds: 75, cut: "media/one.mp4", costUsd: 0 }],
  totalUsd: 0,
});

test.each([
  ["rain/media/one.mp4", 200, "a film"],
  ["rain/media/gone.mp4", 404, "not found"],
  ["rain/mivo.json", 403, "not a medium"],
  ["rain", 403, "bad path"],
  ["rain/", 403, "bad path"],
  ["rain/media//one.mp4", 403, "bad path"],
  ["rain/media%2Fone.mp4", 403, "bad path"],
  ["rain/media/out.png", 403, "bad path"],
  ["rain/%E0%A4%A.png", 400, "bad path"],
  ["unlisted/one.mp4", 404, "not found"],
  ["elsewhere/one.mp4", 403, "bad path"],
  ["", 404, "not found"],
])("tarn://sample/%s answers %i", async (path, status, body) => {
  const folder = tempFolder();
  const samples = join(folder, "samples");
  // The film lies in all three places, so a refusal for the unlisted or the linked sample can't
  // come from a missing file.
  for (const media of [join(samples, "rain", "media"), join(samples, "unlisted"), folder]) {
    mkdirSync(media, { recursive: true });
    writeFileSync(join(media, "one.mp4"), "a film");
  }
  writeFileSync(join(samples, "rain", "mivo.json"), "{}");
  writeFileSync(join(folder, "outside.png"), "outside");
  symlinkSync(join(folder, "outside.png"), join(samples, "rain", "media", "out.png"));
  // This sample is listed and its film exists, so the 403 comes from comparing real paths.
  symlinkSync(folder, join(samples, "elsewhere"));
  writeFileSync(join(samples, "samples.json"), JSON.stringify(["rain", "elsewhere"].map(show)));

  const answer = await serveSampleMedia(new Request(`tarn://sample/${path}`), samples);
  expect([answer.status, await answer.text()]).toEqual([status, body]);
});

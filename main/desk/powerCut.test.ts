/*
 * Performs one press after another on a desk whose profile and show lie on a disk of their own,
 * and cuts that disk as soon as each press is answered. Every file present at that moment must be
 * found with the same bytes in what the cut leaves. The presses share one desk and one show, so
 * each works on what the former ones left. The mock server takes the place of the providers.
 */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { drawPicture, speakLine } from "../../mock/media.ts";
import { startMock } from "../../mock/server.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { fileSystem } from "../store/disk.fixture.ts";
import { writeWhole } from "../store/recordFiles.ts";
import { ProjectStore } from "../store/store.ts";
import { startDesk, tempFolder } from "./desk.fixture.ts";

/**
 * Keys are paths from the given folder on, so two trees with different roots can be compared.
 */
function filesIn(root: string): Map<string, string> {
  const files = readdirSync(root, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name));
  // latin1 gives each byte a character of its own. Decoding as UTF-8 would replace invalid bytes,
  // and two different pictures could look alike.
  return new Map(files.map((file) => [file.slice(root.length), readFileSync(file, "latin1")]));
}

const SHOT = { productionId: "prod_one", shotId: "shot_a" } as const;
const NOTE = { kind: "idea", text: "Piers.", from: "menu", room: "show", details: false } as const;
const SHOW = { format: "series", idea: "A bell", style: "noir", language: "en" } as const;

test("what the window was told as done is whole when the power goes just then", async ({
  skip,
}) => {
  const disk = fileSystem();
  // Without such a disk the test is reported as skipped, not as passed.
  if (!disk) return skip();
  onTestFinished(disk.eject);
  const mock = await startMock();
  onTestFinished(() => mock.close());
  const root = join(disk.root, "Harbour Lights");
  for (const [file, text] of series().files) writeWhole(join(root, file), text);
  const env = { MIVO_MOCK_PROVIDERS: mock.origin };
  // With the disk's root as the profile, settings and keys are compared as well as the show's
  // files.
  const { call, shell } = await startDesk({ profile: disk.root, env });
  const { image } = await call("catalog");
  await call("openProject", root);

  // The answer serves one dialog only, so this comes before each press that opens one.
  function choose(name: string, content: Uint8Array): void {
    const file = join(tempFolder(), name);
    writeFileSync(file, content);
    shell.openFiles.mockResolvedValueOnce([file]);
  }

  // The entries run in the order in which they stand here. What an entry returns is checked for a
  // refusal.
  const DONE: Record<string, () => Promise<unknown>> = {
    async "an episode is written"() {
      const ask = { what: "episode", n: 2 } as const;
      // The quote's price and basis go back with the order itself.
      const { usd, basis = "" } = await call("quoteWrite", ask);
      return call("write", ask, usd ?? 0, basis);
    },
    async "a picture is made"() {
      const modelKey = image.find(({ provider }) => provider === "openrouter")?.key ?? "";
      const links = { ...SHOT, role: "picture" } as const;
      const asked = { kind: "image", modelKey, prompt: "Fog", presets: {}, params: {} } as const;
      await call("generateMany", [{ ...asked, references: [], links }], [9]);
      // A new store reads the folder each time, so "succeeded" is what the files say and not just
      // what the desk has in memory.
      const landed = () =>
        new ProjectStore(root).state().generations.find(({ prompt }) => prompt === "Fog")?.status;
      await expect.poll(landed).toBe("succeeded");
    },
    async "a picture is brought in"() {
      const size = { width: 192, height: 108 };
      choose("Pier.png", await drawPicture({ prompt: "A pier", note: "", ...size }));
      // The fake shell decodes nothing, so it is told the size at which the picture was drawn.
      shell.decodeIsolated.mockResolvedValueOnce(size);
      return call("ownPicture", { ...SHOT, use: "picture" });
    },
    async "music is brought in"() {
      choose("Song.mp3", await speakLine("La la", "low"));
      return call("importMusic", SHOT.productionId);
    },
    "an episode is exported"() {
      // Lies on the same disk, so the exported files are part of the comparison.
      const into = join(disk.root, "Exports");
      mkdirSync(into);
      shell.openFiles.mockResolvedValueOnce([into]);
      const parts = { mp4: false, srt: true, thumbnail: false, editor: false, post: true };
      return call("exportEpisode", { productionId: SHOT.productionId, ...parts });
    },
    "a key is kept": () => call("setKey", "elevenlabs", "0f2c-8a41-77de"),
    "a note is sent": () => call("sendFeedback", NOTE),
    "a show is begun": () => call("createShow", { ...SHOW, targetSec: 60 }),
  };
  for (const [what, act] of Object.entries(DONE)) {
    // A refused press writes nothing and would pass the comparison without proving anything. The
    // name beside the answer tells which press failed.
    expect([what, await act()]).not.toMatchObject([what, { ok: false }]);
    // Nothing is awaited from the cut to the comparison, so both sides show the same moment.
    const left = filesIn(disk.cut("now"));
    // Counts files that are missing or differ after the cut. Files found only in the cut are not
    // counted.
    const lost = [...filesIn(disk.root)].filter(([file, text]) => left.get(file) !== text);
    expect([what, lost.map(([file]) => file)]).toEqual([what, []]);
  }
});

import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, dirname, extname, join } from "node:path";
import { onTestFinished, vi } from "vitest";
import type { RenderProgress } from "../../shared/cut/movieFile.ts";
import type { Character, Production, Shot, Show } from "../../shared/records.ts";
import type { CutRenderer } from "../cut/client.ts";
import { createMeasure } from "../cut/measure.ts";
import { series, shot, take } from "../store/commands/fixture.ts";
import { openDesk, writeFolder } from "../store/desk.fixture.ts";
import { characterFile, generationFile, productionFile } from "../store/paths.ts";
import { createReadInput } from "./renderInput.ts";

/** How long the files of a kind play. */
const SECONDS: Readonly<Record<string, number>> = { ".mp4": 4, ".mp3": 2 };

export const FILMED: Partial<Shot> = { picture: "gen_picture", selectedTake: "gen_clip" };
export const SPOKEN: Partial<Shot> = {
  ...FILMED,
  characters: ["char_mara"],
  read: "gen_read",
  line: { characterId: "char_mara", text: "Who is there?" },
};

/** An episode whose files are on the disk, with a cut renderer that writes down what it was asked for. */
export function openFilmed(shots: Partial<Shot>[] = [FILMED], show: Partial<Show> = {}) {
  const home = mkdtempSync(join(tmpdir(), "mivo-filmed-"));
  onTestFinished(() => rmSync(home, { recursive: true, force: true }));
  const root = join(home, "Harbour Lights");
  const temp = join(home, "temp");
  mkdirSync(temp);

  const folder = series(show);
  const [mara] = folder.characters() as [Character];
  const designs = ["gen_mara", "gen_body"];
  for (const id of designs) folder.put(generationFile(id), take(id));
  const images = designs.map((id) => `media/lab/${id}.png`);
  folder.put(characterFile(mara.id), { ...mara, images });
  const [episode] = folder.productions() as [Production];
  const numbered = shots.map((members, i) => shot(`shot_${i + 1}`, members));
  const sequences = [{ id: "seq_one", title: "", summary: "", shots: numbered }];
  folder.put(productionFile(episode.id), { ...episode, sequences });
  writeFolder(root, folder);
  for (const name of ["gen_mara.png", "gen_body.png", "gen_picture.png", "clip.mp4", "read.mp3"]) {
    const file = join(root, "media", "lab", name);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, name);
  }

  const cut = {
    cutAvailable: () => true,
    renderCut: vi.fn<CutRenderer["renderCut"]>(async ({ out }, onProgress) => {
      onProgress(0.5);
      writeFileSync(out, "movie");
      return { out, durationSec: 4 };
    }),
    probe: vi.fn<CutRenderer["probe"]>(async (file) => ({
      durationSec: SECONDS[extname(file)] ?? 0,
      hasAudio: true,
      hasVideo: true,
      width: 1,
      height: 1,
    })),
    still: vi.fn<CutRenderer["still"]>(async (file, atSec, out) =>
      writeFileSync(out, `${basename(file)} at ${atSec}`),
    ),
    extractAudio: vi.fn<CutRenderer["extractAudio"]>(),
  } satisfies CutRenderer;
  const { store, applier, rev } = openDesk(root);
  const progress: RenderProgress[] = [];
  const deps = {
    store: () => store,
    applier,
    rev,
    cut,
    temp,
    catalog: () => ({ image: [], video: [], voice: [], music: [], text: [], fetchedAt: "" }),
    emit: (news: RenderProgress) => void progress.push(news),
    push: vi.fn(),
    hold: vi.fn(),
    unhold: vi.fn(),
    watchImage: async (file: string) => readFileSync(file),
  };
  return {
    home,
    root,
    temp,
    store,
    cut,
    deps,
    progress,
    readInput: createReadInput(deps, createMeasure(cut)),
  };
}

/*
 * Sets up a filmed episode in a temporary folder, with a real store on it and a mocked cut
 * renderer. `openFilmed` writes the show first, opens a desk on it, and then builds the input
 * reader from the same deps and renderer, so a test that changes `cut` changes what the reader
 * measures too. It must be called inside a running test, since that test's end removes the folder.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, extname, join } from "node:path";
import { onTestFinished, vi } from "vitest";
import type { RenderProgress } from "../../shared/cut/movieFile.ts";
import type { Shot, Show } from "../../shared/records.ts";
import type { CutRenderer } from "../cut/client.ts";
import { createMeasure } from "../cut/measure.ts";
import { openDesk } from "../store/desk.fixture.ts";
import { FILMED, writeFilmed } from "./filmedFolder.fixture.ts";
import { createReadInput } from "./renderInput.ts";

/** How long the files of a kind play. */
const SECONDS: Readonly<Record<string, number>> = { ".mp4": 4, ".mp3": 2 };

/** An episode whose files are on the disk, with a cut renderer that writes down what it was asked for. */
export function openFilmed(shots: Partial<Shot>[] = [FILMED], show: Partial<Show> = {}) {
  // The show and `temp` lie side by side in `home`, so a test can list `home` to see what an
  // export added.
  const home = mkdtempSync(join(tmpdir(), "mivo-filmed-"));
  onTestFinished(() => rmSync(home, { recursive: true, force: true }));
  const root = join(home, "Harbour Lights");
  const temp = join(home, "temp");
  mkdirSync(temp);

  writeFilmed(root, shots, show);

  // Each method that works on files is a mock of its own, so a test can count its calls or replace
  // its behaviour for one call.
  const cut = {
    cutAvailable: () => true,
    renderCut: vi.fn<CutRenderer["renderCut"]>(async ({ out }, onProgress) => {
      // One report halfway is enough to show whether progress is passed on.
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
    // Answers with the same store even after the folder was moved. A test that needs this call to
    // fail replaces it.
    store: () => store,
    applier,
    rev,
    cut,
    temp,
    catalog: () => ({ image: [], video: [], voice: [], music: [], text: [], fetchedAt: "" }),
    // Keeps the news in order, for tests to read from `progress`.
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

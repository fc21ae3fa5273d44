/** All words of a movie, handed out part by part as the files from which ffmpeg draws them. */
import { mkdir, symlink, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { PicturePart } from "../../../shared/renderSpec.ts";
import type { RenderJob, Stretch } from "../job.ts";
import { drawCard, drawGap } from "./boards.ts";
import { drawCaptions } from "./captions.ts";
import { openFonts } from "./fonts.ts";
import { createTypesetter } from "./layout.ts";
import { assFile, type DrawnLine } from "./subtitles.ts";

export interface Lettering {
  /** The filters that draw what is written over these frames of the movie. */
  filtersFor(stretch: Stretch): Promise<string[]>;
}

export async function createLettering({ spec, folder, fonts }: RenderJob): Promise<Lettering> {
  const setRuns = createTypesetter(openFonts(fonts), [
    ...(spec.captions ?? []).map(({ text }) => text),
    ...spec.picture.flatMap((part) => (part.kind === "card" ? [part.title, ...part.lines] : [])),
  ]);
  const captions = drawCaptions(spec, setRuns);

  const wordsOf = (part: PicturePart) => {
    if (part.kind === "card") return drawCard(part, spec, setRuns);
    return part.kind === "gap" ? drawGap(part, spec, setRuns) : [];
  };

  return {
    async filtersFor({ part, index, from, to }) {
      const frames = to - from;
      const lines: DrawnLine[] = [
        ...wordsOf(part).map((line) => ({ ...line, from: 0, to: frames })),
        ...captions
          .filter((line) => line.from < to && line.to > from)
          .map((line) => ({ ...line, from: line.from - from, to: line.to - from })),
      ];
      if (lines.length === 0) return [];
      // A folder with the fonts of this part alone: ffmpeg loads all that it finds there.
      const needed = new Set(lines.flatMap(({ runs }) => runs.map(({ font }) => font.file)));
      const fontFolder = `fonts-${index}`;
      await mkdir(join(folder, fontFolder));
      for (const file of needed) await symlink(join(fonts, file), join(folder, fontFolder, file));
      const { width, height, fps } = spec;
      await writeFile(join(folder, `part-${index}.ass`), assFile({ width, height, fps, lines }));
      return [`ass=part-${index}.ass:fontsdir=${fontFolder}`];
    },
  };
}

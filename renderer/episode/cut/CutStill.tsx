/*
 * Draws a frame in the show's format with the poster of one shot and a caption telling which shot
 * of how many it is, and puts the given words below it. Without a block or a poster the words
 * stand alone.
 */
import type { CSSProperties, ReactNode } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import type { PictureBlock } from "../rules/cutLayout.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import { frameRatio } from "../ui/frameRatio.ts";
import { PosterImage } from "../ui/PosterImage.tsx";
import "./CutStill.css";

/** Stands where the cut will play, and says what is missing. */
export function CutStill({
  format,
  block,
  total,
  children,
}: {
  format: FormatId;
  block: PictureBlock | undefined;
  total: number;
  children: ReactNode;
}) {
  const t = useWords();
  // The style type has no custom properties, so this one is added to it for the stylesheet to
  // read.
  const ratio: CSSProperties & Record<"--ratio", number> = { "--ratio": frameRatio(format) };
  return (
    <div className="cutStill" style={ratio}>
      <div>
        {block?.poster && (
          <figure>
            <figcaption>{t("episode:cut.nowShot", { n: block.n, total })}</figcaption>
            <FrameBox format={format}>
              <PosterImage path={block.poster} />
            </FrameBox>
          </figure>
        )}
        <div className="cutStill-below">{children}</div>
      </div>
    </div>
  );
}

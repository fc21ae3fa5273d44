/*
 * Draws a sample as a poster and its words, without a player of its own. The poster offers the
 * first episode, and a press on it only calls the parent, which can then move the sample into the
 * large frame.
 */
import { isUpright } from "../../shared/show/formats.ts";
import { joinClasses } from "../ui/classes.ts";
import { SamplePoster } from "./SamplePoster.tsx";
import { type SampleProps, SampleWords } from "./SampleWords.tsx";
import "./samples.css";

/** A sample beside the large one. */
export function SampleRow({ sample, busy, onPlay, onOpen }: SampleProps) {
  return (
    <article
      className={joinClasses("sample sample-row", isUpright(sample.format) && "sample-upright")}
      aria-label={sample.title}
    >
      <div className="sample-picture">
        <SamplePoster sample={sample} episode={sample.episodes[0]} onPlay={onPlay} />
      </div>
      <SampleWords sample={sample} busy={busy} onOpen={onOpen} />
    </article>
  );
}

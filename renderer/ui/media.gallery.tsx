/*
 * Draws two scenes that media.test.ts works on: a poster inside a button that moves on to the next
 * of three paths with each click, and a scrubbed clip in a fixed box with a margin around it for
 * the pointer to leave to.
 */
import { useState } from "react";
import { drawings } from "../gallery/drawings.ts";
import { MediaView } from "./MediaView.tsx";
import { Poster } from "./Poster.tsx";

const PATHS = ["media/a/lost.png", "media/a/ines-dusk.png", "media/a/VOICE.MP3"];

function Posters() {
  const [at, setAt] = useState(0);
  return (
    <button
      type="button"
      aria-label="Next"
      style={{ width: 112, height: 200 }}
      onClick={() => setAt(at + 1)}
    >
      <Poster path={PATHS[at]} />
    </button>
  );
}

export default drawings(import.meta.url, {
  posters: () => <Posters />,
  clip: () => (
    <div style={{ width: 200, height: 356, margin: 100 }}>
      <MediaView path="media/a/clip.mp4" scrub />
    </div>
  ),
});

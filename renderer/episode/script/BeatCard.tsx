/*
 * Shows the planned beats that belong to the open episode, or the whole plan when the show is a
 * film. The beats are chosen first, then the heading is worded to suit them, and hook and
 * cliffhanger follow where the plan has them.
 */
import { useWords } from "../../app/words.ts";
import { joinWithDots } from "../../ui/dots.ts";
import type { EpisodeData } from "../state/data.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { FactList } from "./FactList.tsx";
import "./BeatCard.css";

/**
 * Lets a beat's title be skipped when it differs from the episode's own by no more than case or
 * outer spaces, as " The Door" and "the door" do.
 */
const asRead = (title: string): string => title.trim().toLowerCase();

/** What the show's plan says of the episode: for a film, of all its acts or scenes. */
export function BeatCard({ data: { show, production, n } }: { data: EpisodeData }) {
  const t = useWords();
  const isFilm = show.format === "film";
  const beats = isFilm ? show.plan : show.plan.filter((beat) => beat.n === n);
  if (beats.length === 0) return null;
  // One beat with seconds is enough to call them scenes, and 0 counts as a length.
  const isTimed = beats.some(({ seconds }) => seconds != null);
  const filmTitle = isTimed ? t("episode:script.beatScenes") : t("episode:script.beatAct");
  return (
    <InspectorSection title={isFilm ? filmTitle : t("episode:script.beat", { n })}>
      <ol className="beatCard">
        {beats.map((beat) => (
          <li key={beat.n}>
            {isFilm && <h3>{joinWithDots([String(beat.n), beat.title])}</h3>}
            {!isFilm && asRead(beat.title) !== asRead(production.title) && <h3>{beat.title}</h3>}
            <p>{beat.summary}</p>
            {(beat.hook || beat.cliffhanger) && (
              <FactList
                facts={[
                  [t("episode:script.hook"), beat.hook],
                  [t("episode:script.cliffhanger"), beat.cliffhanger],
                ]}
              />
            )}
          </li>
        ))}
      </ol>
    </InspectorSection>
  );
}

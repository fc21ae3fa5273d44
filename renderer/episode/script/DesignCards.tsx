/*
 * Lists the cast and the places for the script's inspector, both through the same entry layout.
 * Each entry says in how many of the episode's shots it occurs. The cast also follows the selected
 * shot, which changes its order and marks who is in it, while the places keep the show's order.
 */
import type { Shot } from "../../../shared/records.ts";
import { type Translate, useWords } from "../../app/words.ts";
import { DOT_SEPARATOR, joinWithDots } from "../../ui/dots.ts";
import { isIn } from "../rules/speakers.ts";
import type { EpisodeData } from "../state/data.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { DesignEntry } from "./DesignEntry.tsx";

/** Who and where the episode is, beside its script. */

const countWords = (t: Translate, count: number): string =>
  count > 0 ? t("episode:script.inShots", { count }) : t("episode:script.inNoShot");

/** Those in the selected shot first. */
export function CastCard({
  data: { characters, shots },
  shot,
}: {
  data: EpisodeData;
  shot: Shot | undefined;
}) {
  const t = useWords();
  if (characters.length === 0) return null;
  // With no shot selected nobody is in hand, so the cast keeps its own order and no entry is
  // marked as current.
  const isInHand = ({ id }: { id: string }): boolean => shot !== undefined && isIn(shot, id);
  // Two filters keep the order within each group: of A, B and C with C in the shot, the list reads
  // C, A, B.
  const others = characters.filter((one) => !isInHand(one));
  return (
    <InspectorSection title={t("episode:script.cast")}>
      <ul>
        {[...characters.filter(isInHand), ...others].map((character) => {
          const { id, name, role, look, images, voice } = character;
          const count = shots.filter((one) => isIn(one, id)).length;
          return (
            <DesignEntry
              key={id}
              picture={images[0]}
              format="vertical"
              name={
                <>
                  {name}
                  {role.trim() && <span>{`${DOT_SEPARATOR}${role}`}</span>}
                </>
              }
              look={look}
              facts={joinWithDots([
                countWords(t, count),
                voice?.name ?? t("episode:script.noVoice"),
              ])}
              current={isInHand(character)}
            />
          );
        })}
      </ul>
    </InspectorSection>
  );
}

export function PlacesCard({ data: { show, shots } }: { data: EpisodeData }) {
  const t = useWords();
  // The places are the show's, so one that this episode does not use is still listed, with the
  // words for no shot.
  if (show.places.length === 0) return null;
  return (
    <InspectorSection title={t("episode:script.places")}>
      <ul>
        {show.places.map(({ id, name, look, picture }) => (
          <DesignEntry
            key={id}
            picture={picture}
            format={show.format}
            name={name}
            look={look}
            facts={countWords(t, shots.filter(({ place }) => place === id).length)}
          />
        ))}
      </ul>
    </InspectorSection>
  );
}

/*
 * Shows the scene that the selected shot belongs to: place, time and planned length in the
 * heading, then its title and directions. The scene is looked up from the production by the shot's
 * id. The music is a plain fact when reading and an editable field when writing.
 */
import type { Shot } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { formatNumber } from "../../ui/money.ts";
import type { EpisodeEdits } from "../state/changes.ts";
import type { EpisodeData } from "../state/data.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { FactList } from "./FactList.tsx";
import { SceneMusicField } from "./SceneMusicField.tsx";
import { sceneOfShot } from "./sceneOf.ts";
import "./SceneCard.css";

/** The film's scene that holds the selected shot. */
export function SceneCard({
  data: { show, production, writable },
  shot,
  edits,
}: {
  data: EpisodeData;
  shot: Shot;
  edits: EpisodeEdits;
}) {
  const t = useWords();
  const held = sceneOfShot(production, shot.id);
  // A shot that lies in no scene gets no card.
  if (!held) return null;
  const { n, scene } = held;
  // Texts are trimmed so that a blank one becomes empty and the fact list drops it. Music turns
  // false when writable for the same reason, or it would stand there twice. The field below is
  // keyed by the scene's id, so choosing a shot of another scene starts it afresh instead of
  // carrying a draft over.
  const { seconds, turn, light, ambience, music, axis } = scene;
  return (
    <InspectorSection
      title={t("episode:script.scene", { n })}
      sentence={joinWithDots([
        show.places.find(({ id }) => id === scene.place)?.name,
        scene.time,
        seconds != null && t("episode:units.sec", { n: formatNumber(seconds) }),
      ])}
    >
      <div className="sceneCard">
        <h3>{scene.title}</h3>
        <FactList
          facts={[
            [t("episode:script.turn"), turn?.trim()],
            [t("episode:script.light"), light?.trim()],
            [t("episode:script.ambience"), ambience?.trim()],
            [t("episode:script.music"), !writable && music?.trim()],
            [t("episode:script.axis"), axis?.trim()],
          ]}
        />
        {writable && (
          <SceneMusicField key={scene.id} production={production} {...held} edits={edits} />
        )}
      </div>
    </InspectorSection>
  );
}

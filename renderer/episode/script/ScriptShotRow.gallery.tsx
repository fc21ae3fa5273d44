/*
 * Draws the episode's script rows by themselves, in a 720 pixel column, for three variants of one
 * sample project. Rows reads the project from the store, derives the episode's data and edits from
 * it, and keeps the selected shot in local state. The two film variants start from asFilm, which
 * reshapes the sample's scenes.
 */
import { useState } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Show } from "../../../shared/records.ts";
import { useProject } from "../../app/store.tsx";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { useEpisodeEdits } from "../state/changes.ts";
import { useEpisodeData } from "../state/data.ts";
import { episodeKey } from "../state/episodeStore.ts";
import { ScriptShotRow } from "./ScriptShotRow.tsx";

const { file, productions } = lastBoatHome;

/**
 * Cuts a scene after its third shot and marks the second half as split: five shots become three
 * and two, the latter under the scene's id with "_2" added. A scene of three shots or fewer gets
 * an empty second half.
 */
export const asFilm: ProjectView = {
  ...lastBoatHome,
  file: { ...file, show: { ...(file.show as Show), format: "film" } },
  productions: productions.map((one) => ({
    ...one,
    brief: { ...one.brief, format: "film" },
    sequences: one.sequences.flatMap((scene) => [
      { ...scene, shots: scene.shots.slice(0, 3) },
      { ...scene, id: `${scene.id}_2`, split: true as const, shots: scene.shots.slice(3) },
    ]),
  })),
};

function Rows() {
  const project = useProject();
  const data = useEpisodeData(project, "prod_3");
  const edits = useEpisodeEdits(episodeKey(project, "prod_3"), true);
  // An index before the first shot or past the last finds no shot, so onMove then keeps the
  // current one selected.
  const [selected, select] = useState<string | undefined>("shot_3x3");
  return (
    data && (
      <main className="paper" style={{ width: 720, margin: "12px auto" }}>
        {data.shots.map((shot, index) => (
          <ScriptShotRow
            key={shot.id}
            {...{ data, shot, index, edits }}
            selected={shot.id === selected}
            onSelect={(isSelected) => select(isSelected ? shot.id : undefined)}
            onMove={(step) => select(data.shots[index + step]?.id ?? shot.id)}
            onRewrite={() => {}}
          />
        ))}
      </main>
    )
  );
}

const script = (project: ProjectView) => () => (
  <Desk boot={{ project }}>
    <Rows />
  </Desk>
);

export default drawings(import.meta.url, {
  vertical: script(lastBoatHome),
  film: script(asFilm),
  sample: script({ ...asFilm, file: { ...asFilm.file, sample: true } }),
});

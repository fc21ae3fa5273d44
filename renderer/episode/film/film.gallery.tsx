import { useState } from "react";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { requestUsd } from "../../takes/prices.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { filmFacts } from "../rules/filmState.ts";
import { episodeData } from "../state/data.ts";
import { ShotSelectionContext } from "../state/selection.ts";
import { Workspace } from "../ui/Workspace.tsx";
import { FilmReel } from "./FilmReel.tsx";

const data = episodeData(lastBoatHome, "prod_3", {
  ...{ catalog, lengths: {}, awaited: new Set(), writable: true },
});
const facts = data ? filmFacts(data) : [];

function Film({ shot }: { shot?: string }) {
  const [shotId, select] = useState(shot);
  return (
    <Desk boot={{ project: lastBoatHome, catalog }}>
      <ShotSelectionContext value={{ shotId, select }}>
        <div style={{ display: "flex", height: "100vh" }}>
          <Workspace
            stage={shotId}
            reel={
              <FilmReel
                facts={facts}
                format="vertical"
                priceOf={({ id }) => {
                  const item = facts.find(({ shot }) => shot.id === id)?.item;
                  return item ? requestUsd(item.request, catalog) : null;
                }}
                fresh={new Set(["shot_3x1"])}
              />
            }
          />
        </div>
      </ShotSelectionContext>
    </Desk>
  );
}

export default drawings(import.meta.url, {
  reel: () => <Film shot="shot_3x5" />,
});

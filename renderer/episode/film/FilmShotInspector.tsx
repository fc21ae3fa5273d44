/*
 * Draws the column beside the stage for one shot: its length and words, then the route with its
 * facts, then the panel for the last frame, which a held shot does not get. It keeps no state of
 * its own, so whatever the panels show or change passes through data, facts and edits.
 */
import { lineText } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { formatSeconds } from "../rules/seconds.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { LastFramePanel } from "./LastFramePanel.tsx";
import { RouteChoice } from "./RouteChoice.tsx";
import { type RouteFactProps, RouteFacts } from "./RouteFacts.tsx";
import "./FilmShotInspector.css";

/** The shot in hand: its words, how it is filmed, and the picture that its clip ends on. */
export function FilmShotInspector(props: RouteFactProps) {
  const { data, facts, edits } = props;
  const { shot, n } = facts;
  const t = useWords();
  // May find nobody: the line then stands without a name before it.
  const speaker = speakerAmong(shot, data.characters);
  // An empty text leaves the paragraph out, so a shot without a line shows its description alone.
  const line = lineText(shot);
  return (
    <>
      <InspectorSection
        title={t("episode:film.shot", { n })}
        sentence={t("episode:units.sec", { n: formatSeconds(shot.durationSec) })}
      >
        <div className="filmShotInspector-words">
          <p>{shot.description}</p>
          {line && (
            <p>
              <em>{speaker ? t("episode:film.says", { name: speaker.name, line }) : line}</em>
            </p>
          )}
        </div>
      </InspectorSection>
      <InspectorSection title={t("episode:film.routeTitle")}>
        <RouteChoice data={data} facts={facts} edits={edits} />
        <RouteFacts {...props} />
      </InspectorSection>
      {!shot.still && <LastFramePanel data={data} facts={facts} edits={edits} />}
    </>
  );
}

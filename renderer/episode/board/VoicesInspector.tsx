import type { ReactNode, Ref } from "react";
import type { Character } from "../../../shared/records.ts";
import { burnsCaptions } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { narratedLines } from "../rules/speakers.ts";
import type { StepProps } from "../stepProps.ts";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import type { BoardActs } from "./boardView.ts";
import { useHushAtEnd } from "./hearing.ts";
import { LineRow } from "./LineRow.tsx";
import { type PlayedBoard, PlayedBoardSection } from "./PlayedBoardSection.tsx";
import { VoiceRow } from "./VoiceRow.tsx";
import "./VoicesInspector.css";

/** Beside the board while no shot is in hand: who speaks, how every line sounds, and the board as it was played. */
export function VoicesInspector({
  data,
  speakers,
  edits,
  acts,
  presses,
  voicesRef,
  played,
}: StepProps & {
  speakers: readonly Character[];
  acts: BoardActs;
  /** What reads several lines at once. */
  presses: ReactNode;
  /** Where the voices are chosen. */
  voicesRef: Ref<HTMLElement>;
  played: PlayedBoard;
}) {
  const t = useWords();
  useHushAtEnd();
  const { state, show, production, shots, characters, writable } = data;
  const { reads = [], board = [] } = data.work ?? {};
  const narrated = narratedLines(shots, characters, state.generations).length;
  return (
    <div className="voicesInspector">
      <InspectorSection
        ref={voicesRef}
        title={t("episode:board.voicesTitle")}
        sentence={t("episode:board.voicesSentence")}
      >
        {speakers.length === 0 && narrated === 0 && (
          <p className="voicesInspector-note">{t("episode:board.noLines")}</p>
        )}
        {speakers.length > 0 && (
          <ul>
            {speakers.map((character) => (
              <VoiceRow
                key={character.id}
                data={data}
                character={character}
                edits={edits}
                acts={acts}
                item={reads.find(({ request }) => request.links?.characterId === character.id)}
              />
            ))}
          </ul>
        )}
        {narrated > 0 && writable && (
          <p className="voicesInspector-note">
            {burnsCaptions(show, production)
              ? t("episode:board.captionedLines", { count: narrated })
              : t("episode:board.unreadLines", { count: narrated })}
          </p>
        )}
        {presses}
      </InspectorSection>
      {reads.some(({ done }) => done) && (
        <InspectorSection title={t("episode:board.everyLine")}>
          <ul>
            {reads.map((item) => (
              <LineRow key={item.key} data={data} item={item} acts={acts} />
            ))}
          </ul>
          <p className="voicesInspector-note">
            {t("episode:board.lines", { count: reads.length })}
          </p>
        </InspectorSection>
      )}
      <PlayedBoardSection {...played} />
      <p className="voicesInspector-hint">
        {board.some(({ done }) => done)
          ? t("episode:board.pickHint")
          : t("episode:board.pickHintEmpty")}
      </p>
    </div>
  );
}

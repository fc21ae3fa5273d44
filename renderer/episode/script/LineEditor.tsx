/*
 * Lays out a shot's spoken line: a head with the speaker, where the voice comes from and how it is
 * delivered, and the words below. Where the episode is writable the speaker is a menu and the
 * texts take edits, which go out through the shot's edits. Otherwise the same layout shows plain
 * text and leaves out a blank delivery.
 */
import type { Ref } from "react";
import type { Character } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { EditableText } from "../../ui/EditableText.tsx";
import { speakerName } from "../rules/speakers.ts";
import { SpeakerMenu } from "./SpeakerMenu.tsx";
import type { ShotField } from "./shotEdits.ts";
import "./LineEditor.css";

/** What is said in a shot, by whom and how. */
export function LineEditor({
  shot,
  n,
  characters,
  writable,
  edits,
  ref,
}: ShotField & {
  characters: readonly Character[];
  /**
   * Points at the outer element, so it holds null while the shot has no line.
   */
  ref: Ref<HTMLDivElement>;
}) {
  const t = useWords();
  const { line } = shot;
  if (!line) return null;
  // Worked out once, because the head and the label of the text field must name the same speaker.
  const who = speakerName(t, shot, characters);
  return (
    <div ref={ref} className="lineEditor">
      <div className="lineEditor-head">
        {writable ? (
          <SpeakerMenu line={line} n={n} who={who} characters={characters} edits={edits} />
        ) : (
          <b>{who}</b>
        )}
        {line.offScreen && <span>{t("episode:script.offScreen")}</span>}
        {line.through && <span>{t(`episode:script.through.${line.through}`)}</span>}
        {(writable || line.delivery?.trim()) && (
          <em>
            (
            <EditableText
              {...edits.lineText("delivery")}
              className="lineEditor-delivery"
              label={t("episode:script.delivery", { n })}
              placeholder={t("episode:script.deliveryPlaceholder")}
              writable={writable}
              wrap
            />
            )
          </em>
        )}
      </div>
      <EditableText
        {...edits.lineText("text")}
        label={t("episode:script.lineText", { n, who })}
        placeholder={t("episode:script.linePlaceholder")}
        writable={writable}
        multiline
      />
    </div>
  );
}

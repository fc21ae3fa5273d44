import { memo, useRef } from "react";
import type { Character, ShowPlace } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";
import { useWords } from "../../app/words.ts";
import { EditableText } from "../../ui/EditableText.tsx";
import { focusablesIn, isFocusLost, keepFocus } from "../../ui/focus.ts";
import { MoreIcon } from "../../ui/icons.ts";
import { Press } from "../../ui/Press.tsx";
import { narratorIn, spokenBy } from "../rules/speakers.ts";
import { CameraChip } from "./CameraChip.tsx";
import { LineEditor } from "./LineEditor.tsx";
import { ShotSoundNote } from "./ShotSoundNote.tsx";
import type { ShotField } from "./shotEdits.ts";
import { WhereChip } from "./WhereChip.tsx";
import { WhoChip } from "./WhoChip.tsx";
import "./ShotWords.css";

/** What the script says of a shot. Only another text of its own draws it again. */
export const ShotWords = memo(function ShotWords({
  characters,
  places,
  hasSound,
  ...field
}: ShotField & {
  characters: readonly Character[];
  places: readonly ShowPlace[];
  /** Whether the script says what is heard. */
  hasSound: boolean;
}) {
  const t = useWords();
  const { shot, n, writable, edits } = field;
  const addsLine = useRef(false);
  function addLine(): void {
    addsLine.current = true;
    void edits.change((now) => {
      const seen = characters.find(({ id }) => now.characters.includes(id));
      const speaker = seen ?? narratorIn(characters);
      return { line: now.line ?? patched({ text: "" }, spokenBy(speaker?.id, now)) };
    });
  }
  /** The press went with what it did: the line is written next. */
  function writeNewLine(editor: HTMLElement | null): void {
    if (!editor || !addsLine.current) return;
    addsLine.current = false;
    if (isFocusLost()) focusablesIn(editor).at(-1)?.focus();
  }
  return (
    <div className="shotWords" ref={keepFocus} tabIndex={-1}>
      <EditableText
        {...edits.text("description")}
        label={t("episode:script.see", { n })}
        placeholder={t("episode:script.seePlaceholder")}
        writable={writable}
        multiline
      />
      <div className="shotWords-chips">
        <WhoChip {...field} characters={characters} />
        <WhereChip {...field} places={places} />
        <CameraChip {...field} />
        {writable && !shot.line && (
          <Press
            look="quiet"
            small
            className="shotChip"
            aria-label={t("episode:script.addLine", { n })}
            onClick={addLine}
          >
            <MoreIcon />
            {t("episode:script.addLineShort")}
          </Press>
        )}
      </div>
      {hasSound && <ShotSoundNote {...field} />}
      <LineEditor {...field} characters={characters} ref={writeNewLine} />
    </div>
  );
});

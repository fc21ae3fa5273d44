import { useWords } from "../../app/words.ts";
import { EditableText } from "../../ui/EditableText.tsx";
import { HeardIcon } from "../../ui/icons.ts";
import type { ShotField } from "./shotEdits.ts";
import "./ShotSoundNote.css";

export function ShotSoundNote({ shot, n, writable, edits }: ShotField) {
  const t = useWords();
  if (!writable && !shot.sound?.trim()) return null;
  return (
    <div className="shotSoundNote">
      <HeardIcon />
      <EditableText
        {...edits.text("sound")}
        className="shotSoundNote-text"
        label={t("episode:script.sound", { n })}
        placeholder={t("episode:script.soundPlaceholder")}
        writable={writable}
        multiline
      />
    </div>
  );
}

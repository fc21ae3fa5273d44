/*
 * Shows a shot's camera direction beside an icon, as text that can be edited in place where the
 * episode is writable.
 */
import { useWords } from "../../app/words.ts";
import { EditableText } from "../../ui/EditableText.tsx";
import { CameraIcon } from "../../ui/icons.ts";
import type { ShotField } from "./shotEdits.ts";
import "./ShotChip.css";
import "./CameraChip.css";

export function CameraChip({ shot, n, writable, edits }: ShotField) {
  const t = useWords();
  // A blank direction still gets its chip when writable, since the placeholder is where one is
  // typed in.
  if (!writable && !shot.camera.trim()) return null;
  return (
    <span className="shotChip">
      <CameraIcon />
      <EditableText
        {...edits.text("camera")}
        className={writable ? "cameraChip-text" : undefined}
        label={t("episode:script.camera", { n })}
        placeholder={t("episode:script.cameraPlaceholder")}
        writable={writable}
        wrap
      />
    </span>
  );
}

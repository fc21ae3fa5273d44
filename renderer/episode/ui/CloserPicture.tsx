/*
 * Draws one picture by its path as a plain image that can't be dragged, with a tall or a wide
 * class picked from its format.
 */
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import type { FormatId } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import "./CloserPicture.css";

/** A picture, large and whole. */
export const CloserPicture = ({
  path,
  label,
  format,
}: {
  path: string;
  label: string;
  format: FormatId;
}) => (
  <img
    className={`closerPicture closerPicture-${isUpright(format) ? "tall" : "wide"}`}
    src={projectMediaUrl(path)}
    alt={label}
    draggable={false}
  />
);

import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import type { FormatId } from "../../../shared/records.ts";
import { frameRatio } from "./frameRatio.ts";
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
    className={`closerPicture closerPicture-${frameRatio(format) < 1 ? "tall" : "wide"}`}
    src={projectMediaUrl(path)}
    alt={label}
    draggable={false}
  />
);

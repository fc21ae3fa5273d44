import type { ComponentProps } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { joinClasses } from "../../ui/classes.ts";
import { frameRatio } from "./frameRatio.ts";
import "./FrameBox.css";

/** A frame of the film, which clips what it holds. */
export const FrameBox = ({
  format,
  empty = false,
  className,
  style,
  ...attributes
}: ComponentProps<"div"> & {
  format: FormatId;
  /** Its picture is still to be made. */
  empty?: boolean;
}) => (
  <div
    {...attributes}
    className={joinClasses("frameBox", empty && "frameBox-empty", className)}
    style={{ aspectRatio: frameRatio(format), ...style }}
  />
);

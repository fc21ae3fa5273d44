import type { ComponentProps } from "react";
import "./Progress.css";

/** Of a job whose end is known, from 0 to 1. */
export const Progress = (attributes: ComponentProps<"progress">) => (
  <progress {...attributes} className="progress" />
);

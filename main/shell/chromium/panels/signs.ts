/*
 * Turns a sign's name into an inline SVG. The table of path strings is the single source: its keys
 * form the type of the names, so a name without an outline does not compile.
 */
import { html } from "../../html.ts";

/** The panels' pictograms: outlines on a square of 24, in the colour of the text around them. */
const OUTLINES = {
  info: "M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18ZM12 11v5M12 8h.01",
  question:
    "M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18ZM9.6 9.5a2.5 2.5 0 0 1 4.9.6c0 1.7-2.5 2.2-2.5 3.7M12 16.6h.01",
  warning:
    "M10.7 4.3 2.9 17.8a1.5 1.5 0 0 0 1.3 2.2h15.6a1.5 1.5 0 0 0 1.3-2.2L13.3 4.3a1.5 1.5 0 0 0-2.6 0ZM12 9.5v4M12 16.6h.01",
  error: "M8.3 3h7.4L21 8.3v7.4L15.7 21H8.3L3 15.7V8.3L8.3 3ZM12 8v5M12 16h.01",
  folder: "M3 7a2 2 0 0 1 2-2h4l2 2.5h8a2 2 0 0 1 2 2V17a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V7Z",
  file: "M14 3H7a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V8l-5-5ZM14 3v5h5",
  home: "m4 11 8-7 8 7v8a1.5 1.5 0 0 1-1.5 1.5h-13A1.5 1.5 0 0 1 4 19v-8ZM10 20v-6h4v6",
  drive:
    "M4 14h16M6.2 5.5 3.5 14v3.5A1.5 1.5 0 0 0 5 19h14a1.5 1.5 0 0 0 1.5-1.5V14l-2.7-8.5A1.5 1.5 0 0 0 16.4 4.5H7.6a1.5 1.5 0 0 0-1.4 1ZM7.5 16.5h.01",
  up: "M12 19V6M6 11.5 12 5.5l6 6",
  next: "m9.5 6 6 6-6 6",
  newFolder: "M12 19H5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h4l2 2.5h8a2 2 0 0 1 2 2V12M18 15v6M15 18h6",
  menu: "M4 7h16M4 12h16M4 17h16",
} as const;

/**
 * Follows the table's keys, so a new entry there is at once a valid name.
 */
export type Sign = keyof typeof OUTLINES;

/**
 * Hidden from assistive technology, so a button that shows only a sign needs a label of its own.
 */
export const sign = (name: Sign) =>
  html`<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${OUTLINES[name]}"/></svg>`;

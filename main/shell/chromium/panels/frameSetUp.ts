/** What every panel's frame starts with. A frame without an origin can fetch nothing, so it is all sent. */
import bricolage from "@fontsource-variable/bricolage-grotesque/files/bricolage-grotesque-latin-wght-normal.woff2?inline";
import instrument from "@fontsource-variable/instrument-sans/files/instrument-sans-latin-wght-normal.woff2?inline";
import { CANVAS } from "../../../../shared/canvas.ts";
import menu from "../menu/menu.css?inline";
import files from "./filePanel.css?inline";
import type { FrameSetUp } from "./frameProgram.ts";
import panels from "./panels.css?inline";

const base64 = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(",") + 1);

export const FRAME_SET_UP: Omit<FrameSetUp, "alone"> = {
  css: `:root { --canvas: ${CANVAS} } ${panels}${files}${menu}`,
  fonts: [
    { family: "Bricolage Grotesque Variable", base64: base64(bricolage) },
    { family: "Instrument Sans Variable", base64: base64(instrument) },
  ],
};

import type { FormatId } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";

/** Width over height. */
export const frameRatio = (format: FormatId): number =>
  FORMATS[format].ratio === "9:16" ? 9 / 16 : 16 / 9;

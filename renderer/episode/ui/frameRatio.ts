import type { FormatId } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";

/** Width over height. */
export const frameRatio = (format: FormatId): number => (isUpright(format) ? 9 / 16 : 16 / 9);

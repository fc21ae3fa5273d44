/**
 * The types of Chromium's debugging protocol. The package keeps them out of its exports, so the
 * file is named by its path; nothing of it is left at run time.
 */
export type { Protocol } from "../../../node_modules/playwright-core/types/protocol.d.ts";

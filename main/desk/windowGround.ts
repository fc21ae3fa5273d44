import { CANVAS } from "../../shared/canvas.ts";
import type { WindowGround } from "../shell/types.ts";

/** What there is of the desk's window before its page. */
export const WINDOW_GROUND: WindowGround = { width: 1520, height: 960, background: CANVAS };

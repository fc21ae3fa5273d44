import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";

setFlagsFromString("--expose_gc");

/** Tidies memory up now, as a desk does again and again within one answer. */
export const collectGarbage: () => void = runInNewContext("gc");

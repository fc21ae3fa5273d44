/*
 * Gathers the French texts, one module per area, into a single object, and passes the film texts
 * through beside it.
 */
import { common } from "./fr/common.ts";
import { connections } from "./fr/connections.ts";
import { creator } from "./fr/creator.ts";
import { episode } from "./fr/episode.ts";
import { show } from "./fr/show.ts";

/**
 * Each key here is the first step of a text’s path, so renaming one moves all the texts under it.
 * The film texts stay outside this object and are exported on their own, so a reader of fr does
 * not find them as one more area.
 */
export const fr = { common, connections, creator, show, episode };

export { film } from "./fr/film.ts";

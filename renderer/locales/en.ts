/*
 * Gathers the English texts by namespace, the part before the colon in `common:phase.paused`;
 * `film` is exported apart.
 */
import { common } from "./en/common.ts";
import { connections } from "./en/connections.ts";
import { creator } from "./en/creator.ts";
import { episode } from "./en/episode.ts";
import { show } from "./en/show.ts";

export const en = { common, connections, creator, show, episode };

export { film } from "./en/film.ts";

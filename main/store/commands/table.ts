import type { IntentType, ShowIntent } from "../../../shared/intents.ts";
import { restoreShowRecords } from "./changed.ts";
import type { Command, Commands } from "./command.ts";
import { CREW_EDITS } from "./crews.ts";
import { LANDINGS } from "./landings.ts";
import { PICKS } from "./picks.ts";
import { SCENE_EDITS } from "./scenes.ts";
import { SHOT_EDITS } from "./shots.ts";
import { EPISODE_EDITS, SHOW_EDITS } from "./show.ts";

/** The one command of each change. */
const COMMANDS: Commands<IntentType> = {
  ...SHOW_EDITS,
  ...CREW_EDITS,
  ...SHOT_EDITS,
  ...SCENE_EDITS,
  ...PICKS,
  ...EPISODE_EDITS,
  ...LANDINGS,
  restoreShowRecords,
};

/** The table gives each intent the command of its own type, which the compiler cannot follow through the union. */
export const commandFor = <T extends ShowIntent>(intent: T): Command<T> =>
  COMMANDS[intent.type] as Command<T>;

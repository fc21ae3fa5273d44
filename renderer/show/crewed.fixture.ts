import { newShowCrew } from "../../shared/crews/copies.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Crew } from "../../shared/records.ts";
import { show } from "../takes/lastBoatHome/design.fixture.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";

/** "Last Boat Home" with a crew, two episodes into its season. */

export const studio = newShowCrew("vertical");

export const withCrew = (crew: Crew): ProjectView => ({
  ...lastBoatHome,
  productions: lastBoatHome.productions.slice(0, 2),
  file: { ...lastBoatHome.file, show: { ...show, crew } },
});

/** The creator changed the model that a newer release may change too. */
export const changed = withCrew({
  ...studio,
  models: { ...studio.models, wides: "openrouter:bytedance/seedance-2.5" },
});

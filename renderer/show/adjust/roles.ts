import { isGone } from "../../../shared/catalog/gone.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { CrewRole, ShowModels } from "../../../shared/records.ts";
import type { Translate } from "../../app/words.ts";
import type { TypicalCosts } from "../../takes/typical.ts";

/** The roles of a crew as the adjust dialog lists them. */

export const roleLabel = (t: Translate, role: CrewRole): string =>
  t(`show:crewAdjust.roles.${role}`);

/** The roles that another one's model takes where they have none. */
const INHERITS = { references: "image", lines: "video", wides: "video" } as const;
type OptionalRole = keyof typeof INHERITS;

export const isOptional = (role: CrewRole): role is OptionalRole => role in INHERITS;

export const sameWords = (t: Translate, role: OptionalRole): string =>
  t(`show:crewAdjust.roles.same.${INHERITS[role]}`);

/** The kind of models that the role takes, by which the catalog and the show's own choices go. */
export const kindOfRole = (role: CrewRole): "text" | "image" | "video" =>
  isOptional(role) ? INHERITS[role] : role;

/** The show's own choice of a model that stands in for the role's. */
export const overrideOfRole = (role: CrewRole, kept: ShowModels): string | undefined =>
  kept[kindOfRole(role)];

/** Whether the model is not offered now. One that only no longer fits the role is. */
export const isGoneFromRole = (
  catalog: Catalog | undefined,
  role: CrewRole,
  key: string,
): boolean => catalog !== undefined && isGone(catalog[kindOfRole(role)], key);

export interface RoleCost {
  /** Null without a readable price. */
  usd: number | null;
  /** Drawn once for the whole show, and not again for each episode. */
  once?: true;
}

/** Writing is priced on its own press. */
export function roleCost(costs: TypicalCosts | null, role: CrewRole): RoleCost | null {
  if (!costs || role === "text") return null;
  return role === "references" ? { usd: costs.prep, once: true } : { usd: costs[role] };
}

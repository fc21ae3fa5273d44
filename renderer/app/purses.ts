import { modelRef } from "../../shared/catalog/names.ts";
import { providerName } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import { crewModels } from "../../shared/crews/reading.ts";
import { effectiveRoutes } from "../../shared/crews/roles.ts";
import { round } from "../../shared/money.ts";
import type { ProviderId, Show, Take } from "../../shared/records.ts";
import { heldOn } from "../../shared/takes/held.ts";
import { PREPAID, type Purse, purseOf } from "../../shared/takes/purse.ts";

/** What the prepaid accounts that a show is made with have left. */

export interface PurseRow {
  id: ProviderId;
  name: string;
  connected: boolean;
  purse: Purse | null;
  /** What its takes left of it since it was read. */
  left: number | null;
}

/** Those that a show names: where it names none, OpenRouter makes it. */
export const showModelKeys = (show: Pick<Show, "crew" | "models">): string[] =>
  [
    ...Object.values(effectiveRoutes(crewModels(show), show.models)),
    show.models?.voice,
    show.models?.music,
  ].filter((key) => key !== undefined);

export function providerPurseRows(
  show: Pick<Show, "crew" | "models"> | undefined,
  providers: readonly ProviderInfo[],
  takes: readonly Take[],
  /** Of whatever else is made there. */
  modelKeys: readonly string[] = [],
): PurseRow[] {
  const keys = [...modelKeys, ...(show ? showModelKeys(show) : [])];
  const used = new Set(keys.map((key) => modelRef(key).provider));
  return PREPAID.filter((id) => id === "openrouter" || used.has(id)).map((id) => {
    const info = providers.find((provider) => provider.id === id);
    const purse = info ? purseOf(info) : null;
    return {
      id,
      name: info?.name ?? providerName(id),
      connected: info?.connected ?? false,
      purse,
      left: purse && Math.max(0, round(purse.usd - heldOn(id, takes, purse.readAt))),
    };
  });
}

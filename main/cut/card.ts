import type { Language } from "../../shared/bridge.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { Draft, Production, Show, Take } from "../../shared/records.ts";
import type { CreditsCard } from "../../shared/renderSpec.ts";
import { tm } from "../strings/lookup.ts";
import { creditName, filmMakers } from "./credits.ts";

/** The words that leave with an episode, in its own language whatever the desk's is. */

const languageOf = ({ language }: Pick<Show, "language">): Language =>
  language === "fr" ? "fr" : "en";

/** Says that models made it. */
export const madeWith = (show: Pick<Show, "language">): string =>
  tm("card.madeWith", { lng: languageOf(show) });

export interface Filmed {
  show: Show;
  production: Production;
  generations: readonly Take[];
  /** Every draft of the folder, landed ones too: they tell who wrote. */
  drafts: readonly Draft[];
  catalog: Catalog;
}

/** The card on which a film closes: its title, and the models that made it. */
export function filmCard(
  { show, production, generations, drafts, catalog }: Filmed,
  durationSec: number,
): CreditsCard {
  const lng = languageOf(show);

  function listed(keys: readonly string[]): string {
    // One model may have been asked through two providers.
    const names = [...new Set(keys.map((key) => creditName(key, catalog, generations)))];
    const last = names.pop() ?? "";
    return names.length === 0 ? last : tm("card.and", { lng, first: names.join(", "), last });
  }

  const {
    written = [],
    drawn,
    filmed,
    voiced,
    music = [],
  } = filmMakers(show, production, generations, drafts);
  const credits = [
    ["card.written", written],
    ["card.drawn", drawn],
    ["card.filmed", filmed],
    ["card.voiced", voiced],
    ["card.music", music],
  ] as const;
  const lines = credits
    .filter(([, keys]) => keys.length > 0)
    .map(([line, keys]) => tm(line, { lng, names: listed(keys) }));
  return {
    title: show.title.trim() || tm("show.untitled", { lng }),
    ...(lines.length > 0 && { heading: madeWith(show) }),
    lines,
    durationSec,
  };
}

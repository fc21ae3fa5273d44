import { FORMAT_CREWS } from "../../shared/crews/crews.ts";
import { resolutionOf } from "../../shared/crews/newOwn.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
import type { ClipResolution, FormatId, ShowModels } from "../../shared/records.ts";
import { useStore } from "../app/store.tsx";
import { isWordKey, type Translate, useWords } from "../app/words.ts";
import { type CrewPrice, useCrewPrices } from "../takes/crewPrices.ts";
import { Choice } from "../ui/Choice.tsx";
import { crewDisplayName } from "../ui/crews.ts";
import { formatUsd } from "../ui/money.ts";
import { WithAmount } from "../ui/WithAmount.tsx";
import { CHOICE_CARDS, ChoiceCard } from "./ChoiceCard.tsx";
import { ownCrewBlurb, ownCrewTitles } from "./rules/crewWords.ts";
import "./CrewPicker.css";

interface CrewPickerProps {
  format: FormatId;
  /** The id of one of Mivo's crews, or of the creator's own. */
  value: string;
  onChange(id: string): void;
  labelledBy: string;
  /** Prices are for an episode, or a film, of this length. */
  targetSec: number;
  /** In episodes; a film has none. */
  season: number;
  /** The show's. Without one, each crew is priced at its own. */
  resolution?: ClipResolution;
  /** The show's own choices, which make its episodes whatever its crew. */
  models?: ShowModels | undefined;
  /** The creator's own crews of the format. */
  own: readonly OwnCrewFile[];
}

/** The crews of a format, each with what an episode costs that it makes. */
export function CrewPicker({
  format,
  value,
  onChange,
  labelledBy,
  targetSec,
  season,
  resolution,
  models,
  own,
}: CrewPickerProps) {
  const t = useWords();
  const catalog = useStore().catalog ?? undefined;
  const prices = useCrewPrices({ catalog, format, targetSec, resolution, models }, own);
  const titles = ownCrewTitles(own);
  const crews = [
    ...FORMAT_CREWS[format].map((crew) => ({
      id: crew.id,
      name: crewDisplayName(t, crew, format),
      // One that is cheap at its own resolution may not be so at the show's.
      aside:
        resolution && resolution !== resolutionOf(crew) && t("show:new.crewAt", { resolution }),
      blurb: releasedBlurb(t, crew.id),
      price: prices.get(crew.id),
    })),
    ...own.map((file) => ({
      id: file.crew.id,
      name: titles.get(file.crew.id) ?? file.crew.id,
      aside: t("show:new.crewTagYours"),
      blurb: ownCrewBlurb(t, file, resolution),
      price: prices.get(file.crew.id),
    })),
  ];
  return (
    <Choice
      look="cards"
      className={CHOICE_CARDS}
      labelledBy={labelledBy}
      value={value}
      onChange={onChange}
      options={crews.map(({ id, price, ...card }) => ({
        value: id,
        words: (
          <ChoiceCard {...card}>
            {(price || !catalog) && (
              <PriceLine price={price} season={format === "film" ? undefined : season} />
            )}
          </ChoiceCard>
        ),
      }))}
    />
  );
}

function releasedBlurb(t: Translate, id: string): string {
  const key = `show:crew.${id}.blurb` as const;
  return isWordKey(key) ? t(key) : "";
}

/** For an episode and its season; for a film without one. It keeps its place while prices are read. */
function PriceLine({
  price,
  season,
}: {
  price: CrewPrice | undefined;
  season: number | undefined;
}) {
  const t = useWords();
  const { withRetakesUsd = 0, castUsd = 0 } = price ?? {};
  const one = formatUsd(withRetakesUsd, 0);
  const all = formatUsd(castUsd + (season ?? 0) * withRetakesUsd, 0);
  const words =
    season === undefined
      ? t("show:new.crewPriceFilm", { amount: one })
      : t("show:new.crewPriceSeason", { episode: one, season: all, count: season });
  return (
    <span className="crewPicker-price" style={{ visibility: price ? "visible" : "hidden" }}>
      <span>
        {words.split(" · ").map((part, place) => (
          <span key={part}>
            <WithAmount text={part} amount={place === 0 ? one : all} />
          </span>
        ))}
      </span>
    </span>
  );
}

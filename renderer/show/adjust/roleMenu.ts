/*
 * Arranges the models that a role may take for its menu, and words the price and limits of each.
 * `roleMenu` puts the crew's pick first, then the models with findings, then the rest, and sets
 * twins, which share a `mediaTwinKey`, beside each other. `searched` gives one flat list instead,
 * in the same sort order as the rest. Nothing here keeps state: the groups hold the very objects
 * that were passed in.
 */
import { mediaTwinKey } from "../../../shared/catalog/entries.ts";
import { providerName } from "../../../shared/catalog/providers.ts";
import type { RoleModel, RoleShow } from "../../../shared/crews/roles.ts";
import type { CrewRole, FormatId } from "../../../shared/records.ts";
import { currentLanguage, type Translate } from "../../app/words.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { formatNumber, formatUsd } from "../../ui/money.ts";
import { findingsOf } from "../rules/findings.ts";

/** The models that a role may take, in the groups and the order in which its menu lists them. */

function sorted(models: readonly RoleModel[], all: readonly RoleModel[]): RoleModel[] {
  // The getter gives a function bound to its collator, so it can be taken out and called alone.
  const { compare } = new Intl.Collator(currentLanguage());
  const listed = new Map(all.map((model) => [model.key, model]));
  // A model is sorted under the names of its twin, which is looked up in the full list because a
  // filter may have dropped it from `models`. Without a listed twin it goes by its own names.
  const named = (model: RoleModel) => listed.get(mediaTwinKey(model.key)) ?? model;
  return models.toSorted((a, b) => {
    const [one, other] = [named(a), named(b)];
    // Twins tie on vendor and label, so the last step decides: openrouter counts 0, any other
    // provider 1, and the lower one comes first.
    return (
      compare(one.vendor, other.vendor) ||
      compare(one.label, other.label) ||
      Number(a.provider !== "openrouter") - Number(b.provider !== "openrouter")
    );
  });
}

export interface RoleMenu {
  /** The one that the crew's release takes, and the same model elsewhere. */
  pick: RoleModel[];
  /**
   * In the order of the findings, each with its twins after it.
   */
  tested: RoleModel[];
  /**
   * What neither group above holds, sorted by name.
   */
  others: RoleModel[];
}

export function roleMenu(
  models: readonly RoleModel[],
  format: FormatId,
  role: CrewRole,
  pick: string | null,
): RoleMenu {
  const findings = findingsOf(format, role);
  // A twin with a finding of its own is left out here, since it gets its own place among the
  // tested ones.
  const withTwins = (model: RoleModel): RoleModel[] => [
    model,
    ...sorted(
      models.filter(
        ({ key }) =>
          key !== model.key && !findings.has(key) && mediaTwinKey(key) === mediaTwinKey(model.key),
      ),
      models,
    ),
  ];
  const picked = models.filter(({ key }) => key === pick).flatMap(withTwins);
  // The findings set the order. A key that is not among the role's models adds nothing, and the
  // pick is skipped because it already stands on top.
  const tested = [...findings.keys()]
    .flatMap((key) => models.filter((model) => model.key === key && key !== pick))
    .flatMap(withTwins);
  // Compares by object, which works because both groups were filtered from the same `models`.
  const above = new Set([...picked, ...tested]);
  return {
    pick: picked,
    tested,
    others: sorted(
      models.filter((model) => !above.has(model)),
      models,
    ),
  };
}

export function searched(models: readonly RoleModel[], text: string): RoleModel[] {
  // Blank text becomes "", which every string includes, so the whole list comes back.
  const wanted = text.trim().toLowerCase();
  const isFound = ({ vendor, label, provider }: RoleModel): boolean =>
    [vendor, label, providerName(provider)].join(" ").toLowerCase().includes(wanted);
  return sorted(models.filter(isFound), models);
}

/** A typical clip is this long, and priced as a whole. */
const CLIP_SEC = 5;

/** What a model costs by itself, and where it falls short. */
export function modelOptionFacts(
  t: Translate,
  { unitUsd, limits, floorSec = CLIP_SEC, largest }: RoleModel,
  role: CrewRole,
  { resolution }: RoleShow,
): string {
  // A picture's price is told as it is, while a clip's is divided by its length: 1 USD over 5 s
  // gives 0.20 a second. Without a price that part stays empty.
  const isPicture = role === "image" || role === "references";
  const price =
    unitUsd === undefined
      ? ""
      : isPicture
        ? t("show:crewAdjust.menu.perPicture", { amount: formatUsd(unitUsd) })
        : t("show:crewAdjust.menu.perSecond", { amount: formatUsd(unitUsd / CLIP_SEC) });
  // Each limit is offered both values, whether or not its words use them. The size falls back on
  // the show's resolution, and the seconds on the typical clip.
  const words = limits.map((limit) =>
    t(`show:crewAdjust.menu.limits.${limit}`, {
      size: largest ?? resolution,
      s: formatNumber(floorSec),
    }),
  );
  return joinWithDots([price, ...words]);
}

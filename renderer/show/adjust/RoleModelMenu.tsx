/*
 * Lists the models that a role can take, grouped or searched, with prices that arrive bit by bit.
 * The role, the show and the sound setting decide the models; roleMenu sorts them into the
 * release's pick, tested ones and others. Only the models on display go to usePrices, so folded or
 * filtered ones cost no work until they appear. A choice is reported by its key, or as null for
 * the entry without a model of its own.
 */
import { type RefObject, useEffect, useMemo, useState } from "react";
import { makerName } from "../../../shared/catalog/names.ts";
import { providerName } from "../../../shared/catalog/providers.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { type RoleModel, roleModels } from "../../../shared/crews/roles.ts";
import type { CrewRole, FormatId } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { marked } from "../../app/marks.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { Field } from "../../ui/Field.tsx";
import { OpensIcon } from "../../ui/icons.ts";
import { keyOf } from "../../ui/keys.ts";
import { Menu } from "../../ui/Menu.tsx";
import { MenuHeading } from "../../ui/MenuHeading.tsx";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { formatUsd } from "../../ui/money.ts";
import { findingsOf } from "../rules/findings.ts";
import { modelOptionFacts, roleMenu, searched } from "./roleMenu.ts";
import { isOptional, type RoleCost, roleLabel, sameWords } from "./roles.ts";
import type { AdjustContext } from "./target.ts";
import "./RoleModelMenu.css";

/** The models that a role may take in this show, each with what it makes of an episode's price. */
export function RoleModelMenu({
  anchor,
  role,
  format,
  show,
  sound,
  catalog,
  current,
  pick,
  crewName,
  price,
  onClose,
  onChoose,
}: {
  anchor: RefObject<HTMLElement | null>;
  role: CrewRole;
  format: FormatId;
  show: AdjustContext;
  sound: boolean;
  catalog: Catalog | undefined;
  /**
   * Null is a choice too: the role has no model of its own. Only optional roles list an entry for
   * it.
   */
  current: string | null;
  /** The release's. */
  pick: string | null;
  crewName: string;
  price(model: string): RoleCost | null;
  onClose(): void;
  onChoose(model: string | null): void;
}) {
  const t = useWords();
  const [search, setSearch] = useState("");
  const models = useMemo(
    () => roleModels(catalog, role, show, sound),
    [catalog, role, show, sound],
  );
  const groups = roleMenu(models, format, role, pick);
  // Starts unfolded if the current model is among the others, so the checked item is in view.
  // Later only the creator folds or unfolds it.
  const [showsOthers, setShowsOthers] = useState(groups.others.some(({ key }) => key === current));
  // Spaces alone are no search and leave the groups standing.
  const isSearching = search.trim() !== "";
  const found = isSearching ? searched(models, search) : [];
  // Has to match what is drawn below: a model missing here would be listed without ever getting
  // its price.
  const shown = isSearching
    ? found
    : [...groups.pick, ...groups.tested, ...(showsOthers ? groups.others : [])];
  // A writer's models get no price, and without a catalog there is nothing to work one out from.
  const prices = usePrices(role === "text" || !catalog ? [] : shown, price);

  const findings = findingsOf(format, role);
  const items = (listed: readonly RoleModel[]) =>
    listed.map((model) => {
      const finding = findings.get(model.key);
      return (
        <ModelItem
          key={model.key}
          model={model}
          checked={model.key === current}
          finding={finding && t(`show:crewAdjust.tested.${finding}`)}
          facts={modelOptionFacts(t, model, role, show)}
          price={prices.get(model.key)}
          onSelect={() => onChoose(model.key)}
        />
      );
    });
  // Placed by whether the release picks a model. Without a pick this entry is the release's own
  // choice and comes first; otherwise it follows the pick.
  const same = isOptional(role) && (
    <MenuItem checked={current === null} onSelect={() => onChoose(null)}>
      {sameWords(t, role)}
    </MenuItem>
  );
  const aside =
    role === "references" ? t("show:crewAdjust.menu.once") : t("show:crewAdjust.menu.episode");
  return (
    <Menu
      anchor={anchor}
      layer="dialog"
      prefer="roomier"
      fill
      steady={isSearching}
      className="roleModelMenu"
      label={roleLabel(t, role)}
      onClose={onClose}
    >
      <Field
        {...marked("autofocus")}
        placeholder={t("show:crewAdjust.menu.search", { count: models.length })}
        aria-label={t("show:crewAdjust.menu.searchLabel")}
        value={search}
        onChange={(event) => setSearch(event.currentTarget.value)}
        onKeyDown={(event) => {
          // Letters search here, and choose no item.
          const key = keyOf(event);
          // ArrowDown has to reach the menu to move into the items, Escape to close it, and the
          // Tab keys to leave the field. Any other key stops here, Enter included.
          if (!["ArrowDown", "Escape", "Tab", "Shift+Tab"].includes(key)) event.stopPropagation();
        }}
      />
      <div>
        {isSearching ? (
          <>
            {items(found)}
            {found.length === 0 && <p>{t("show:crewAdjust.menu.none")}</p>}
          </>
        ) : (
          <>
            <MenuHeading
              words={t("show:crewAdjust.menu.mivo", { name: crewName })}
              aside={role !== "text" && aside}
            />
            {!pick && same}
            {items(groups.pick)}
            {pick && same}
            {groups.tested.length > 0 && <MenuHeading words={t("show:crewAdjust.menu.tested")} />}
            {items(groups.tested)}
            {groups.others.length > 0 && (
              <MenuItem
                className="roleModelMenu-others"
                icon={<OpensIcon />}
                aria-expanded={showsOthers}
                onSelect={() => setShowsOthers(!showsOthers)}
              >
                {t("show:crewAdjust.menu.others", { count: groups.others.length })}
              </MenuItem>
            )}
            {showsOthers && items(groups.others)}
            {showsOthers && <p>{t("show:crewAdjust.menu.untested")}</p>}
          </>
        )}
      </div>
      <footer>
        {t(`show:crewAdjust.menu.foot.${role === "wides" ? "video" : role}`, {
          ratio: FORMATS[format].ratio,
        })}
      </footer>
    </Menu>
  );
}

function ModelItem({
  model,
  checked,
  finding,
  facts,
  price,
  onSelect,
}: {
  model: RoleModel;
  checked: boolean;
  finding: string | undefined;
  facts: string;
  /** Nothing while it is worked out, nor for a writer. */
  price: RoleCost | null | undefined;
  onSelect(): void;
}) {
  const { providers } = useStore();
  const t = useWords();
  const { label, provider } = model;
  const account = providers.find(({ id }) => id === provider);
  // OpenRouter counts as reached without a look at its account. Any other provider needs an
  // account that is connected and has no error; one that isn't in the list counts as not reached.
  // The item can be chosen all the same and only adds a line about connecting.
  const isReached = provider === "openrouter" || (account?.connected && !account.error);
  return (
    <MenuItem
      checked={checked}
      right={
        <>
          {price && <PriceWords {...price} />}
          {facts && <small>{facts}</small>}
        </>
      }
      onSelect={onSelect}
    >
      {makerName(label, model)}
      {finding && <small>{finding}</small>}
      {!isReached && (
        <small>{t("show:crewAdjust.menu.connect", { name: providerName(provider) })}</small>
      )}
    </MenuItem>
  );
}

function PriceWords({ usd, once }: RoleCost) {
  const t = useWords();
  // Worked out, but without a price. That differs from a price still missing, for which ModelItem
  // draws nothing.
  if (usd === null) return "—";
  const amount = `≈ ${formatUsd(usd)}`;
  return once ? t("show:crewAdjust.roles.costOnce", { amount }) : amount;
}

/** How long prices are worked out before the window may draw again. */
const SLICE_MS = 8;

/** A price takes a whole episode to work out: so they follow the names, and each is asked for once. */
function usePrices(
  models: readonly RoleModel[],
  price: (model: string) => RoleCost | null,
): ReadonlyMap<string, RoleCost | null> {
  // Prices stay by key as long as the menu is open, so a model that a search hides and shows again
  // has its price at once.
  const [prices, setPrices] = useState<ReadonlyMap<string, RoleCost | null>>(new Map());
  // Has no dependency list and so runs after every render. Each slice ends in setPrices, whose
  // render starts the next slice, until nothing is missing and the effect returns early.
  useEffect(() => {
    // Asks whether the key is there and not for its value: a price of null is an answer, and
    // asking for it again would never end.
    const missing = models.filter(({ key }) => !prices.has(key));
    if (missing.length === 0) return;
    let next: ReturnType<typeof setTimeout>;
    const work = () => {
      const until = performance.now() + SLICE_MS;
      // A copy, because React skips the render when it is given the same map again.
      const more = new Map(prices);
      for (const { key } of missing) {
        more.set(key, price(key));
        // Checked after a price and not before, so each slice gets at least one done, however
        // slow. At 3 ms a price, the third ends at 9 ms, past the 8, and the rest waits for the
        // next slice.
        if (performance.now() > until) break;
      }
      setPrices(more);
    };
    // After the next frame, which shows the names.
    const frame = requestAnimationFrame(() => {
      next = setTimeout(work);
    });
    // Runs before the next effect and when the menu closes, so no slice goes on with an outdated
    // list. If the frame hasn't come yet, next is still unset, and clearTimeout ignores that.
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(next);
    };
  });
  return prices;
}

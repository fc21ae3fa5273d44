/*
 * Draws one role of a crew as a row with its label, its cost and a button that names the model in
 * use. The button opens a menu whose choice goes up through `onChange`; the row itself stores only
 * whether the menu is open, so a new model shows once the parent passes a changed `adjustment`.
 * When there is a `release`, a second button that hands back the release's model goes into the
 * mark, which appears only while `yours` is set.
 */
import { useRef, useState } from "react";
import { modelWords } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { CrewAdjustment } from "../../../shared/intents.ts";
import type { Crew, CrewRole, FormatId } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { OpensIcon } from "../../ui/icons.ts";
import { formatUsd } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import { AdjustRow } from "./AdjustRow.tsx";
import { RoleModelMenu } from "./RoleModelMenu.tsx";
import { isGoneFromRole, isOptional, type RoleCost, roleLabel, sameWords } from "./roles.ts";
import type { AdjustContext } from "./target.ts";
import { YoursMark } from "./YoursMark.tsx";
import "./RoleRow.css";

export function RoleRow({
  role,
  format,
  show,
  adjustment: { models, sound },
  release,
  catalog,
  cost,
  yours,
  hidden,
  crewName,
  onChange,
  price,
}: {
  role: CrewRole;
  format: FormatId;
  show: AdjustContext;
  adjustment: CrewAdjustment;
  release: Crew | undefined;
  catalog: Catalog | undefined;
  cost: RoleCost | null;
  yours: boolean;
  hidden: string | undefined;
  crewName: string;
  onChange(model: string | null): void;
  /** What the role costs with another model. */
  price(model: string): RoleCost | null;
}) {
  const t = useWords();
  const press = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  const model = models[role];
  // Null stands for two cases: there is no release, or the release leaves this role without a
  // model. That is why the way back below tests `release` and not `pick`: putting a role back to
  // null is a valid step.
  const pick = release?.models[role] ?? null;
  const worded = (key: string | null): string =>
    key === null && isOptional(role) ? sameWords(t, role) : modelWords(key ?? "", catalog);
  // Null is ruled out first: a role without a model of its own has nothing that could be gone.
  const isGone = model !== null && isGoneFromRole(catalog, role, model);

  const back = release && (
    <Press look="quiet" small onClick={() => onChange(pick)}>
      {pick
        ? t("show:crewAdjust.roles.mivo", { model: worded(pick) })
        : t("show:crewAdjust.roles.mivoSame", { same: worded(pick) })}
    </Press>
  );
  return (
    <AdjustRow
      label={roleLabel(t, role)}
      hint={t(`show:crewAdjust.roles.${role}Hint`)}
      mark={yours && <YoursMark back={back} />}
      right={<CostWords role={role} cost={cost} />}
    >
      <Press
        ref={press}
        look="quiet"
        className={joinClasses("roleRow-model", model === null && "roleRow-same")}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {worded(model)}
        {isGone && <em>{t("show:crewAdjust.roles.unavailable")}</em>}
        <OpensIcon />
      </Press>
      {hidden && (
        <p>{t("show:crewAdjust.roles.hiddenBy", { model: modelWords(hidden, catalog) })}</p>
      )}
      {isOpen && (
        <RoleModelMenu
          anchor={press}
          role={role}
          format={format}
          show={show}
          sound={sound}
          catalog={catalog}
          current={model}
          pick={pick}
          crewName={crewName}
          price={price}
          onClose={() => setOpen(false)}
          onChoose={(key) => {
            setOpen(false);
            onChange(key);
          }}
        />
      )}
    </AdjustRow>
  );
}

/**
 * The order of the tests matters. The text role gets fixed words whatever its cost is, a missing
 * cost leaves the place empty, and a cost whose `usd` is null reads as unavailable; only after
 * that is there a number to format.
 */
function CostWords({ role, cost }: { role: CrewRole; cost: RoleCost | null }) {
  const t = useWords();
  if (role === "text") return t("show:crewAdjust.roles.textCost");
  if (!cost) return null;
  if (cost.usd === null) return t("show:crewAdjust.roles.unavailable");
  const amount = formatUsd(cost.usd);
  // Without `once`, the text and the amount are the same string.
  const text = cost.once ? t("show:crewAdjust.roles.costOnce", { amount }) : amount;
  return <WithAmount text={text} amount={amount} />;
}

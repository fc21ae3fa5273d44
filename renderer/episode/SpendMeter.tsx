import { Fragment, useEffect, useRef } from "react";
import { withinCeiling } from "../../shared/takes/ceiling.ts";
import { type PurseRow, providerPurseRows } from "../app/purses.ts";
import { useProject, useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { joinClasses } from "../ui/classes.ts";
import { DOT_SEPARATOR } from "../ui/dots.ts";
import { isFocusLost } from "../ui/focus.ts";
import { formatPriceUsd, formatUsd, formatUsdWhole } from "../ui/money.ts";
import { Press } from "../ui/Press.tsx";
import { WithAmount } from "../ui/WithAmount.tsx";
import { lostInSumText } from "../ui/wording/takes.ts";
import { CeilingField } from "./CeilingField.tsx";
import type { EpisodeData } from "./state/data.ts";
import "./SpendMeter.css";

/** What an episode has cost, its ceiling, and what the accounts that it is made with have left. */
export function SpendMeter({
  data: { show, production, writable },
  spent,
  modelKeys,
  isEditing,
  onEdit,
  onCeiling,
}: {
  data: EpisodeData;
  spent: number;
  modelKeys: readonly string[];
  isEditing: boolean;
  onEdit(isEditing: boolean): void;
  /** Until the change is made, or refused. */
  onCeiling(ceiling: number | null): Promise<void>;
}) {
  const t = useWords();
  const { providers, info } = useStore();
  const { generations, spend } = useProject();
  const lost = spend.lost?.filter((run) => run.production === production.id);
  const rows = providerPurseRows(show, providers, generations, modelKeys);
  const ceiling = production.brief.budgetUsd;
  const isWritten = isEditing && writable;
  const isOver = !isWritten && !withinCeiling(ceiling, spent, 0);

  const press = useRef<HTMLButtonElement>(null);
  async function done(written: number | null | undefined): Promise<void> {
    if (written !== undefined) await onCeiling(written);
    onEdit(false);
  }
  useEffect(() => {
    if (!isWritten) return;
    // The field had the focus, and is gone.
    return () => {
      if (isFocusLost()) press.current?.focus();
    };
  }, [isWritten]);
  const usd = formatUsdWhole(ceiling);
  const words =
    ceiling === undefined ? (
      t("episode:meter.noCeiling")
    ) : (
      <>
        {t("episode:meter.ceiling")} <span className="price">{usd}</span>
      </>
    );
  const limit = writable ? (
    <Press
      ref={press}
      look="text"
      aria-label={
        ceiling === undefined
          ? t("episode:meter.setCeiling")
          : t("episode:meter.changeCeiling", { usd })
      }
      onClick={() => onEdit(true)}
    >
      <span>{words}</span>
    </Press>
  ) : (
    words
  );

  return (
    <div className="spendMeter">
      <p className={joinClasses(isOver && "spendMeter-over")}>
        <span className="spendMeter-spent" title={lostInSumText(lost)}>
          <span className="spendMeter-wide">{t("episode:meter.episode")}</span>
          <span className="spendMeter-narrow">{t("episode:meter.episodeShort")}</span>{" "}
          <span className="price">{formatPriceUsd(spent)}</span>
          {!isOver && DOT_SEPARATOR}
        </span>
        <span className="spendMeter-ceiling">
          {isWritten ? <CeilingField ceiling={ceiling} onDone={done} /> : limit}
          {isOver && ` ${t("episode:meter.over")}`}
        </span>
      </p>
      {!(info.hideAccount && rows.some(({ connected }) => connected)) && (
        <p>
          {rows.map((row, place) => (
            <Fragment key={row.id}>
              {place > 0 && DOT_SEPARATOR}
              <Account row={row} />
            </Fragment>
          ))}
        </p>
      )}
    </div>
  );
}

function Account({ row: { id, name: account, connected, purse, left } }: { row: PurseRow }) {
  const t = useWords();
  if (purse) {
    const amount = formatUsd(left);
    const words = purse.complete ? amount : t("episode:meter.upTo", { amount });
    return <WithAmount text={`${account} ${words}`} amount={amount} />;
  }
  if (connected) return t("episode:meter.unread", { account });
  return (
    <span className={joinClasses(id !== "openrouter" && "spendMeter-caution")}>
      {t("episode:meter.none", { account })}
    </span>
  );
}

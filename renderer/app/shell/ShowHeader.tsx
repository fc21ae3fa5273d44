/*
 * Draws the bar over an open project, from its title and total spend to the balances of the
 * accounts that its show can draw on. The spend is a single figure for the whole project, whereas
 * the balances depend on the models in use. Their keys are gathered from each production, through
 * `showFor` and from shots that name a model, and go with the takes to `providerPurseRows`, which
 * answers one row per account. Nothing is kept here: a new `project` or `providers` leads to new
 * figures.
 */
import { memo } from "react";
import type { ProviderInfo } from "../../../shared/connections.ts";
import { showFor } from "../../../shared/crews/copies.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Production, Show } from "../../../shared/records.ts";
import { shownSpend } from "../../../shared/takes/spend.ts";
import { formatTime } from "../../ui/dates.ts";
import { FeedbackButton } from "../../ui/FeedbackButton.tsx";
import { formatUsd, spentAfterHeld } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { SettingsButton } from "../../ui/SettingsButton.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import { lostInSumText } from "../../ui/wording/takes.ts";
import { providerPurseRows, showModelKeys } from "../purses.ts";
import { openSettings } from "../sheets.ts";
import { useWords } from "../words.ts";
import { HomeButton } from "./HomeButton.tsx";
import "./ShowHeader.css";

interface ShowHeaderProps {
  project: ProjectView;
  title: string;
  /** The accounts whose balances may be shown. */
  providers: readonly ProviderInfo[];
  /**
   * The header is memoised, so a function made anew on each render of the parent would draw it
   * again each time.
   */
  onHome: () => void;
}

/** Above the show page: the way home, what is open, and what it has cost. */
export const ShowHeader = memo(({ project, title, providers, onHome }: ShowHeaderProps) => {
  const t = useWords();
  // May be missing: then the format and the balances are left out, while title and spend still
  // show.
  const { show } = project.file;
  // One string serves both the sentence and `WithAmount`, which is given it as the amount within
  // that text.
  const spent = formatUsd(spentAfterHeld(shownSpend(project)));
  return (
    <header className="showHeader">
      <HomeButton project={project} onHome={onHome} />
      <i aria-hidden>/</i>
      <div>
        <b title={title}>{title}</b>
        {show && <span>{t(`show:format.${show.format}.name`)}</span>}
      </div>
      <p>
        <span title={lostInSumText(project.spend.lost)}>
          <WithAmount text={t("show:bar.spent", { amount: spent })} amount={spent} />
        </span>
        {show && <Balances show={show} project={project} providers={providers} />}
      </p>
      <FeedbackButton />
      <SettingsButton />
    </header>
  );
});

function Balances({
  show,
  project: { productions, generations },
  providers,
}: Pick<ShowHeaderProps, "project" | "providers"> & { show: Show }) {
  const t = useWords();
  // Keys can repeat, as two shots with the same model give it twice; nothing here removes the
  // second.
  const rows = providerPurseRows(show, providers, generations, episodeModelKeys(show, productions));
  return rows.map(({ id, name: account, purse, left }) => {
    // An account with no purse has neither a reading time nor an amount to show, so its row draws
    // nothing.
    if (!purse) return null;
    const amount = formatUsd(left);
    return (
      <span key={id}>
        <i aria-hidden>·</i>
        <Press
          look="quiet"
          small
          title={t("show:bar.balanceTitle", { account, time: formatTime(purse.readAt) })}
          onClick={() => openSettings()}
        >
          <span>
            <WithAmount
              text={t(purse.complete ? "show:bar.balance" : "show:bar.balanceUpTo", {
                account,
                amount,
              })}
              amount={amount}
            />
          </span>
        </Press>
      </span>
    );
  });
}

/** What the episodes are made with beside the show's own models. */
const episodeModelKeys = (show: Show, productions: readonly Production[]): string[] =>
  productions.flatMap((production) => [
    ...showModelKeys(showFor(show, production)),
    ...production.sequences.flatMap(({ shots }) => shots.flatMap(({ model }) => model ?? [])),
  ]);

/*
 * Shows the state of the last watch, its findings and the press that pays for another.
 * WatchSection reads the watch from the production and hands its findings to WatchFindings twice,
 * for the open ones and for the kept ones. WatchPress gets its price from useWatchQuote, compares
 * it with the money left and passes the same price on to watchEpisode. Whether a watch is running
 * is read from the project's tasks, so the button needs no state of its own.
 */
import { useId } from "react";
import { marked } from "../../app/marks.ts";
import { useProject, useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { formatMoment } from "../../ui/dates.ts";
import { keepFocus } from "../../ui/focus.ts";
import { JobNews } from "../../ui/JobNews.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { unvoicedLines } from "../rules/speakers.ts";
import { isLeft, isOpenFinding, openFindings, watchOutOfDate } from "../rules/watch.ts";
import type { EpisodeData } from "../state/data.ts";
import { useRunningSince } from "../state/writerAsks.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { CeilingNotice } from "../ui/CeilingNotice.tsx";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { WatchFindings } from "./WatchFindings.tsx";
import { useWatchQuote, watchEpisode, watchTask } from "./watchRun.ts";
import "./WatchSection.css";

interface WatchSectionProps extends StepProps {
  money: EpisodeMoney;
  onGo(shotId: string): void;
}

/** What the model that watches found in the cut, and what can be done about it. */
export function WatchSection(props: WatchSectionProps) {
  const { data, money } = props;
  const { production, writable } = data;
  const { watch } = production;
  const t = useWords();
  // Without a watch this is empty, and both lists below draw nothing.
  const findings = watch?.shots ?? [];
  const isOutdated = watchOutOfDate(production);
  const left = findings.filter(isLeft).length;
  // An outdated watch is never called clear, even with no open finding, and its kept findings are
  // not listed. Its open ones still are, and WatchFindings words them by whether their own shot
  // has changed. The sentence for a clear watch also mentions how many differences were kept, if
  // there are some.
  return (
    <InspectorSection
      title={<span {...marked("watch")}>{t("episode:watch.title")}</span>}
      sentence={
        watch
          ? t("episode:watch.date", { date: formatMoment(watch.at) })
          : t("episode:watch.sentence")
      }
    >
      <div ref={keepFocus} tabIndex={-1} className="watchSection">
        {watch && isOutdated && (
          <p className="watchSection-outdated">{t("episode:watch.outdated")}</p>
        )}
        {watch && !isOutdated && !findings.some(isOpenFinding) && (
          <p>
            {left > 0 ? t("episode:watch.clearLeft", { count: left }) : t("episode:watch.clear")}
          </p>
        )}
        <WatchFindings {...props} findings={findings} />
        {!isOutdated && <WatchFindings {...props} findings={findings} left />}
        {writable && <WatchPress data={data} money={money} />}
      </div>
    </InspectorSection>
  );
}

/** What it shows and says is all there. */
const isWhole = ({ work, shots, characters }: EpisodeData): boolean =>
  work !== undefined &&
  [...work.board, ...work.reads, ...work.film].every(({ done }) => done) &&
  unvoicedLines(shots, characters).length === 0;

function WatchPress({ data, money }: Pick<WatchSectionProps, "data" | "money">) {
  const t = useWords();
  const toast = useToast();
  // Ties the button to the notice below it, so that a screen reader tells why it can't be pressed
  // or has no price.
  const noticeId = useId();
  const { production } = data;
  const isRunning = useRunningSince(useProject(), watchTask(production.id)) !== undefined;
  const { usd, why } = useWatchQuote(data);
  const isOver = money.over(usd);
  // A null price has a reason to show; undefined has none and shows no notice. While something is
  // still unmade or a line has no voice, that is the reason given. Otherwise it is the one that
  // came with the quote, and without one no paragraph is drawn.
  const unpriced = usd === null && (isWhole(data) ? why : t("episode:watch.unmade"));
  const findings = openFindings(production);
  const press = t(production.watch ? "episode:watch.again" : "episode:watch.press");
  // The press checks for both null and undefined, so a watch can't start without a price. A price
  // of 0 would pass, which a plain truth test would refuse.
  return (
    <>
      <PricedButton
        small
        upTo
        usd={usd}
        busy={isRunning}
        disabled={isOver}
        aria-describedby={isOver || unpriced ? noticeId : undefined}
        onPress={() => usd != null && void watchEpisode(data, usd, toast)}
      >
        {isRunning ? t("episode:watch.running") : press}
      </PricedButton>
      <JobNews running={isRunning} result={production.watch?.at}>
        {findings > 0
          ? t("episode:cut.findingsOpen", { count: findings })
          : t("episode:watch.clear")}
      </JobNews>
      {isOver && <CeilingNotice id={noticeId} money={money} />}
      {unpriced && <p id={noticeId}>{unpriced}</p>}
    </>
  );
}

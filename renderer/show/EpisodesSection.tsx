/*
 * Lays out the written episodes in order, followed by at most one more card: the episode being
 * written, or the next one on offer. Pictures and spending are looked up here from the project and
 * handed to each card. The offered card gives way while an episode is being written, and the words
 * for an empty section appear only if neither card would stand there.
 */
import { useId, useMemo } from "react";
import type { ProjectView } from "../../shared/folder.ts";
import type { Show } from "../../shared/records.ts";
import { seasonLength } from "../../shared/show/season.ts";
import { useWords } from "../app/words.ts";
import { SectionHeading } from "../ui/SectionHeading.tsx";
import { EpisodeCard } from "./EpisodeCard.tsx";
import { NextEpisodeCard } from "./NextEpisodeCard.tsx";
import { episodesInOrder, nextWriterAct } from "./rules/acts.ts";
import { cardPictures, picturesOnCard } from "./rules/cardPictures.ts";
import type { WriterRun } from "./state/writerRun.ts";
import { WritingEpisodeCard } from "./WritingEpisodeCard.tsx";
import "./EpisodesSection.css";

/** The episodes that are written, and the one that comes next or is being written. */
export function EpisodesSection({
  project: { root, productions, generations, spend },
  show,
  writing,
  writes,
  onOpen,
}: {
  project: ProjectView;
  show: Show;
  writing: WriterRun | null;
  /** Whether the next episode may be offered. */
  writes: boolean;
  onOpen(productionId: string): void;
}) {
  const t = useWords();
  const titleId = useId();
  const { format } = show;
  const isFilm = format === "film";
  const episodes = useMemo(() => episodesInOrder(productions), [productions]);
  // Leads from a generation's id to the path of its file. One that hasn't succeeded, or has no
  // output, is left out, so looking up its id finds nothing.
  const outputs = useMemo(
    () =>
      new Map(
        generations.flatMap(({ id, status, output }) =>
          status === "succeeded" && output ? [[id, output.path] as const] : [],
        ),
      ),
    [generations],
  );
  // Prefers the figures under `shown` where the project has them. An episode without an entry
  // counts as 0 below.
  const spent = new Map(Object.entries((spend.shown ?? spend).byProduction));
  // Set only while the writer runs and its step is an episode. A run that has ended, or is busy
  // with another step, shows no card for writing.
  const written = writing?.running && writing.step.what === "episode" ? writing.step : undefined;
  // Undefined when `writes` is false, which rules out the offer. Even when set, it may name
  // another act than "writeEpisode", and then no card is offered here either.
  const next = writes ? nextWriterAct(show, productions, writing?.running === true) : undefined;
  // The count in the heading needs a season above 0 and at least one episode. With two written of
  // a season of six it gets 2 and 6; a film has no count.
  const season = seasonLength(show);

  return (
    <section aria-labelledby={titleId}>
      <SectionHeading
        id={titleId}
        title={t("show:episodes.title")}
        intro={t(isFilm ? "show:episodes.introFilm" : "show:episodes.intro")}
        right={
          !isFilm &&
          season > 0 &&
          episodes.length > 0 && (
            <p className="episodesSection-count">
              {t("show:episodes.count", { count: episodes.length, season })}
            </p>
          )
        }
      />
      {episodes.length === 0 && !written && next?.act !== "writeEpisode" && (
        <p className="episodesSection-none">{t("show:episodes.none")}</p>
      )}
      <div className={isFilm ? "episodesSection-film" : "episodesSection-season"}>
        {episodes.map((episode) => (
          <EpisodeCard
            key={episode.id}
            root={root}
            production={episode}
            show={show}
            pictures={cardPictures(episode, outputs, picturesOnCard(format))}
            spentUsd={spent.get(episode.id) ?? 0}
            onOpen={onOpen}
          />
        ))}
        {written && writing && (
          <WritingEpisodeCard
            n={written.n}
            format={format}
            since={writing.since}
            isThinking={writing.thinking}
          />
        )}
        {!written && next?.act === "writeEpisode" && (
          <NextEpisodeCard
            n={next.n}
            format={format}
            beat={show.plan.find(({ n }) => n === next.n)}
          />
        )}
      </div>
    </section>
  );
}

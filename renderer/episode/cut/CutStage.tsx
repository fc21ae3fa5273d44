/*
 * Puts the cut's head, movie, inspector and timeline together and keeps them on the same shot. The
 * show and the layout computed from it decide when each shot begins, useRender tells which movie
 * there is and whether it still fits, and the player hands its transport up so that the timeline
 * and the caption can follow it. A choice goes the other way: goToShot selects the shot and moves
 * the movie to it. The transport is passed on only while the movie is current, which keeps the
 * times of an outdated one out of the other parts.
 */
import { useCallback, useMemo, useState } from "react";
import { byMark } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { JobNews } from "../../ui/JobNews.tsx";
import { firstFrameSec, layoutCut } from "../rules/cutLayout.ts";
import type { HeardOtherwise } from "../rules/heardOtherwise.ts";
import { isFilmed } from "../rules/steps.ts";
import { createEpisodeStore } from "../state/episodeStore.ts";
import { useRender } from "../state/render.ts";
import { useShotSelection } from "../state/selection.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { ProgressBar } from "../ui/ProgressBar.tsx";
import { showRead } from "../ui/showRead.ts";
import { type Transport, VideoPlayer } from "../ui/VideoPlayer.tsx";
import { Workspace } from "../ui/Workspace.tsx";
import { CutHead } from "./CutHead.tsx";
import { CutStill } from "./CutStill.tsx";
import { CutTimeline } from "./CutTimeline.tsx";
import { ExportSheet } from "./ExportSheet.tsx";
import { NowShotLabel } from "./NowShotLabel.tsx";
import { useNextEpisode } from "./nextEpisode.ts";
import { ShotControls } from "./ShotControls.tsx";
import { SoundSection } from "./SoundSection.tsx";
import { WatchJump } from "./WatchJump.tsx";
import { WatchSection } from "./WatchSection.tsx";
import "./CutStage.css";

export interface CutStageProps extends StepProps {
  money: EpisodeMoney;
  onBoard(): void;
  onFilm(): void;
  onOpenEpisode(productionId: string): void;
}

/**
 * The block is found by its pressed state, so this gives null once the shot has been let go.
 */
const blockInHand = () =>
  document.querySelector<HTMLElement>(`${byMark("reel")} [aria-pressed="true"]`);

/** Which movie of each episode was exported since the window opened. */
const exportedVersions = createEpisodeStore<number | undefined>(undefined);

/** The episode put together: it is watched, trimmed and exported, and the next one follows. */
export function CutStage({ data, edits, money, onBoard, onFilm, onOpenEpisode }: CutStageProps) {
  const t = useWords();
  const { key, show, production, n, shots, work, lengths, state, writable } = data;
  const { format } = show;
  const takes = state.generations;
  // Kept between renders, as goToShot depends on it and would otherwise be a new function each
  // time.
  const layout = useMemo(
    () => layoutCut(production, { show, takes, lengths }),
    [production, show, takes, lengths],
  );
  const cut = useRender(data, "cut");
  // The version is compared instead of a plain yes, so a movie that is rendered after an export is
  // offered for export again.
  const isExported = exportedVersions.use(key) === cut.version;
  const [isExporting, setExporting] = useState(false);
  const next = useNextEpisode(data, onOpenEpisode);

  const { shotId, select } = useShotSelection();
  // Set by the player through onTransport, whether or not its movie is current.
  const [player, setPlayer] = useState<Transport>();
  // A movie that is behind shows other shots at these times.
  const transport = cut.current ? player : undefined;
  // Undefined when no shot is in hand, and also when the one in hand has no block in this layout.
  const selected = layout.picture.find((block) => block.shotId === shotId);
  const shot = selected && shots.find(({ id }) => id === shotId);
  // The selection changes in any case. The movie moves only if the shot has a block and the movie
  // is current: shot 2, after a first shot of 1.5 s, is sought at its first frame, which is number
  // 36 at 24 frames a second.
  const goToShot = useCallback(
    (id: string | undefined) => {
      select(id);
      const block = layout.picture.find((one) => one.shotId === id);
      if (block) transport?.seek(firstFrameSec(block));
    },
    [select, layout, transport],
  );
  // Presses and keys on the timeline come through here, while the watch section calls goToShot
  // directly and leaves the scroll as it is.
  function goOnTimeline(id: string | undefined): void {
    // The controls of a first shot come in at the top, whatever the creator has scrolled to.
    if (!selected) document.querySelector(byMark("watch"))?.closest("aside")?.scrollTo({ top: 0 });
    goToShot(id);
  }

  // The shot is selected before the step changes, so the board or Film opens with it in hand. Only
  // then is its reading or take brought into view.
  function goToLine({ shotId, at }: HeardOtherwise): void {
    select(shotId);
    if (at === "board") onBoard();
    else onFilm();
    showRead();
  }

  // The order matters: a running render goes before all else, and missing clips go before the
  // missing movie, since nothing can be rendered without them. While an earlier movie is still
  // looked up, or where the folder can't be written to, nothing is said.
  function still() {
    if (cut.running) {
      return <ProgressBar words={t("episode:cut.renderingWords")} done={cut.done} />;
    }
    if (!isFilmed(work?.film ?? [])) return t("episode:cut.waitsForFilm");
    return cut.known && writable && t("episode:cut.notRendered");
  }

  return (
    <>
      <CutHead
        data={data}
        cut={cut}
        isExported={isExported}
        next={next}
        onFilm={onFilm}
        onOpenEpisode={onOpenEpisode}
        onLine={goToLine}
        onExport={() => {
          // This takes the player and not the transport, so that a movie that is behind stops
          // playing too.
          player?.pause();
          setExporting(true);
        }}
      />
      <Workspace
        stageClassName="cutStage-stage"
        stage={
          cut.path !== undefined && !cut.running ? (
            <VideoPlayer
              path={cut.path}
              version={cut.version}
              format={format}
              label={t("episode:cut.playerOf", { n })}
              at={cut.current && selected ? firstFrameSec(selected) : undefined}
              // It keeps its place, so that the frame has one size.
              caption={
                transport ? (
                  <NowShotLabel transport={transport} layout={layout} total={shots.length} />
                ) : (
                  " "
                )
              }
              onTransport={setPlayer}
            />
          ) : (
            <CutStill format={format} block={selected ?? layout.picture[0]} total={shots.length}>
              {still()}
            </CutStill>
          )
        }
        inspectorLabel={
          selected ? t("episode:cut.controlsOf", { n: selected.n }) : t("episode:cut.inspector")
        }
        inspector={
          <>
            {selected && shot ? (
              <>
                <WatchJump data={data} />
                <ShotControls
                  key={shot.id}
                  data={data}
                  edits={edits}
                  shot={shot}
                  block={selected}
                  onClose={() => {
                    // The focus moves first. Letting the shot go takes away the pressed state by
                    // which its block is found.
                    blockInHand()?.focus();
                    goToShot(undefined);
                  }}
                />
              </>
            ) : (
              writable && <p className="cutStage-hint">{t("episode:cut.pickShot")}</p>
            )}
            <WatchSection data={data} edits={edits} money={money} onGo={goToShot} />
            <SoundSection data={data} edits={edits} money={money} />
          </>
        }
        reel={<CutTimeline data={data} layout={layout} transport={transport} onGo={goOnTimeline} />}
      />
      <JobNews running={cut.running} result={cut.version}>
        {t("episode:cut.ready")}
      </JobNews>
      {isExporting && (
        <ExportSheet
          data={data}
          onClose={(exported) => {
            // Closing without an export leaves the earlier note alone, so the main press goes on
            // offering the export.
            if (exported) exportedVersions.set(key, cut.version);
            setExporting(false);
          }}
        />
      )}
    </>
  );
}

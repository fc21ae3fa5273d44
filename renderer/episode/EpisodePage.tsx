/*
 * Draws an open episode and holds together what its parts share: the state of the steps, the shot
 * in hand, the money and the edits. Step and shot live in stores kept by episode, outside the
 * component, so they outlast it; whether the ceiling is being written is the page's own state.
 * Choosing a step sets its store, which draws a panel under a new key, and startAt then sees to
 * where Tab goes on.
 */
import {
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from "react";
import { withinCeiling } from "../../shared/takes/ceiling.ts";
import { useAttempt } from "../app/attempt.ts";
import { byMark, inRoom } from "../app/marks.ts";
import { NewScreen } from "../app/NewScreen.tsx";
import type { EpisodeStep } from "../app/steps.ts";
import { useProject } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { draftStreaming } from "../ui/crews.ts";
import { joinWithDots } from "../ui/dots.ts";
import { isFocusLost } from "../ui/focus.ts";
import { NoRoomNotice } from "../ui/NoRoomNotice.tsx";
import { ReadingNotice } from "../ui/ReadingNotice.tsx";
import { readingReason } from "../ui/readingReason.ts";
import { BoardStage } from "./board/BoardStage.tsx";
import { CutStage } from "./cut/CutStage.tsx";
import { EpisodeBar } from "./EpisodeBar.tsx";
import { EpisodeCrewNotice } from "./EpisodeCrewNotice.tsx";
import { FilmStage } from "./film/FilmStage.tsx";
import { unvoicedLines } from "./rules/speakers.ts";
import { episodeSpent } from "./rules/spent.ts";
import { firstOpenStep, isBegun, stageStatus } from "./rules/steps.ts";
import { SpendMeter } from "./SpendMeter.tsx";
import { STEP_PANEL_ID, StepTabs, stepTabId } from "./StepTabs.tsx";
import { ScriptStage } from "./script/ScriptStage.tsx";
import { useAutoPick } from "./state/autoPick.ts";
import { useEpisodeEdits } from "./state/changes.ts";
import type { EpisodeData } from "./state/data.ts";
import { createEpisodeStore } from "./state/episodeStore.ts";
import { landedClipIds, seedFreshClips } from "./state/freshClips.ts";
import { useRender } from "./state/render.ts";
import { type ShotSelection, ShotSelectionContext, selectedShots } from "./state/selection.ts";
import type { EpisodeMoney } from "./stepProps.ts";
import { scrollMotion } from "./ui/motion.ts";
import "./EpisodePage.css";

/** The step that each episode was last seen at, until the window closes. */
const shownSteps = createEpisodeStore<EpisodeStep | undefined>(undefined);

/**
 * What led to a step went with the one before: the next Tab goes on from the top of the new one. Only that Tab has it
 * start there: meanwhile the step may scroll to the shot in hand, and Tab would go on from it.
 */
function startAt(panel: HTMLElement | null): (() => void) | undefined {
  // Where the focus is still on something, as on a tab just pressed, Tab already has a place to go
  // on from.
  if (!panel || !isFocusLost()) return undefined;
  const listening = new AbortController();
  const { signal } = listening;
  const stop = () => listening.abort();
  const onKey = ({ key }: KeyboardEvent): void => {
    // Other keys leave the listeners in place: a Tab after Page Down still starts at the top.
    if (key !== "Tab") return;
    // It does not keep the focus: whoever pressed Page Down would scroll the panel, and not what lies in it.
    panel.tabIndex = -1;
    // A short focus makes the browser count the panel as the place Tab leaves from. It also sets
    // off focusin, which calls stop, so this happens once.
    panel.focus({ preventScroll: true });
    panel.blur();
    panel.removeAttribute("tabindex");
  };
  // In the capture phase it runs ahead of the page's own key handlers, and before the browser
  // moves the focus for this Tab.
  addEventListener("keydown", onKey, { signal, capture: true });
  addEventListener("focusin", stop, { signal });
  addEventListener("pointerdown", stop, { signal });
  // The effect hands this to React as its cleanup, so listeners don't outlive their step.
  return stop;
}

/** An open episode, at one of its four steps. */
export function EpisodePage({
  data,
  onBack,
  onOpen,
  bar,
}: {
  data: EpisodeData;
  onBack(): void;
  onOpen(productionId: string): void;
  bar: { start: ReactNode; end: ReactNode };
}) {
  const t = useWords();
  const project = useProject();
  const { key, production, shots, characters, work, writable } = data;
  const isWriting = draftStreaming(project);
  // Editing is off while a draft is being written, even though the episode itself stays writable.
  const edits = useEpisodeEdits(key, writable && !isWriting);
  const cut = useRender(data, "cut");
  useAutoPick(project, production.id, writable);

  // Runs once, when the page comes up, with the clips landed by then. As an effect event it reads
  // the data without depending on it, so later takes don't seed again.
  const seed = useEffectEvent(() =>
    seedFreshClips(key, landedClipIds(data.state.generations, production.id)),
  );
  useEffect(() => seed(), []);

  /* The steps */

  const states = stageStatus({
    shots: shots.length,
    work,
    planAccepted: data.showRecord.planAcceptedAt !== undefined,
    unvoiced: unvoicedLines(shots, characters).length,
    cut: { rendered: cut.path !== undefined, current: cut.current },
  });
  // Worked out at the first drawing only: the states change as work goes on, and would otherwise
  // pull the user to another step. An episode without work counts as begun here.
  const [opened] = useState(() => firstOpenStep(states, !work || isBegun(work, data.n)));
  // A step chosen earlier wins over the one worked out at opening.
  const step = shownSteps.use(key) ?? opened;
  function choose(next: EpisodeStep): void {
    shownSteps.set(key, next);
    document.querySelector(byMark("stage"))?.scrollTo({ top: 0, behavior: scrollMotion() });
  }

  // The key on the panel gives each step a new element, and the ref already points to it when the
  // effect runs.
  const panel = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step has a panel of its own.
  useEffect(() => startAt(panel.current), [step]);

  /* The shot in hand */

  const held = selectedShots.use(key);
  // A held shot may have been removed meanwhile. Then none is in hand, but the store keeps its id,
  // so the shot is in hand again if it comes back.
  const shotId = shots.some(({ id }) => id === held) ? held : undefined;
  const select = useCallback<ShotSelection["select"]>(
    (next) => selectedShots.set(key, next),
    [key],
  );
  // Kept the same between drawings, so that what reads the context is drawn again for another shot
  // and not for every change of the page.
  const selection = useMemo(() => ({ shotId, select }), [shotId, select]);

  /* The money */

  const { attempt } = useAttempt();
  const [isCeilingOpen, openCeiling] = useState(false);
  const spent = episodeSpent(project.spend, production.id);
  const ceiling = production.brief.budgetUsd;
  const money: EpisodeMoney = {
    ceiling,
    // Tells whether a further amount would pass the ceiling: with 8 spent of 9, another 2 is over.
    over: (usd) => !withinCeiling(ceiling, spent, usd),
    change: () => openCeiling(true),
  };
  // Null takes the ceiling away. The edit also names the ceiling this page was drawn with, where
  // null again stands for none.
  const changeCeiling = (budgetUsd: number | null) =>
    attempt(async () => {
      await edits.edit({
        type: "editBrief",
        productionId: production.id,
        patch: { budgetUsd },
        expect: { budgetUsd: ceiling ?? null },
      });
    });
  // Each model once, however many items use it. Music is a single item and not a list, and without
  // work the list is empty.
  const modelKeys = useMemo(() => {
    const { prep = [], board = [], reads = [], film = [], music } = work ?? {};
    const items = [...prep, ...board, ...reads, ...film, ...(music ? [music] : [])];
    return [...new Set(items.map(({ request }) => request.modelKey))];
  }, [work]);

  const given = { data, edits, money };
  // Functions, so that only the stage of the step on screen is built.
  const panels: Record<EpisodeStep, () => ReactNode> = {
    script: () => <ScriptStage data={data} edits={edits} onBoard={() => choose("board")} />,
    board: () => <BoardStage {...given} onFilm={() => choose("film")} />,
    film: () => (
      <FilmStage {...given} onBoard={() => choose("board")} onCut={() => choose("cut")} />
    ),
    cut: () => (
      <CutStage
        {...given}
        onBoard={() => choose("board")}
        onFilm={() => choose("film")}
        onOpenEpisode={onOpen}
      />
    ),
  };

  return (
    <div className="episodePage">
      <EpisodeBar
        data={data}
        edits={edits}
        isWriting={isWriting}
        onBack={onBack}
        {...bar}
        tabs={<StepTabs step={step} states={states} onChoose={choose} />}
        meter={
          <SpendMeter
            data={data}
            spent={spent}
            modelKeys={modelKeys}
            isEditing={isCeilingOpen}
            onEdit={openCeiling}
            onCeiling={changeCeiling}
          />
        }
      />
      <ReadingNotice reason={readingReason(project)} />
      <NoRoomNotice project={project} />
      <EpisodeCrewNotice data={data} edits={edits} isWriting={isWriting} />
      <ShotSelectionContext value={selection}>
        <div
          key={step}
          ref={panel}
          className="episodePage-step"
          role="tabpanel"
          id={STEP_PANEL_ID}
          aria-labelledby={stepTabId(step)}
          {...inRoom(step)}
        >
          <NewScreen name={joinWithDots([t(`episode:steps.${step}`), production.title])} />
          {panels[step]()}
        </div>
      </ShotSelectionContext>
    </div>
  );
}

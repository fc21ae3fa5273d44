import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useAttempt } from "../../app/attempt.ts";
import { useWords } from "../../app/words.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import { useShotSelection } from "../state/selection.ts";
import { useRewritten } from "../state/writerAsks.ts";
import type { StepProps } from "../stepProps.ts";
import { scrollMotion } from "../ui/motion.ts";
import { StepHead } from "../ui/StepHead.tsx";
import { Workspace } from "../ui/Workspace.tsx";
import { bringIntoView } from "./bringIntoView.ts";
import { RewritePanel } from "./RewritePanel.tsx";
import { ScriptInspector } from "./ScriptInspector.tsx";
import { ScriptSheet } from "./ScriptSheet.tsx";
import { shotNumberId } from "./ScriptShotRow.tsx";
import "./ScriptStage.css";

export interface ScriptStageProps extends StepProps {
  onBoard(): void;
}

/** What the open panel rewrites: a shot, or the whole episode. */
interface Rewrite {
  shotId: string | undefined;
}

/** The script of an episode: read, changed and rewritten before anything is drawn. */
export function ScriptStage({ data, edits, onBoard }: ScriptStageProps) {
  const t = useWords();
  const { attempt, busy } = useAttempt();
  const { show, production, shots, state, writable } = data;
  const { shotId, select } = useShotSelection();
  const at = shots.findIndex(({ id }) => id === shotId);
  const shot = shots[at];

  const [inHandBefore] = useState(shotId);
  useLayoutEffect(() => {
    if (inHandBefore !== undefined) bringIntoView(inHandBefore, "instant");
  }, [inHandBefore]);

  function letGo(): void {
    select(undefined);
    // The press that was used goes with the shot's card.
    if (shot) document.getElementById(shotNumberId(shot.id))?.focus({ preventScroll: true });
  }

  /* The rewrite panel */

  const [opened, setOpened] = useState<Rewrite>();
  // Whoever left the script meanwhile sees it again.
  const underWay = useRewritten(state.root, production.id);
  const rewrite = opened ?? underWay;
  const note = useRef<HTMLTextAreaElement>(null);
  const rewritePress = useRef<HTMLButtonElement>(null);
  const isEpisodeRewritten = rewrite !== undefined && rewrite.shotId === undefined;

  useEffect(() => {
    if (!opened) return;
    const { shotId: of } = opened;
    note.current?.focus({ preventScroll: true });
    note.current
      ?.closest("section")
      ?.scrollIntoView({ block: "nearest", behavior: scrollMotion() });
    return () => {
      // Whoever went on elsewhere stays there.
      if (!isFocusLost()) return;
      const shotNumber = of === undefined ? null : document.getElementById(shotNumberId(of));
      (shotNumber ?? rewritePress.current)?.focus({ preventScroll: true });
    };
  }, [opened]);

  const openRewrite = useCallback((of: string | undefined) => setOpened({ shotId: of }), []);
  /** Another panel may have taken its place. */
  const closeRewrite = useCallback(
    (of: string | undefined) => setOpened((open) => (open?.shotId === of ? undefined : open)),
    [],
  );

  /* On to the board */

  const isAccepted = show.planAcceptedAt !== undefined;
  const goOn = () =>
    attempt(async () => {
      if (isAccepted || (await edits.edit(() => ({ type: "acceptPlan" })))) onBoard();
    });

  return (
    <>
      <StepHead sentence={t("episode:script.sentence")}>
        {writable && (
          <Press
            ref={rewritePress}
            aria-expanded={isEpisodeRewritten}
            onClick={() => openRewrite(undefined)}
          >
            {t("episode:script.rewrite")}
          </Press>
        )}
        {(writable || isAccepted) && (
          <Press look="go" busy={busy} onClick={goOn}>
            {isAccepted ? t("episode:script.toBoard") : t("episode:script.accept")}
          </Press>
        )}
      </StepHead>
      <Workspace
        stage={
          <div className="scriptStage">
            {isEpisodeRewritten && (
              <RewritePanel
                productionId={production.id}
                field={note}
                onClose={() => closeRewrite(undefined)}
              />
            )}
            <ScriptSheet
              data={data}
              edits={edits}
              rewritten={rewrite?.shotId}
              note={note}
              onRewrite={openRewrite}
              onRewriteClose={closeRewrite}
            />
          </div>
        }
        inspectorLabel={shot ? t("episode:script.shot", { n: at + 1 }) : t("episode:script.aside")}
        inspector={
          <ScriptInspector
            data={data}
            edits={edits}
            shot={shot}
            n={at + 1}
            onRewrite={() => openRewrite(shot?.id)}
            onLetGo={letGo}
          />
        }
      />
    </>
  );
}

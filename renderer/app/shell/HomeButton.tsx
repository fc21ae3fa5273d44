/*
 * Turns the state of a project into the face on the home press. The writer's run, found by the
 * folder's root, and the takes decide where it looks, and the press itself only calls onHome.
 */
import { memo } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { useWriterRun } from "../../show/state/writerRun.ts";
import { IconButton } from "../../ui/IconButton.tsx";
import { MascotFace } from "../../ui/MascotFace.tsx";
import { useWords } from "../words.ts";
import "./HomeButton.css";

/**
 * Both are compared by identity: a new onHome at each drawing of the parent would undo the memo.
 */
interface HomeButtonProps {
  project: ProjectView;
  onHome: () => void;
}

/** The way back to the creator's shows. It watches while anything is made, and blinks at each take that lands. */
export const HomeButton = memo(({ project, onHome }: HomeButtonProps) => {
  const t = useWords();
  const writing = useWriterRun(project.root);
  const { generations } = project;
  const isWatching = writing?.running || generations.some(isOnItsWay);
  // A count and not a flag, so that each further success, say from 2 to 3, is a change.
  const landed = generations.filter(({ status }) => status === "succeeded").length;
  return (
    <IconButton className="homeButton" label={t("show:bar.home")} onClick={onHome}>
      <MascotFace gaze={isWatching ? "watch" : "rest"} blink={landed} />
    </IconButton>
  );
});

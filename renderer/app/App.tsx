/*
 * Draws the window from the store: Home while no project is open, otherwise ProjectShell or
 * LegacyFolderScreen, depending on whether the project's file has a show. The screen sits inside a
 * ScreenBoundary, while the sheets and the toasts are its siblings, so a screen that fails leaves
 * them standing. The three effects with empty dependencies belong to the window, not to a screen,
 * and last across changes of project.
 */
import { type ReactNode, useEffect } from "react";
import { followWriter } from "../episode/state/undo.ts";
import { ToastStack } from "../ui/toasts/ToastStack.tsx";
import { useFinishForMain } from "./finish.ts";
import { Home } from "./Home.tsx";
import { late } from "./late.tsx";
import { useLeaveFolder } from "./leaveFolder.ts";
import { ScreenNews } from "./NewScreen.tsx";
import { ScreenBoundary, WithWayOut } from "./ScreenBoundary.tsx";
import { SheetBoundary, SheetHost } from "./SheetHost.tsx";
import { useStore } from "./store.tsx";
import { keepOtherTexts, keepRunsWhole } from "./textUndo.ts";
import { AboutFilm, useWords } from "./words.ts";
import "./App.css";

export const ProjectShell = late(
  async () => (await import("./shell/ProjectShell.tsx")).ProjectShell,
);
const LegacyFolderScreen = late(
  async () => (await import("./shell/LegacyFolderScreen.tsx")).LegacyFolderScreen,
);
const HeldFolderSheet = late(
  async () => (await import("./shell/HeldFolderSheet.tsx")).HeldFolderSheet,
);

/** The window: one screen, and what may lie over any of them. */
export function App() {
  const { info, project, held, setHeld } = useStore();
  const { leave } = useLeaveFolder();
  const t = useWords();
  useEffect(followWriter, []);
  useEffect(keepOtherTexts, []);
  useEffect(keepRunsWhole, []);
  useFinishForMain();
  // Handed to the boundary only while a project is open, since leaving a folder makes no sense on
  // Home.
  const withWayOut = (errorPage: ReactNode) => (
    <WithWayOut to={t("show:bar.home")} onLeave={() => leave()}>
      {errorPage}
    </WithWayOut>
  );
  // The root as key gives another folder, or Home, a boundary of its own.
  return (
    <div className="app">
      {info.standIn && <p className="app-standIn">{t("common:standIn.line")}</p>}
      <ScreenBoundary key={project?.root} within={project ? withWayOut : undefined}>
        {!project && <Home />}
        <AboutFilm value={project?.file.show?.format === "film"}>
          {project && (project.file.show ? <ProjectShell /> : <LegacyFolderScreen />)}
        </AboutFilm>
      </ScreenBoundary>
      <ScreenNews />
      <SheetHost />
      {held && (
        <SheetBoundary onClose={() => setHeld(null)}>
          <HeldFolderSheet folder={held} />
        </SheetBoundary>
      )}
      <ToastStack />
    </div>
  );
}

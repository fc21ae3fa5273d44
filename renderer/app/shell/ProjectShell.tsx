/*
 * Chooses between the show's page and one of its episodes by the remembered id, and gives both the
 * means to change it. Opening sets the id, going back sets it to null, and going home closes the
 * folder through useLeaveFolder. Beside that it names the window and, where the folder has a
 * writer, takes up texts that were begun earlier.
 */
import { type ReactNode, useCallback, useEffect, useEffectEvent } from "react";
import { FeedbackButton } from "../../ui/FeedbackButton.tsx";
import { SettingsButton } from "../../ui/SettingsButton.tsx";
import { showTitleText } from "../../ui/wording/shows.ts";
import { hasBegunTexts } from "../begunTexts.ts";
import { useLeaveFolder } from "../leaveFolder.ts";
import { marked } from "../marks.ts";
import { NewScreen } from "../NewScreen.tsx";
import { ScreenBoundary, WithWayOut } from "../ScreenBoundary.tsx";
import { useProject, useStore } from "../store.tsx";
import { useWindowTitle } from "../windowTitle.ts";
import { useWords } from "../words.ts";
import { HomeButton } from "./HomeButton.tsx";
import { EpisodeRoute, ShowPage } from "./pages.ts";
import { useRememberedEpisode } from "./rememberedEpisode.ts";
import { ShowHeader } from "./ShowHeader.tsx";
import "./ProjectShell.css";

/** What stands around an open show: its page, or one of its episodes. */
export function ProjectShell() {
  const project = useProject();
  const { info, providers, toast } = useStore();
  const { leave } = useLeaveFolder();
  const t = useWords();
  const [openId, open] = useRememberedEpisode(project.root);
  // An id that no production has any more finds nothing, and the show page stands there instead.
  const episode = project.productions.find(({ id }) => id === openId);

  const { show, channel } = project.file;
  const title = show ? showTitleText(show) : channel.name;
  // An episode with the same title as its show is not named beside it: the window then has that
  // title once.
  useWindowTitle(
    episode && episode.title !== title
      ? t("common:shell.windowTitle", { place: episode.title, channel: title })
      : t("common:shell.windowTitlePlace", { place: title }),
  );

  const { writer } = project.folder;
  // An effect event sees the latest project and toast without being a dependency, so new project
  // data alone does not take the texts up again.
  const takeUp = useEffectEvent(async () => {
    // The script is fetched only when there are texts for it.
    if (!hasBegunTexts()) return;
    const { takeUpTexts } = await import("./takeUpTexts.ts");
    takeUpTexts(project, (words) => toast(words, "error"));
  });
  useEffect(() => {
    // Then each waits for its field.
    if (writer) takeUp().catch(() => {});
  }, [writer]);

  // These two keep their identity between drawings, which the memo of HomeButton needs. No
  // argument goes on to leave, which would call it once the folder is closed.
  const goHome = useCallback(() => void leave(), [leave]);
  const goBack = useCallback(() => open(null), [open]);

  // The bar of an episode is its page's own.
  const withWayOut = (errorPage: ReactNode) => (
    <WithWayOut to={t("episode:bar.back", { title })} onLeave={goBack}>
      {errorPage}
    </WithWayOut>
  );

  // The header is the show page's alone; an episode gets the home press and the other buttons
  // through its bar. The boundary's key is the episode's id, so React builds it and all in it anew
  // for another episode, and no error or state is carried over.
  return (
    <div className="projectShell" {...marked("show-shell", episode ? "episode" : "show")}>
      {!episode && (
        <ShowHeader
          project={project}
          title={title}
          providers={info.hideAccount ? NO_ACCOUNTS : providers}
          onHome={goHome}
        />
      )}
      <main>
        <ScreenBoundary key={episode?.id} within={episode ? withWayOut : undefined}>
          {episode ? (
            <EpisodeRoute
              productionId={episode.id}
              onBack={goBack}
              onOpen={open}
              bar={{
                start: <HomeButton project={project} onHome={goHome} />,
                end: (
                  <>
                    <FeedbackButton compact />
                    <SettingsButton compact />
                  </>
                ),
              }}
            />
          ) : (
            <>
              <NewScreen name={title} />
              <ShowPage onOpen={open} />
            </>
          )}
        </ScreenBoundary>
      </main>
    </div>
  );
}

/**
 * One array for every drawing: an empty one written in place would be a new object each time and
 * look like changed providers. It may stand below the component, which reads it only when drawn.
 */
const NO_ACCOUNTS: [] = [];

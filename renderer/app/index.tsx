import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { App, ProjectShell } from "./App.tsx";
import { adoptBootProject } from "./folder.ts";
import { tellFirstFrame } from "./late.tsx";
import { EpisodeRoute, ShowPage } from "./shell/pages.ts";
import { rememberedEpisode } from "./shell/rememberedEpisode.ts";
import { StoreProvider } from "./store.tsx";
import { applyWindowLanguage } from "./words.ts";

const { boot } = mivo;

/** What the first frame shows of a folder that is open already. */
async function fetchFirstPage(): Promise<void> {
  const { project } = boot;
  if (!project?.file.show) return;
  const page = rememberedEpisode(project.root) ? EpisodeRoute : ShowPage;
  await Promise.all([ProjectShell.fetch(), page.fetch()]);
}

function drawFirstFrame(): void {
  adoptBootProject(boot);
  const page = Object.assign(document.createElement("div"), { id: "root" });
  const root = createRoot(document.body.appendChild(page));
  // At once, or the first frame would be drawn before there is anything in it.
  flushSync(() =>
    root.render(
      <StoreProvider boot={boot}>
        <App />
      </StoreProvider>,
    ),
  );
  // What follows it would hold it up until it is on the screen.
  new PerformanceObserver((_, paints) => {
    paints.disconnect();
    tellFirstFrame();
  }).observe({ type: "paint", buffered: true });
}

// Where it fails, the frame itself says so.
const firstPage = fetchFirstPage().catch(() => {});
// Not awaited by this script itself: what it fetches waits for it in turn.
Promise.all([applyWindowLanguage(boot.language), firstPage]).then(drawFirstFrame);

import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo, Spendable } from "../../shared/connections.ts";
import type { FeedbackState } from "../../shared/feedback.ts";
import type { ProviderId } from "../../shared/records.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { show } from "../takes/lastBoatHome/design.fixture.ts";
import { lastBoatFilm } from "../takes/lastBoatHome/film.fixture.ts";
import { lastBoatHome, NOW } from "../takes/lastBoatHome/show.fixture.ts";
import { App } from "./App.tsx";
import { fakeBridge } from "./bridge.fixture.ts";
import { folderView } from "./folder.fixture.ts";
import { ScreenBoundary } from "./ScreenBoundary.tsx";
import { HeldFolderSheet } from "./shell/HeldFolderSheet.tsx";

const prepaid = (id: ProviderId, account: Spendable): ProviderInfo => ({
  ...providerSpec(id),
  connected: true,
  checkedAt: NOW,
  account: [account],
});

const providers = [
  prepaid("openrouter", { key: "spendable", usd: 16.92, bound: "balance", complete: true }),
  prepaid("runware", { key: "spendable", usd: 4, bound: "balance", complete: false }),
];

const feedback: FeedbackState = {
  notes: [],
  mac: { macos: "15.3", chip: "arm64" },
  version: "1.4.0",
  language: "en",
  unseen: 0,
  fixedHere: [],
};

const { root, file } = lastBoatHome;
const held = { root, name: "Last Boat Home", since: NOW, version: "1.4.0", channel: true };

/** Until the page's `tripping` is false. */
function Tripping() {
  if (Reflect.get(globalThis, "tripping") !== false) throw new Error("No such place");
  return "Here again";
}

export default drawings(import.meta.url, {
  show: () => (
    <Desk boot={{ project: lastBoatHome, providers }}>
      <App />
    </Desk>
  ),
  crowdedBar: () => (
    <Desk
      boot={{
        providers,
        info: { ...fakeBridge().mivo.boot.info, standIn: true },
        project: {
          ...lastBoatHome,
          file: {
            ...file,
            show: {
              ...show,
              title: "The Last Boat Home, and Everybody Who Was Ever Seen to Leave It",
              models: { video: "runware:klingai:5@3" },
            },
          },
        },
      }}
    >
      <App />
    </Desk>
  ),
  film: () => (
    <Desk boot={{ project: lastBoatFilm, providers }}>
      <App />
    </Desk>
  ),
  otherFolder: () => (
    <Desk boot={{ project: { ...lastBoatHome, root: `${root} 2` } }}>
      <App />
    </Desk>
  ),
  sample: () => (
    <Desk boot={{ project: { ...lastBoatHome, file: { ...file, sample: true } } }}>
      <App />
    </Desk>
  ),
  /** Its title was edited away. */
  broken: () => (
    <Desk
      boot={{
        project: { ...lastBoatHome, file: { ...file, show: { ...show, title: null as never } } },
      }}
    >
      <App />
    </Desk>
  ),
  tripping: () => (
    <Desk>
      <ScreenBoundary>
        <Tripping />
      </ScreenBoundary>
    </Desk>
  ),
  fixed: () => (
    <Desk answers={{ feedback: () => ({ ...feedback, fixedHere: ["1", "2"] }) }}>
      <App />
    </Desk>
  ),
  legacy: () => (
    <Desk boot={{ project: folderView() }}>
      <App />
    </Desk>
  ),
  held: () => (
    <Desk
      answers={{
        openProject: (_, wish) => (wish?.readOnly ? lastBoatHome : { held }),
      }}
    >
      <App />
    </Desk>
  ),
  heldSheet: () => (
    <Desk>
      <HeldFolderSheet folder={held} />
    </Desk>
  ),
});

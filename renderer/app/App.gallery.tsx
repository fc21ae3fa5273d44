import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome, NOW } from "../takes/lastBoatHome/show.fixture.ts";
import { App } from "./App.tsx";
import { folderView } from "./folder.fixture.ts";

const openRouter: ProviderInfo = {
  ...providerSpec("openrouter"),
  connected: true,
  checkedAt: NOW,
  account: [{ key: "spendable", usd: 16.92, bound: "balance", complete: true }],
};

const { root, file } = lastBoatHome;

export default drawings(import.meta.url, {
  show: () => (
    <Desk boot={{ project: lastBoatHome, providers: [openRouter] }}>
      <App />
    </Desk>
  ),
  sample: () => (
    <Desk boot={{ project: { ...lastBoatHome, file: { ...file, sample: true } } }}>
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
        openProject: (_, wish) =>
          wish?.readOnly
            ? lastBoatHome
            : {
                held: { root, name: "Last Boat Home", since: NOW, version: "1.4.0", channel: true },
              },
      }}
    >
      <App />
    </Desk>
  ),
});

/** What every feature of this host stands on: its life, its windows, the bridge and the media. */
import { createBridge } from "./bridge.ts";
import { createBrowser } from "./browser.ts";
import { createLifeCycle } from "./lifeCycle.ts";
import { createMedia } from "./media.ts";
import { createLoopbackServer } from "./server.ts";
import { createWindows } from "./windows.ts";

export interface CoreOptions {
  readonly browser: string;
  readonly bridgeScript: string;
  /** Asked when the first window opens. */
  browserProfile(): string;
  browserSwitches(): readonly string[];
  /** What else has to stand before the application is ready. */
  prepare(): Promise<void>;
}

export type Core = ReturnType<typeof createCore>;

export function createCore(options: CoreOptions) {
  const server = createLoopbackServer();
  const browser = createBrowser(() => ({
    executable: options.browser,
    profile: options.browserProfile(),
    serverPort: server.port,
    switches: options.browserSwitches(),
  }));
  const bridge = createBridge(server);
  const media = createMedia(server, bridge.isFromPage);
  const windows = createWindows({
    browser,
    server,
    bridge,
    media,
    bridgeScript: options.bridgeScript,
    allClosed: () => life.allClosed(),
  });
  const life = createLifeCycle({
    windows: windows.windows,
    start: async () => {
      await Promise.all([server.listen(), options.prepare()]);
    },
    end: browser.end,
  });
  return { life, windows, bridge, media, server, browser };
}

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished, vi } from "vitest";
import type { Bridge, EventChannel } from "../../shared/bridge.ts";
import { CHANNELS } from "../../shared/bridge.ts";
import { createFakeShell, type FakeOptions, type FakeShell } from "../shell/fake.fixture.ts";

/** The whole main process on a shell without a screen, as the window's page meets it. */

type Calls = Pick<Bridge<unknown>, keyof typeof CHANNELS>;

export interface StartedDesk {
  shell: FakeShell;
  call<Method extends keyof Calls>(
    method: Method,
    ...args: Parameters<Calls[Method]>
  ): ReturnType<Calls[Method]>;
  /** What its windows were told on a channel. */
  told<Payload>(channel: EventChannel<Payload>): Payload[];
}

export interface DeskOptions extends FakeOptions {
  profile?: string;
  /** Its page never comes: the window stays empty. */
  blank?: boolean;
  env?: Readonly<Record<string, string>>;
}

export function tempFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "mivo-desk-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

export async function startDesk(options: DeskOptions = {}): Promise<StartedDesk> {
  const { profile = tempFolder(), blank = false, env = {}, paths, ...rest } = options;
  const shell = createFakeShell({
    switches: ["user-data-dir"],
    paths: { userData: profile, home: join(profile, "home"), ...paths },
    ...rest,
  });
  // Nobody answers there: no test reaches a service of the creator's.
  const knobs = { MIVO_MOCK_PROVIDERS: "http://127.0.0.1:9", ...env };
  for (const [name, value] of Object.entries(knobs)) vi.stubEnv(name, value);
  vi.stubGlobal("RELEASE_BUILD", false);
  vi.resetModules();
  vi.doMock("../shell/chromium/index.ts", () => ({ createChromiumShell: () => shell }));
  await import("../index.ts");
  vi.unstubAllEnvs();
  shell.events.emit("ready");
  for (const window of shell.windows()) window.events.emit("loaded");
  // As its page does.
  if (!blank) await shell.call(CHANNELS.appInfo);
  onTestFinished(() => shell.events.emit("willQuit"));

  return {
    shell,
    call: (method, ...args) =>
      shell.call(CHANNELS[method], ...args) as ReturnType<Calls[typeof method]>,
    told: <Payload>(channel: EventChannel<Payload>) =>
      shell
        .windows()
        .flatMap((window) => window.send.mock.calls)
        .filter(([name]) => name === channel)
        .map(([, payload]) => payload as Payload),
  };
}

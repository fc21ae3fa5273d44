/** Runs before the window's own scripts and gives them their one way to main, `mivo`. */
import { type Bridge, CHANNELS, EVENTS, SYNC } from "../shared/bridge.ts";
import { guardPage } from "./guards.ts";
import { fetchOwnSchemes } from "./schemes.ts";
import { bootSync, expose, invoke, on, pathForFile } from "./transport.ts";

type Listener = (payload: unknown) => void;

const methods = Object.entries(CHANNELS).map(([method, channel]) => [
  method,
  (...args: unknown[]) => invoke(channel, ...args),
]);
const subscriptions = Object.entries(EVENTS).map(([method, channel]) => [
  method,
  (listener: Listener) => on(channel, listener),
]);

guardPage();
fetchOwnSchemes();
expose("mivo", {
  ...Object.fromEntries([...methods, ...subscriptions]),
  pathForFile,
  boot: bootSync(SYNC.boot),
} satisfies Bridge<File>);

/**
 * Runs before the window's own scripts and gives them their one way to main, `mivo`. What else these files hold, the
 * host's secret first of all, stays in this script's own scope.
 */
import { type Bridge, CHANNELS, EVENTS, SYNC } from "../shared/bridge.ts";
import { pathForFile } from "./droppedFile.ts";
import { guardPage } from "./guards.ts";
import { host } from "./host.ts";
import { fetchOwnSchemes } from "./schemes.ts";
import { openSocket } from "./socket.ts";
import { createTransport } from "./transport.ts";

type Listener = (payload: unknown) => void;

const main = createTransport("secret" in host ? openSocket(host.secret) : host);
if ("secret" in host) {
  guardPage(main.note);
  fetchOwnSchemes(host);
}

const methods = Object.entries(CHANNELS).map(([method, channel]) => [
  method,
  (...args: unknown[]) => main.invoke(channel, ...args),
]);
const subscriptions = Object.entries(EVENTS).map(([method, channel]) => [
  method,
  (listener: Listener) => main.on(channel, listener),
]);
const mivo = {
  ...Object.fromEntries([...methods, ...subscriptions]),
  pathForFile: async (file) =>
    "secret" in host ? pathForFile(file, main) : host.pathForFile(file),
  boot: main.readSync(SYNC.boot),
} satisfies Bridge<File>;

Object.defineProperty(globalThis, "mivo", { value: Object.freeze(mivo), enumerable: true });

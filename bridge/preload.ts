/**
 * Runs beside the window's page on Electron, out of its reach, and starts the bridge script in it with a line to main.
 * Only bytes cross between the two: whole records would be copied member by member at every push.
 */
import { contextBridge, ipcRenderer, webUtils } from "electron";
import type { NativeShell } from "./host.ts";

/** The built bridge script, which the build puts before this one. */
declare const bridgeScript: (host: NativeShell) => void;

const { port1: own, port2: ofMain } = new MessageChannel();
ipcRenderer.postMessage("shell:line", null, [ofMain]);

const host: NativeShell = {
  send: (message) => own.postMessage(message),
  listen(hear, closed) {
    own.onmessage = ({ data }) => hear(data);
    own.addEventListener("close", () => closed());
  },
  read: (channel) => ipcRenderer.sendSync("shell:read", channel),
  pathForFile: (file) => webUtils.getPathForFile(file),
};
contextBridge.executeInMainWorld({ func: bridgeScript, args: [host] });

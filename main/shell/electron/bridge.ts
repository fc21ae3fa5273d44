/** Main's side of the bridge: the line to the page of each window. */
import type { MessagePortMain, WebContents } from "electron";
import { encode } from "../../../shared/wire.ts";
import { createChannels } from "../channels.ts";
import { createLink, type Link, type PageEnd } from "../link.ts";
import type { Bridge } from "../types.ts";

export interface BridgeHost extends Bridge {
  /** For every page that the window's contents ever hold. */
  openLink(contents: WebContents): Link;
}

export function createBridge(): BridgeHost {
  const channels = createChannels();

  return {
    handle: channels.handle,
    answerSync: channels.answerSync,

    openLink(contents) {
      const link = createLink(channels.call);
      contents.ipc.on("shell:line", ({ ports: [port] }) => {
        if (port) link.connect(endOf(port));
      });
      contents.ipc.on("shell:read", (event, channel: string) => {
        let answer: Uint8Array | null = null;
        try {
          const snapshot = channels.read(channel);
          if (snapshot !== undefined) answer = whole(encode(snapshot));
        } finally {
          // The page stands still until it is answered, also after a snapshot that failed.
          event.returnValue = answer;
        }
      });
      return link;
    },
  };
}

function endOf(port: MessagePortMain): PageEnd {
  return {
    post: (message) => port.postMessage(whole(message)),
    close: () => port.close(),
    listen(hear, closed) {
      port.on("message", ({ data }) => hear(data));
      port.on("close", closed);
      port.start();
    },
  };
}

/** The codec cuts its messages from a larger piece of memory, which would travel along. */
const whole = (message: Uint8Array) => Uint8Array.from(message);

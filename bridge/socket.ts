/** The line from a page in a driven browser: a socket, and for what can't wait a request that holds the page up. */
import type { Line } from "./host.ts";

export function openSocket(secret: string): Line {
  const socket = new WebSocket(`ws://${location.host}/`, ["mivo", secret]);
  socket.binaryType = "arraybuffer";
  /** Messages from before the line is open, then none. */
  let early: Uint8Array<ArrayBuffer>[] | null = [];
  socket.onopen = () => {
    for (const message of early ?? []) socket.send(message);
    early = null;
  };

  return {
    send(message) {
      if (early) early.push(message);
      else socket.send(message);
    },
    listen(hear, closed) {
      socket.onmessage = ({ data }) => hear(new Uint8Array(data));
      socket.onclose = closed;
    },
    read(channel) {
      const request = new XMLHttpRequest();
      request.open("POST", `/boot/${encodeURIComponent(channel)}`, false);
      request.setRequestHeader("Authorization", secret);
      // A synchronous request gives text only: this type keeps each byte in one character.
      request.overrideMimeType("text/plain; charset=x-user-defined");
      request.send();
      return request.status === 200 ? bytesOf(request.responseText) : null;
    },
  };
}

/** Counted by hand: a large show has millions of them, which an iterator takes a second for. */
function bytesOf(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i);
  return bytes;
}

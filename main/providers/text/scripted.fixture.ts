/*
 * Starts an HTTP server on the local machine that keeps the JSON body of a request in `asked` and
 * answers with the status and pieces set on the returned object. The handler reads that object
 * while it answers, so a test sets it before it sends, and the settings stay for later requests.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as sleep } from "node:timers/promises";
import { afterAll } from "vitest";

/** A service that streams exactly what a test has it write. */

export const DROP = Symbol("the connection drops");
export const STALL = Symbol("nothing more comes");

export interface Scripted {
  readonly base: string;
  status: number;
  /** Each travels by itself. */
  pieces: readonly (string | Uint8Array | symbol)[];
  /** The body of the last request. */
  asked: unknown;
}

export async function scriptedService(): Promise<Scripted> {
  const server = createServer(async (request, response) => {
    const body: Buffer[] = [];
    for await (const chunk of request) body.push(chunk);
    service.asked = JSON.parse(Buffer.concat(body).toString());
    response.writeHead(service.status);
    for (const piece of service.pieces) {
      // Returning without `end` leaves the response open, so the client goes on waiting until
      // `afterAll` closes the connections.
      if (piece === STALL) return;
      if (typeof piece === "symbol") response.destroy();
      else response.write(piece);
      await sleep(5);
    }
    response.end();
  });
  // Port 0 has the system pick a free port, which `address()` can tell only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = server.address() as AddressInfo;
  const service: Scripted = {
    base: `http://127.0.0.1:${port}`,
    status: 200,
    pieces: [],
    asked: undefined,
  };
  return service;
}

export const event = (data: unknown): string => `data: ${JSON.stringify(data)}\n\n`;

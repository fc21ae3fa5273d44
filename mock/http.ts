/*
 * Turns a request's stream into a value for the services, and writes their replies back as JSON,
 * bytes or events. Reading uses the stream up, so a body can be read once per request.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { setTimeout as sleep } from "node:timers/promises";
import { Refused, type Reply, type Turn } from "./exchange.ts";

/** How requests are read and answers written. */

/** JSON as its value, a form as its fields. */
export async function bodyOf(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  const bytes = Buffer.concat(chunks);
  if (bytes.length === 0) return {};
  const type = request.headers["content-type"] ?? "";
  if (type.startsWith("multipart/form-data")) {
    // The whole content type is handed on because it names the boundary between the form's parts.
    const form = await new Response(bytes, { headers: { "Content-Type": type } }).formData();
    return Object.fromEntries(form);
  }
  try {
    return JSON.parse(bytes.toString());
  } catch {
    throw new Refused(400, "The request is not JSON.");
  }
}

/** Sends an answer, or the half of it that the turn allows. */
export async function send(
  response: ServerResponse,
  reply: Reply,
  { ends }: Turn,
  paceMs: number,
): Promise<void> {
  const broken = ends === "cut" || ends === "stall";
  if ("events" in reply) {
    response.writeHead(200, { "Content-Type": "text/event-stream" });
    // A fractional end is cut down: of five events, two are sent.
    const events = broken ? reply.events.slice(0, reply.events.length / 2) : reply.events;
    for (const event of events) {
      response.write(event);
      await sleep(paceMs);
    }
  } else {
    const bytes = "bytes" in reply ? reply.bytes : Buffer.from(JSON.stringify(reply.json));
    // The length announced is that of the whole body even when half is written, so the client can
    // tell that the rest is missing.
    response.writeHead("json" in reply ? (reply.status ?? 200) : 200, {
      "Content-Type": "bytes" in reply ? reply.mediaType : "application/json",
      "Content-Length": bytes.length,
      ...("json" in reply && reply.headers),
    });
    response.write(broken ? bytes.subarray(0, bytes.length / 2) : bytes);
  }
  // A stalled answer is neither ended nor destroyed: the connection stays open and silent.
  if (!broken) response.end();
  else if (ends === "cut") {
    // What was written has to leave first.
    await sleep(20);
    response.destroy();
  }
}

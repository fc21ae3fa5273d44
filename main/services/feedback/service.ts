/*
 * Carries notes to the service and back over HTTP, and reduces each ending to an Outcome that the
 * rounds can act on. Sending, asking and removing share one request function, which hands the
 * status and the parsed body to outcomeOf. Failures come back as values, so callers look at ok
 * instead of catching.
 */
import type { FeedbackProblem } from "../../../shared/feedback.ts";
import { isRecord } from "../../../shared/values.ts";
import { readShort } from "../../providers/body.ts";
import { exchange } from "../../providers/transport.ts";
import type { KeptFeedbackNote } from "./notes.ts";
import type { FeedbackRequest } from "./request.ts";

/** The maker's feedback service. */

const TIMEOUT_MS = 15_000;

/** How a request ended; without a status, no answer came. */
type Outcome =
  { ok: true; answer: unknown } | { ok: false; problem: FeedbackProblem; status?: number };

type OwnedNote = Pick<KeptFeedbackNote, "request" | "secret">;

export interface FeedbackService {
  /** The same note may be sent again: the service keeps it once. */
  send(request: FeedbackRequest): Promise<Outcome>;
  ask(note: OwnedNote): Promise<Outcome>;
  remove(note: OwnedNote): Promise<Outcome>;
}

export interface ServiceDeps {
  base: string;
  /** Of the desk. */
  version: string;
}

/**
 * The order matters: a 500 whose body says "unavailable" is "closed", while any other 500 falls
 * through to "busy". A 404 becomes "refused" but keeps its status, by which askOne knows that the
 * note is gone.
 */
function outcomeOf(status: number, answer: unknown): Outcome {
  if (status >= 200 && status < 300) return { ok: true, answer };
  const failed = (problem: FeedbackProblem): Outcome => ({ ok: false, problem, status });
  if (status === 429) return failed("busy");
  if (status === 503 || (isRecord(answer) && answer.error === "unavailable")) {
    return failed("closed");
  }
  return failed(status >= 500 ? "busy" : "refused");
}

/** Undefined for what is no JSON. */
function parsed(text: string | undefined): unknown {
  // A missing body is parsed as an empty text, which throws and gives undefined. With a 2xx status
  // the outcome is still ok, so callers must check the answer itself.
  try {
    return JSON.parse(text ?? "");
  } catch {
    return undefined;
  }
}

export function createFeedbackService({ base, version }: ServiceDeps): FeedbackService {
  const address = `${base.replace(/\/+$/, "")}/v1/feedback`;

  async function request(
    method: "GET" | "POST" | "DELETE",
    url: string,
    headers: Readonly<Record<string, string>>,
    body: string | null = null,
  ): Promise<Outcome> {
    try {
      const response = await exchange(url, {
        method,
        headers: { accept: "application/json", "user-agent": `Mivo/${version}`, ...headers },
        body,
        redirect: "error",
        signal: AbortSignal.timeout(TIMEOUT_MS),
      });
      return outcomeOf(response.status, parsed(await readShort(response)));
    } catch {
      // No status is set, so a timeout is not mistaken for an answer.
      return { ok: false, problem: "offline" };
    }
  }

  // The secret travels in these two requests only; send posts the request, which holds just its
  // hash.
  const about = (method: "GET" | "DELETE", { request: { id }, secret }: OwnedNote) =>
    request(method, `${address}/${id}`, { authorization: `Bearer ${secret}` });

  return {
    send: (note) =>
      request("POST", address, { "content-type": "application/json" }, JSON.stringify(note)),
    ask: (note) => about("GET", note),
    remove: (note) => about("DELETE", note),
  };
}

import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type ServerResponse,
} from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import {
  type Account,
  type Asked,
  type Fields,
  type Operation,
  Refused,
  type Reply,
  type Route,
  type Turn,
  type Work,
} from "./exchange.ts";
import { bodyOf, send } from "./http.ts";
import { createJobs } from "./jobs.ts";
import { createMemory, type Memory } from "./memory.ts";
import { type ServiceId, services } from "./services.ts";

/**
 * Stands in for the providers' services on the loopback address: each under its provider's id, speaking its own
 * protocol. Tests tell it how requests are to end, and ask it afterwards what reached it.
 */

export interface MockOptions {
  /** 0 takes any free port. */
  port?: number;
  /** How long a job takes. */
  workMs?: number;
  /** Between two pieces of a streamed answer. */
  paceMs?: number;
  /** Where jobs, accounts and notes are kept for the next start; without one they end with this. */
  folder?: string;
}

/** A request that reached a service. Long texts are cut: references travel as megabytes of base64. */
export interface Seen {
  provider: ServiceId;
  operation: Operation;
  path: string;
  headers: IncomingHttpHeaders;
  body: unknown;
}

export interface Mock {
  origin: string;
  requests: Seen[];
  /** What the services took on, each in turn. */
  work: (Work & { provider: ServiceId })[];
  accounts: Record<ServiceId, Account>;
  /** How the next requests of that kind are to end; scripts of one kind follow each other. */
  script(provider: ServiceId, operation: Operation, turn: Turn, times?: number): void;
  close(): Promise<void>;
}

const TEXT_MAX = 2000;
/** Whoever comes later has lost their clip, as with the real services. */
const JOBS_KEPT_MS = 7 * 24 * 60 * 60 * 1000;

const shortened = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (_key, member: unknown) =>
      typeof member === "string" && member.length > TEXT_MAX
        ? `${member.slice(0, 60)}… (${member.length} characters)`
        : member,
    ),
  );

/** The answer that a test wants in place of the service's own. */
function scripted({ status, body, headers = {}, redirect }: Turn): Reply | undefined {
  if (redirect !== undefined) return { json: {}, status: 307, headers: { Location: redirect } };
  if (status === undefined) return undefined;
  return { json: body ?? { error: { message: "scripted failure" } }, status, headers };
}

export async function startMock({
  port = 0,
  workMs = 0,
  paceMs = 0,
  folder,
}: MockOptions = {}): Promise<Mock> {
  const requests: Seen[] = [];
  const work: Mock["work"] = [];
  const scripts: { provider: ServiceId; operation: Operation; turn: Turn; times: number }[] = [];
  const memory = <Value>(name: string, keptMs?: number): Memory<Value> =>
    folder === undefined ? new Map() : createMemory(join(folder, name), keptMs);
  const account = (): Account => ({ credits: 100, used: 0, keyLimit: null });
  const ids = Object.keys(services) as ServiceId[];
  const books = memory<Account>("accounts");
  const accounts = Object.fromEntries(
    ids.map((id) => [id, books.get(id) ?? account()]),
  ) as Mock["accounts"];
  const jobs = createJobs(workMs, memory("jobs", JOBS_KEPT_MS));
  const notes = memory<Fields>("notes");
  let origin = "";

  function nextTurn(provider: ServiceId, operation: Operation): Turn {
    const script = scripts.find(
      (each) => each.provider === provider && each.operation === operation && each.times > 0,
    );
    if (!script) return {};
    script.times--;
    return script.turn;
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? "/", origin);
    const [, id = ""] = url.pathname.split("/");
    const provider = ids.find((each) => each === id);
    if (!provider) throw new Refused(404, `No service called ${id} is here.`);
    const asked: Asked = {
      method: request.method ?? "GET",
      path: url.pathname.slice(provider.length + 1),
      query: url.searchParams,
      headers: request.headers,
      body: await bodyOf(request),
    };
    const route: Route | undefined = services[provider](asked, {
      origin: `${origin}/${provider}`,
      account: accounts[provider],
      jobs,
      notes,
      charge({ usd, ...order }, turn) {
        const costUsd = turn.costUsd ?? (turn.job ? 0 : usd);
        accounts[provider].used += costUsd;
        books.set(provider, accounts[provider]);
        work.push({ provider, ...order, costUsd });
        return costUsd;
      },
    });
    if (!route) throw new Refused(404, `${asked.method} ${asked.path} is no address of ${id}.`);
    const { operation } = route;
    const { path, headers } = asked;
    requests.push({ provider, operation, path, headers, body: shortened(asked.body) });

    const turn = nextTurn(provider, operation);
    if (turn.delayMs) await sleep(turn.delayMs);
    await turn.after;
    if (turn.ends === "silent") return;
    if (turn.ends === "reset-before") {
      request.socket.resetAndDestroy();
      return;
    }
    const reply = scripted(turn) ?? (await route.answer(turn));
    if (turn.ends === "reset-after") request.socket.resetAndDestroy();
    else await send(response, reply, turn, paceMs);
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      if (response.headersSent) {
        response.destroy();
        return;
      }
      const message = error instanceof Error ? error.message : String(error);
      const { status, body } = error instanceof Refused ? error : new Refused(500, message);
      response.writeHead(status, { "Content-Type": "application/json" });
      response.end(JSON.stringify(body));
    });
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, "127.0.0.1", resolve);
  });
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    origin,
    requests,
    work,
    accounts,
    script(provider, operation, turn, times = 1) {
      scripts.push({ provider, operation, turn, times });
    },
    async close() {
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

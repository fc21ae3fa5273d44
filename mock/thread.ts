import { setTimeout as sleep } from "node:timers/promises";
import { parentPort, workerData } from "node:worker_threads";
import { startMock } from "./server.ts";

/** The services in a thread of the desk's own process: they are there as long as it is. */

const AGAIN_MS = 500;
/** Found on each account at every start: nobody can pay in here. */
const PLAY_MONEY_USD = 1000;
const { port, folder }: { port: number; folder: string } = workerData;

/** The last desk of the profile may still be ending, and has the port until then. */
async function serve(): Promise<void> {
  try {
    const { accounts } = await startMock({ port, folder, workMs: 8_000, paceMs: 15 });
    for (const account of Object.values(accounts)) {
      account.credits = account.used + PLAY_MONEY_USD;
    }
  } catch (error) {
    if (!(error instanceof Error && "code" in error && error.code === "EADDRINUSE")) throw error;
    parentPort?.postMessage("taken");
    await sleep(AGAIN_MS);
    await serve();
  }
}

await serve();
parentPort?.postMessage("open");

/**
 * From launch to the first drawn frame, beside the same Chromium opening a plain page, and with a large show to open
 * beside reading it once.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { WebSocket } from "ws";
import { createStartMark } from "../main/desk/folders/startMark.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { startMock } from "../mock/server.ts";
import { openDisplay } from "../scripts/display.mjs";
import { CANVAS } from "../shared/canvas.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, median, millis } from "./limits.ts";

const RUNS = 15;
/**
 * As many lines as take Chromium about as long as the desk's first page. An empty one tells how fast Chromium starts, and
 * not how fast it draws: how much the two differ is another thing on each machine.
 */
const LINES = `document.body.innerHTML="<p>A harbour at night, <b>wet stones</b></p>".repeat(10000)`;
const PLAIN = `data:text/html,<title>Plain</title><body style='background:${encodeURIComponent(CANVAS)}'><script>${LINES}</script>`;
/** When the page drew first, by the clock that this process reads too. */
const FIRST_FRAME = `new Promise((tell) =>
  new PerformanceObserver((list) =>
    tell(performance.timeOrigin + list.getEntriesByName("first-paint")[0].startTime),
  ).observe({ type: "paint", buffered: true }))`;

interface Program {
  /** Its command line, given the folder that keeps its state from run to run. */
  command(folder: string): [program: string, ...args: string[]];
  /** Where Chromium writes the port that it takes orders on. */
  portFile: string;
  /** How the address of the page begins. */
  page: string;
}

const desk: Program = {
  command: (folder) => [process.execPath, "dist/main/index.js", `--user-data-dir=${folder}`],
  portFile: "chromium/DevToolsActivePort",
  page: "http://127.0.0.1:",
};
const plain: Program = {
  command: (folder) => [
    process.env.MIVO_CHROMIUM ?? "chromium",
    `--app=${PLAIN}`,
    `--user-data-dir=${folder}`,
    "--no-first-run",
    "--disable-background-networking",
    ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
  ],
  portFile: "DevToolsActivePort",
  page: "data:",
};

async function launch({ command, portFile, page }: Program, folder: string): Promise<number> {
  rmSync(join(folder, portFile), { force: true });
  const [program, ...args] = command(folder);
  const started = performance.timeOrigin + performance.now();
  const running = spawn(program, [...args, "--remote-debugging-port=0"], {
    stdio: "ignore",
    // Certificates that every Node.js of a machine is told to read are no part of the desk.
    env: { ...process.env, NODE_EXTRA_CA_CERTS: undefined, MIVO_MOCK_PROVIDERS: mock.origin },
  });
  const ended = once(running, "exit");
  const tooSoon = ended.then(() => {
    throw new Error(`${program} ended before it drew anything.`);
  });
  const drawn = portIn(join(folder, portFile))
    .then((port) => addressOf(port, page))
    .then((address) => ask(address, FIRST_FRAME));
  try {
    return (await Promise.race([drawn, tooSoon])) - started;
  } finally {
    running.kill("SIGTERM");
    await ended;
  }
}

async function portIn(file: string): Promise<string> {
  while (!existsSync(file)) await sleep(5);
  return readFileSync(file, "utf8").split("\n")[0] || portIn(file);
}

async function addressOf(port: string, page: string): Promise<string> {
  const list = await fetch(`http://127.0.0.1:${port}/json/list`);
  const pages: { url: string; webSocketDebuggerUrl: string }[] = JSON.parse(await list.text());
  const found = pages.find(({ url }) => url.startsWith(page));
  if (found) return found.webSocketDebuggerUrl;
  await sleep(5);
  return addressOf(port, page);
}

async function ask(address: string, expression: string): Promise<number> {
  const socket = new WebSocket(address);
  await once(socket, "open");
  const params = { expression, awaitPromise: true, returnByValue: true };
  socket.send(JSON.stringify({ id: 1, method: "Runtime.evaluate", params }));
  const [answer] = await once(socket, "message");
  socket.close();
  // Without a result the document changed while it was asked.
  return JSON.parse(String(answer)).result?.result.value ?? ask(address, expression);
}

const folder = mkdtempSync(join(tmpdir(), "mivo-start-"));
const show = join(folder, "show");
writeFolder(show, largeShow());
const profile = join(folder, "opening");
mkdirSync(profile);
/** A desk that ends as soon as it drew may not have noted yet that the show let its page come. */
function nameLast(): string {
  createStartMark(profile).remove();
  writeFileSync(join(profile, "settings.json"), JSON.stringify({ last: show }));
  return profile;
}
const closeDisplay = await openDisplay();
const mock = await startMock();
const times: Record<"desk" | "plain" | "opening" | "reading", number>[] = [];
// Each beside the other, so that whatever else the machine does meets both.
for (let run = 0; run <= RUNS; run++) {
  times.push({
    desk: await launch(desk, join(folder, "desk")),
    plain: await launch(plain, join(folder, "plain")),
    opening: await launch(desk, nameLast()),
    reading: await millis(() => new ProjectStore(show).state()),
  });
}
closeDisplay();
await mock.close();
rmSync(folder, { recursive: true, force: true, maxRetries: 5 });

// The first start of a profile is not the one that a creator waits for every day.
times.shift();
const typical = (of: (time: (typeof times)[number]) => number) => median(times.map(of));
const [deskMs, plainMs] = [typical((time) => time.desk), typical((time) => time.plain)];
console.log(`the desk ${deskMs.toFixed(0)} ms, a plain page ${plainMs.toFixed(0)} ms`);
const ratio = typical((time) => time.desk / time.plain);
hold("the desk's first frame beside a plain page's", ratio, 1.4, " times");
const opening = typical((time) => time.opening / (time.desk + time.reading));
hold("the first frame with 3,000 takes, over the one without a show and one reading", opening, 1.2);

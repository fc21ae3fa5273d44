import { deskOn } from "./writer.fixture.ts";
import { createWriter } from "./writer.ts";

/** A desk in a process of its own, which has the second episode of a show written. */

const [, , home = "", root = "", origin = ""] = process.argv;

const { desk, folder } = deskOn(home, origin);
await desk.catalog().load();
desk.locks.acquire(root);
folder.enter(root, { writer: true });

const { quoteWriting, run } = createWriter(desk).forShows;
const task = { task: "episode", n: 2 } as const;
const { usd, model: modelKey, basis } = await quoteWriting(task);
await run({ task, modelKey, usd: usd ?? Number.NaN, basis });
process.exit();

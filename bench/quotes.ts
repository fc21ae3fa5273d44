/*
 * Writes a large show to disk, connects a writer through a mock of the providers and asks for one
 * quote while that mock still answers. The mock is then closed, and further quotes are timed
 * against the state of the same store.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { quoteWriting } from "../main/agent/quotes.ts";
import { createCatalog } from "../main/providers/catalog.ts";
import { createConnections } from "../main/providers/connections.ts";
import { mockEndpoints } from "../main/providers/hosts.ts";
import { createVault } from "../main/providers/vault.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { startMock } from "../mock/server.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, timesAsLong } from "./limits.ts";

/** The price on a writing button of a large show, once the writer's own price was read. */

const home = mkdtempSync(join(tmpdir(), "mivo-bench-quotes-"));
const root = join(home, "show");
writeFolder(root, largeShow());
const store = new ProjectStore(root);

const mock = await startMock();
const endpoints = mockEndpoints(mock.origin);
/**
 * Stores the key as the bytes of its text, so the measurement needs no keychain of the system.
 */
const plainly = { canEncrypt: () => true, encrypt: Buffer.from, decrypt: String };
const vault = createVault(home, plainly);
vault.set("openrouter", "sk-or-v1-stand-in", "pasted");
const noApple = { state: () => undefined, check: () => Promise.reject(), access: () => null };
const connections = createConnections({ vault, apple: noApple, endpoints });
const catalog = createCatalog(home, endpoints, () => {});
await catalog.load();

const desk = { store: () => store, catalog: () => catalog, connections, smoke: false };
/**
 * The show has episodes 1 to 30, so this prices writing the next one.
 */
const quote = () => quoteWriting(desk, { task: "episode", n: 31 });
/**
 * This first quote has to come before the mock closes, as it may still ask for the price.
 */
const { usd } = await quote();
if (usd === null) throw new Error("The writing has no price.");
await mock.close();

/**
 * Each of the 21 rounds times one reading of the state and then one quote, and the median ratio
 * counts.
 */
const ratio = await timesAsLong(quote, () => store.state());
hold("a writing quote, over one reading of a folder of 3,000 takes", ratio, 3);

rmSync(home, { recursive: true, force: true });

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { Turn } from "../../mock/exchange.ts";
import { type Mock, startMock } from "../../mock/server.ts";
import { PROVIDERS } from "../../shared/catalog/providers.ts";
import type { ProviderId } from "../../shared/records.ts";
import { createFakeShell } from "../shell/fake.fixture.ts";
import type { Apple, AppleModel } from "./appleIntelligence.ts";
import { type Connections, createConnections } from "./connections.ts";
import { mockEndpoints } from "./hosts.ts";
import { createVault, type Vault } from "./vault.ts";

const KEY = "a1b2c3d4-the-creators-key";

let mock: Mock;
let profile: string;
let vault: Vault;
let apple: { [Operation in keyof Apple]: ReturnType<typeof vi.fn<Apple[Operation]>> };
let connections: Connections;

beforeAll(async () => {
  mock = await startMock();
});
afterAll(() => mock.close());
beforeEach(() => {
  mock.requests.length = 0;
  profile = mkdtempSync(join(tmpdir(), "mivo-connections-test-"));
  vault = createVault(profile, createFakeShell());
  apple = { state: vi.fn(), check: vi.fn(), access: vi.fn(() => "/the/helper") };
  connections = createConnections({ vault, apple, endpoints: mockEndpoints(mock.origin) });
});
afterEach(() => rmSync(profile, { recursive: true }));

const keyFor = (id: ProviderId) => (id === "ollama" ? `${mock.origin}/ollama/` : KEY);

function ask(id: ProviderId) {
  vault.set(id, keyFor(id), "pasted");
  return connections.test(id);
}

test.each<[ProviderId, object]>([
  [
    "byteplus",
    {
      account: [
        { key: "models", text: "Seedream 5.0 Pro · Seedance 2.5" },
        { key: "region", text: "ap-southeast-1" },
      ],
    },
  ],
  [
    "elevenlabs",
    {
      account: [
        { key: "plan", text: "creator" },
        { key: "charactersLeft", count: 98_800 },
      ],
    },
  ],
  [
    "runware",
    {
      account: [
        { key: "spendable", usd: 100, bound: "balance", complete: true },
        { key: "balance", usd: 100 },
      ],
    },
  ],
  ["anthropic", { account: [] }],
  ["openai", { account: [] }],
  [
    "ollama",
    {
      account: [{ key: "localModels", count: 3 }],
      models: ["ollama:llama3.2:3b", "ollama:qwen3:8b", "ollama:gpt-oss:120b-cloud"],
      elsewhere: { "ollama:gpt-oss:120b-cloud": "ollama.com" },
    },
  ],
])("%s tells what its account holds", async (id, told) => {
  const before = connections.info(id);
  expect([before.connected, "account" in before, "checkedAt" in before]).toEqual([
    false,
    false,
    false,
  ]);
  const info = await ask(id);
  expect(info).toMatchObject({ connected: true, origin: "pasted", ...told });
  expect(info).toHaveProperty("checkedAt");
  expect(info).not.toHaveProperty("error");
});

/* OpenRouter's two halves */

const CREDITS = { status: 200, body: { data: { total_credits: 10, total_usage: 4 } } };
const keyOf = (data: object): Turn => ({ status: 200, body: { data } });
const FAILS: Turn = { status: 500 };
const balance = { key: "balance", usd: 6 };

test.each<[string, Turn, Turn, object[]]>([
  [
    "a key that may spend less than the account holds",
    CREDITS,
    keyOf({ limit: 5, usage: 1 }),
    [
      { key: "spendable", usd: 4, bound: "key-limit", complete: true },
      balance,
      { key: "keyLimit", usd: 5 },
      { key: "keySpent", usd: 1 },
    ],
  ],
  [
    "a key that may spend exactly what the account holds",
    CREDITS,
    keyOf({ limit: 50, limit_remaining: 6 }),
    [
      { key: "spendable", usd: 6, bound: "balance", complete: true },
      balance,
      { key: "keyLimit", usd: 50 },
    ],
  ],
  [
    "a key without a limit",
    CREDITS,
    keyOf({ limit: null, limit_remaining: null, usage: 4 }),
    [
      { key: "spendable", usd: 6, bound: "balance", complete: true },
      balance,
      { key: "keyUncapped" },
      { key: "keySpent", usd: 4 },
    ],
  ],
  [
    "an unread key",
    CREDITS,
    FAILS,
    [
      { key: "spendable", usd: 6, bound: "balance", complete: false, missing: "key" },
      balance,
      { key: "keyUnknown" },
    ],
  ],
  [
    "an unread balance",
    { status: 200, body: { data: { total_credits: "10", total_usage: 4 } } },
    keyOf({ limit: 5, usage: 1 }),
    [
      { key: "spendable", usd: 4, bound: "key-limit", complete: false, missing: "balance" },
      { key: "keyLimit", usd: 5 },
      { key: "keySpent", usd: 1 },
    ],
  ],
  [
    "a key that may not read the balance, and is told of an empty one",
    { status: 200, body: { data: { total_credits: 0, total_usage: 0 } } },
    keyOf({ limit: null, usage: 1 }),
    [{ key: "keyUncapped" }, { key: "keySpent", usd: 1 }],
  ],
  [
    "a key that may not read the balance, and is told so",
    { status: 403 },
    keyOf({ limit: null, usage: 1 }),
    [{ key: "keyUncapped" }, { key: "keySpent", usd: 1 }],
  ],
])("OpenRouter with %s", async (_, credits, key, account) => {
  mock.script("openrouter", "account", credits);
  mock.script("openrouter", "key", key);
  expect((await ask("openrouter")).account).toEqual(account);
});

/* Failures */

const NO: Turn = { status: 401 };

const REFUSED = "OpenRouter did not accept this key.";
const AWAY: Turn = { ends: "reset-before" };

test.each<[string, Turn, Turn, string, true | undefined]>([
  ["refuses the key", NO, NO, REFUSED, true],
  ["refuses the key once and fails once", FAILS, NO, REFUSED, true],
  [
    "keeps the balance to itself and fails once",
    { status: 403 },
    FAILS,
    "OpenRouter 500",
    undefined,
  ],
  ["is out of reach", AWAY, AWAY, "fetch failed", undefined],
  [
    "is a hotel's page that asks for a room number",
    { status: 200, body: "<html>" },
    { status: 200, body: "<html>" },
    "OpenRouter: the answer tells nothing of this key.",
    undefined,
  ],
])("when OpenRouter %s, the test says so", async (_, credits, key, error, refused) => {
  await ask("openrouter");
  mock.script("openrouter", "account", credits);
  mock.script("openrouter", "key", key);
  const info = await connections.test("openrouter");
  expect(info).toMatchObject({ connected: true, error });
  // What was read earlier is gone.
  expect([info.account, info.refused]).toEqual([undefined, refused]);
});

test.each<[Exclude<ProviderId, "apple">, number, string, true | undefined]>([
  ["anthropic", 401, "Anthropic 401", true],
  ["openai", 403, "OpenAI 403", true],
  ["openai", 503, "OpenAI 503", undefined],
  ["ollama", 404, "Ollama 404", undefined],
])(
  "%s answering %i is worded so that its status can be read",
  async (id, status, error, refused) => {
    mock.script(id, "account", { status });
    const info = await ask(id);
    expect([info.connected, info.error, info.refused]).toEqual([true, error, refused]);
  },
);

test.each<[status: number, code: string, refused?: true | undefined, noCredit?: true]>([
  [401, "AuthenticationError", true],
  [403, "AccessDenied"],
  [403, "AccountOverdueError", undefined, true],
])("BytePlus answering %i %s to a key's test", async (status, code, refused, noCredit) => {
  const message = "The request failed.";
  mock.script("byteplus", "account", { status, body: { error: { code, message } } });
  const info = await ask("byteplus");
  expect([info.connected, info.refused, info.noCredit]).toEqual([true, refused, noCredit]);
});

test("an ElevenLabs key that may speak but not read its account is connected", async () => {
  const detail = {
    status: "missing_permissions",
    message: "The API key you used is missing the permission user_read to execute this operation.",
  };
  mock.script("elevenlabs", "account", { status: 401, body: { detail } });
  const info = await ask("elevenlabs");
  expect(info).toMatchObject({ connected: true, account: [] });
  expect([info.error, info.refused]).toEqual([undefined, undefined]);
  mock.script("elevenlabs", "account", {
    status: 401,
    body: { detail: { status: "invalid_api_key", message: "Invalid API key" } },
  });
  expect(await ask("elevenlabs")).toMatchObject({ refused: true });
});

test("a key that no request can carry is refused without asking anybody", async () => {
  vault.set("openrouter", "sk-or-v1-12…ab", "pasted");
  const info = await connections.test("openrouter");
  expect(info).toMatchObject({ connected: true, refused: true });
  expect(info.error).toMatch(/nothing was sent/);
  expect(mock.requests).toEqual([]);
});

test("no key stands in an address, in what is told of a connection, or follows a redirect", async () => {
  const services = PROVIDERS.flatMap(({ id }) => (id === "apple" ? [] : [id]));
  const answers: Turn[] = [
    { status: 401, body: { error: { message: `The key ${KEY} is not valid` } } },
    { redirect: "/openai/v1/models" },
  ];
  for (const turn of answers) {
    for (const id of services) {
      mock.script(id, "account", turn);
      mock.script(id, "key", turn);
      const info = await ask(id);
      expect(info).toHaveProperty("error");
      expect(JSON.stringify(info)).not.toContain(KEY);
    }
  }
  // Two requests for OpenRouter's halves, one for each of the others.
  expect(mock.requests).toHaveLength(answers.length * (services.length + 1));
  expect(mock.requests.filter(({ path }) => path.includes(KEY))).toEqual([]);
});

test.each([KEY, "http://me:my-password@127.0.0.1:1", "file:///etc/passwd"])(
  "%s is no address of an Ollama server, and is not repeated",
  async (pasted) => {
    vault.set("ollama", pasted, "pasted");
    const { error } = await connections.test("ollama");
    expect(error).toContain("this is no address that Mivo can ask");
    expect(error).not.toMatch(/my-password|creators-key/);
  },
);

test("a test says nothing of the key that came after it", async () => {
  mock.script("runware", "account", { delayMs: 50 });
  const asked = ask("runware");
  vault.set("runware", "the key of another account", "pasted");
  expect(await asked).not.toHaveProperty("account");

  await ask("runware");
  vault.set("runware", "the key of another account", "pasted");
  expect(connections.info("runware")).not.toHaveProperty("account");

  await ask("runware");
  connections.forget("runware");
  expect(connections.info("runware")).toEqual({
    id: "runware",
    name: "Runware",
    capabilities: ["image", "video"],
    access: "key",
    connected: false,
  });
});

test("all that have a key are tested, and Apple", async () => {
  vault.set("openrouter", KEY, "oauth");
  vault.set("anthropic", KEY, "pasted");
  await connections.testAll();
  expect(new Set(mock.requests.map(({ provider }) => provider))).toEqual(
    new Set(["openrouter", "anthropic"]),
  );
  expect(apple.check).toHaveBeenCalledOnce();
  expect(connections.list().map(({ id }) => id)).toEqual(PROVIDERS.map(({ id }) => id));
});

test("a call is given the key, the server's address or the helper", () => {
  vault.set("openai", KEY, "pasted");
  expect(["openai", "ollama", "apple", "anthropic", "constructor"].map(connections.access)).toEqual(
    [KEY, "http://127.0.0.1:11434", "/the/helper", null, null],
  );
});

/* The Mac's own models */

const ready = (contextSize: number, limitReached = false): AppleModel => ({
  available: true,
  contextSize,
  languages: [],
  quota: { limitReached, approaching: false },
});

test("Apple is connected by what can run now", () => {
  const read = (onDevice: AppleModel, cloud: AppleModel) => {
    const models = { "on-device": onDevice, "private-cloud": cloud };
    apple.state.mockReturnValue({ models, checkedAt: "2026-03-14T09:30:00.000Z" });
    const { connected, models: keys, unavailable, account } = connections.info("apple");
    return { connected, keys, unavailable, account };
  };
  expect(connections.info("apple").connected).toBe(false);
  expect(read({ available: false, reason: "modelNotReady" }, ready(32_768, true))).toEqual({
    connected: false,
    keys: [],
    unavailable: "modelNotReady",
    account: [
      {
        key: "privateCloud",
        ready: true,
        context: 32_768,
        quota: { limitReached: true, approaching: false },
      },
    ],
  });
  expect(read(ready(4096), { available: false, reason: "unsupportedOS" })).toEqual({
    connected: true,
    keys: ["apple:on-device"],
    unavailable: undefined,
    account: [
      { key: "context", count: 4096 },
      { key: "privateCloud", ready: false, reason: "unsupportedOS" },
    ],
  });
});

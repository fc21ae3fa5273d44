import { expect, test } from "vitest";
import { providerSpec } from "../catalog/providers.ts";
import type { AccountFact, ProviderInfo } from "../connections.ts";
import { purseOf } from "./purse.ts";

const READ = "2026-01-01T12:00:00.000Z";
const spendable: AccountFact = { key: "spendable", usd: 4, bound: "balance", complete: true };
const info: ProviderInfo = {
  ...providerSpec("openrouter"),
  connected: true,
  checkedAt: READ,
  account: [{ key: "balance", usd: 9 }, spendable],
};

test.each<[string, Partial<ProviderInfo>, unknown]>([
  ["a whole reading", {}, { usd: 4, complete: true, readAt: READ }],
  [
    "a reading without the key's limit",
    { account: [{ ...spendable, complete: false, missing: "key" }] },
    { usd: 4, complete: false, missing: "key", readAt: READ },
  ],
  ["a test that failed", { error: "offline" }, null],
  ["an account without what it can spend", { account: [{ key: "balance", usd: 9 }] }, null],
  ["a key that went", { connected: false }, null],
  ["a provider that bills afterwards", { id: "byteplus" }, null],
])("the purse of %s", (_, members, purse) => {
  expect(purseOf({ ...info, ...members })).toEqual(purse);
});

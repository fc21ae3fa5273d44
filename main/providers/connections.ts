import { APPLE_ON_DEVICE, APPLE_PRIVATE_CLOUD } from "../../shared/catalog/entries.ts";
import { findProvider, PROVIDERS, providerSpec } from "../../shared/catalog/providers.ts";
import type { AccountFact, ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { now, reasonOf } from "../store/recordFiles.ts";
import { type AccountAnswer, QUESTIONS } from "./accounts.ts";
import type { Apple, AppleReading } from "./appleIntelligence.ts";
import { Refusal, refusesKey } from "./failures.ts";
import { baseOf, type Endpoints } from "./hosts.ts";
import { bearer, headersOf } from "./http.ts";
import { scrub } from "./scrub.ts";
import type { Vault } from "./vault.ts";
import { withoutKey } from "./withoutKey.ts";

/** Which providers the desk can use, and what their accounts held when they were last asked. */

export interface ConnectionDeps {
  vault: Vault;
  apple: Apple;
  endpoints: Endpoints;
}

export interface Connections {
  list(): ProviderInfo[];
  info(id: string): ProviderInfo;
  /** Never fails: what went wrong is the provider's `error`. */
  test(id: ProviderId): Promise<ProviderInfo>;
  testAll(): Promise<void>;
  /** What a call needs: the key, the server's address, or the path of the Mac's helper. */
  access(id: string): string | null;
  forget(id: ProviderId): void;
}

interface Reading
  extends AccountAnswer,
    Pick<ProviderInfo, "checkedAt" | "error" | "refused" | "noCredit"> {}

const ERROR_MAX = 200;

const failureWords = (error: unknown, key: string): string =>
  scrub(withoutKey(reasonOf(error), key)).slice(0, ERROR_MAX);

/** A key that was copied as a service shortens it, "sk-or-v1-12…ab", fits in no request. */
function checkKey(id: ProviderId, key: string): void {
  const { name, access } = providerSpec(id);
  if (access === "key") headersOf(name, bearer(key));
}

async function ask(id: Exclude<ProviderId, "apple">, key: string, base: string): Promise<Reading> {
  const checkedAt = now();
  try {
    checkKey(id, key);
  } catch (error) {
    return { checkedAt, error: reasonOf(error), refused: true };
  }
  try {
    return { ...(await QUESTIONS[id]({ key, base })), checkedAt };
  } catch (error) {
    const refused = error instanceof Refusal && refusesKey(error);
    const noCredit = error instanceof Refusal && error.reason === "noCredit";
    return {
      checkedAt,
      error: failureWords(error, key),
      ...(refused && { refused }),
      ...(noCredit && { noCredit }),
    };
  }
}

function appleConnection(
  state: AppleReading | undefined,
): Omit<ProviderInfo, "id" | "name" | "capabilities" | "access"> {
  if (!state) return { connected: false };
  const { [APPLE_ON_DEVICE]: onDevice, [APPLE_PRIVATE_CLOUD]: cloud } = state.models;
  const account: AccountFact[] = [];
  const models: string[] = [];
  if (onDevice.available) {
    account.push({ key: "context", count: onDevice.contextSize });
    models.push(`apple:${APPLE_ON_DEVICE}`);
  }
  if (cloud.available) {
    const { contextSize: context, quota } = cloud;
    account.push({ key: "privateCloud", ready: true, context, ...(quota && { quota }) });
    if (!quota?.limitReached) models.push(`apple:${APPLE_PRIVATE_CLOUD}`);
  } else {
    account.push({ key: "privateCloud", ready: false, reason: cloud.reason });
  }
  return {
    connected: models.length > 0,
    account,
    checkedAt: state.checkedAt,
    models,
    ...(!onDevice.available && { unavailable: onDevice.reason }),
  };
}

export function createConnections({ vault, apple, endpoints }: ConnectionDeps): Connections {
  /** With the key that each was read with: another key may be another account's. */
  const readings = new Map<ProviderId, { key: string; reading: Reading }>();

  function info(wanted: string): ProviderInfo {
    const { id, name, capabilities, access } = providerSpec(wanted);
    const about = { id, name, capabilities, access };
    if (access === "system") return { ...about, ...appleConnection(apple.state()) };
    const kept = vault.meta(id);
    const key = vault.get(id);
    const last = readings.get(id);
    return {
      ...about,
      connected: key !== null,
      ...(kept && { hint: kept.hint, origin: kept.origin }),
      ...(last?.key === key && last?.reading),
    };
  }

  async function test(id: ProviderId): Promise<ProviderInfo> {
    if (id === "apple") {
      await apple.check();
      return info(id);
    }
    const key = vault.get(id);
    if (key !== null) {
      const reading = await ask(id, key, baseOf(id, endpoints));
      if (vault.get(id) === key) readings.set(id, { key, reading });
    }
    return info(id);
  }

  return {
    list: () => PROVIDERS.map(({ id }) => info(id)),
    info,
    test,
    async testAll() {
      await Promise.allSettled(PROVIDERS.map(({ id }) => test(id)));
    },
    access(wanted) {
      const spec = findProvider(wanted);
      if (!spec) return null;
      if (spec.access === "system") return apple.access();
      return vault.get(spec.id) ?? spec.defaultAccess ?? null;
    },
    forget(id) {
      vault.remove(id);
      readings.delete(id);
    },
  };
}

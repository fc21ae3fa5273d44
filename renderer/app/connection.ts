import { modelRef } from "../../shared/catalog/names.ts";
import { findProvider, providerOffered } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { httpStatusOf } from "../ui/wording/takes.ts";
import { translate } from "./words.ts";

/** Whether an account can be used, and why not, in the creator's words. */

/** What the last test of a connection found. */
export type Tested = Pick<ProviderInfo, "name" | "error" | "refused" | "noCredit">;

/** Main puts a status that tells all there is to tell at the end of its sentence. */
function trailingHttpStatus(error: string): number | undefined {
  const [, status] = /(?:^|[\s_])(\d{3})$/.exec(error.trim()) ?? [];
  return status ? Number(status) : undefined;
}

const isRefusal = (status: number | undefined): boolean => status === 401 || status === 403;

const refusesKey = ({ error = "", refused }: Tested): boolean =>
  refused ?? isRefusal(trailingHttpStatus(error));

/** A key that its service refuses connects nothing. One that could only not be tried may do. */
export const providerConnected = (info: ProviderInfo | undefined): info is ProviderInfo =>
  info?.connected === true && !refusesKey(info);

const TIMEOUT = /timed? ?out|aborted/i;
const NETWORK =
  /fetch failed|terminated|network|ENOTFOUND|ECONNREFUSED|ECONNRESET|EAI_AGAIN|getaddrinfo/i;

export function connectionProblemWords(tested: Tested, hidden = false): string {
  const { name: provider, error = "" } = tested;
  if (tested.noCredit) return translate("connections:error.noCredit", { provider });
  const status = trailingHttpStatus(error);
  if (refusesKey(tested)) {
    const refusedWith = status ?? httpStatusOf(error);
    return refusedWith
      ? translate("connections:error.refused", { provider, status: refusedWith })
      : translate("connections:error.refusedKey", { provider });
  }
  if (status) return translate("connections:error.status", { provider, status });
  if (TIMEOUT.test(error)) return translate("connections:error.timeout", { provider });
  if (NETWORK.test(error)) return translate("connections:error.network", { provider });
  return hidden
    ? translate("connections:error.otherHidden", { provider })
    : translate("connections:error.other", { provider, error });
}

export interface HeldTake {
  code: "connect" | "preview";
  /** Where the settings open; none for an account that this version does not know. */
  provider: ProviderId | undefined;
  /** Its name. */
  account: string;
}

/** Why no take can be made with a model just now: its account has no key, or is not offered yet. */
export function heldTakeReason(
  modelKey: string,
  providers: readonly ProviderInfo[],
  previews: boolean,
): HeldTake | undefined {
  const { provider } = modelRef(modelKey);
  if (!provider) return undefined;
  const info = providers.find(({ id }) => id === provider);
  const spec = findProvider(provider);
  const held = { provider: spec?.id, account: info?.name ?? spec?.name ?? provider };
  if (!providerOffered(provider, previews)) return { code: "preview", ...held };
  const hasNoKey = info?.access === "key" && !info.connected;
  return hasNoKey ? { code: "connect", ...held } : undefined;
}

import { originOf, plainOrigin, sameOrigin } from "../addresses.ts";
import type { ProviderContext } from "../contracts.ts";
import { download } from "../download.ts";
import { sparingKey } from "../failures.ts";
import type { Fields } from "../fields.ts";
import { APP_HEADERS } from "../hosts.ts";
import { bearer, postPaid, type RequestHeaders } from "../http.ts";

/** How OpenRouter is addressed, whatever is asked of it. */

export const OPENROUTER = "OpenRouter";

export const keyHeaders = (key: string): RequestHeaders => ({
  ...APP_HEADERS,
  ...bearer(key),
});

export const isAtService = ({ base }: ProviderContext, address: string): boolean =>
  sameOrigin(address, originOf(base));

/** Outputs lie at the service itself, or in a storage that must not see the key. */
export const fetchOutput = (ctx: ProviderContext, address: string): Promise<Uint8Array> =>
  download(
    address,
    isAtService(ctx, address) ? keyHeaders(ctx.key) : {},
    undefined,
    plainOrigin(ctx.base),
  );

/* Requests that cost money */

export const order = (
  { key, base }: ProviderContext,
  path: string,
  payload: Fields,
  timeoutMs: number,
  isUnbilled?: (answer: Fields) => boolean,
): Promise<Fields> =>
  sparingKey(postPaid(base + path, keyHeaders(key), payload, OPENROUTER, timeoutMs, isUnbilled));

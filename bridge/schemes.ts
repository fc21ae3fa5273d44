/** Lets the page's `fetch` read the application's own schemes, which Chromium keeps from it. */
import type { DrivenBrowser } from "./host.ts";

export function fetchOwnSchemes({ schemes, secret }: DrivenBrowser): void {
  const fetchWeb = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const request = new Request(input, init);
    if (!schemes.includes(new URL(request.url).protocol)) return fetchWeb(input, init);
    // Written into a plain object: a page may have put its own `Headers` in the browser's place.
    const headers = { ...Object.fromEntries(request.headers), Authorization: secret };
    return fetchWeb(`/fetched/${encodeURIComponent(request.url)}`, {
      headers,
      signal: request.signal,
    });
  };
}

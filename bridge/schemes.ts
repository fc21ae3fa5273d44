/** Lets the page's `fetch` read the application's own schemes, which Chromium keeps from it. */
import { schemes, secret } from "./host.ts";

export function fetchOwnSchemes(): void {
  const fetchWeb = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const request = new Request(input, init);
    if (!schemes.includes(new URL(request.url).protocol)) return fetchWeb(input, init);
    const { headers, signal } = request;
    headers.set("Authorization", secret);
    return fetchWeb(`/fetched/${encodeURIComponent(request.url)}`, { headers, signal });
  };
}

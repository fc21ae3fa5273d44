/** The wish for a show of one's own, from a sample's page to the screen that follows once the sample is closed. */
let requested = false;

export const newShowRequested = (): boolean => requested;

export function requestNewShow(): void {
  requested = true;
}

export function clearNewShowRequest(): void {
  requested = false;
}

/** What the window keeps until it closes, through reloads of its page. None where a page may store nothing. */
export function pageStore(): Storage | undefined {
  try {
    return sessionStorage;
  } catch {
    return undefined;
  }
}

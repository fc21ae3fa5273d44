/** What can be shown of an answer while the writer is still at it: JSON that has no end yet. */

/** A string that is closed. */
const STRING = String.raw`"[^"\\]*(?:\\.[^"\\]*)*"`;

function readString(quoted: string): string {
  try {
    return String(JSON.parse(quoted)).trim();
  } catch {
    return quoted.slice(1, -1).trim();
  }
}

const valuesOf = (text: string, key: string): string[] =>
  [...text.matchAll(new RegExp(`"${key}"\\s*:\\s*(${STRING})`, "gs"))]
    .map(([, value = ""]) => readString(value))
    .filter((value) => value !== "");

/** The answer's lists by key, in whatever order it has them, and what stands before the first of them. */
function splitLists<Key extends string>(text: string, keys: readonly Key[]) {
  const found = keys
    .map((key) => ({ key, at: text.search(new RegExp(`"${key}"\\s*:\\s*\\[`)) }))
    .filter(({ at }) => at >= 0)
    .sort((one, other) => one.at - other.at);
  const lists: Partial<Record<Key, string>> = {};
  for (const [place, { key, at }] of found.entries()) {
    lists[key] = text.slice(at, found[place + 1]?.at);
  }
  return { head: text.slice(0, found[0]?.at), lists, last: found.at(-1)?.key };
}

export function showDraftPreview(text: string) {
  const { head, lists, last } = splitLists(text, ["plan", "cast", "places"]);
  const { plan = "", cast = "", places = "" } = lists;
  return {
    title: valuesOf(head, "title")[0],
    logline: valuesOf(head, "logline")[0],
    beats: valuesOf(plan, "title"),
    cast: valuesOf(cast, "name"),
    places: valuesOf(places, "name"),
    /** The list that the writer is at. */
    at: last,
  };
}

export function episodeDraftPreview(text: string) {
  const { head, lists } = splitLists(text, ["shots"]);
  const descriptions = valuesOf(lists.shots ?? "", "description");
  return {
    title: valuesOf(head, "title")[0],
    shots: descriptions.length,
    /** What happens in the last shot so far. */
    last: descriptions.at(-1),
  };
}

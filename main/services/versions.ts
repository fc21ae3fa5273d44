/** The order of Mivo's own versions, as "1.4.0" and "1.5.0-beta.2". */

function partsOf(version: string): { core: number[]; before: string[] } {
  const [core = "", ...rest] = version.split("-");
  const numbers = core.split(".").map((part) => Number(part) || 0);
  return {
    core: [0, 1, 2].map((place) => numbers[place] ?? 0),
    // What a version says of itself that comes before its release.
    before: rest.length > 0 ? rest.join("-").split(".") : [],
  };
}

/** A list that ends first is the lower one. */
function compareLists<T>(a: readonly T[], b: readonly T[], compare: (a: T, b: T) => number) {
  for (const [place, one] of a.entries()) {
    const other = b[place];
    const order = other === undefined ? 1 : compare(one, other);
    if (order !== 0) return order;
  }
  return a.length - b.length;
}

function compareIdentifiers(a: string, b: string): number {
  const [aIsNumber, bIsNumber] = [a, b].map((identifier) => /^\d+$/.test(identifier));
  if (aIsNumber && bIsNumber) return Number(a) - Number(b);
  if (aIsNumber !== bIsNumber) return aIsNumber ? -1 : 1;
  return a === b ? 0 : a < b ? -1 : 1;
}

/** Negative when `a` is the older one, 0 when they are equal. */
export function compareVersions(a: string, b: string): number {
  const [one, other] = [partsOf(a), partsOf(b)];
  const byCore = compareLists(one.core, other.core, (x, y) => x - y);
  if (byCore !== 0) return byCore;
  const isRelease = [one, other].map(({ before }) => before.length === 0);
  if (isRelease[0] !== isRelease[1]) return isRelease[0] ? 1 : -1;
  return compareLists(one.before, other.before, compareIdentifiers);
}

import { nameKey, wholeWords } from "../../shared/words.ts";

/** A show may call the story's people and places otherwise. */

/** The story's names that the show has others for, by their position, and those that it has nobody for. */
export function castAs(
  story: readonly string[],
  show: readonly string[],
): { names: Map<string, string>; missing: string[] } {
  const has = (names: readonly string[], name: string) =>
    names.some((one) => nameKey(one) === nameKey(name));
  const free = show.filter((name) => !has(story, name));
  const names = new Map<string, string>();
  const missing: string[] = [];
  for (const name of story.filter((one) => !has(show, one))) {
    const other = free.shift();
    if (other === undefined) missing.push(name);
    else names.set(name, other);
  }
  return { names, missing };
}

/** The answer with the show's own names in every text. */
export function renamed<Answer>(answer: Answer, names: ReadonlyMap<string, string>): Answer {
  if (names.size === 0) return answer;
  // "The ferry" stands in the middle of a sentence, too.
  const known = new Map([...names].map(([name, other]) => [nameKey(name), other]));
  const pattern = new RegExp(wholeWords([...names.keys()].join("|")), "giu");
  return JSON.parse(JSON.stringify(answer), (_key, value: unknown) =>
    typeof value === "string"
      ? value.replace(pattern, (name) => known.get(nameKey(name)) ?? name)
      : value,
  );
}

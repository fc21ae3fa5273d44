import { extname } from "node:path";
import { type FolderState, unreadable } from "../../shared/folder.ts";
import type { TakeReference } from "../../shared/records.ts";
import { type Likeness, likenessOf } from "../store/likeness.ts";
import { IMAGE_EXT } from "../store/paths.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import { likenessWords } from "./money/words.ts";
import type { PreparedCheck } from "./types.ts";

type Pictures = Pick<ProjectStore, "state" | "hashMedia" | "hasMedia">;

/** Fails, in the creator's words, where a check would send a picture of a real person, or one that may be. */
export function assertWatchSafe(
  store: Pictures,
  { sources }: Pick<PreparedCheck, "sources">,
): void {
  const refusal = refusalOf(store, sources);
  if (refusal !== undefined) throw new Error(refusal);
}

function refusalOf(store: Pictures, sources: readonly TakeReference[]): string | undefined {
  const state = store.state();
  const files = unreadable(state, ["character", "likeness"]);
  if (files.length > 0) return likenessWords({ code: "unreadable_cast", files });
  return likenessOf(contentIn(store, state), state, sources)
    .map(({ ref, likeness }) => wordsFor(likeness, ref.path))
    .find((words) => words !== undefined);
}

/**
 * Tells files apart by what they hold. That is read only where the creator answered for a picture, and never of a clip,
 * for which nobody answers: else the path tells enough, and a price is not kept waiting.
 */
function contentIn(
  store: Pictures,
  { characters, likeness }: FolderState,
): (path: string) => string | null {
  const answered =
    characters.some(({ realPerson }) => realPerson) ||
    Object.keys(likeness?.entries ?? {}).length > 0;
  return (path) => {
    if (answered && IMAGE_EXT.includes(extname(path).toLowerCase())) return store.hashMedia(path);
    return store.hasMedia(path) ? path : null;
  };
}

function wordsFor({ kind }: Likeness, path: string): string | undefined {
  switch (kind) {
    case "cast":
    case "declared":
      return likenessWords({ code: "declared_person", count: 1 });
    case "unanswered":
      return likenessWords({ code: "likeness_unanswered", paths: [path] });
    case "missing":
      return tm("show.watchMissing");
    case "take":
    case "not-real":
      return undefined;
  }
}

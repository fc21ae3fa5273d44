import { unreadable } from "../../shared/folder.ts";
import type { TakeReference } from "../../shared/records.ts";
import { type Likeness, likenessOf } from "../store/likeness.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import { likenessWords } from "./money/words.ts";
import type { PreparedCheck } from "./types.ts";

type Pictures = Pick<ProjectStore, "state" | "hashMedia">;

/** Fails, in the creator's words, where a check would send a picture of a real person, or one that may be. */
export function assertWatchSafe(store: Pictures, { sources }: PreparedCheck): void {
  const refusal = refusalOf(store, sources);
  if (refusal !== undefined) throw new Error(refusal);
}

function refusalOf(store: Pictures, sources: readonly TakeReference[]): string | undefined {
  const state = store.state();
  const files = unreadable(state, ["character", "likeness"]);
  if (files.length > 0) return likenessWords({ code: "unreadable_cast", files });
  return likenessOf((path) => store.hashMedia(path), state, sources)
    .map(({ ref, likeness }) => wordsFor(likeness, ref.path))
    .find((words) => words !== undefined);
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

import type { MediaModel } from "../../shared/catalog/types.ts";
import type { Character, TakeReference } from "../../shared/records.ts";
import { own } from "../../shared/values.ts";
import type { MediaAdapter } from "../providers/contracts.ts";
import { type LikenessFacts, likenessOf } from "../store/likeness.ts";
import type { ProjectStore } from "../store/store.ts";

/** Which reference pictures show a real person, and whether they may leave the Mac. */

type Hashes = Pick<ProjectStore, "hashMedia">;

export interface FoundPerson {
  ref: TakeReference;
  /** Null for a picture that the creator declared a real person's photo. */
  person: Character | null;
}

const seen = (store: Hashes, references: readonly TakeReference[], records: LikenessFacts) =>
  likenessOf((path) => store.hashMedia(path), records, references);

export const people = (
  store: Hashes,
  references: readonly TakeReference[],
  records: LikenessFacts,
): FoundPerson[] =>
  seen(store, references, records).flatMap(({ ref, likeness }) => {
    if (likeness.kind === "cast") return { ref, person: likeness.character };
    return likeness.kind === "declared" ? { ref, person: null } : [];
  });

export const unanswered = (
  store: Hashes,
  references: readonly TakeReference[],
  records: LikenessFacts,
): TakeReference[] =>
  seen(store, references, records)
    .filter(({ likeness }) => likeness.kind === "unanswered")
    .map(({ ref }) => ref);

/** The first verified portrait that a provider holds of a person. */
export const portraitOf = (model: MediaModel, person: Character | null): string | undefined =>
  person?.assets && own(person.assets, model.provider)?.[0];

/** Whether the provider films the person from a verified portrait, so that no photo goes. */
export const viaPortrait = (
  model: MediaModel,
  adapter: MediaAdapter | undefined,
  { ref, person }: FoundPerson,
): boolean =>
  adapter?.portraits === true &&
  model.kind === "video" &&
  ref.role === "reference" &&
  portraitOf(model, person) !== undefined;

/*
 * Decides which reference pictures may go to a provider and reads those that may. The checks run
 * from the folder's state to the people on the pictures, and each throws BeforeSend, so a single
 * doubtful picture stops the whole request. Only after them are files read, and verified portraits
 * put in place of real people's photos.
 */
import type { MediaModel } from "../../shared/catalog/types.ts";
import { type FolderState, unreadable } from "../../shared/folder.ts";
import type { ReferenceRole, TakeReference } from "../../shared/records.ts";
import type { Media, MediaAdapter } from "../providers/contracts.ts";
import { BeforeSend } from "../providers/failures.ts";
import { reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { people, portraitOf, unanswered, viaPortrait } from "./people.ts";

/** The pictures that go along with a request, held once more to what the creator says of the people on them. */

export interface SentPicture extends Media {
  role: ReferenceRole;
}

export interface SentPictures {
  pictures: SentPicture[];
  /** Verified portraits stand in for the photos of real people, which never leave the Mac. */
  assetIds: string[];
  /** Who is on which picture: "image 1 is Mara". */
  names: string[];
}

export function readReference(store: ProjectStore, path: string): Media {
  try {
    return store.readMedia(path);
  } catch (cause) {
    throw new BeforeSend("unreadable_reference", reasonOf(cause), { cause });
  }
}

/** The show's folder may have been moved since the press. */
function stateOf(store: ProjectStore): FolderState {
  try {
    return store.state();
  } catch (cause) {
    const message =
      "The show's folder is no longer where it was: nothing was sent. Open it where it is now.";
    throw new BeforeSend("unreadable_reference", message, { cause });
  }
}

export function picturesToSend(
  store: ProjectStore,
  model: MediaModel,
  adapter: MediaAdapter,
  references: readonly TakeReference[],
): SentPictures {
  // Returns before the folder is looked at, so a folder that has moved or a damaged cast record
  // doesn't stop a request without references.
  if (references.length === 0) return { pictures: [], assetIds: [], names: [] };
  const state = stateOf(store);
  // Has to come before the search for people: a character or likeness that doesn't read could hide
  // that a picture shows a real person.
  const files = unreadable(state, ["character", "likeness"]);
  if (files.length > 0) {
    throw new BeforeSend(
      "unreadable_cast",
      `${files.join(", ")} cannot be read: no reference image is sent until it is repaired.`,
    );
  }
  const pictures = references.filter(({ role }) => role !== "audio");
  const real = people(store, pictures, state);
  // A photo that was only declared a real person's has no character, hence no portrait, and is
  // refused here.
  if (!real.every((found) => viaPortrait(model, adapter, found))) {
    throw new BeforeSend(
      "real_person",
      "A real person's photo stays on this machine: no reference image was sent.",
    );
  }
  if (unanswered(store, pictures, state).length > 0) {
    throw new BeforeSend(
      "likeness_unanswered",
      "A reference image waits for “Is this a real person?”: nothing was sent.",
    );
  }
  // Matched by object identity, so people() has to hand back the very references it was given.
  const photos = new Set(real.map(({ ref }) => ref));
  const plain = pictures.filter((picture) => !photos.has(picture));
  const cast = new Map(state.characters.map(({ id, name }) => [id, name]));
  // Portraits first, then plain pictures, as the numbers in the names count them. One without a
  // name still takes its number: Mara's portrait, an unnamed picture and Joe give "image 1 is
  // Mara" and "image 3 is Joe".
  const shown = [
    ...real.map(({ person }) => person?.name),
    ...plain.map(({ characterId }) => cast.get(characterId ?? "")),
  ];
  return {
    pictures: plain.map(({ path, role }) => ({ ...readReference(store, path), role })),
    assetIds: real.flatMap(({ person }) => portraitOf(model, person) ?? []),
    names: shown.flatMap((name, i) => (name ? `image ${i + 1} is ${name}` : [])),
  };
}

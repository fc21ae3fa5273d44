/*
 * Builds an object for each kind of editable text: its path `at`, a `read` that takes the text out
 * of the project view, and a `write` that answers the intent to store it. Nothing is sent from
 * here. Apart from the show's own texts, an intent carries a whole plan, film design, character or
 * place. Each such `write` therefore starts from the view it is given and replaces one member, so
 * an outdated view would carry older values along.
 */
import type { ProjectView } from "../../../shared/folder.ts";
import type { Character, FilmDesign, FilmPlant, PlanBeat } from "../../../shared/records.ts";
import type { ShowText } from "../../ui/draftField.ts";

/** The texts that are edited on the show page, each where it stands in the show's records. */

/** The members of a record that hold text. */
type TextKey<T> = {
  /**
   * `-?` keeps undefined out of the resulting union of keys, so optional texts count as well.
   */
  [Key in keyof T]-?: T[Key] extends string | undefined ? Key : never;
}[keyof T];

/**
 * Undefined means that the record itself is missing; a record without this member reads as an
 * empty string.
 */
const textIn = <T>(record: T | undefined, key: TextKey<T>): string | undefined =>
  record && String(record[key] ?? "");

export const showText = (key: "title" | "logline" | "styleNote"): ShowText => ({
  at: ["show", key],
  read: ({ file }) => textIn(file.show, key),
  write: (_, text) => ({ type: "editShow", patch: { [key]: text } }),
});

const planOf = ({ file }: ProjectView): PlanBeat[] => file.show?.plan ?? [];

export const beatText = (n: number, key: TextKey<PlanBeat>): ShowText => ({
  at: ["beat", n, key],
  read: (view) =>
    textIn(
      planOf(view).find((beat) => beat.n === n),
      key,
    ),
  // A number that no beat has changes nothing: with beats 1 and 2, a text for 3 sends both as they
  // were.
  write: (view, text) => ({
    type: "editPlan",
    plan: planOf(view).map((beat) => (beat.n === n ? { ...beat, [key]: text } : beat)),
  }),
});

const filmOf = ({ file }: ProjectView): FilmDesign | undefined => file.show?.film;

export const filmText = (key: TextKey<FilmDesign>): ShowText => ({
  at: ["film", key],
  read: (view) => textIn(filmOf(view), key),
  write: (view, text) => ({ type: "editShow", patch: { film: { ...filmOf(view), [key]: text } } }),
});

export const plantText = (place: number, key: keyof FilmPlant): ShowText => ({
  at: ["plant", place, key],
  read: (view) => textIn(filmOf(view)?.plants?.[place], key),
  write(view, text) {
    const film = filmOf(view);
    // Undefined without a film or its plants; the spread below then adds no `plants` member at
    // all.
    const plants = film?.plants?.map((one, at) => (at === place ? { ...one, [key]: text } : one));
    return { type: "editShow", patch: { film: { ...film, ...(plants && { plants }) } } };
  },
});

export const castText = (id: string, key: "name" | "role" | "look"): ShowText => {
  const find = ({ characters }: ProjectView) => characters.find((one) => one.id === id);
  return {
    at: ["cast", id, key],
    read: (view) => textIn(find(view), key),
    write(view, text) {
      // `personality` can't be edited through this function, but the intent names it, so the
      // present one is carried along.
      const {
        name = "",
        role = "",
        look = "",
        personality = "",
      }: Partial<Character> = find(view) ?? {};
      return {
        type: "editCast",
        character: { id, name, role, look, personality, [key]: text },
      };
    },
  };
};

export const placeText = (id: string, key: "name" | "look"): ShowText => {
  const find = ({ file }: ProjectView) => file.show?.places.find((one) => one.id === id);
  return {
    at: ["place", id, key],
    read: (view) => textIn(find(view), key),
    write: (view, text) => ({
      type: "editPlace",
      place: { id, name: "", look: "", ...find(view), [key]: text },
    }),
  };
};

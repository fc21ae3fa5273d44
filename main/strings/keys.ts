/** What the compiler knows of the string tables: their keys, and the placeholders of each text. */
import type { Language } from "../../shared/bridge.ts";
import type { enMain } from "./en.ts";

/** The same keys as another table, with texts of its own. */
export type Translation<Table> = {
  [Key in keyof Table]: Table[Key] extends string ? string : Translation<Table[Key]>;
};

type Path<Table> = {
  [Key in keyof Table & string]: Table[Key] extends string ? Key : `${Key}.${Path<Table[Key]>}`;
}[keyof Table & string];

type TextAt<Table, At> = At extends keyof Table
  ? Table[At]
  : At extends `${infer Group}.${infer Rest}`
    ? Group extends keyof Table
      ? TextAt<Table[Group], Rest>
      : never
    : never;

type Singular<At> = At extends `${infer Base}_${"one" | "other"}` ? Base : At;

/** A plural text goes by its base key: its forms are chosen by `count`. */
export type Key = Singular<Path<typeof enMain>>;

type TextOf<K extends Key> = TextAt<typeof enMain, K | `${K}_one` | `${K}_other`>;

type Placeholder<Text> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Name | Placeholder<Rest>
  : never;

type Values<K extends Key> = {
  [Name in Placeholder<TextOf<K>>]: Name extends "count" ? number : string | number;
} & { lng?: Language };

/** Optional where a text has no placeholder to fill. */
export type Options<K extends Key> =
  object extends Values<K> ? [options?: Values<K>] : [options: Values<K>];

/** What a file panel is asked for, and where the person is in it. */
import { dirname, extname } from "node:path";
import type { Html } from "../../html.ts";
import type { Choice, Typed } from "./choice.ts";
import type { FolderEntry } from "./folders.ts";
import type { Sign } from "./signs.ts";
import type { PanelLanguage, PanelWords } from "./words.ts";

export interface FileRequest {
  readonly title: string;
  readonly message?: string | undefined;
  readonly startIn: string;
  readonly button: string;
  readonly createFolder: boolean;
  readonly several: boolean;
  /** What may be chosen; for "save", the name it begins with. */
  readonly want: "files" | "folders" | { readonly save: string };
  /** In lower case without the dot; none for every file. */
  readonly extensions: readonly string[];
}

export interface Place {
  readonly path: string;
  readonly label: string;
  readonly sign: Sign;
}

export interface FilePanelState {
  readonly folder: string;
  /** The entries that are shown, or null when the folder can't be read. */
  readonly entries: readonly FolderEntry[] | null;
  readonly rows: Html;
  readonly choice: Choice;
  /** The letters that lead to a row by its name. */
  readonly typed: Typed;
  /** What the text fields hold: the name to save under, and the new folder's while it is asked for. */
  readonly saveAs: string;
  readonly newFolder: string | null;
  /** A JPEG in base64. */
  readonly picture: string | null;
  /** Why the last step was not taken. */
  readonly problem: string | null;
}

/** What every file panel on this desktop shows alike. */
export interface Surroundings {
  readonly places: readonly Place[];
  readonly language: PanelLanguage;
  readonly words: PanelWords;
}

const PICTURES = new Set(["png", "jpg", "jpeg", "webp"]);

/** Pictures are told apart by what they show, seldom by their names. */
export const showsPictures = ({ want, extensions }: FileRequest): boolean =>
  want === "files" && extensions.some((extension) => PICTURES.has(extension));

const endsAs = (name: string, extensions: readonly string[]): boolean =>
  extensions.length === 0 || extensions.includes(extname(name).slice(1).toLowerCase());

export const isOffered = (entry: FolderEntry, { want, extensions }: FileRequest): boolean =>
  entry.isFolder || (want !== "folders" && endsAs(entry.name, extensions));

/** The name with one of the asked endings, the first where it has none of them. */
export const withExtension = (name: string, extensions: readonly string[]): string =>
  name === "" || endsAs(name, extensions) ? name : `${name}.${extensions[0]}`;

/** The folder and those above it, the highest first. */
export function ancestors(folder: string): string[] {
  const above = dirname(folder);
  return above === folder ? [folder] : [...ancestors(above), folder];
}

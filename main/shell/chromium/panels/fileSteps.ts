/** What a person's presses, keys and typing in a file panel lead to. */
import { dirname } from "node:path";
import {
  type Choice,
  chooseOne,
  chooseUpTo,
  rowAfter,
  rowTyped,
  toggle,
  typeOn,
} from "./choice.ts";
import { ancestors, type FilePanelState, type FileRequest, type Place } from "./fileRequest.ts";
import type { FolderEntry } from "./folders.ts";
import type { PanelEvent } from "./frameProgram.ts";

/**
 * Each shape is told apart by the one property it must have. The functions below only work a step
 * out from the state they are given and change nothing themselves, so the caller has to carry the
 * step out.
 */
export type FileStep =
  | { readonly change: Partial<FilePanelState>; readonly focus?: string }
  /** Shows a folder; coming from one inside it, that one is chosen. */
  | { readonly enter: string; readonly from?: string }
  /** The chosen paths, or null when the person cancels. */
  | { readonly answer: readonly string[] | null }
  /** Names as they were typed. */
  | { readonly saveAs: string }
  | { readonly create: string };

export interface FilePanelSetting {
  readonly request: FileRequest;
  readonly places: readonly Place[];
}

export const LIST = "list";

/**
 * A chosen row without an entry drops out, and while `entries` is null the result is empty.
 */
export const chosenIn = ({ choice, entries }: FilePanelState): FolderEntry[] =>
  choice.chosen.flatMap((row) => entries?.[row] ?? []);

export function stepOf(
  event: PanelEvent,
  state: FilePanelState,
  setting: FilePanelSetting,
  nowMs: number,
): FileStep | null {
  switch (event.type) {
    case "press":
      return stepByPress(event, state, setting);
    case "key":
      return stepByKey(event, state, setting, nowMs);
    case "input":
      return {
        change: event.id === "save-as" ? { saveAs: event.value } : { newFolder: event.value },
      };
    case "over":
      return null;
  }
}

function stepByPress(
  { id, twice, shift, command }: PanelEvent & { type: "press" },
  state: FilePanelState,
  { request, places }: FilePanelSetting,
): FileStep | null {
  // A trailing number is split off: "row-12" gives "row" and 12. "new-folder" has none, so it
  // stays whole and `row` is NaN.
  const [, part, index] = /^(.*?)(?:-(\d+))?$/.exec(id) ?? [];
  const row = Number(index);
  switch (part) {
    case "row": {
      const entry = state.entries?.[row];
      // `finish` works from the rows already chosen in the state, not from this row, so it counts
      // on the first press of the two having chosen it.
      if (twice && entry)
        return entry.isFolder ? { enter: entry.path } : finish(LIST, state, request);
      if (request.several && shift) return choose(chooseUpTo(state.choice, row), state, request);
      if (request.several && command) return choose(toggle(state.choice, row), state, request);
      return choose(chooseOne(row), state, request);
    }
    case "place": {
      const place = places[row];
      return place ? { enter: place.path } : null;
    }
    case "crumb":
      return { enter: ancestors(state.folder)[row] ?? state.folder };
    case "up":
      return leave(state);
    case "new-folder":
      return { change: { newFolder: "" }, focus: "folder-name" };
    case "create":
      return { create: state.newFolder ?? "" };
    case "cancel":
      return { answer: null };
    case "finish":
      return finish("", state, request);
  }
  return null;
}

function stepByKey(
  { key, on, shift, command }: PanelEvent & { type: "key" },
  state: FilePanelState,
  { request }: FilePanelSetting,
  nowMs: number,
): FileStep | null {
  const { choice, entries, newFolder } = state;
  if (key === "Escape") {
    // Null means that no new folder is being named, while "" is a name still empty. Escape
    // therefore drops the naming first, and cancels the panel only when there is none.
    return newFolder === null ? { answer: null } : { change: { newFolder: null }, focus: LIST };
  }
  if (key === "Enter") {
    return on === "folder-name" ? { create: newFolder ?? "" } : finish(on, state, request);
  }
  // Checked before `rowAfter`, so that ArrowUp with command leaves the folder instead of being
  // taken for a move between rows.
  if (key === "Backspace" || key === "ArrowLeft" || (command && key === "ArrowUp")) {
    return leave(state);
  }
  const row = rowAfter(key, choice.at, entries?.length ?? 0);
  if (row !== null) {
    const next = request.several && shift ? chooseUpTo(choice, row) : chooseOne(row);
    return choose(next, state, request);
  }
  const [first] = chosenIn(state);
  if (key === "ArrowRight") return first?.isFolder ? { enter: first.path } : null;
  // Named keys such as "Home" are longer than one character, so only keys that stand for a single
  // one count as typing.
  if (command || key.length > 1) return null;
  const typed = typeOn(state.typed, key, nowMs);
  const found = rowTyped(entries?.map(({ name }) => name) ?? [], typed, choice.at);
  const chosen = found === null ? null : choose(chooseOne(found), state, request);
  // `typed` is kept even when no row matches, because the next key is added to it through
  // `typeOn`.
  return { change: { ...chosen?.change, typed } };
}

const leave = ({ folder }: FilePanelState): FileStep => ({ enter: dirname(folder), from: folder });

function choose(choice: Choice, { entries }: FilePanelState, { want }: FileRequest) {
  const entry = entries?.[choice.at];
  // Nothing changes for a row that has no entry, as in an empty folder or one not read yet.
  if (!entry) return null;
  // A file in the list lends its name to the one that is saved.
  const lends = typeof want === "object" && !entry.isFolder;
  return { change: { choice, ...(lends && { saveAs: entry.name }) } };
}

/** What Return and the main button do. */
function finish(on: string, state: FilePanelState, { want }: FileRequest): FileStep | null {
  const entries = chosenIn(state);
  if (want === "folders") {
    // With nothing chosen, the folder that is open is itself the answer.
    return { answer: entries.length ? entries.map(({ path }) => path) : [state.folder] };
  }
  const files = entries.filter(({ isFolder }) => !isFolder);
  const [folder] = entries;
  // With no files among the chosen entries, the first one must be a folder. It is entered only
  // from the list: Return in a text field or the main button goes on to save under the name.
  if (folder && files.length === 0 && on === LIST) return { enter: folder.path };
  if (typeof want === "object") return { saveAs: state.saveAs };
  // Null rather than an empty answer, so the panel stays open until a file is chosen.
  return files.length ? { answer: files.map(({ path }) => path) } : null;
}

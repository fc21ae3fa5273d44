/*
 * Draws the file panel from its state and keeps nothing between two drawings. filePanelLook gives
 * the markup in named parts, with the texts of the fields and the chosen rows beside it. frameOf
 * lays out the empty elements, whose ids are the names of the other parts, so both have to change
 * together. The rows are not made here at each change: rowsOf makes them ahead, and the state
 * carries them. Ids with a number, such as row-0 or crumb-0, tell which entry or folder was
 * pressed.
 */
import { basename } from "node:path";
import { type Html, html } from "../../html.ts";
import {
  ancestors,
  type FilePanelState,
  type FileRequest,
  type Surroundings,
  showsPictures,
} from "./fileRequest.ts";
import type { FolderEntry } from "./folders.ts";
import type { Look } from "./panels.ts";
import { sign } from "./signs.ts";

const CRUMBS = 4;
/**
 * Names that Intl.NumberFormat knows as units. The index is the power of 1000, so the order
 * counts.
 */
const UNITS = ["byte", "kilobyte", "megabyte", "gigabyte"];
/**
 * Made once, as a folder may repeat it in thousands of rows.
 */
const FOLDER = sign("folder");
const FILE = sign("file");

export function filePanelLook(
  state: FilePanelState,
  request: FileRequest,
  deps: Surroundings,
): Look {
  const { words } = deps;
  const saving = typeof request.want === "object";
  // The picture part is given only where frameOf has made its element, since both ask
  // showsPictures. The text of "folder-name" likewise comes only while newFolder draws that field.
  // A problem takes the place of the note.
  return {
    parts: {
      panel: frameOf(request, deps),
      path: pathOf(state, deps),
      new: request.createFolder ? newFolder(state, deps) : html``,
      list: state.rows,
      ...(showsPictures(request) ? { picture: pictureOf(state) } : {}),
      note:
        state.problem === null
          ? whatIsChosen(state, request)
          : html`<span class="problem">${state.problem}</span>`,
      buttons: html`
        <button id="finish" data-press class="main"${canFinish(state, request) ? null : disabled}
          >${request.button}</button>
        <button id="cancel" data-press>${words.cancel}</button>`,
    },
    values: {
      ...(saving ? { "save-as": state.saveAs } : {}),
      ...(state.newFolder === null ? {} : { "folder-name": state.newFolder }),
    },
    chosen: state.choice.chosen.map(rowId),
    at: state.choice.at < 0 ? null : rowId(state.choice.at),
  };
}

/**
 * The leading space parts it from the attribute that it is put straight behind.
 */
const disabled = html` disabled`;
/**
 * The number is the index in the shown entries; the rows and the choice both take their ids from
 * here and so agree.
 */
const rowId = (row: number) => `row-${row}`;

/**
 * For folders a readable one is enough, since with nothing chosen the open folder itself is the
 * answer. A name of spaces alone doesn't count for saving.
 */
function canFinish(state: FilePanelState, { want }: FileRequest): boolean {
  if (want === "folders") return state.entries !== null;
  return want === "files" ? state.choice.chosen.length > 0 : state.saveAs.trim() !== "";
}

/** A folder may be chosen from inside, where no row shows it. */
function whatIsChosen({ folder, choice, entries }: FilePanelState, { want }: FileRequest): Html {
  if (want !== "folders" || choice.chosen.length > 1) return html``;
  // With nothing chosen `at` is -1, which finds no entry, so the open folder is named.
  return html`${entries?.[choice.at]?.path ?? folder}`;
}

/**
 * Takes no state, so its markup is the same after each change; what varies goes into the other
 * parts and the values.
 */
function frameOf(request: FileRequest, { places, words }: Surroundings): Html {
  const saving = typeof request.want === "object";
  return html`
    <main class="card files${showsPictures(request) ? " pictures" : ""}" role="dialog" aria-modal="true" aria-labelledby="title">
      <header>
        <h1 id="title">${request.title}</h1>
        ${request.message ? html`<p class="quiet">${request.message}</p>` : null}
        ${
          saving
            ? html`<label>${words.saveAs}<input id="save-as" spellcheck="false"></label>`
            : null
        }
      </header>
      <nav class="places" aria-label="${words.places}">${places.map(
        (place, index) =>
          html`<button id="place-${index}" data-press>${sign(place.sign)}<span class="line">${place.label}</span></button>`,
      )}</nav>
      <section>
        <div class="bar"><div id="path"></div><div id="new"></div></div>
        <div class="heads" aria-hidden="true">
          <span>${words.name}</span><span>${words.modified}</span><span class="size">${words.size}</span>
        </div>
        <div id="list" class="list" role="listbox" tabindex="0" aria-label="${request.title}"
          aria-multiselectable="${String(request.several)}"></div>
        ${showsPictures(request) ? html`<div id="picture" class="picture"></div>` : null}
      </section>
      <div class="end"><p id="note" class="line quiet" role="status"></p><footer id="buttons"></footer></div>
    </main>`;
}

const pictureOf = ({ picture }: FilePanelState): Html =>
  picture === null ? html`` : html`<img alt="" src="data:image/jpeg;base64,${picture}">`;

function pathOf({ folder }: FilePanelState, { places, words }: Surroundings): Html {
  const path = ancestors(folder);
  // A place goes by its label. The root has an empty basename and is shown as its path, "/".
  const labelOf = (at: string) =>
    places.find((place) => place.path === at)?.label ?? (basename(at) || at);
  // From the nearest known place on: what lies above it says nothing to the person.
  const isPlace = (at: string) => places.some((place) => place.path === at);
  // At most four crumbs. For /home/me/films/a/b/c, seven folders with the root, the place /home/me
  // has index 2, but 7 - 4 = 3 wins and the crumbs begin at films. Were films/a a place too, its
  // index 4 would win and leave three.
  const first = Math.max(path.findLastIndex(isPlace), path.length - CRUMBS, 0);
  // The crumbs are numbered from the root and not from the first one shown, so crumb-0 means "/"
  // even where it isn't drawn. The last is the open folder and can't be pressed. At the root, the
  // path has one entry and there is no way up.
  return html`
    <button id="up" data-press aria-label="${words.up}" title="${words.up}"
      ${path.length === 1 ? disabled : null}>${sign("up")}</button>
    ${path.slice(first).map((at, index) => {
      const last = first + index === path.length - 1;
      return last
        ? html`<b class="line">${labelOf(at)}</b>`
        : html`<button id="crumb-${first + index}" data-press>${labelOf(at)}</button>${sign("next")}`;
    })}`;
}

function newFolder({ newFolder }: FilePanelState, { words }: Surroundings): Html {
  // Null means that no name is being asked for; an empty string is an open field without text yet.
  if (newFolder === null) {
    return html`<button id="new-folder" data-press>${sign("newFolder")}${words.newFolder}</button>`;
  }
  return html`
    <input id="folder-name" spellcheck="false" aria-label="${words.folderName}"
      placeholder="${words.folderName}">
    <button id="create" data-press>${words.create}</button>`;
}

/** The rows of a folder: drawn once when it is entered, since there may be thousands. */
export function rowsOf(
  entries: readonly FolderEntry[] | null,
  { want }: FileRequest,
  { words, language }: Surroundings,
): Html {
  if (entries === null) return html`<p>${words.unreadable}</p>`;
  if (entries.length === 0) {
    return html`<p>${want === "files" ? words.noFiles : words.noFolders}</p>`;
  }
  // The formatters are made once for all rows, because making one costs far more than using it.
  const dates = new Intl.DateTimeFormat(language, { dateStyle: "medium", timeStyle: "short" });
  const sizes = UNITS.map((unit, step) => {
    const maximumFractionDigits = step > 1 ? 1 : 0;
    return new Intl.NumberFormat(language, { style: "unit", unit, maximumFractionDigits });
  });
  function sizeOf(bytes: number): string {
    // An empty file counts as 1 here, as the logarithm of 0 is -Infinity. 1234567 bytes give
    // floor(6.09 / 3) = 2 and so 1.2 megabytes. Beyond the last unit the number just grows: 5 *
    // 10^12 bytes are 5000 gigabytes.
    const step = Math.min(Math.floor(Math.log10(Math.max(bytes, 1)) / 3), UNITS.length - 1);
    return sizes[step]?.format(bytes / 1000 ** step) ?? "";
  }
  // Each row is drawn as not selected, since the choice changes without the rows being made again;
  // filePanelLook names the chosen ones apart.
  return html`${entries.map(
    ({ name, isFolder, bytes, modifiedMs }, row) => html`
      <div id="${rowId(row)}" class="row" role="option" data-press aria-selected="false">
        ${isFolder ? FOLDER : FILE}<span class="line">${name}</span>
        <span class="line quiet">${dates.format(modifiedMs)}</span>
        <span class="size quiet">${isFolder ? "" : sizeOf(bytes)}</span>
      </div>`,
  )}`;
}

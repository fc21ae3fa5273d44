/*
 * Checks what stepOf makes of one key or press, given the panel's state, the request and the
 * places. Each case lays a few changes over a common state and compares the step that comes back,
 * or null where nothing should happen. No panel is opened and no disk is read: a step is plain
 * data, and the clock is a fixed 0.
 */
import { expect, test } from "vitest";
import { html } from "../../html.ts";
import { chooseOne, NO_CHOICE } from "./choice.ts";
import type { FilePanelState, FileRequest } from "./fileRequest.ts";
import { type FileStep, stepOf } from "./fileSteps.ts";
import type { PanelEvent } from "./frameProgram.ts";

const entry = (name: string, isFolder: boolean) => ({
  name,
  path: `/home/${name}`,
  isFolder,
  bytes: 0,
  modifiedMs: 0,
});
/**
 * The order of the entries is what the row ids count: row-0 is the folder, row-1 and row-2 are
 * files.
 */
const STATE: FilePanelState = {
  folder: "/home",
  entries: [entry("Noir", true), entry("a.png", false), entry("b.png", false)],
  rows: html``,
  choice: NO_CHOICE,
  typed: { text: "", atMs: 0 },
  saveAs: "Crew",
  newFolder: null,
  picture: null,
  problem: null,
};
const [FOLDER, FILE] = [chooseOne(0), chooseOne(1)];

/**
 * `on` is the id of the element that the key went to. The same Enter means different things in the
 * list and in a text field.
 */
const key = (key: string, on = "list", shift = false): PanelEvent => ({
  type: "key",
  key,
  on,
  shift,
  command: false,
});
const press = (id: string, how: { twice?: true; command?: true } = {}): PanelEvent => ({
  type: "press",
  id,
  twice: false,
  shift: false,
  command: false,
  ...how,
});

type Want = FileRequest["want"];
const SAVE: Want = { save: "Crew" };

// Backspace also names the folder it leaves, so that it can be chosen in the one above. With a
// folder chosen while saving, Enter opens it from the list but saves from the name field. A
// pressed file lends its name to that field; a pressed folder leaves the name alone.
test.each<[Want, Partial<FilePanelState>, PanelEvent, FileStep | null]>([
  ["files", {}, press("finish"), null],
  ["files", { choice: FILE }, press("finish"), { answer: ["/home/a.png"] }],
  ["files", { choice: FOLDER }, press("finish"), null],
  ["files", { choice: FOLDER }, key("Enter"), { enter: "/home/Noir" }],
  ["files", { choice: FOLDER }, key("ArrowRight"), { enter: "/home/Noir" }],
  ["files", {}, press("row-0", { twice: true }), { enter: "/home/Noir" }],
  ["files", {}, press("crumb-0"), { enter: "/" }],
  ["files", {}, press("place-0"), { enter: "/shows" }],
  ["files", {}, key("Backspace"), { enter: "/", from: "/home" }],
  ["folders", {}, press("finish"), { answer: ["/home"] }],
  ["folders", { choice: FOLDER }, key("Enter"), { answer: ["/home/Noir"] }],
  ["folders", { newFolder: "New" }, key("Enter", "folder-name"), { create: "New" }],
  ["folders", { newFolder: "" }, key("Escape"), { change: { newFolder: null }, focus: "list" }],
  ["folders", {}, key("Escape"), { answer: null }],
  [SAVE, { choice: FOLDER }, key("Enter"), { enter: "/home/Noir" }],
  [SAVE, { choice: FOLDER }, key("Enter", "save-as"), { saveAs: "Crew" }],
  [SAVE, {}, press("row-1"), { change: { choice: FILE, saveAs: "a.png" } }],
  [SAVE, {}, press("row-0"), { change: { choice: FOLDER } }],
])("choosing %j with %j, %j leads to %j", (want, there, event, step) => {
  expect(stepOf(event, { ...STATE, ...there }, settingOf(want), 0)).toEqual(step);
});

test("several files are chosen only where several are asked for", () => {
  const at = { ...STATE, choice: FILE };
  const further = [key("ArrowDown", "list", true), press("row-2", { command: true })];
  for (const event of further) {
    // Shift extends the range from row 1 to 2, and the command key adds row 2 to row 1. Both
    // choose [1, 2] but leave different anchors, so only `chosen` is compared.
    expect(stepOf(event, at, settingOf("files", true), 0)).toMatchObject({
      change: { choice: { chosen: [1, 2] } },
    });
    // Where one file is asked for, both modifiers are ignored and row 2 replaces row 1.
    expect(stepOf(event, at, settingOf("files"), 0)).toEqual({ change: { choice: chooseOne(2) } });
  }
});

function settingOf(want: Want, several = false) {
  const request: FileRequest = {
    title: "",
    startIn: "/home",
    button: "",
    createFolder: true,
    several,
    want,
    extensions: [],
  };
  // The only place, so place-0 leads to /shows. The empty list of extensions above lets every file
  // through.
  return { request, places: [{ path: "/shows", label: "Shows", sign: "folder" as const }] };
}

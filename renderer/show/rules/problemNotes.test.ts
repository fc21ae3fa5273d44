/*
 * Checks how the problems of a project's records are condensed into at most two notes, one for
 * files that don't read and one for other versions of an episode. Each case builds a folder view
 * from a few hand-made problems and compares the whole list that comes back, so a note too many
 * fails as well.
 */
import { expect, test } from "vitest";
import type { ProjectView, RecordProblem } from "../../../shared/folder.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { problemNotes } from "./problemNotes.ts";

/**
 * Without `about` a problem is told as damaged; with it, as another version.
 */
const damaged = (file: string): RecordProblem => ({ file, kind: "generation", reason: "" });
const version = (file: string, about: string): RecordProblem => ({
  file,
  kind: "production",
  reason: "",
  about,
});
const unfinished: RecordProblem = {
  file: ".mivo/pending/one.json",
  kind: "pending",
  reason: "",
  pending: "changed",
  about: "productions/prod_2.json",
};
const told = (problems: RecordProblem[], members: Partial<ProjectView> = {}) =>
  problemNotes(folderView({ productions: lastBoatHome.productions, problems, ...members }));

test("damaged files are told apart from other versions of an episode, each by the first names", () => {
  // Three damaged files give two names and an ellipsis for the third. The pending one has an
  // `about` too, so a versions count of 1 also shows that it was left out before the counting.
  const problems = [
    version("productions/prod_2 2.json", "productions/prod_2.json"),
    ...["a", "b", "c"].map(damaged),
    unfinished,
  ];
  expect(told(problems)).toEqual([
    { what: "damaged", count: 3, first: "a", files: "a, b…", title: "" },
    {
      what: "versions",
      count: 1,
      first: "productions/prod_2 2.json",
      files: "productions/prod_2 2.json",
      title: "The warm seat",
    },
  ]);
});

test("nothing is told of a change that is being finished", () => {
  expect(told([unfinished])).toEqual([]);
});

const newer: ProjectView["folder"] = { writer: false, since: "", newer: true };
test.each<[string, Partial<ProjectView>]>([
  ["a show that asks for a newer Mivo", { folder: newer }],
  [
    "a sample that asks for a newer Mivo",
    { folder: newer, file: { ...folderView().file, sample: true } },
  ],
  ["a folder that is not in its place", { away: true }],
])("no file of %s is called damaged", (_, members) => {
  expect(told([damaged("a")], members)).toEqual([]);
});

/*
 * Passes folder states with gaps through `wholeRecords` and checks two things: that missing or
 * malformed members come out empty, and that unchanged records come out as the same objects. The
 * second matters because identity is what tells a changed record from an unchanged one.
 */
import { expect, test } from "vitest";
import type { FolderState } from "../../shared/folder.ts";
import { wholeRecords } from "./wholeRecords.ts";

/** As somebody's edit left them. */
const told = (members: object) => wholeRecords(members as FolderState);

test("what was left out of a record is told as empty, and nothing else is touched", () => {
  const shot = { id: "shot_1", durationSec: 4, line: { characterId: "char_1" }, takes: null };
  // The gaps differ in kind: members are missing, `params` and `takes` are null, `plan` has the
  // wrong type, and one list of shots holds a null.
  const state = {
    file: { id: "prj_1", show: { format: "film", places: [{ id: "place_1" }], plan: "none" } },
    characters: [{ id: "char_1", name: "Ines", images: [] }],
    productions: [{ id: "prod_1", sequences: [{ shots: [shot, null] }, { title: "Two" }] }],
    generations: [{ id: "gen_1", params: null }],
    drafts: [],
  };
  // Members that aren't named here may differ, but lists must match in length, so the null shot
  // has to be gone.
  expect(told(state)).toMatchObject({
    file: {
      id: "prj_1",
      show: {
        format: "film",
        title: "",
        plan: [],
        places: [{ id: "place_1", name: "", look: "" }],
      },
    },
    characters: [{ name: "Ines", role: "", look: "" }],
    productions: [
      {
        title: "",
        brief: { format: "" },
        sequences: [
          {
            shots: [
              {
                ...{ id: "shot_1", durationSec: 4, description: "", characters: [], takes: [] },
                line: { characterId: "char_1", text: "" },
              },
            ],
          },
          { title: "Two", shots: [] },
        ],
      },
    ],
    generations: [{ id: "gen_1", prompt: "", presets: {}, params: {}, references: [] }],
    drafts: [],
  });
  // Else every record would travel to the window with each change.
  expect(told(state).productions[0]).toBe(told(state).productions[0]);
  // The same object is handed out at each telling, so a change made by one reader would show up
  // for all others.
  expect(Object.isFrozen(told(state).productions[0])).toBe(true);

  // Without a show in the file, and without drafts, neither is made up.
  const noShow = { file: { id: "prj_1" }, characters: [], productions: [], generations: [] };
  expect(told(noShow)).toEqual(noShow);
});

test("a take that did not change is told as the same object, and so is the list of them", () => {
  // Has every member already, so it is passed on itself and not as a copy.
  const whole = { id: "gen_1", prompt: "", presets: {}, params: {}, references: [] };
  const state = {
    file: {},
    characters: [],
    productions: [],
    generations: [whole, { id: "gen_2" }],
  };
  const { generations } = told(state);
  expect(generations[0]).toBe(whole);
  expect(told(state).generations).toBe(generations);
  // The new take shifts the others by one place, so 1 and 2 are compared with the earlier 0 and 1.
  // Reuse therefore has to go by the record and not by its position.
  const landed = told({ ...state, generations: [{ id: "gen_3" }, ...state.generations] });
  expect(landed.generations.slice(1).every((take, place) => take === generations[place])).toBe(
    true,
  );
});

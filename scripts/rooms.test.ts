import { readdirSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { expect, test } from "vitest";

/**
 * Each line is a floor of the house, the top one first. A room imports what lies on lower floors: never upwards, and never
 * the room next to it. Places joined by "+" are one room. Types may cross everywhere.
 */

const MAIN = [
  ["index.ts + startDesk.ts"],
  ["desk"],
  ["handlers", "services"],
  ["agent", "exports"],
  ["runner", "cut", "crews"],
  ["providers"],
  ["store", "shell"],
  ["strings"],
  ["maker.ts + programPath.ts + sleep.ts + providers/addresses.ts"],
];

const RENDERER = [
  ["app/index.tsx + app/App.tsx + app/Home.tsx + app/SheetHost.tsx + app/shell"],
  ["episode"],
  ["episode/script", "episode/board", "episode/film", "episode/cut", "show", "settings", "welcome"],
  ["episode/ui"],
  ["episode/state"],
  ["episode/rules"],
  ["takes"],
  ["app + ui"],
  ["locales"],
];

const NOT_SHIPPED = /\.(test|fixture|gallery)\.tsx?$|^gallery\//;
/** An `import type` is none of these. */
const IMPORT = /^(?:import|export) (?!type )(?:[^;"]*? from )?"(\..+?)"|\bimport\("(\..+?)"\)/gm;

const sourcesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: "utf8" }).filter(
    (file) => /\.tsx?$/.test(file) && !NOT_SHIPPED.test(file),
  );

const importsOf = (folder: string, file: string): string[] =>
  [...readFileSync(join(folder, file), "utf8").matchAll(IMPORT)].map(([, plain, late]) =>
    join(dirname(file), plain ?? late ?? ""),
  );

/** By the longest of the places that hold the file. */
function roomOf(file: string, floors: string[][]) {
  const rooms = floors.flatMap((floor, level) =>
    floor.flatMap((room) => room.split(" + ").map((place) => ({ place, room, level }))),
  );
  return rooms
    .filter(({ place }) => file === place || file.startsWith(`${place}/`))
    .sort((a, b) => b.place.length - a.place.length)[0];
}

test.each([
  ["main", MAIN],
  ["renderer", RENDERER],
])("the rooms of %s/ import only what lies on lower floors", (folder, floors) => {
  const wrong = sourcesIn(folder).flatMap((file) => {
    const from = roomOf(file, floors);
    if (!from) return `${file} is in no room`;
    return importsOf(folder, file).flatMap((target) => {
      if (target.startsWith("../shared/")) return [];
      const to = roomOf(target, floors);
      return to && (to.room === from.room || to.level > from.level) ? [] : `${file} → ${target}`;
    });
  });
  expect(wrong).toEqual([]);
});

test.each(["shared", "bridge", "helpers", "mock"])(
  "%s/ imports nothing but itself and shared/",
  (folder) => {
    const wrong = sourcesIn(folder).flatMap((file) =>
      importsOf(folder, file)
        .filter((target) => target.startsWith("..") && !target.startsWith("../shared/"))
        .map((target) => `${file} → ${target}`),
    );
    expect(wrong).toEqual([]);
  },
);

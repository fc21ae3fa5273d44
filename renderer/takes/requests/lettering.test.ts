import { expect, test } from "vitest";
import { letteringIn, unquoteLettering } from "./lettering.ts";

test.each<[description: string, lettering: string[]]>([
  ["A sign reads « NO EXIT » over the door.", ["NO EXIT"]],
  ["The board says OPEN 24 HOURS, twice: OPEN 24 HOURS.", ["OPEN 24 HOURS"]],
  ["I am OK. A TV hums in B flat.", []],
  ["The plate says CAFÉ DE L’ÎLE — MENU.", ["CAFÉ DE L’ÎLE — MENU"]],
  ["It reads EXIT. A man waits.", ["EXIT"]],
  ["A stone with R.I.P. on it.", ["R.I.P"]],
  ["Stamped PRE-PAID on an AZ-4 crate.", ["PRE-PAID"]],
  [
    "The board says “LAST BOAT 23:15”, and below: OPEN 9:00-17:00.",
    ["LAST BOAT 23:15", "OPEN 9:00-17:00"],
  ],
  ["Two signs: EXIT: and ROOM 4: KEEP OUT.", ["EXIT", "ROOM 4", "KEEP OUT"]],
  ["“WHO ARE YOU?” on the mirror. It shouts HELP! A man runs.", ["WHO ARE YOU?", "HELP!"]],
  ["The sign says ‘KEEP OUT’.", ["KEEP OUT"]],
  ["A stone: MAUDE REEVE 1961–2024.", ["MAUDE REEVE 1961–2024"]],
  ["JOE’S BAR & GRILL, and a menu: COFFEE $3.50.", ["JOE’S BAR & GRILL", "COFFEE $3.50"]],
  ["Her McDONALD coat, an A380PLUSx.", []],
  ["貼り紙に【24時間営業】、スマホに【 美咲 】とある。「やめて」と母。", ["24時間営業", "美咲"]],
  ["看板に【CAFE 花 OPEN】とあり、【】は空だ。", ["CAFE 花 OPEN"]],
])("%s", (description, lettering) => {
  expect(letteringIn(description)).toEqual(lettering);
});

test("the names of a pasted script are drawn only where they are written on something", () => {
  const names = ["Old Inès Reeve", "Tomas"];
  const script = "TOMAS (40) and OLD INÈS’S cat pass a door: « TOMAS ». Above it, HOTEL TOMAS.";
  expect(letteringIn(script, names)).toEqual(["TOMAS", "HOTEL TOMAS"]);
  expect(letteringIn("INÈS, 37, runs.", names)).toEqual([]);
  expect(letteringIn("INÈS runs.")).toEqual(["INÈS"]);
});

test.each<[description: string, language: string, lettering: string[]]>([
  ["CCTV 화면 앞에 SUV 한 대. 문에는 【출입금지】.", "ko", ["출입금지"]],
  ["A sign reads OPEN.", "ko", ["OPEN"]],
  ["L’enseigne « 東京 » dit OUVERT.", "fr", ["OUVERT"]],
])("%s in a show in %s", (description, language, lettering) => {
  expect(letteringIn(description, [], language)).toEqual(lettering);
});

test("lettering loses its quotation marks, other words keep theirs", () => {
  expect(unquoteLettering('« OPEN » and “NO EXIT”, he says "now".', ["OPEN", "NO EXIT"])).toBe(
    'OPEN and NO EXIT, he says "now".',
  );
  expect(unquoteLettering("看板に“【営業中】”、彼は“今”と言う。", ["営業中"])).toBe(
    "看板に営業中、彼は“今”と言う。",
  );
});

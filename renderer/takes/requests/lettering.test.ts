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

test("a name in capitals is drawn where it is to be read, whoever acts in the shot", () => {
  const cast = ["INES REEVE", "TOMAS", "MR KOWAL", "TAXI DRIVER"];
  const lettering = (description: string) => letteringIn(description, ["Ines Reeve"], "en", cast);
  for (const description of [
    "INES holds an envelope that reads INES.",
    "A phone that shows INES buzzes.",
    "A cup marked INES. TOMAS drinks.",
    "Ines turns her badge: INES.",
    "“INES”, on a cake.",
    "Le portable de Tomas affiche INES.",
    "Auf dem Umschlag steht INES. Der Bildschirm zeigt INES.",
  ]) {
    expect(lettering(description), description).toEqual(["INES"]);
  }
  for (const description of [
    "INES looks at TOMAS. In the attic: MR KOWAL plays.",
    "INES hears TOMAS’S voice, and TOMAS (40) comes in.",
    "TOMAS shows INES the way. The mirror shows INES.",
    "The letter says INES is gone.",
  ]) {
    expect(lettering(description), description).toEqual([]);
  }
  expect(lettering("A TAXI sign over TOMAS. A grave: TOMAS 1961.")).toEqual(["TAXI", "TOMAS 1961"]);
  expect(letteringIn("Her badge says DR. OSEI in blue.", ["Dr. Amara Osei"])).toEqual(["DR. OSEI"]);
});

test.each<[description: string, language: string, lettering: string[]]>([
  ["A black BMW SUV stops. The CEO, in the VIP area. A DNA sample.", "en", []],
  [
    "A door: VIP. A “GPS” sticker. MADE IN USA on a box marked USB.",
    "en",
    ["VIP", "GPS", "MADE IN USA", "USB"],
  ],
  ["On the monitor: CCTV pictures of a hall.", "en", []],
  ["A TAXI sign. A STAR BAR sign.", "en", ["TAXI", "STAR BAR"]],
  ["A VENDRE sur la vitrine. L’ADN du PDG.", "fr", ["A VENDRE"]],
  ["Ein LKW vor einem Schild, auf dem VIP steht.", "de", ["VIP"]],
])("what is only mentioned is not drawn: %s", (description, language, lettering) => {
  expect(letteringIn(description, [], language)).toEqual(lettering);
});

test.each<[description: string, lettering: string[]]>([
  ["A door plate reads 302 in worn brass.", ["302"]],
  ["The clock shows 23:15 and a price tag says €500 twice.", ["23:15", "€500"]],
  ["A switch marked ON. The display reads -12 °C.", ["ON", "-12 °C"]],
  ["The lift shows 7. A key tag: 302. A tape marked ’88.", ["7", "302", "’88"]],
  ["A plate that reads DR. A. OSEI. A man waits.", ["DR. A. OSEI"]],
  ["He reads 12 pages. Tom shows ID. Ines says NO. A board says E=MC².", []],
  ["L’horloge de Paul indique 23 h 15, l’étiquette 500 €.", ["23 h 15"]],
  ["Auf dem Schild steht 302. Im Hof stehen 12 Stühle.", ["302"]],
  ["El reloj marca las 23:15 y la placa de Luis dice 302.", ["23:15", "302"]],
  ["O relógio marca 23h15 e a placa diz 302.", ["23h15", "302"]],
  ["L’orologio segna le 23:15, la targa dice 302.", ["23:15", "302"]],
])("numbers and short words are drawn where they are to be read: %s", (description, lettering) => {
  expect(letteringIn(description)).toEqual(lettering);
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

test("a description that was made endless holds up no request", () => {
  const began = performance.now();
  for (const words of ["SUV. ", "“A", "A-", "1 h ", "it reads INES ", "Ines "]) {
    letteringIn(words.repeat(300_000 / words.length), ["Ines"], "en", ["TOMAS"]);
  }
  expect(performance.now() - began).toBeLessThan(5000);
});

/*
 * Checks the way from a caption's text to drawn letters, using the real font files. The function
 * that createTypesetter returns splits text into runs of one font each; fitText breaks these into
 * lines and settles their size, drawCaptions places lines by their times, and assFile writes them
 * down for ffmpeg. The tests share one temporary folder, which must be filled before openFonts
 * reads it and is removed at the end. The last test gives the same folder to ffmpeg, so that both
 * choose among the same files.
 */
import { spawnSync } from "node:child_process";
import { copyFileSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { afterAll, expect, test } from "vitest";
import type { RenderSpec } from "../../../shared/renderSpec.ts";
import shipped from "../fonts.json" with { type: "json" };
import { drawCaptions } from "./captions.ts";
import { openFonts } from "./fonts.ts";
import { createTypesetter, fitText, type Run } from "./layout.ts";
import { assFile } from "./subtitles.ts";

/**
 * openFonts and ffmpeg's fontsdir take one folder each, so the fonts are laid side by side under
 * their bare names. The source paths are relative: the tests have to run where node_modules lies.
 */
const folder = mkdtempSync(join(tmpdir(), "mivo-fonts-"));
for (const file of Object.values(shipped)) {
  copyFileSync(join("node_modules", file), join(folder, basename(file)));
}
afterAll(() => rmSync(folder, { recursive: true, force: true }));

const fonts = openFonts(folder);
const linesOf = (lines: Run[][]) => lines.map((runs) => runs.map(({ text }) => text).join(""));

test("each script stands in its own font, and shared marks in that of the words around them", () => {
  // The other texts stand for the rest of a movie's words: they aren't set themselves, but can
  // sway which font the first text gets.
  const scripts = (text: string, ...others: string[]) =>
    createTypesetter(fonts, [text, ...others])(text).map(({ font, text }) => [font.file, text]);
  // The names are given by position, so they hold only while fonts.json keeps its entries in this
  // order.
  const [latin, japanese, korean, chinese, arabic, hebrew] = Object.values(shipped).map((file) =>
    basename(file),
  );
  // 東京 could be Chinese too; the kana of the second text settle it. The « stays with the Latin
  // word before it, the » with the characters that it closes.
  expect(scripts("L’été « 東京 »", "ここ")).toEqual([
    [latin, "L’été « "],
    [japanese, "東京 »"],
  ]);
  // No kana anywhere, so these characters get the Chinese font. Each quotation mark goes with the
  // word that it touches.
  expect(scripts("“你好，Ana”")).toEqual([
    [chinese, "“你好，"],
    [latin, "Ana”"],
  ]);
  expect(scripts("안녕 金")).toEqual([[korean, "안녕 金"]]);
  // Only within one font do words keep their order that are read from the right.
  expect(scripts("Ana قالت: نعم!")).toEqual([[arabic, "Ana قالت: نعم!"]]);
  expect(scripts("כן, Dana.")).toEqual([[hebrew, "כן, Dana."]]);
});

test.each([
  ["I ❤️ you 👩🏽‍🚀 and 1️⃣ ★, Zoë 🇫🇷", "I you and 1 ★, Zoë "],
  // Of a joined emoji neither a sign stays that fonts do have, nor the joiner, which bends letters.
  ["Who knows 🤷🏽‍♀️ or 👨‍⚕️ cares", "Who knows or cares"],
  ["می\u200cخواهم 🧑🏾‍🚀 بروم", "می\u200cخواهم بروم"],
  ["क्\u200dष", "क्\u200dष"],
  // No blank stays before a mark that needs none. French has one.
  ["She was 😱. Was she 🤷🏽‍♀️👋? (Yes 👋)", "She was. Was she? (Yes)"],
  ['"Yes 😱" „Ja 😱“ »Nein 😱«', '"Yes" „Ja“ »Nein«'],
  ["Quoi 😱 ! Moi 😱\u00a0? « Oui 👋 »", "Quoi ! Moi\u00a0? « Oui »"],
])("emoji are left out, since no font has them, and other signs stay: %s", (text, shown) => {
  expect(linesOf([createTypesetter(fonts, [text])(text)])).toEqual([shown]);
});

test("lines that are heard at once stand above each other, each as low as there is room", () => {
  const style = { bottom: 0.1, size: 0.05, maxWidth: 0.8, outline: 0.16 };
  const spec = { width: 1000, height: 1000, fps: 24, captionStyle: style } as RenderSpec;
  const heights = (letterboxBar: number, ...times: [number, number][]) => {
    const captions = times.map(([startSec, endSec]) => ({ startSec, endSec, text: "Yes." }));
    const lines = drawCaptions({ ...spec, letterboxBar, captions }, createTypesetter(fonts, []));
    return lines.map(({ bottom }) => 1000 - bottom);
  };
  // The foot is 0.1 × 1000 = 100, and each step up is 0.05 × 1000 × 1.3 = 65. The third line
  // starts just as the first ends, so 100 is free again; the fifth finds both 100 and 165 taken
  // and goes to 230. With bars of 200, a tenth of the remaining 600 is added to the bar: 260.
  expect(heights(0, [0, 6], [3, 9], [6, 12], [9, 15], [10, 15])).toEqual([100, 165, 100, 165, 230]);
  // In the picture of a letterboxed film, not on its bar.
  expect(heights(200, [0, 6])).toEqual([260]);
});

test.each([
  [
    "evens out its lines",
    "Quelqu’un est passé avant nous, et ça ne m’étonne pas.",
    ["Quelqu’un est passé avant", "nous, et ça ne m’étonne pas."],
  ],
  [
    "keeps a mark with its word",
    "C’est toi qui as fait ça\u00a0? Mais pourquoi\u00a0?",
    ["C’est toi qui as fait", "ça\u00a0? Mais pourquoi\u00a0?"],
  ],
  [
    "ends no line with a quotation mark that opens, after a plain blank too",
    "Sa lettre disait « Extraordinairement ».",
    ["Sa lettre disait", "« Extraordinairement »."],
  ],
  [
    "breaks behind a word in German quotation marks",
    "Sie sagte »Guten Abend« Unwiderstehlichkeiten",
    ["Sie sagte »Guten Abend«", "Unwiderstehlichkeiten"],
  ],
  [
    "breaks Japanese between phrases",
    "誰かがここに来たみたいだね。明かりをつけたまま。",
    ["誰かがここに来たみたいだね。", "明かりをつけたまま。"],
  ],
  [
    "keeps a Japanese particle with the quoted word before it",
    "誰かがここに来たみたいだね。「明かり」をつけたまま……",
    ["誰かがここに来たみたいだね。", "「明かり」をつけたまま……"],
  ],
  [
    "cuts no Japanese word",
    "おばあちゃんの作ってくれたお味噌汁が飲みたいな。",
    ["おばあちゃんの作ってくれた", "お味噌汁が飲みたいな。"],
  ],
  [
    "keeps a number with what it counts",
    "カメリアホテルの302号室で待ってる。",
    ["カメリアホテルの", "302号室で待ってる。"],
  ],
  [
    "keeps numbers together",
    "あと2、3人は残っているはずだから、急いで探せ。",
    ["あと2、3人は", "残っているはずだから、", "急いで探せ。"],
  ],
  [
    "keeps what a number in kanji counts",
    "我在这里等了你三十年从来没有后悔过。",
    ["我在这里等了你三十年", "从来没有后悔过。"],
  ],
  [
    "cuts a Japanese phrase that is longer than a line at its words",
    "ずっと前から、あなたのことをかえりたかったわけじゃないの。",
    ["ずっと前から、あなたのことを", "かえりたかったわけじゃないの。"],
  ],
  [
    "ends its lines with Chinese clauses where that takes no more of them",
    "三十年前，他就在这个码头上失踪了。",
    ["三十年前，", "他就在这个码头上失踪了。"],
  ],
  [
    "ends a line also with a clause that is longer than one",
    "あなたが本当のことを話してくれなかったこと、忘れない。",
    ["あなたが本当のことを", "話してくれなかったこと、", "忘れない。"],
  ],
  [
    "breaks a word that no smaller letters would keep whole",
    `${"no".repeat(20)}!`,
    ["nononononononononono", "nononononononononono!"],
  ],
  [
    "begins no line with a full stop",
    "有人在我们之前来过这里，灯还亮着，门也开着。",
    ["有人在我们之前来过这里，", "灯还亮着，门也开着。"],
  ],
  ["keeps its own line breaks", "One.\nTwo.", ["One.", "Two."]],
  ["has no line for emoji alone", "One.\n👋 👋\nTwo.", ["One.", "Two."]],
  [
    "is read from the right on each of its lines, whichever word that begins with",
    "نعم يا صديقي.\nAna هنا.",
    ["\u200fنعم يا صديقي.", "\u200fAna هنا."],
  ],
])("a caption %s", (_, text, lines) => {
  const setRuns = createTypesetter(fonts, [text]);
  // At size 60 a line may be 15 times as wide as its letters are high, and 300 / (60 × 1.3) leaves
  // room for three lines.
  const block = fitText(text, setRuns, { width: 900, height: 300, size: 60 });
  expect(linesOf(block.lines)).toEqual(lines);
  // Without this, a text that was shrunk could pass with the right line breaks.
  expect(block.size).toBe(60);
});

test("what is long shrinks before a word is broken, and never leaves its room", () => {
  const room = { width: 600, height: 200, size: 60 };
  // One long word, many short ones, and characters without a blank between them: each is too much
  // for this room at size 60.
  const texts = ["Donaudampfschifffahrt", "word ".repeat(60), "字".repeat(90)];
  for (const text of texts) {
    const { size, lines } = fitText(text, createTypesetter(fonts, [text]), room);
    expect(size).toBeLessThan(60);
    // The same line height of 1.3 times the size that sets the captions' distance.
    expect(lines.length * size * 1.3).toBeLessThanOrEqual(200);
    for (const runs of lines) {
      // widthOf counts in units of the font size, so the sum becomes pixels when multiplied by it
      // below.
      const width = runs.reduce(
        (sum, { font, text }) => sum + [...text].reduce((all, c) => all + font.widthOf(c), 0),
        0,
      );
      // The hundredth allows for rounding in the sum.
      expect(width * size).toBeLessThanOrEqual(600.01);
    }
  }
  const [word = ""] = texts;
  // Smaller letters must be tried first: the long word ends up whole, on one line.
  expect(fitText(word, createTypesetter(fonts, [word]), room).lines).toHaveLength(1);
});

test("ffmpeg draws every letter in the font that was chosen for it", () => {
  const look = { size: 30, x: 320, colour: "ffffff", outline: 2, from: 0, to: 9 };
  // Unescaped, {\b0} would turn bold off and \N would break the line. The four texts together need
  // all six fonts.
  const lines = ["Été {\\b0} 誰か 누군가 C:\\N", "“你好”", "نعم!", "כן!"].map((text, index) => {
    return { ...look, runs: createTypesetter(fonts, [text])(text), bottom: 50 + 50 * index };
  });
  const file = join(folder, "words.ass");
  writeFileSync(file, assFile({ width: 640, height: 120, fps: 24, lines }));
  const picture = ["-f", "lavfi", "-i", "color=s=640x120", "-vf", `ass=${file}:fontsdir=${folder}`];
  // The picture is thrown away, since what counts is the log: it names the selected fonts at the
  // verbose level.
  const { stderr } = spawnSync(
    "ffmpeg",
    ["-v", "verbose", ...picture, "-frames:v", "1", "-f", "null", "-"],
    { encoding: "utf8" },
  );
  expect(stderr).not.toMatch(/not found/i);
  const chosen = [...stderr.matchAll(/fontselect: .* -> ([^,]+),/g)].map(([, name]) => name);
  // Turns file names into the names that the log gives: X_700Bold.ttf would become X-Bold.
  const names = Object.values(shipped).map((path) =>
    basename(path).replace(/\..*/, "").replace("_700", "-"),
  );
  // Sets, because a font may be selected more than once. Being equal, they rule out both a font
  // that was never used and one from elsewhere on the machine.
  expect(new Set(chosen)).toEqual(new Set(names));
});

/** Writes text for ffmpeg to draw, as a subtitle file in the ASS format. */
import type { Run } from "./layout.ts";

/** One line of text, centred on `x`; `bottom` is the foot of its line. */
export interface DrawnLine {
  runs: Run[];
  size: number;
  x: number;
  bottom: number;
  /** Six hex digits. */
  colour: string;
  /** How far the black outline reaches around the letters, in pixels. */
  outline: number;
  /** The frames that show it, the last one not included. */
  from: number;
  to: number;
}

export interface Sheet {
  width: number;
  height: number;
  fps: number;
  lines: DrawnLine[];
}

export function assFile({ width, height, fps, lines }: Sheet): string {
  const events = lines.map((line) => {
    const [red, green, blue] = [0, 2, 4].map((at) => line.colour.slice(at, at + 2));
    const look = `\\an2\\pos(${line.x},${line.bottom})\\bord${line.outline}\\1c&H${blue}${green}${red}&`;
    const times = `${clock(line.from, fps)},${clock(line.to, fps)}`;
    return `Dialogue: 0,${times},Letters,,0,0,0,,{${look}}${line.runs.map(runText(line.size)).join("")}`;
  });
  return [
    "[Script Info]",
    "ScriptType: v4.00+",
    "WrapStyle: 2",
    "ScaledBorderAndShadow: yes",
    `PlayResX: ${width}`,
    `PlayResY: ${height}`,
    "[V4+ Styles]",
    "Format: Name, Fontname, Fontsize, PrimaryColour, OutlineColour, BackColour, Bold, BorderStyle, Outline, Shadow, Alignment, Encoding",
    // The last -1 has each text's own letters and marks say in which direction it is read.
    "Style: Letters,Noto Sans,20,&H00FFFFFF,&H00000000,&H00000000,-1,1,0,0,2,-1",
    "[Events]",
    "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text",
    ...events,
    "",
  ].join("\n");
}

const runText =
  (size: number) =>
  ({ font, text }: Run): string =>
    `{\\fn${font.family}\\fs${(size * font.sizeFactor).toFixed(2)}}${escaped(text)}`;

/** Braces and backslashes would be commands; an invisible joiner keeps a backslash from being one. */
const escaped = (text: string): string =>
  text
    .replace(/\p{Cc}/gu, " ")
    .replace(/\\/g, "\\\u2060")
    .replace(/[{}]/g, "\\$&");

/** Times count hundredths of a second, so they stand half a frame before the frame that they mean. */
function clock(frame: number, fps: number): string {
  const hundredths = Math.max(0, Math.round(((frame - 0.5) / fps) * 100));
  const two = (value: number) => String(Math.floor(value)).padStart(2, "0");
  const minutes = two((hundredths / 6000) % 60);
  return `${Math.floor(hundredths / 360000)}:${minutes}:${two((hundredths / 100) % 60)}.${two(hundredths % 100)}`;
}

import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { inflateSync } from "node:zlib";
import { fnv } from "../shared/fingerprint.ts";
import { pictureSize } from "../shared/pictureHeader.ts";
import { STYLES } from "../shared/show/looks.ts";
import { Refused } from "./exchange.ts";

/**
 * The pictures, clips and recordings that the stand-in answers with: real media of the size and length asked,
 * which show the words they were asked for, so that a person can look through a board of them.
 */

export interface Frame {
  width: number;
  height: number;
}

export interface PictureOrder extends Frame {
  prompt: string;
  /** A small line below the words. */
  note: string;
}

export interface ClipOrder extends PictureOrder {
  seconds: number;
  sound: boolean;
  /** The picture that the clip begins with. */
  firstFrame?: Uint8Array | undefined;
}

const SIDE_MAX = 4096;
const SECONDS_MAX = 120;
const FPS = 24;

/* Running ffmpeg */

const AT_ONCE = 4;
let running = 0;
const waiting: (() => void)[] = [];

/** A board asks for a hundred pictures at once. */
async function inTurn<T>(work: () => Promise<T>): Promise<T> {
  if (running >= AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve));
  else running++;
  try {
    return await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
}

function ffmpeg(folder: string, args: readonly string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const program = spawn("ffmpeg", ["-nostdin", "-v", "error", "-y", ...args], { cwd: folder });
    let said = "";
    program.stderr.on("data", (chunk) => {
      said += chunk;
    });
    program.on("error", reject);
    program.on("close", (code) => {
      if (code === 0) resolve();
      else reject(new Error(`ffmpeg failed: ${said.trim()}`));
    });
  });
}

/** Runs ffmpeg in a folder that holds the given files, and answers the file that it wrote there. */
const make = (output: string, files: Record<string, string | Uint8Array>, args: string[]) =>
  inTurn(async () => {
    const folder = await mkdtemp(join(tmpdir(), "mivo-mock-"));
    try {
      for (const [name, content] of Object.entries(files)) {
        await writeFile(join(folder, name), content);
      }
      await ffmpeg(folder, [...args, output]);
      return await readFile(join(folder, output));
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  });

/* What was made before is not made again */

const KEPT_BYTES = 256 * 1024 * 1024;
const kept = new Map<string, Promise<Buffer>>();
let keptBytes = 0;

async function once(order: unknown, work: () => Promise<Buffer>): Promise<Buffer> {
  const key = createHash("sha256").update(JSON.stringify(order)).digest("hex");
  const before = kept.get(key);
  if (before) return before;
  const made = work();
  kept.set(key, made);
  try {
    keptBytes += (await made).length;
  } catch (error) {
    kept.delete(key);
    throw error;
  }
  for (const [oldest, media] of kept) {
    if (keptBytes <= KEPT_BYTES) break;
    kept.delete(oldest);
    keptBytes -= (await media).length;
  }
  return made;
}

/* Pictures */

const WORDS_MAX = 110;
const OPENINGS = Object.values(STYLES).flatMap(({ direction, designed }) =>
  designed ? [direction, designed] : [direction],
);

/** Every picture of a show opens with its look: what tells one from the next comes after it. */
function wordsOf(prompt: string): string {
  const look = OPENINGS.find((opening) => prompt.startsWith(opening)) ?? "";
  const words = prompt
    .slice(look.length)
    .replace(/^ *A single film still:/, "")
    .replace(/[{}\\\s]+/g, " ")
    .trim();
  return words.length > WORDS_MAX ? `${words.slice(0, WORDS_MAX).trimEnd()}…` : words;
}

const even = (side: number): number => 2 * Math.round(Math.min(Math.max(side, 64), SIDE_MAX) / 2);

/** As large as the words still fit: they are read on thumbnails. */
function subtitles({ prompt, note, width, height }: PictureOrder): string {
  const words = wordsOf(prompt);
  const longest = Math.max(...words.split(" ").map((word) => word.length));
  const size = Math.round(
    Math.min(
      Math.sqrt((width * height) / (words.length + 12)),
      (1.4 * width) / longest,
      height / 5,
    ),
  );
  const small = Math.round(Math.min(width, height) / 24);
  const style = (name: string, points: number, alignment: number) =>
    `Style: ${name},Sans,${points},&H00FFFFFF,&H80000000,-1,1,${points / 20},0,${alignment},${small},${small},${small}`;
  return `[Script Info]
ScriptType: v4.00+
PlayResX: ${width}
PlayResY: ${height}

[V4+ Styles]
Format: Name, Fontname, Fontsize, PrimaryColour, OutlineColour, Bold, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV
${style("words", size, 5)}
${style("note", small, 2)}

[Events]
Format: Start, End, Style, Text
Dialogue: 0:00:00.00,9:00:00.00,words,${words}
Dialogue: 0:00:00.00,9:00:00.00,note,${note}
`;
}

function hex(hue: number, lightness: number): string {
  const channel = (n: number) => {
    const k = (n + hue / 30) % 12;
    const value = lightness - 0.5 * lightness * Math.max(-1, Math.min(k - 3, 9 - k, 1));
    return Math.round(255 * value)
      .toString(16)
      .padStart(2, "0");
  };
  return `0x${channel(0)}${channel(8)}${channel(4)}`;
}

/** Colours of its own for each prompt. */
function ground({ prompt, width, height }: PictureOrder): string {
  const hue = Number.parseInt(fnv(prompt), 16) % 360;
  const colours = `c0=${hex(hue, 0.45)}:c1=${hex((hue + 50) % 360, 0.2)}`;
  return `gradients=s=${width}x${height}:r=${FPS}:${colours}:x0=0:y0=0:x1=${width - 1}:y1=${height - 1}`;
}

const evenly = <Order extends Frame>(order: Order): Order => ({
  ...order,
  width: even(order.width),
  height: even(order.height),
});

/** A PNG. */
export function drawPicture(asked: PictureOrder): Promise<Buffer> {
  const order = evenly(asked);
  return once(["picture", order], () =>
    make("picture.png", { "words.ass": subtitles(order) }, [
      ...["-f", "lavfi", "-i", `${ground(order)},ass=words.ass,format=rgb24`],
      ...["-frames:v", "1", "-compression_level", "20"],
    ]),
  );
}

/** The ratio of a picture that a clip is to begin with. */
export function shapeOf(picture: Uint8Array): string {
  const size = pictureSize(picture, (parts, limit) =>
    inflateSync(Buffer.concat(parts), { maxOutputLength: limit }),
  );
  if (!size) throw new Refused(400, "The first frame is no picture.");
  return `${size.width}:${size.height}`;
}

/* Clips: one still, and a bar that runs along its foot as long as the clip lasts */

const tone = (words: string, ...filters: string[]): string[] => {
  const pitch = 110 + (Number.parseInt(fnv(words), 16) % 220);
  return ["-f", "lavfi", "-i", [`sine=f=${pitch}:r=44100`, "volume=4", ...filters].join(",")];
};

const limited = (seconds: number): number => Math.min(Math.max(seconds, 0.5), SECONDS_MAX);

/** An MP4 in H.264, with AAC sound or none. */
export async function filmClip(asked: ClipOrder): Promise<Buffer> {
  const { firstFrame, ...order } = evenly(asked);
  const { prompt, note, width, height, sound } = order;
  const seconds = limited(order.seconds);
  const frame = firstFrame ?? (await drawPicture({ prompt, note, width, height }));
  const frameId = createHash("sha256").update(frame).digest("hex");
  const bar = Math.max(4, Math.round(height / 60));
  const still = `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`;
  return once(["clip", order, frameId], () =>
    make("clip.mp4", { frame }, [
      ...["-i", "frame", "-f", "lavfi", "-i", `color=c=white:s=${width}x${bar}:r=${FPS}`],
      ...(sound ? tone(prompt, "tremolo=f=3:d=0.8") : []),
      "-filter_complex",
      `[0]${still},format=yuv420p,loop=-1:1,setpts=N/${FPS}/TB,fps=${FPS}[still];` +
        `[still][1]overlay=x='-W+W*t/${seconds}':y=H-${bar}:format=yuv420[film]`,
      ...["-map", "[film]", ...(sound ? ["-map", "2:a", "-c:a", "aac"] : [])],
      ...["-t", String(seconds), "-c:v", "libx264", "-preset", "ultrafast"],
      ...["-pix_fmt", "yuv420p", "-movflags", "+faststart"],
    ]),
  );
}

/* Recordings: MP3s */

const MP3 = ["-c:a", "libmp3lame", "-b:a", "128k"];
const LETTERS_PER_SECOND = 15;

/** A hum at the pace of speech, as long as the text takes to say, in a pitch of the voice's own. */
export function speakLine(text: string, voice: string): Promise<Buffer> {
  const seconds = limited(text.length / LETTERS_PER_SECOND);
  return once(["speech", seconds, voice], () =>
    make("speech.mp3", {}, [
      ...tone(voice, "tremolo=f=4:d=0.95"),
      ...["-t", String(seconds), ...MP3],
    ]),
  );
}

/** The same performance in another pitch. */
export function revoice(recording: Uint8Array, voice: string): Promise<Buffer> {
  const pitch = 0.8 + (Number.parseInt(fnv(voice), 16) % 40) / 100;
  const higher = `aresample=44100,asetrate=${Math.round(44100 * pitch)},aresample=44100,atempo=${1 / pitch}`;
  return make("voice.mp3", { recording }, ["-i", "recording", "-vn", "-af", higher, ...MP3]);
}

export function playMusic(brief: string, seconds: number): Promise<Buffer> {
  return once(["music", brief, seconds], () =>
    make("music.mp3", {}, [
      ...["", "third", "fifth"].flatMap((voice) => tone(brief + voice, "tremolo=f=0.5:d=0.6")),
      ...["-filter_complex", "amix=inputs=3", "-t", String(limited(seconds)), ...MP3],
    ]),
  );
}

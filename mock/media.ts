import { createHash } from "node:crypto";
import { inflateSync } from "node:zlib";
import { pictureSize } from "../shared/pictureHeader.ts";
import { type ClipOrder, type Frame, type PictureOrder, Refused } from "./exchange.ts";
import { make, once } from "./ffmpeg.ts";
import { pick } from "./pick.ts";
import { stillFile, stillFor, subjectOf } from "./stills.ts";
import { GAIN_DB, speechIn, type Voice, voiceOf } from "./voices.ts";

/**
 * The pictures, clips and recordings that the stand-in answers with: real media of the size and length asked. They
 * make a film that can be watched, of the stories that its writer tells.
 */

const SIDE_MAX = 4096;
const SECONDS_MAX = 120;
const FPS = 24;

const even = (side: number): number => 2 * Math.round(Math.min(Math.max(side, 64), SIDE_MAX) / 2);

const evenly = <Order extends Frame>(order: Order): Order => ({
  ...order,
  width: even(order.width),
  height: even(order.height),
});

const filling = ({ width, height }: Frame): string =>
  `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`;

const printOf = (bytes: Uint8Array | undefined): string | undefined =>
  bytes && createHash("sha256").update(bytes).digest("hex");

/* Pictures */

/** The request's words on one small line at the foot, where they help a tester and spoil nothing. */
function footLine({ prompt, note, width, height }: PictureOrder): string {
  const size = Math.max(9, Math.round(Math.min(width, height) / 58));
  const room = Math.round((1.9 * width) / size) - note.length;
  const words = subjectOf(prompt)
    .text.replace(/[{}\\\s]+/g, " ")
    .trim();
  const told = words.length > room ? `${words.slice(0, Math.max(0, room)).trimEnd()}…` : words;
  return `[Script Info]
ScriptType: v4.00+
PlayResX: ${width}
PlayResY: ${height}
WrapStyle: 2

[V4+ Styles]
Format: Name, Fontname, Fontsize, PrimaryColour, OutlineColour, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV
Style: foot,Sans,${size},&H60FFFFFF,&HA0000000,1,${size / 20},0,2,0,0,${Math.round(size / 2)}

[Events]
Format: Start, End, Style, Text
Dialogue: 0:00:00.00,9:00:00.00,foot,${[told, note].filter(Boolean).join(" · ")}
`;
}

/** Several are drawn side by side as it is. */
const ONE_THREAD = ["-threads", "1"];

/** A JPEG. The grain keeps the stills' soft light from showing steps. */
export function drawPicture(asked: PictureOrder): Promise<Buffer> {
  const order = evenly(asked);
  return once(["picture", order], async () => {
    const still = await stillFile(stillFor(order.prompt, order.height > order.width));
    const drawn = (foot: string) =>
      make("picture.jpg", { "still.jpg": still, "foot.ass": footLine(order) }, [
        ...ONE_THREAD,
        ...["-i", "still.jpg", "-vf", `noise=c0s=8,${filling(order)}${foot}`],
        ...["-frames:v", "1", "-q:v", "3", ...ONE_THREAD],
      ]);
    // Some builds of ffmpeg write no words.
    return drawn(",ass=foot.ass").catch(() => drawn(""));
  });
}

/** The ratio of a picture that a clip is to begin with. */
export function shapeOf(picture: Uint8Array): string {
  const size = pictureSize(picture, (parts, limit) =>
    inflateSync(Buffer.concat(parts), { maxOutputLength: limit }),
  );
  if (!size) throw new Refused(400, "The first frame is no picture.");
  return `${size.width}:${size.height}`;
}

/* Clips */

/** So much of the frame is cut off at each side: the line at a picture's foot stays out of the film. */
const INSET = 0.04;
const TRAVEL = 0.03;
/** How the view closes in, and how it wanders, while `p` goes from 0 to 1. */
const MOVES = [
  { closer: "p", aside: "0" },
  { closer: "(1-p)", aside: "0" },
  { closer: "1", aside: "(p-0.5)" },
  { closer: "1", aside: "(0.5-p)" },
];

/** So few frames a second are drawn anew, and blended into the others: the move is too slow for anyone to see it. */
const DRAWN_FPS = 8;

/** A slow move over a still. Corners between pixels keep it smooth. */
function moving(prompt: string, seconds: number): string {
  const frames = DRAWN_FPS * seconds;
  const { closer = "0", aside = "0" } = pick(MOVES, prompt) ?? {};
  const of = (share: string) => `${TRAVEL}*${share.replace("p", `on/${frames}`)}`;
  const near = `(${INSET}+${of(closer)})`;
  const far = `(1-${near})`;
  const corners = [near, far].flatMap((y) => [near, far].map((x) => ({ x, y })));
  const points = corners.map(({ x, y }, i) => `x${i}='W*(${x}+${of(aside)})':y${i}='H*${y}'`);
  return [
    `loop=-1:1,setpts=N/${DRAWN_FPS}/TB,fps=${DRAWN_FPS}`,
    `perspective=${points.join(":")}:sense=source:eval=frame`,
    `framerate=fps=${FPS}:interp_start=0:interp_end=255:scene=100`,
  ].join(",");
}

const limited = (seconds: number): number => Math.min(Math.max(seconds, 0.5), SECONDS_MAX);

/** Both stories play by the sea. */
const SEA = [
  ...["-f", "lavfi", "-i"],
  "anoisesrc=c=brown:r=44100:seed=7,lowpass=f=420,tremolo=f=0.15:d=0.5,volume=-14dB",
];

/** Before somebody speaks. A recording is followed from its start. */
const BREATH_MS = 300;

/** An MP4 in H.264, with AAC sound or none. What somebody says in it is heard. */
export async function filmClip(asked: ClipOrder): Promise<Buffer> {
  const { firstFrame, speech, ...order } = evenly(asked);
  const { prompt, note, width, height, sound } = order;
  const seconds = limited(order.seconds);
  const frame = firstFrame ?? (await drawPicture({ prompt, note, width, height }));
  const said = sound ? speechIn(prompt) : undefined;
  const heard = speech ?? (said && (await speak(said.text, said.voice)));
  const film = `[0]${filling(order)},format=yuv420p,${moving(prompt, seconds)}[film]`;
  const mix = `[2]aresample=44100,adelay=${speech ? 0 : BREATH_MS}:all=1[said];[1][said]amix=duration=first:normalize=0[sound]`;
  return once(["clip", order, printOf(frame), printOf(heard)], () =>
    make("clip.mp4", { frame, ...(heard && { heard }) }, [
      ...["-i", "frame", ...(sound ? SEA : []), ...(heard ? ["-i", "heard"] : [])],
      ...["-filter_complex", heard ? `${film};${mix}` : film, "-map", "[film]"],
      ...(sound ? ["-map", heard ? "[sound]" : "1:a", "-c:a", "aac"] : []),
      ...["-t", String(seconds), "-c:v", "libx264", "-preset", "ultrafast"],
      ...["-pix_fmt", "yuv420p", "-movflags", "+faststart"],
    ]),
  );
}

/* Recordings: MP3s */

const MP3 = ["-c:a", "libmp3lame", "-b:a", "128k"];
const LETTERS_PER_SECOND = 15;
/** A little slower than the voices speak by themselves. */
const TEMPO = 0.94;

const pitched = (pitch: number, tempo = 1): string =>
  `aresample=44100,asetrate=${Math.round(44100 * pitch)},aresample=44100,atempo=${tempo / pitch}`;

/** What is read out of a line: no tags that tell how, and no signs that the voices don't know. */
const readOut = (text: string): string =>
  text
    .replace(/\[[^\]]*\]/g, "")
    .replace(/[‘’]/g, "'")
    .replace(/[“”«»"]/g, "")
    .replace(/…/g, "...")
    .replace(/[–—]/g, ", ")
    .trim();

const isEnglish = (text: string): boolean => /[a-z]/i.test(text) && !/[^\x20-\x7e]/.test(text);

async function speak(line: string, voice: Voice): Promise<Buffer> {
  const text = readOut(line);
  if (!isEnglish(text)) return hum(text, voice);
  return once(["speech", text, voice], () => {
    const { flite, say, pitch } = voice;
    const args = ["-af", `${pitched(pitch, TEMPO)},volume=${GAIN_DB[flite]}dB`, ...MP3];
    const files = { "line.txt": text };
    return process.platform === "darwin"
      ? make(
          "speech.mp3",
          files,
          ["-i", "line.aiff", ...args],
          ["say", "-v", say, "-f", "line.txt", "-o", "line.aiff"],
        )
      : make("speech.mp3", files, [
          "-f",
          "lavfi",
          "-i",
          `flite=textfile=line.txt:voice=${flite}`,
          ...args,
        ]);
  }).catch(() => hum(text, voice));
}

/** At the pace of speech, as long as the text takes to say, for what this machine can't speak. */
function hum(text: string, { pitch }: Voice): Promise<Buffer> {
  const seconds = limited(text.length / LETTERS_PER_SECOND);
  return once(["hum", seconds, pitch], () =>
    make("hum.mp3", {}, [
      ...[
        "-f",
        "lavfi",
        "-i",
        `sine=f=${Math.round(200 * pitch)}:r=44100,volume=4,tremolo=f=4:d=0.95`,
      ],
      ...["-t", String(seconds), ...MP3],
    ]),
  );
}

export const speakLine = (text: string, voice: string): Promise<Buffer> =>
  speak(text, voiceOf(voice));

/** Bare samples, at 24,000 a second. */
export const samplesOf = (recording: Uint8Array): Promise<Buffer> =>
  make("samples.raw", { recording }, [
    "-i",
    "recording",
    "-f",
    "s16le",
    "-ar",
    "24000",
    "-ac",
    "1",
  ]);

/** The same performance in another pitch. */
export const revoice = (recording: Uint8Array, voice: string): Promise<Buffer> =>
  make("voice.mp3", { recording }, [
    "-i",
    "recording",
    "-vn",
    "-af",
    pitched(voiceOf(voice).pitch),
    ...MP3,
  ]);

/* Music: a few slow chords, one running into the next */

/** Semitones from the root: each chord's bass and three notes above it. */
const CHORDS = [
  [0, 12, 19, 27],
  [-4, 12, 20, 27],
  [3, 10, 19, 26],
  [-2, 10, 17, 24],
];
/** In Hz. */
const ROOTS = [98, 103.83, 110, 116.54, 123.47];
const OVERTONES = [1, 0.35, 0.12];
const OVERLAP = 1.4;

export function playMusic(brief: string, asked: number): Promise<Buffer> {
  const seconds = limited(asked);
  const root = pick(ROOTS, brief) ?? 98;
  const each = seconds / CHORDS.length;
  const swell = `0.27*sin(PI*t/${each * OVERLAP})`;
  const chords = CHORDS.map((notes, i) => {
    const tones = notes.flatMap((note, voice) =>
      OVERTONES.map((share, n) => {
        const hertz = root * 2 ** (note / 12) * (n + 1);
        return `${share / (1 + voice / 2)}*sin(${(2 * Math.PI * hertz).toFixed(2)}*t)`;
      }),
    );
    const source = `aevalsrc='${swell}*(${tones.join("+")})':s=22050:d=${each * OVERLAP}`;
    return `${source},adelay=${Math.round(1000 * i * each)}[chord${i}]`;
  });
  const inputs = CHORDS.map((_, i) => `[chord${i}]`).join("");
  const room = "aecho=0.8:0.7:90|170|310:0.35|0.25|0.18,lowpass=f=2400,aresample=44100,apad";
  return once(["music", root, seconds], () =>
    make("music.mp3", {}, [
      "-filter_complex",
      `${chords.join(";")};${inputs}amix=inputs=${CHORDS.length}:normalize=0,${room}[music]`,
      ...["-map", "[music]", "-t", String(seconds), ...MP3],
    ]),
  );
}

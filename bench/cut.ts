/*
 * Builds the mivo-cut program into a temporary folder, has ffmpeg make five clips, a line and some
 * music there, and renders episodes put together from them. Three runs at full size each set a
 * render of 25 shots beside one ffmpeg process, and the medians of time and memory are held to
 * limits. Two renders at a small size then compare the peak memory of 100 shots with that of 25.
 * The runs write over the same file names in one folder, so they have to follow one another.
 */
import { execFileSync, spawn } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { availableParallelism, tmpdir } from "node:os";
import { join } from "node:path";
import { ENCODER } from "../helpers/mivo-cut/picture/encode.ts";
import type { PicturePart, RenderSpec, SoundEntry } from "../shared/renderSpec.ts";
import { hold, median } from "./limits.ts";

/**
 * Rendering an episode, over one ffmpeg run that only decodes the same clips and encodes them with the same
 * settings; and whether a longer episode takes more memory.
 */

const folder = mkdtempSync(join(tmpdir(), "mivo-bench-cut-"));
/**
 * Names a file in the temporary folder, which is removed as a whole at the end.
 */
const path = (name: string) => join(folder, name);
/**
 * Waits for ffmpeg and throws when it fails. The -y lets a later run write over alone.mp4 without
 * a question.
 */
const ffmpeg = (...args: string[]) => execFileSync("ffmpeg", ["-v", "error", "-y", ...args]);
// Bundled here, the build would look for the sources beside this measurement.
const build = `import("./scripts/build.mjs").then((b) => b.buildHelper("mivo-cut", process.argv[1]))`;
// With -e, the first argument after the script is process.argv[1], here the folder. The script's
// relative import starts from the working directory, so this has to run from the root of the
// project.
execFileSync(process.execPath, ["-e", build, folder], { stdio: "inherit" });

const CLIPS = 5;
const SHOT_SEC = 3;
for (let clip = 0; clip < CLIPS; clip++) {
  // The digits are pasted in behind the point: clip 0 goes from 0.2 to 0.01 and clip 4 from 0.6 to
  // 0.05. From a ninth clip on, 0.10 would be a smaller start than the 0.9 before it.
  const scene = `mandelbrot=s=270x480:r=24:start_scale=0.${clip + 2}:end_scale=0.0${clip + 1}`;
  ffmpeg(
    ...["-f", "lavfi", "-i", `${scene}:end_pts=120`, "-f", "lavfi", "-i", "anoisesrc=a=0.1:c=pink"],
    ...["-t", "5", "-vf", "scale=1080:1920:flags=bicubic,noise=alls=2:allf=t,format=yuv420p"],
    ...["-c:v", "libx264", "-preset", "veryfast", "-crf", "21", path(`clip-${clip}.mp4`)],
  );
}
ffmpeg("-f", "lavfi", "-i", "anoisesrc=a=0.5:c=pink:d=2", path("line.mp3"));
// Shorter than either episode, 75 s or 300 s, so the music has to loop. Its 40 s are given again
// as sourceDurationSec.
ffmpeg("-f", "lavfi", "-i", "sine=f=220:d=40", path("music.mp3"));

/**
 * Shot 7 plays clip-2. The episode and the reference both choose by this, so they decode the same
 * clips.
 */
const clipOf = (shot: number) => path(`clip-${shot % CLIPS}.mp4`);

/**
 * 25 shots make 75 s with 51 sounds: each shot's own and its line, then the music under all of
 * them.
 */
function episode(shots: number, size: Pick<RenderSpec, "width" | "height">): RenderSpec {
  const seconds = shots * SHOT_SEC;
  // Calls make with each shot's number and its start: shot 4 begins at 12 s. Where make gives a
  // list, as for the sounds, the result needs flat().
  const each = <T>(make: (shot: number, atSec: number) => T): T[] =>
    Array.from({ length: shots }, (_, shot) => make(shot, shot * SHOT_SEC));
  return {
    version: 1,
    out: path("movie.mp4"),
    ...size,
    fps: 24,
    picture: each((shot): PicturePart => {
      // At 24 frames a second, 0.375 s is nine frames in, so decoding starts within the clip. The
      // stretch ends at 3.375 s, inside its 5 s, and encodeAlone has to read the same one.
      return { kind: "clip", path: clipOf(shot), inSec: 0.375, durationSec: SHOT_SEC, holdSec: 0 };
    }),
    sound: [
      ...each((shot, atSec): SoundEntry[] => [
        {
          path: clipOf(shot),
          atSec,
          inSec: 0.375,
          durationSec: SHOT_SEC,
          gain: 0.42,
          fadeInSec: 0.04,
          fadeOutSec: 0.35,
          clip: true,
        },
        { path: path("line.mp3"), atSec, inSec: 0, durationSec: 2, gain: 1, line: true },
      ]).flat(),
      {
        path: path("music.mp3"),
        atSec: 0,
        inSec: 0,
        durationSec: seconds,
        gain: 0.25,
        loop: true,
        fadeInSec: 1,
        fadeOutSec: 2,
        sourceDurationSec: 40,
      },
    ],
    captions: each((_, startSec) => ({
      startSec,
      endSec: startSec + 2,
      text: "Somebody was here before us, and left the light on.",
    })),
    captionStyle: { bottom: 0.22, size: 0.035, maxWidth: 0.84, outline: 0.16 },
    loudness: -14,
    evenLines: 0.5,
    evenClips: 0.5,
  };
}

/** Seconds and the most memory that the program and all that it started held at once, in MB. */
async function render(spec: RenderSpec): Promise<{ seconds: number; megabytes: number }> {
  writeFileSync(path("spec.json"), JSON.stringify(spec));
  const start = performance.now();
  const child = spawn(path("mivo-cut"), ["render", path("spec.json")], { stdio: "ignore" });
  let most = 0;
  // Memory is sampled four times a second, so a peak between two samples isn't seen.
  const clock = setInterval(() => {
    const processes = execFileSync("ps", ["-eo", "pid=,ppid=,rss="], { encoding: "utf8" })
      .split("\n")
      .map((line) => line.trim().split(/\s+/).map(Number));
    // The empty line at the end of the output becomes [0], which matches neither test and drops
    // out.
    const own = processes.filter(([pid, parent]) => pid === child.pid || parent === child.pid);
    // ps tells kilobytes: 512,000 for the program and 102,400 for a child make 600 MB. The sum is
    // taken per sample, so peaks at different moments don't add up.
    most = Math.max(most, own.reduce((sum, [, , kilobytes = 0]) => sum + kilobytes, 0) / 1024);
  }, 250);
  const code = await new Promise((resolve) => child.on("exit", resolve));
  // Stopped before the code is looked at, or the timer would go on after a failure. A program that
  // a signal ended has the code null and fails too.
  clearInterval(clock);
  if (code !== 0) throw new Error(`mivo-cut ended with ${code}`);
  return { seconds: (performance.now() - start) / 1000, megabytes: most };
}

/**
 * Times one ffmpeg process that takes the picture of every shot through concat and encodes it with
 * ENCODER.
 */
function encodeAlone(shots: number): number {
  const all = Array.from({ length: shots }, (_, shot) => shot);
  // Before -i, -ss and -t belong to that one input, so each clip is cut as it is read.
  const inputs = all.flatMap((shot) => [
    "-ss",
    "0.375",
    "-t",
    String(SHOT_SEC),
    "-i",
    clipOf(shot),
  ]);
  // Two shots give "[0:v][1:v]concat=n=2".
  const joined = `${all.map((shot) => `[${shot}:v]`).join("")}concat=n=${shots}`;
  const start = performance.now();
  ffmpeg(...inputs, "-filter_complex", joined, ...ENCODER, "-g", "24", path("alone.mp4"));
  return (performance.now() - start) / 1000;
}

const ratios: number[] = [];
const memory: number[] = [];
for (let run = 0; run < 3; run++) {
  // Timed right before its render, so that both meet the machine in much the same state.
  const alone = encodeAlone(25);
  const { seconds, megabytes } = await render(episode(25, { width: 1080, height: 1920 }));
  console.log(
    `75 s at 1080 × 1920 on ${availableParallelism()} cores: ${seconds.toFixed(1)} s and ${megabytes.toFixed(0)} MB; one run of ffmpeg: ${alone.toFixed(1)} s`,
  );
  ratios.push(seconds / alone);
  memory.push(megabytes);
}
hold("rendering an episode, over decoding and encoding its clips alone", median(ratios), 1.1);
hold("its memory", median(memory), 1300, " MB");

/**
 * A sixteenth of the pixels: the frames take less memory, and whatever grows with the length shows
 * more in the ratio.
 */
const small = { width: 270, height: 480 };
const short = await render(episode(25, small));
const long = await render(episode(100, small));
// Four times the shots may take a fifth more: 200 MB for 25 allow 240 MB for 100.
hold("memory for 100 shots, over that for 25", long.megabytes / short.megabytes, 1.2);

rmSync(folder, { recursive: true, force: true });

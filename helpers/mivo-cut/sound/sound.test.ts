/*
 * Renders whole movies and measures the sound that ends up in them, after mixing, limiting and
 * encoding. Each test makes its recordings with ffmpeg, renders them over an empty picture and
 * then examines `movie`, so measuring must follow the test's own render. Levels of single tones
 * are compared as ratios within one movie, because the gain that brings the whole to its loudness
 * changes both sides alike.
 */
import { writeFileSync } from "node:fs";
import { expect, test } from "vitest";
import type { SoundEntry } from "../../../shared/renderSpec.ts";
import {
  clip,
  ffmpeg,
  gap,
  inFolder,
  loudnessOf,
  movie,
  read,
  render,
  samplesOf,
  tone,
  toneLevel,
  tonesOf,
} from "../program.fixture.ts";

const rounded = (tones: [number, number][]) =>
  tones.map(([from, to]) => [Number(from.toFixed(2)), Number(to.toFixed(2))]);

test("stands where it is put", async () => {
  const recording = inFolder("tone.mp3");
  ffmpeg("-f", "lavfi", "-i", tone(3), recording);
  const streamed = inFolder("streamed.wav");
  // Through a pipe ffmpeg can't go back to write the final length into the header, which makes
  // this a streamed recording.
  writeFileSync(streamed, ffmpeg("-f", "lavfi", "-i", tone(3), "-f", "wav", "-"));
  const clipSound = { clip: true, fadeInSec: 0.04, fadeOutSec: 0.04 } as const;
  await render({
    picture: [gap(14)],
    sound: [
      read(recording, 0.25),
      read(streamed, 9, { inSec: 0.5 }),
      read(clip, 2.123, { inSec: 0.5, durationSec: 2 }),
      // Three times faster until shortly before the tone.
      {
        ...clipSound,
        path: clip,
        atSec: 4,
        inSec: 0,
        durationSec: 3,
        gain: 1,
        fast: { fromSec: 0, toSec: 0.9, rate: 3 },
      },
      { ...clipSound, path: clip, atSec: 6, inSec: 0, durationSec: 3, gain: 1, muted: true },
      // It ends too early, and starts again.
      {
        path: recording,
        atSec: 8,
        inSec: 0.5,
        durationSec: 5,
        gain: 1,
        loop: true,
        fadeInSec: 0,
        fadeOutSec: 0,
        sourceDurationSec: 2,
      },
    ],
  });
  // The tone stands 1 s into its files. The faster clip reaches it at 4 + 0.9 / 3 + 0.1 = 4.4; the
  // loop meets it at 8 + 1 - 0.5 = 8.5 and again every 2 s. The muted clip would have sounded at
  // 7.
  expect(rounded(tonesOf(movie))).toEqual([
    [1.25, 1.35],
    [2.62, 2.72],
    [4.4, 4.5],
    [8.5, 8.6],
    [9.5, 9.6],
    [10.5, 10.6],
    [12.5, 12.6],
  ]);
});

test("comes to the loudness asked for, without a peak at full scale", async () => {
  const voice = inFolder("voice.wav");
  const WORDS = "anoisesrc=c=pink:d=8:a=0.5:s=1,volume='0.2+0.8*gt(sin(9*t),0)':eval=frame";
  ffmpeg("-f", "lavfi", "-i", WORDS, voice);
  await render({
    picture: [gap(8)],
    sound: [read(voice, 0, { durationSec: 8 })],
    loudness: -16,
  });
  expect(loudnessOf(movie)).toBeCloseTo(-16, 0);
  // The limiter stops at 10 ** (-1.5 / 20), about 0.84; the rest is room for what encoding adds.
  expect(samplesOf(movie).reduce((most, x) => Math.max(most, Math.abs(x)), 0)).toBeLessThan(0.95);
});

test("a clip's old voice falls silent where the new one speaks, also beyond the shot's cuts", async () => {
  const [old, voice] = [inFolder("old.wav"), inFolder("new.wav")];
  const words = "0.5*sin(2*PI*200*t)*(between(t,1.5,1.9)+between(t,2.5,5))";
  ffmpeg("-f", "lavfi", "-i", "sine=f=3000:d=6", old);
  ffmpeg("-f", "lavfi", "-i", `aevalsrc='${words}':d=6`, voice);
  // Second 1.65 of the file lands at 0.65 in the movie, so movie time is file time less 1. The new
  // voice's words lie at 0.5 to 0.9 and 1.5 to 4, but it is played only from 1 to 3: at 0.78 and
  // 3.02 only its file tells that it speaks.
  const around = { inSec: 1.65, durationSec: 2.7, fadeInSec: 0.35, fadeOutSec: 0.35 };
  await render({
    picture: [gap(4)],
    sound: [
      { ...around, path: old, atSec: 0.65, gain: 1, clip: true, duck: voice },
      read(voice, 1, { inSec: 2, durationSec: 2 }),
    ],
  });
  const samples = samplesOf(movie);
  const oldVoice = (sec: number) => toneLevel(samples, sec, 3000) / toneLevel(samples, 2, 200);
  for (const sec of [0.78, 2, 3.02]) expect(oldVoice(sec)).toBeLessThan(0.02);
  // The pause of 0.6 s is longer than the 0.3 s that count as speech, so the old voice is back in
  // full: ffmpeg's sine has a peak of 1/8, against 0.5.
  expect(oldVoice(1.2)).toBeCloseTo(0.25, 2);
});

test("music gives way", async () => {
  const steady = inFolder("steady.wav");
  ffmpeg("-f", "lavfi", "-i", "sine=f=3000:d=6", steady);
  const giveWay = { db: 8, attackSec: 0.12, releaseSec: 0.4, spans: [[2, 3]] };
  const music = { path: steady, atSec: 0, inSec: 0, durationSec: 6, gain: 1, loop: true };
  const fades = { fadeInSec: 0.04, fadeOutSec: 0.04 };
  await render({
    picture: [gap(6)],
    sound: [{ ...music, ...fades, sourceDurationSec: 6, giveWay } as SoundEntry],
  });
  const samples = samplesOf(movie);
  // 8 dB less is 10 ** (-8 / 20) = 0.398.
  expect(toneLevel(samples, 2.5, 3000) / toneLevel(samples, 1, 3000)).toBeCloseTo(0.398, 2);
});

test("an episode without any sound is silent, with a sound track", async () => {
  const mute = inFolder("mute.mp4");
  ffmpeg("-i", clip, "-an", "-c", "copy", mute);
  // Only a clip may lack sound; another entry would make the render fail. With no pieces the mix
  // is all zeros, has no loudness, and gets no gain.
  const sound = { path: mute, atSec: 0, inSec: 0, durationSec: 1, gain: 1, clip: true } as const;
  const { code } = await render({
    picture: [gap(1)],
    sound: [{ ...sound, fadeInSec: 0.04, fadeOutSec: 0.04 }],
  });
  expect(code).toBe(0);
  expect(samplesOf(movie).every((sample) => sample === 0)).toBe(true);
});

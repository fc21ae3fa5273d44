import { join } from "node:path";
import { cutToPlan } from "../../shared/cut/crew.ts";
import { frameSize } from "../../shared/cut/frame.ts";
import {
  type EpisodeLayout,
  layoutEpisode,
  type PlacedShot,
  type PlacedSound,
} from "../../shared/cut/layout.ts";
import type { CutForm } from "../../shared/cut/movieFile.ts";
import { lineSpans, MUSIC_CUT, MUSIC_GIVES_WAY, type Span } from "../../shared/cut/music.ts";
import { CLIP_LEVEL, type Lengths } from "../../shared/cut/sound.ts";
import { FPS, given } from "../../shared/cut/timing.ts";
import type { Character, Production, Show, Take } from "../../shared/records.ts";
import type {
  Caption,
  CaptionStyle,
  CreditsCard,
  GiveWay,
  MusicSound,
  PicturePart,
  RenderSpec,
  SoundEntry,
} from "../../shared/renderSpec.ts";
import { burnsCaptions, FORMATS, letterboxBar, letterboxOf } from "../../shared/show/formats.ts";
import { landedPath } from "../../shared/takes/landed.ts";
import { own } from "../../shared/values.ts";

/** Writes an episode's records as the document that the cut renderer renders. */

export interface RenderInput {
  /** The show as this production sees it. */
  show: Show;
  production: Production;
  characters: readonly Character[];
  generations: readonly Take[];
  /** The project folder. Records name its files by their path in it. */
  root: string;
  /** Measured seconds of the files that the episode uses. */
  durations: Lengths;
  /** The movie to write. */
  out: string;
  card?: CreditsCard;
}

/** The document, with every line as it is written, whether or not the picture carries them. */
export interface Timeline extends RenderSpec {
  lines: Caption[];
}

/** The fade of a line said in its clip, and of clip sound that starts or stops with its shot. */
const CLIP_FADE = 0.04;
/** What is left of a clip's own sound under a line that is read over it. */
const UNDER_LINE = 0.6;

const UPRIGHT_CAPTIONS: CaptionStyle = { bottom: 0.22, size: 0.035, maxWidth: 0.84, outline: 0.16 };
const WIDE_CAPTIONS: CaptionStyle = { bottom: 0.08, size: 0.045, maxWidth: 0.8, outline: 0.16 };

function timeline(input: RenderInput, board: boolean): Timeline {
  const { show, production, generations, durations, card } = input;
  const toPlan = cutToPlan(show);
  const layout = layoutEpisode(production.sequences, {
    takes: generations,
    lengths: durations,
    board,
    toPlan,
  });
  const shown = layout.shots.filter(({ lengthSec }) => lengthSec > 0);
  const picture = shown.map((placed) => picturePart(placed, input, board));
  // The card comes after the end is known: no sound and no caption lies under it.
  if (!board && card && card.durationSec > 0) picture.push(cardPart(card));

  const spoken = layout.shots.flatMap((placed) => shotSounds(placed, input));
  const lines = shown.flatMap(({ caption }) => caption ?? []);
  const size = frameSize(show);
  const format = FORMATS[show.format];
  const letterbox = letterboxOf(show);
  return {
    version: 1,
    out: input.out,
    ...size,
    fps: FPS,
    picture,
    sound: [...spoken, ...musicSounds(layout, spoken, input)],
    ...(burnsCaptions(show, production) && {
      captions: lines,
      captionStyle: size.width < size.height ? UPRIGHT_CAPTIONS : WIDE_CAPTIONS,
    }),
    loudness: format.loudness,
    evenLines: 0.5,
    evenClips: 0.5,
    ...(letterbox && { letterboxBar: letterboxBar(size.width, size.height, letterbox) }),
    lines,
  };
}

export function renderSpec(input: RenderInput, which: CutForm): RenderSpec {
  const { lines: _, ...spec } = timeline(input, which === "board");
  return spec;
}

export const captions = (input: RenderInput): Caption[] => timeline(input, false).lines;

function picturePart(
  { shot, n, lengthSec, clip }: PlacedShot,
  { root, generations }: RenderInput,
  board: boolean,
): PicturePart {
  const flip = !board && shot.edit?.flip ? { flip: true as const } : {};
  if (clip) {
    const { inSec, outSec } = clip.range;
    return {
      kind: "clip",
      path: join(root, clip.path),
      inSec,
      durationSec: outSec - inSec,
      holdSec: clip.holdSec,
      ...flip,
      ...(clip.fast && { fast: clip.fast }),
    };
  }
  const attached = shot.attached?.kind === "image" ? shot.attached.path : undefined;
  const path = landedPath(generations, shot.picture) ?? attached;
  if (!path) return { kind: "gap", durationSec: lengthSec, label: String(n) };
  const motion = board || shot.still ? "push" : "none";
  return { kind: "still", path: join(root, path), durationSec: lengthSec, motion, ...flip };
}

const cardPart = ({ title, heading, lines, durationSec }: CreditsCard): PicturePart => ({
  kind: "card",
  title,
  ...(heading !== undefined && { heading }),
  lines,
  durationSec,
});

/** What the shot's clip sounds like, then the voice that reads its line. */
function shotSounds(
  { shot, hearing, line, ownSound }: PlacedShot,
  { root, production }: RenderInput,
): SoundEntry[] {
  const dialogue = level(production.sound?.dialogue, 1);
  const sounds: SoundEntry[] = [];
  if (ownSound) {
    const { leadSec, tailSec, share, fast } = ownSound;
    const under = hearing.read && !hearing.revoiced ? UNDER_LINE : 1;
    sounds.push({
      ...placement(ownSound, root),
      gain: level(production.sound?.clips, CLIP_LEVEL) * under * share,
      fadeInSec: leadSec || CLIP_FADE,
      fadeOutSec: tailSec || CLIP_FADE,
      clip: true,
      ...(share === 0 && { muted: true }),
      ...(hearing.revoiced && hearing.read && { duck: join(root, hearing.read) }),
      ...(fast && { fast }),
    });
  }
  if (line && hearing.inClip) {
    sounds.push({
      ...placement(line, root),
      gain: dialogue,
      fadeInSec: CLIP_FADE,
      fadeOutSec: CLIP_FADE,
      line: true,
      clip: true,
    });
  } else if (line) {
    const through = shot.line?.through;
    sounds.push({
      ...placement(line, root),
      gain: dialogue,
      line: true,
      ...(through && { through }),
    });
  }
  return sounds;
}

const placement = ({ path, atSec, inSec, durationSec }: PlacedSound, root: string) => ({
  path: join(root, path),
  atSec,
  inSec,
  durationSec,
});

function musicSounds(
  { music, musicEdges, endSec }: EpisodeLayout,
  spoken: readonly SoundEntry[],
  { root, production, durations }: RenderInput,
): MusicSound[] {
  const file = production.sound?.music;
  const sourceDurationSec = file ? (given(own(durations, file)) ?? 0) : 0;
  if (!file || sourceDurationSec === 0 || endSec === 0) return [];
  const lines = lineSpans(spoken);
  return music.map(([from, to], n) => {
    const edge = musicEdges[n];
    return {
      path: join(root, file),
      atSec: from,
      inSec: 0,
      durationSec: to - from,
      gain: level(production.sound?.musicLevel, 0.25),
      loop: true,
      fadeInSec: edge?.cutIn ? MUSIC_CUT : 1,
      fadeOutSec: edge?.cutOut ? MUSIC_CUT : 2,
      ...(edge?.cutOut && { endsOnCut: true }),
      ...givesWay(lines, from, to),
      sourceDurationSec,
    };
  });
}

/** The lines under which music from one second to another dips, with the ramps around them. */
function givesWay(lines: readonly Span[], from: number, to: number): { giveWay?: GiveWay } {
  const { attackSec, releaseSec } = MUSIC_GIVES_WAY;
  const spans = lines.filter(([a, b]) => a - attackSec < to && b + releaseSec > from);
  return spans.length > 0 ? { giveWay: { ...MUSIC_GIVES_WAY, spans } } : {};
}

const level = (value: number | undefined, otherwise: number): number =>
  typeof value === "number" && Number.isFinite(value) ? Math.max(0, Math.min(value, 1)) : otherwise;

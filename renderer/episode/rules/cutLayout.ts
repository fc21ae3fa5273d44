import { cardOf, cutToPlan } from "../../../shared/cut/crew.ts";
import { layoutEpisode, type PlacedClip, type PlacedShot } from "../../../shared/cut/layout.ts";
import type { Span } from "../../../shared/cut/music.ts";
import type { Hearing, Lengths } from "../../../shared/cut/sound.ts";
import { FPS } from "../../../shared/cut/timing.ts";
import type { Production, Show, Take } from "../../../shared/records.ts";
import { frameEdge } from "../../../shared/renderSpec.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { landedPath } from "../../../shared/takes/landed.ts";

/** The cut as its timeline shows it: where each shot, line and the music lie, as in the rendered movie. */

interface Block {
  startSec: number;
  lengthSec: number;
}

interface ShotBlock extends Block {
  shotId: string;
  /** The shot's number in the episode, from 1. */
  n: number;
}

export interface PictureBlock extends ShotBlock {
  /** None where the shot stands still. */
  clip?: PlacedClip;
  hearing: Hearing;
  /** The file whose picture stands for the shot. */
  poster?: string;
}

export interface DialogueBlock extends ShotBlock {
  /** The line runs on under the next shot. */
  under: boolean;
  text: string;
}

export interface CutLayout {
  picture: PictureBlock[];
  dialogue: DialogueBlock[];
  /** The closing card. */
  card?: Block;
  music: Span[];
  /** With the card. */
  lengthSec: number;
}

interface CutRecords {
  /** As the episode is made. */
  show: Show;
  takes: readonly Take[];
  lengths: Lengths;
}

export function layoutCut(
  { sequences }: Pick<Production, "sequences">,
  { show, takes, lengths }: CutRecords,
): CutLayout {
  const from = { takes, lengths, board: false, toPlan: cutToPlan(show) };
  const { shots, music, endSec } = layoutEpisode(sequences, from);
  const shown = shots.filter(({ lengthSec }) => lengthSec > 0);
  const cardSec = cardOf(show)?.durationSec ?? 0;
  return {
    picture: shown.map((placed) => pictureBlock(placed, takes)),
    dialogue: shown.flatMap(dialogueBlock),
    ...(cardSec > 0 && { card: { startSec: endSec, lengthSec: cardSec } }),
    music,
    lengthSec: endSec + cardSec,
  };
}

function pictureBlock(placed: PlacedShot, takes: readonly Take[]): PictureBlock {
  const { shot, n, startSec, lengthSec, clip, hearing } = placed;
  const poster = landedPath(takes, shot.picture) ?? clip?.path;
  return {
    shotId: shot.id,
    n,
    startSec,
    lengthSec,
    hearing,
    ...(clip && { clip }),
    ...(poster && { poster }),
  };
}

function dialogueBlock({ shot, n, line, hearing }: PlacedShot): DialogueBlock[] {
  if (!line) return [];
  const under = Boolean(shot.edit?.lineUnderNext) && !hearing.inClip;
  const { atSec: startSec, durationSec: lengthSec } = line;
  return [{ shotId: shot.id, n, startSec, lengthSec, under, text: lineText(shot) }];
}

const HAIR = 1e-6;

/** What plays then: after the last shot still that one. */
export const blockAt = (blocks: readonly PictureBlock[], sec: number): PictureBlock | undefined =>
  blocks.find(
    ({ startSec, lengthSec }) => startSec <= sec + HAIR && sec + HAIR < startSec + lengthSec,
  ) ?? blocks.at(-1);

/** Where a movie shows the shot's first frame. */
export const firstFrameSec = ({ startSec }: Block): number => frameEdge(startSec, FPS) / FPS;

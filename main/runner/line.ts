/**
 * The line in which takes wait for their turn. A batch that goes to a service all at once is mostly refused, and
 * whatever is sent or fetched is held in memory, several times over, until it is in the folder.
 */

export interface Load {
  /** What goes the same way counts together. */
  way: string;
  /** How many may be on that way at once. */
  atOnce: number;
  /** What it holds in memory from the start. */
  bytes: number;
}

export type Join = (load: Load) => Place;

export interface Place {
  /** Whether others must end before this one goes. */
  waits: boolean;
  turn: Promise<void>;
  /** It ended, or won't go at all. */
  leave(): void;
}

interface Waiting extends Load {
  go(): void;
}

/** `mostBytes`: what all that go may hold together. */
export function createLine(mostBytes: number): Join {
  const line = new Set<Waiting>();
  const going = new Set<Load>();

  const hasWay = ({ way, atOnce }: Load): boolean =>
    [...going].filter((load) => load.way === way).length < atOnce;

  // One that is larger than the limit goes alone.
  function hasRoom({ bytes }: Load): boolean {
    const held = [...going].reduce((sum, load) => sum + load.bytes, 0);
    return held === 0 || held + bytes < mostBytes;
  }

  function advance(): void {
    let full = false;
    for (const next of line) {
      if (!hasWay(next)) continue;
      // The smaller ones behind it would keep a large one waiting for ever.
      if (next.bytes > 0) full ||= !hasRoom(next);
      if (full && next.bytes > 0) continue;
      line.delete(next);
      going.add(next);
      next.go();
    }
  }

  return (load) => {
    let go = (): void => {};
    const turn = new Promise<void>((resolve) => {
      go = resolve;
    });
    const waiting = { ...load, go };
    line.add(waiting);
    advance();
    return {
      waits: line.has(waiting),
      turn,
      leave() {
        line.delete(waiting);
        going.delete(waiting);
        advance();
      },
    };
  };
}

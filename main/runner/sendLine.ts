/**
 * A send holds its reference files in memory, several times over, until its answer is there. Sends go while all
 * of them together hold less than a limit; the others wait in line.
 */

export interface Place {
  /** Whether others must end before this one goes. */
  waits: boolean;
  turn: Promise<void>;
  /** The send ended, or won't go at all. */
  leave(): void;
}

interface Waiting {
  bytes: number;
  go(): void;
}

const NOTHING_TO_HOLD: Place = { waits: false, turn: Promise.resolve(), leave() {} };

export function createSendLine(most: number): (bytes: number) => Place {
  const line: Waiting[] = [];
  let held = 0;

  // One that is larger than the limit goes alone.
  const goes = (next: Waiting | undefined): next is Waiting =>
    next !== undefined && (held === 0 || held + next.bytes < most);

  function advance(): void {
    for (let next = line[0]; goes(next); next = line[0]) {
      line.shift();
      held += next.bytes;
      next.go();
    }
  }

  return (bytes) => {
    if (bytes === 0) return NOTHING_TO_HOLD;
    let go = (): void => {};
    const turn = new Promise<void>((resolve) => {
      go = resolve;
    });
    const waiting = { bytes, go };
    line.push(waiting);
    advance();
    return {
      waits: line.includes(waiting),
      turn,
      leave() {
        const at = line.indexOf(waiting);
        if (at < 0) held -= bytes;
        else line.splice(at, 1);
        advance();
      },
    };
  };
}

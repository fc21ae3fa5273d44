import { byCodeUnits } from "../../shared/fingerprint.ts";
import { isWorded } from "../../shared/folderAccess.ts";
import type { Production, Shot, Take } from "../../shared/records.ts";
import { oneLine } from "../../shared/words.ts";

/** Where a take sits: in a shot of an episode, or in a loose one that belongs to none. */

export interface TakePlace {
  production: Production | undefined;
  /** The place of the shot's sequence, and its own in there: "2.4". */
  code: string | undefined;
  loose: LooseShot | undefined;
}

interface LooseShot {
  id: string;
  name: string;
}

export const oldestFirst = (a: Take, b: Take): number =>
  byCodeUnits(a.createdAt, b.createdAt) || byCodeUnits(a.id, b.id);

const codedShots = ({ sequences }: Production): { shot: Shot; code: string }[] =>
  (sequences ?? []).flatMap(({ shots }, sequence) =>
    (shots ?? []).map((shot, i) => ({ shot, code: `${sequence + 1}.${i + 1}` })),
  );

const holds = ({ selectedTake, takes }: Shot, { id }: Take): boolean =>
  selectedTake === id || (takes ?? []).includes(id);

function codeOf(take: Take, production: Production): string | undefined {
  const shots = codedShots(production);
  const found =
    shots.find(({ shot }) => holds(shot, take)) ??
    shots.find(({ shot }) => shot.id === take.links?.shotId);
  return found?.code;
}

const LOOSE_ID = /^loose_[a-z0-9]{4,40}$/;

/** A loose shot goes by its oldest title, else by what its oldest take was asked. */
function looseShots(takes: readonly Take[]): (take: Take) => LooseShot | undefined {
  const titles = new Map<string, string>();
  const prompts = new Map<string, string>();
  for (const { looseShot, prompt } of takes.toSorted(oldestFirst)) {
    if (!looseShot) continue;
    const { id, title } = looseShot;
    if (isWorded(title) && !titles.has(id)) titles.set(id, title);
    if (!prompts.has(id)) prompts.set(id, oneLine(prompt));
  }
  return ({ looseShot }) => {
    const id = looseShot?.id;
    return id !== undefined && LOOSE_ID.test(id)
      ? { id, name: titles.get(id) ?? (prompts.get(id) || id) }
      : undefined;
  };
}

/** `takes` are all those of the folder. */
export function takePlaces(
  takes: readonly Take[],
  productions: readonly Production[],
): (take: Take) => TakePlace {
  const looseOf = looseShots(takes);
  return (take) => {
    const production = productions.find(({ id }) => id === take.links?.productionId);
    return { production, code: production && codeOf(take, production), loose: looseOf(take) };
  };
}

/** The productions that a take belongs to, or is a part of. */
export const productionsHolding = (take: Take, productions: readonly Production[]): Production[] =>
  productions.filter(
    (production) =>
      take.links?.productionId === production.id ||
      (production.cover !== undefined && production.cover === take.output?.path) ||
      codedShots(production).some(({ shot }) => holds(shot, take)),
  );

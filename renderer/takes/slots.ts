import type { CharacterSlot, ShotSlot, WindowIntent } from "../../shared/intents.ts";
import type {
  Character,
  Production,
  ProjectFile,
  Shot,
  Take,
  TakeLinks,
  TakeOutput,
  TakeRole,
} from "../../shared/records.ts";
import { isOnItsWay } from "../../shared/takes/money.ts";
import { isToBeSeen, shotIn } from "./requests/pieces.ts";

/** Each place of a show where a take can be chosen, which takes belong there, and which one it holds. */

export type TakeSlot =
  | { kind: "look" }
  | { kind: CharacterSlot; characterId: string }
  | { kind: "place"; placeId: string }
  | { kind: Exclude<ShotSlot, "last">; productionId: string; shotId: string }
  | { kind: "music"; productionId: string };

/** Names a slot within one folder and production. */
export type SlotKey =
  | "look"
  | "music"
  | `${CharacterSlot}:${string}`
  | `place:${string}`
  | `${Exclude<ShotSlot, "last">}:${string}`;

/** What slots read of an open folder. */
export interface SlotRecords {
  file: Pick<ProjectFile, "show">;
  characters: readonly Character[];
  productions: readonly Production[];
  generations: readonly Take[];
}

export type FinishedTake = Take & { output: TakeOutput };

export function slotKeyOf(slot: TakeSlot): SlotKey {
  switch (slot.kind) {
    case "look":
    case "music":
      return slot.kind;
    case "portrait":
    case "body":
      return `${slot.kind}:${slot.characterId}`;
    case "place":
      return `place:${slot.placeId}`;
    default:
      return `${slot.kind}:${slot.shotId}`;
  }
}

/** The look, the cast and the places are the show's: what is made for them counts in each of its episodes. */
const DESIGN: ReadonlySet<string | undefined> = new Set(["look", "portrait", "body", "place"]);

export const isDesignSlot = (key: SlotKey): boolean => DESIGN.has(key.split(":", 1)[0]);
export const isDesignTake = ({ links }: Take): boolean =>
  links?.productionId === undefined && DESIGN.has(links?.role);

/* The takes of a slot */

/** A last frame is the creator's own and waits for no slot. */
const SLOT_OF_ROLE: Readonly<Record<Exclude<TakeRole, "last">, TakeSlot["kind"]>> = {
  look: "look",
  portrait: "portrait",
  body: "body",
  place: "place",
  picture: "picture",
  read: "read",
  revoice: "read",
  clip: "clip",
  lips: "clip",
  music: "music",
};

type Place = Pick<TakeSlot, "kind"> & Omit<TakeLinks, "role">;

/** Names a slot within a folder. The links of its takes have the ids of its own. */
function placeOf({ kind, characterId, placeId, productionId, shotId }: Place): string {
  switch (kind) {
    case "look":
      return kind;
    case "portrait":
    case "body":
      return `${kind}:${characterId}`;
    case "place":
      return `${kind}:${placeId}`;
    case "music":
      return `${kind}:${productionId}`;
    default:
      return `${kind}:${productionId}:${shotId}`;
  }
}

export const newestFirst = (a: Take, b: Take): number =>
  a.createdAt < b.createdAt ? 1 : a.createdAt > b.createdAt ? -1 : 0;

/** Each list of takes by their slots, the newest first: a film asks for hundreds of slots whenever a take lands. */
const bySlot = new WeakMap<readonly Take[], Map<string, Take[]>>();

function sortedBySlot(takes: readonly Take[]): Map<string, Take[]> {
  const sorted = new Map<string, Take[]>();
  for (const take of [...takes].sort(newestFirst)) {
    const { links } = take;
    if (!links?.role || links.role === "last") continue;
    const place = placeOf({ ...links, kind: SLOT_OF_ROLE[links.role] });
    const others = sorted.get(place);
    if (others) others.push(take);
    else sorted.set(place, [take]);
  }
  return sorted;
}

export function takesOfSlot(slot: TakeSlot, takes: readonly Take[]): readonly Take[] {
  const sorted = bySlot.get(takes) ?? sortedBySlot(takes);
  bySlot.set(takes, sorted);
  return sorted.get(placeOf(slot)) ?? [];
}

export const isFinished = (take: Take): take is FinishedTake =>
  take.status === "succeeded" && take.output !== undefined;

export const finishedTakes = (slot: TakeSlot, takes: readonly Take[]): FinishedTake[] =>
  takesOfSlot(slot, takes).filter(isFinished);

export const runningTake = (slot: TakeSlot, takes: readonly Take[]): Take | undefined =>
  takesOfSlot(slot, takes).find(isOnItsWay);

/* What a slot holds */

export const productionIn = (
  { productions }: Pick<SlotRecords, "productions">,
  productionId: string,
): Production | undefined => productions.find(({ id }) => id === productionId);

export const shotsOf = (production: Production | undefined): Shot[] =>
  production?.sequences.flatMap(({ shots }) => shots) ?? [];

/** A path for pictures of the design and for music, a take's id in a shot. Empty music is a choice: silence. */
export function slotChoice(slot: TakeSlot, records: SlotRecords): string | undefined {
  const { show } = records.file;
  switch (slot.kind) {
    case "look":
      return show?.look || undefined;
    case "portrait":
    case "body": {
      const images = records.characters.find(({ id }) => id === slot.characterId)?.images;
      return images?.[slot.kind === "portrait" ? 0 : 1] || undefined;
    }
    case "place":
      return show?.places.find(({ id }) => id === slot.placeId)?.picture || undefined;
    case "music":
      return productionIn(records, slot.productionId)?.sound?.music;
    default: {
      const production = productionIn(records, slot.productionId);
      const shot = production && shotIn(production, slot.shotId);
      return shot?.[slot.kind === "clip" ? "selectedTake" : slot.kind] || undefined;
    }
  }
}

const isChoice = (choice: string | undefined, { id, output }: Take): boolean =>
  choice !== undefined && (choice === id || choice === output?.path);

export const holdsTake = (slot: TakeSlot, records: SlotRecords, take: Take): boolean =>
  isChoice(slotChoice(slot, records), take);

/** The change that chooses a take for its slot. */
export function pickIntentFor(slot: TakeSlot, { id: takeId, output }: FinishedTake): WindowIntent {
  switch (slot.kind) {
    case "look":
      return { type: "pickLook", takeId };
    case "portrait":
    case "body":
      return {
        type: "pickForCharacter",
        characterId: slot.characterId,
        slot: slot.kind,
        takeId,
      };
    case "place":
      return { type: "pickForPlace", placeId: slot.placeId, takeId };
    case "music":
      return {
        type: "editEpisodeSound",
        productionId: slot.productionId,
        patch: { music: output.path },
      };
    default: {
      const { kind, productionId, shotId } = slot;
      return { type: "pickForShot", productionId, shotId, slot: kind, takeId };
    }
  }
}

/* An episode's slots */

/** Those whose pictures an episode needs. */
export function castOfEpisode(
  characters: readonly Character[],
  production: Production | undefined,
): Character[] {
  const seen = new Set(shotsOf(production).flatMap((shot) => shot.characters));
  return characters.filter((one) => isToBeSeen(one) || seen.has(one.id));
}

export function episodeSlots(records: SlotRecords, productionId: string): TakeSlot[] {
  const production = productionIn(records, productionId);
  const places = records.file.show?.places ?? [];
  return [
    { kind: "look" },
    ...castOfEpisode(records.characters, production).flatMap(({ id: characterId }): TakeSlot[] => [
      { kind: "portrait", characterId },
      { kind: "body", characterId },
    ]),
    ...places.map(({ id: placeId }): TakeSlot => ({ kind: "place", placeId })),
    ...shotsOf(production).flatMap(({ id: shotId }): TakeSlot[] => [
      { kind: "picture", productionId, shotId },
      { kind: "read", productionId, shotId },
      { kind: "clip", productionId, shotId },
    ]),
    ...(production ? [{ kind: "music", productionId } as const] : []),
  ];
}

/** What a tile or a card shows of its slot. */
export interface SlotView {
  /** The finished takes, the newest first. */
  takes: FinishedTake[];
  /** The file that the slot shows. */
  shown: string | undefined;
  /** The newest take, whatever became of it. */
  newest: Take | undefined;
  running: Take | undefined;
  /** The newest take, when nobody knows what became of it. */
  lost: Take | undefined;
  /** The newest take, when it failed. */
  failed: Take | undefined;
  held(take: Take): boolean;
}

export function slotView({ state }: { state: SlotRecords }, slot: TakeSlot): SlotView {
  const choice = slotChoice(slot, state);
  const held = (take: Take): boolean => isChoice(choice, take);
  const own = takesOfSlot(slot, state.generations);
  const [newest] = own;
  const takes = own.filter(isFinished);
  return {
    takes,
    shown: choice?.includes("/") ? choice : takes.find(held)?.output.path,
    newest,
    running: own.find(isOnItsWay),
    lost: newest?.status === "uncertain" && !newest.output ? newest : undefined,
    failed: newest?.status === "failed" ? newest : undefined,
    held,
  };
}

import type {
  CastProposal,
  LineProposal,
  SceneProposal,
  ShotProposal,
} from "../../../shared/answers.ts";
import type { Character, Sequence, Shot, ShowPlace, SpokenLine } from "../../../shared/records.ts";
import { patched, same } from "../../../shared/values.ts";
import { isCapitalFree, nameKey, nameParts, wordsOf } from "../../../shared/words.ts";
import { type CommandContext, type CommandState, refuse } from "./command.ts";
import { requireShow } from "./lookUps.ts";

/** Makes records of what the writer proposes. It names people and places; records hold their ids. */

/** A record edited by hand may have lost its name. */
const nameOf = ({ name }: { name?: unknown }): string => (typeof name === "string" ? name : "");

/** The name as it is compared. */
const keyOf = (named: { name?: unknown }): string => nameKey(nameOf(named));

type Named = { id: string; name: string };

/** A writer who rewrites reads ids, and may answer with them. */
const byName = <T extends Named>(named: readonly T[], name: string | undefined): T | undefined => {
  const key = keyOf({ name });
  return key === "" ? undefined : named.find((one) => keyOf(one) === key || one.id === name);
};

/** Those that capitals often lack. The marks of other scripts make other names. */
const ACCENTS = /[\u0300-\u036f]/g;

/** The words of a name, whichever apostrophe it has, and without its accents. */
function bareWords(named: { name?: unknown }): string[] {
  const name = nameOf(named).toLowerCase();
  if (isCapitalFree(name)) return nameParts(name);
  return wordsOf(name.normalize("NFD").replace(ACCENTS, "").replaceAll("’", "'"));
}

/** The one of that name, or the only one for whose words `fits` says that they are meant. */
function meant<T extends Named>(
  named: readonly T[],
  name: string | undefined,
  fits: (words: string[], full: string[]) => boolean,
): T | undefined {
  const words = bareWords({ name });
  if (words.length === 0) return undefined;
  const exact = byName(named, name);
  if (exact) return exact;
  const [found, ...others] = named.filter((one) => fits(words, bareWords(one)));
  return others.length === 0 ? found : undefined;
}

/** How a script says more of a speaker, as in "NARRATOR (V.O.)" and "Magda (60s)". */
const BRACKET = /[([（［][^()[\]（）［］]*[)\]）］]\s*$/u;

/** A first name is enough where it is clear. The bracket may be what tells two people apart, and counts first. */
function personNamed(cast: readonly Character[], name = ""): Character | undefined {
  const found = meant(
    cast,
    name,
    (words, full) =>
      words.every((word) => full.includes(word)) || isJoinedTo(words.join(""), full.join("")),
  );
  return found ?? (BRACKET.test(name) ? personNamed(cast, name.replace(BRACKET, "")) : undefined);
}

/** As 健太 is to 田中健太. A single character is not enough: 母 is not 祖母. */
const isJoinedTo = (name: string, full: string): boolean =>
  isCapitalFree(name) && [...name].length > 1 && (full.startsWith(name) || full.endsWith(name));

/** "Studio" is "The studio", in every language that has articles. */
const ARTICLE =
  /^(?:(?:the|an?|le|la|les|une?|des|el|los|las|una|os?|as|uma?|il|lo|i|gli|der|die|das|eine?) |l')/u;

const withoutArticle = (words: readonly string[]): string => words.join(" ").replace(ARTICLE, "");

export const placeNamed = (places: readonly ShowPlace[], name: string | undefined) =>
  meant(places, name, (words, full) => withoutArticle(words) === withoutArticle(full));

/** The proposals whose names are not known yet, each name once. */
export function newcomers<T extends { name: string }>(
  known: readonly { name: string }[],
  proposals: readonly T[],
): T[] {
  const seen = new Set(known.map(keyOf));
  return proposals.filter((proposal) => {
    const isNew = !seen.has(keyOf(proposal));
    seen.add(keyOf(proposal));
    return isNew;
  });
}

/** The characters that an answer adds to the cast. Each may be the one whose record does not read. */
export function newCharacters(
  state: CommandState,
  proposals: readonly CastProposal[],
  { now, newId }: CommandContext,
): Character[] {
  const joining = newcomers(state.characters(), proposals);
  const unread = state.unreadable().find((file) => file.startsWith("characters/"));
  if (joining.length > 0 && unread !== undefined) refuse({ code: "unreadable", file: unread });
  return joining.map(({ name, role, look, personality, voiceHint }) => ({
    id: newId("char"),
    name,
    role,
    look,
    personality,
    notes: voiceHint,
    images: [],
    tags: [],
    status: "approved",
    by: "agent",
    createdAt: now,
    updatedAt: now,
  }));
}

/** What the writer's shots come to. */
interface Around {
  /** The characters that the same answer adds. */
  joining?: readonly Character[];
  /** Where the shots are that name no place. */
  place?: string | undefined;
  /** What they replace. */
  before?: readonly Sequence[];
}

/** Shots of the writer's proposals. */
export function makeShots(
  state: CommandState,
  proposals: readonly ShotProposal[],
  context: CommandContext,
  { joining = [], place: scenePlace, before = [] }: Around = {},
): Shot[] {
  const cast = [...state.characters(), ...joining];
  const { places, pasted } = requireShow(state);
  const replaced = before.flatMap(({ shots }) => shots);
  return proposals.map((proposal) => {
    const { description, camera, seconds, size, sound, line } = proposal;
    const named = proposal.characters.flatMap((name) => personNamed(cast, name)?.id ?? []);
    const inShot = [...new Set(named)];
    const speaker = line && personNamed(cast, line.who);
    // Whoever the creator put into a shot stays there while its words do.
    const isLeft = replaced.some(
      (shot) => shot.description === description && same(shot.characters, inShot),
    );
    const unseen = !isLeft && isHeardOnly(line, speaker) ? speaker : undefined;
    const characters = inShot.filter((id) => id !== unseen?.id);
    const isSeen = speaker !== undefined && characters.includes(speaker.id);
    const inSync = line?.onCamera && !line.offScreen && isSeen;
    // Only a script has voice-overs: whoever else is in the shot says their line there, unless a device carries it.
    const isHere = !pasted && isSeen && line?.offScreen && !line.through;
    const planned = patched<Omit<Shot, "takes" | "status">>(
      {
        id: context.newId("shot"),
        description,
        prompt: description,
        durationSec: seconds,
        camera,
        characters,
      },
      {
        place: placeNamed(places, proposal.place)?.id ?? scenePlace,
        size,
        sound,
        line: line && spoken(isHere ? { ...line, offScreen: false } : line, speaker?.id),
        lips: inSync || undefined,
      },
    );
    return { ...planned, takes: [], status: "planned" };
  });
}

/** A caller and a narrator are not where they are heard. */
const isHeardOnly = (line: LineProposal | undefined, speaker: Character | undefined): boolean =>
  line?.offScreen === true && (line.through !== undefined || speaker?.look.trim() === "");

const spoken = (
  { text, delivery, offScreen, through }: NonNullable<ShotProposal["line"]>,
  speaker: string | undefined,
): SpokenLine => ({
  ...(speaker !== undefined && { characterId: speaker }),
  ...patched<SpokenLine>({ text }, { delivery, offScreen, through }),
});

/** A film's sequences, each a scene of its plan. One keeps the id of the earlier scene at its position. */
export function sceneSequences(
  state: CommandState,
  scenes: readonly SceneProposal[],
  before: readonly Sequence[],
  context: CommandContext,
  untitled: { title: string; summary: string },
  joining: readonly Character[] = [],
): Sequence[] {
  const { plan, places } = requireShow(state);
  return scenes.map(({ n, axis, shots }, i) => {
    const beat = plan.find((one) => one.n === n);
    const place = placeNamed(places, beat?.place)?.id;
    const { time, seconds, want, obstacle, turn, light, ambience, music } = beat ?? {};
    const scene = patched<Omit<Sequence, "shots">>(
      {
        id: before[i]?.id ?? context.newId("seq"),
        title: beat?.title ?? untitled.title,
        summary: beat?.summary ?? untitled.summary,
      },
      { place, time, seconds, want, obstacle, turn, light, ambience, music, axis },
    );
    return { ...scene, shots: makeShots(state, shots, context, { joining, place, before }) };
  });
}

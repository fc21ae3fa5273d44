/*
 * Answers whether a picture used as a reference is known to show a real person, and keeps the
 * creator's answers and consents. They are keyed by the hash of the picture's content, so one
 * answer covers equal pictures at different paths. Validation stops at the first problem and puts
 * it in words; a lookup combines the register with the cast and the takes. Updates hand back a new
 * record, so storing it is left to the caller.
 */
import type { Consent, LikenessEntry, LikenessRecord } from "../../shared/folder.ts";
import type { Character, Take, TakeReference } from "../../shared/records.ts";
import { isRecord, own } from "../../shared/values.ts";

/**
 * Whether a reference picture shows a real person, as the creator answered by the picture's content. An answer that
 * it does is never taken back.
 */

export const LIKENESS_FILE = "likeness.json";
export const EMPTY_LIKENESS: LikenessRecord = { schema: 1, entries: {} };

export type LikenessCode = "not_a_picture" | "kept_real" | "not_real" | "no_evidence";

export class LikenessRefused extends Error {
  override readonly name = "LikenessRefused";
  readonly code: LikenessCode;
  readonly file: string;

  constructor(code: LikenessCode, file: string) {
    super(code);
    this.code = code;
    this.file = file;
  }
}

const isDate = (value: unknown): boolean =>
  typeof value === "string" && !Number.isNaN(Date.parse(value));

/**
 * Gives a phrase that starts with “a consent”, because entryProblem puts it after “holds”. A
 * missing withdrawnAt means the consent is in force; null there is refused, as it is no date.
 */
function consentProblem(consent: unknown): string | null {
  if (!isRecord(consent)) return "a consent that is not one";
  const { scope, recordedAt, evidence, withdrawnAt } = consent;
  if (typeof scope !== "string") return "a consent without its scope";
  if (!isDate(recordedAt)) return "a consent without the date it was recorded";
  if (evidence !== undefined && typeof evidence !== "string") {
    return "a consent whose evidence is no path";
  }
  return withdrawnAt === undefined || isDate(withdrawnAt)
    ? null
    : "a consent whose withdrawal is no date";
}

function entryProblem(entry: unknown): string | null {
  if (!isRecord(entry)) return "is not one";
  if (typeof entry.realPerson !== "boolean") return "does not say whether it is a real person";
  if (entry.by !== "you") return "was not declared by the creator";
  if (!isDate(entry.declaredAt)) return "has no date";
  if (entry.file !== undefined && typeof entry.file !== "string") return "names no file";
  const consent = entry.consent === undefined ? null : consentProblem(entry.consent);
  if (consent) return `holds ${consent}`;
  if (entry.previous === undefined) return null;
  if (!Array.isArray(entry.previous)) return "holds earlier consents that are not a list";
  const earlier = entry.previous.map(consentProblem).find((problem) => problem !== null);
  return earlier ? `holds ${earlier} among its earlier ones` : null;
}

/** Null for a register that reads. */
export function likenessProblem(value: unknown): string | null {
  if (!isRecord(value)) return "not a likeness record";
  if (value.schema !== 1) return `its schema (${JSON.stringify(value.schema ?? null)}) is not 1`;
  if (!isRecord(value.entries)) return "no entries by picture";
  for (const [hash, entry] of Object.entries(value.entries)) {
    if (!/^[0-9a-f]{64}$/.test(hash)) {
      return `an entry under « ${hash.slice(0, 16)} », which is no picture’s SHA-256`;
    }
    const problem = entryProblem(entry);
    if (problem) return `the entry of ${hash.slice(0, 12)}… ${problem}`;
  }
  return null;
}

export const isLikenessRecord = (value: unknown): value is LikenessRecord =>
  likenessProblem(value) === null;

export type Likeness =
  | { kind: "cast"; character: Character }
  | { kind: "declared" | "not-real"; entry: LikenessEntry }
  | { kind: "missing" | "take" | "unanswered" };

export type LikenessReference = Pick<TakeReference, "path" | "characterId">;

export interface SeenReference<Reference extends LikenessReference> {
  ref: Reference;
  likeness: Likeness;
}

export interface LikenessFacts {
  characters: readonly Character[];
  generations: readonly Take[];
  likeness?: LikenessRecord | undefined;
}

/** The content of a medium of the folder; null where it has no such file. */
export type HashOf = (path: string) => string | null;

/** Looks the folder over once, for every reference that is asked about. */
export function likenessIn(
  hash: HashOf,
  facts: LikenessFacts,
): (reference: LikenessReference) => Likeness {
  // Only a character marked true counts; with false or no mark, a reference to it is judged by its
  // picture.
  const real = facts.characters.filter(({ realPerson }) => realPerson === true);
  const byId = new Map(real.map((character) => [character.id, character]));
  const byPicture = new Map<string, Character>();
  for (const character of real) {
    for (const image of character.images) {
      const picture = hash(image);
      // When two real characters share a picture, the later in the list wins. An image whose file
      // is missing adds no key.
      if (picture !== null) byPicture.set(picture, character);
    }
  }
  // Most takes ask about no picture at all, and a folder holds thousands.
  let outputs: ReadonlySet<string | undefined> | undefined;
  // The set is built on the first call and kept for the life of the lookup. A take without output
  // adds undefined, which no path equals.
  function isTake(path: string): boolean {
    outputs ??= new Set(facts.generations.map(({ output }) => output?.path));
    return outputs.has(path);
  }

  return ({ path, characterId }) => {
    const picture = hash(path);
    // The named character comes first, so a reference to a real one is “cast” even when its file
    // is missing; the picture's content is the second way to find one.
    const character =
      byId.get(characterId ?? "") ?? (picture === null ? undefined : byPicture.get(picture));
    if (character) return { kind: "cast", character };
    if (picture === null) return { kind: "missing" };
    // An answer is looked for before the takes, so a take's output that was declared real is
    // “declared” and not a mere “take”.
    const entry = facts.likeness && own(facts.likeness.entries, picture);
    if (entry) return { kind: entry.realPerson ? "declared" : "not-real", entry };
    return { kind: isTake(path) ? "take" : "unanswered" };
  };
}

export function likenessOf<Reference extends LikenessReference>(
  hash: HashOf,
  facts: LikenessFacts,
  references: readonly Reference[],
): SeenReference<Reference>[] {
  const likenessFor = likenessIn(hash, facts);
  return references.map((ref) => ({ ref, likeness: likenessFor(ref) }));
}

const withEntry = (record: LikenessRecord, hash: string, entry: LikenessEntry): LikenessRecord => ({
  ...record,
  entries: { ...record.entries, [hash]: entry },
});

/**
 * An answer may go from none to either value, and from false to true. Going from true to false
 * throws; repeating an answer returns the same record object, with the first date and file kept.
 */
export function withAnswer(
  record: LikenessRecord,
  hash: string,
  { realPerson, file, at }: { realPerson: boolean; file: string; at: string },
): LikenessRecord {
  const entry = own(record.entries, hash);
  if (entry?.realPerson && !realPerson) throw new LikenessRefused("kept_real", file);
  if (entry?.realPerson === realPerson) return record;
  // The old entry is spread first, so a consent and its earlier ones survive while the answer,
  // date and file are replaced.
  return withEntry(record, hash, { ...entry, realPerson, by: "you", declaredAt: at, file });
}

export interface ConsentGiven {
  scope: string;
  evidence?: string;
}

/** Records a consent, or withdraws the one in force when none is given. */
export function withConsent(
  record: LikenessRecord,
  hash: string,
  file: string,
  consent: ConsentGiven | null,
  at: string,
): LikenessRecord {
  const entry = own(record.entries, hash);
  if (!entry?.realPerson) throw new LikenessRefused("not_real", file);
  const current = entry.consent;
  if (consent === null) {
    // A second withdrawal changes nothing, which keeps the first date. The withdrawn consent stays
    // in place as the current one until another is given.
    return current && current.withdrawnAt === undefined
      ? withEntry(record, hash, { ...entry, consent: { ...current, withdrawnAt: at } })
      : record;
  }
  const { scope, evidence } = consent;
  const given: Consent = { scope, ...(evidence ? { evidence } : {}), recordedAt: at };
  // The replaced consent goes to the end, withdrawn or not, so the list runs oldest first: after
  // A, B and C are given in turn, previous is [A, B] and consent is C.
  const previous = current ? { previous: [...(entry.previous ?? []), current] } : {};
  return withEntry(record, hash, { ...entry, ...previous, consent: given });
}

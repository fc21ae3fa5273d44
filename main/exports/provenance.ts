/*
 * Builds the text that accompanies one kept take. `provenanceText` assembles a single object from
 * small helpers, for the model, the references, the likeness answers, the productions and the
 * cost, and hands it to `recordText`. The helpers keep no state between them: each reads the take,
 * its `references` or the folder's `productions`, so they can run in any order. `costCode` is
 * shared with the summary page, which makes both documents sort a take's cost in the same way.
 */
import { byCodeUnits } from "../../shared/fingerprint.ts";
import type { FolderState } from "../../shared/folder.ts";
import type { Production, Take } from "../../shared/records.ts";
import { madeAt } from "../../shared/takes/dates.ts";
import { acquiredBy, countedUsd, knownCost, settlementOf } from "../../shared/takes/money.ts";
import type { Likeness } from "../store/likeness.ts";
import { recordText } from "../store/recordFiles.ts";
import type { GivenPicture, KeptTake } from "./kept.ts";
import { productionsHolding } from "./takePlace.ts";

/** The document that goes with a kept take: what made it and from what, whose spending it is and what it cost. */

/* What it cost */

/** A take that landed is never held, nor in doubt. */
export function costCode(take: KeptTake["take"]): "billed" | "estimated" | "copy" {
  // An import is tested first, so a take brought in from another folder counts as a copy even when
  // it also carries a known cost.
  if (take.importedFrom) return "copy";
  return knownCost(take) === undefined ? "estimated" : "billed";
}

const COST_SOURCE = { billed: "provider", estimated: "estimate", copy: "imported" } as const;

/**
 * The counted, estimated and reported amounts stand side by side, and `source` tells what kind of
 * amount it is. `countedHere` is false exactly when `source` is "imported", since both hang on
 * `importedFrom`.
 */
const costOf = (take: KeptTake["take"]) => ({
  usd: countedUsd(take),
  countedHere: !take.importedFrom,
  source: COST_SOURCE[costCode(take)],
  estimateUsd: take.estimateUsd,
  reportedUsd: knownCost(take),
  settled: settlementOf(take),
});

/* The model */

/** OpenRouter passes a request on to the model's vendor, which it names before the model. */
function routeOf({ provider, model }: Take): string | undefined {
  // For "acme/video-1" the slash is at 4, so the vendor is "acme" and the route "openrouter/acme".
  // Without a slash `indexOf` gives -1; `Math.max` turns that into 0, so the vendor is empty and
  // the route is the plain provider. A bare -1 would instead cut off the last letter of the model.
  const vendor = model.slice(0, Math.max(0, model.indexOf("/")));
  return provider === "openrouter" && vendor !== "" ? `openrouter/${vendor}` : provider;
}

const modelOf = (take: Take) => ({
  id: take.model,
  provider: take.provider,
  route: routeOf(take),
  revision: "not reported",
  catalogue: { label: take.modelLabel, date: take.catalogAt ?? "not recorded" },
});

/* The pictures it was given, and the people in them */

const LIKENESS = {
  cast: "real_person",
  declared: "real_person",
  "not-real": "not_a_real_person",
  take: "a_take_of_this_folder",
  missing: "missing",
  unanswered: "unanswered",
} as const satisfies Record<Likeness["kind"], string>;

/**
 * "unanswered" may be said only when the register could be read. Without it nobody can tell
 * whether there was an answer, so the same kind is written as "unknown".
 */
const referenceOf = (
  { reference, sha256, likeness: { kind } }: GivenPicture,
  registerReads: boolean,
) => ({
  role: reference.role,
  file: reference.path,
  sha256,
  character: reference.characterId,
  likeness: kind === "unanswered" && !registerReads ? "unknown" : LIKENESS[kind],
});

/** Each person and each picture that the creator answered for, once. */
function declarationsOf(references: readonly GivenPicture[]): object[] {
  // People are keyed by character id and pictures by hash, in one map. A second reference with the
  // same key replaces the value but keeps the first one's position, so the list follows the order
  // of first appearance.
  const declared = new Map<string, object>();
  for (const { sha256, likeness } of references) {
    if (likeness.kind === "cast") {
      const { id, name, assets } = likeness.character;
      declared.set(id, {
        character: id,
        name,
        realPerson: true,
        declaredBy: "you",
        verifiedPortrait: (assets?.byteplus ?? []).length > 0,
      });
    } else if ("entry" in likeness && sha256 !== null) {
      // A picture without a hash has no key to be listed under and is passed over. The members of
      // `consent` are picked one by one, so a new one in the register reaches the document only
      // when it is added here.
      const { realPerson, by, declaredAt, consent } = likeness.entry;
      declared.set(sha256, {
        sha256,
        realPerson,
        declaredBy: by,
        declaredAt,
        consent: consent && {
          scope: consent.scope,
          recordedAt: consent.recordedAt,
          withdrawnAt: consent.withdrawnAt,
          evidence: consent.evidence,
        },
      });
    }
  }
  return [...declared.values()];
}

/* Whose it is */

const named = ({ id, title, episode }: Production) => ({ id, title, episode });

function acquisitionOf(take: Take, productions: readonly Production[]) {
  const buyer = acquiredBy(take);
  const { importedFrom } = take;
  // The buyer may be a production that is no longer in the list. Its bare id is then written,
  // which stays distinct from null, the sign that the take has no buyer. The buyer is left out of
  // `reusedIn`, and the rest are sorted by id so that the order of the productions doesn't alter
  // the text.
  const madeFor = productions.find(({ id }) => id === buyer);
  return {
    madeFor: buyer === undefined ? null : madeFor ? named(madeFor) : { id: buyer },
    reusedIn: productionsHolding(take, productions)
      .filter(({ id }) => id !== buyer)
      .sort((a, b) => byCodeUnits(a.id, b.id))
      .map(named),
    importedFrom: importedFrom ? { folderId: importedFrom.folderId, at: importedFrom.at } : null,
  };
}

/** The order of the members is part of the format. Those without a value are left out. */
export function provenanceText(
  { take, place, file, sha256, references }: KeptTake,
  { productions, likeness }: Pick<FolderState, "productions" | "likeness">,
): string {
  const { production, code, loose } = place;
  // One flag serves both the wording of each reference and `likenessRecord`, so the two can't
  // contradict each other.
  const registerReads = likeness !== undefined;
  return recordText({
    mivo: "take-provenance/2",
    take: take.id,
    file,
    source: { path: take.output.path, mediaType: take.output.mediaType, sha256 },
    kind: take.kind,
    verdict: take.verdict,
    keptAt: take.verdictAt,
    model: modelOf(take),
    prompt: take.prompt,
    presets: take.presets,
    params: take.params,
    references: references.map((given) => referenceOf(given, registerReads)),
    likeness: declarationsOf(references),
    likenessRecord: registerReads ? "read" : "could not be read",
    shot: { production: production && named(production), code, looseShot: loose },
    acquisition: acquisitionOf(take, productions),
    cost: costOf(take),
    createdAt: madeAt(take),
    finishedAt: take.finishedAt,
    providerJob: take.remote?.id,
  });
}

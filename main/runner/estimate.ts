/*
 * Prices a take request against the catalog and the open folder, and answers with the price, what
 * would be sent and at most one block. The function that createEstimate returns finds the model,
 * works out the price and passes both to judgeInFolder, which reads the folder's state and budget
 * once and bundles them as Asked. From there judge runs the checks in a fixed order: each answers
 * a block or null, and the first block ends the run. What leaves is listed alongside, so a blocked
 * request still tells what it would have sent.
 */
import { providerName } from "../../shared/catalog/providers.ts";
import { picturesOf, takeUsd } from "../../shared/catalog/takePrice.ts";
import {
  BLOCKS,
  detailOf,
  LEAVING,
  type Leaving,
  type TakeBlock,
  type TakeEstimate,
  takeFacts,
} from "../../shared/catalog/takeSentences.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import { type FolderState, unreadable } from "../../shared/folder.ts";
import type { ProviderId, TakeReference } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import type { Media, MediaAdapter } from "../providers/contracts.ts";
import type { ProjectStore } from "../store/store.ts";
import { effectiveBudget, passesBudget, unknownSpend, unreadableLedger } from "./budget.ts";
import { findModel } from "./models.ts";
import { type FoundPerson, people, unanswered, viaPortrait } from "./people.ts";
import { revoicesOneClip, unfitReferences } from "./references.ts";

/**
 * What one take would cost, what of it leaves the Mac, and the first reason why it may not go. Nothing here waits:
 * a press is priced, admitted and written down in one go.
 */

export interface EstimateDeps {
  /** The open folder. */
  store(): ProjectStore | undefined;
  vault: { get(provider: ProviderId): string | null };
  /**
   * Called anew for each request, so a catalog that changed in between is seen.
   */
  catalog(): Catalog;
  adapters: ReadonlyMap<ProviderId, MediaAdapter>;
  /** What the desk may still spend in a folder, where a ceiling over all folders holds it. */
  limit?: (store: ProjectStore) => number | undefined;
  /** The sound of a folder's clip. Without it nothing is re-voiced. */
  audioOf?: (root: string, path: string) => Promise<Media>;
}

/** A request and what its checks rest on. */
interface Asked {
  request: TakeRequest;
  model: MediaModel;
  /** Not a number without a readable price. */
  usd: number;
  pictures: TakeReference[];
  store: ProjectStore;
  state: FolderState;
  /**
   * Undefined means that no ceiling applies, which also spares the ledger from being checked.
   */
  budget: number | undefined;
}

interface Judged {
  leaving: Leaving[];
  block: TakeBlock | null;
}

const isRevoicing = ({ links }: TakeRequest): boolean => links?.role === "revoice";

function along(model: MediaModel, pictures: number): Leaving[] {
  const provider = providerName(model.provider);
  const prompt = LEAVING.prompt(provider, model.label);
  return pictures > 0 ? [prompt, LEAVING.pictures(pictures, provider)] : [prompt];
}

/* The checks */

const named = (files: string[], block: (files: string[]) => TakeBlock): TakeBlock | null =>
  files.length > 0 ? block(files) : null;

/**
 * Unreadable records count only where the answer rests on them: the cast when pictures go along,
 * the ledger when there is a budget. An empty list becomes null in named, which lets ?? move on to
 * the next reason.
 */
function unreadableRecords({ state, pictures, budget }: Asked): TakeBlock | null {
  const cast = pictures.length > 0 ? unreadable(state, ["character", "likeness"]) : [];
  const ledger = budget === undefined ? [] : unreadableLedger(state);
  return named(cast, BLOCKS.unreadableCast) ?? named(ledger, BLOCKS.unreadableLedger);
}

/**
 * A prompt of spaces alone counts as empty. A missing price arrives as NaN and stops here, so
 * later checks can reckon with a finite number. For a voice model either the id or the name is
 * enough.
 */
function unfinished({ model, request, usd }: Asked): TakeBlock | null {
  const speaks = model.kind === "voice";
  if (request.prompt.trim() === "") return speaks ? BLOCKS.writeLine : BLOCKS.describeShot;
  if (!Number.isFinite(usd)) return BLOCKS.noPrice(model.label);
  const { voiceId, voiceName } = request.params;
  return speaks && !voiceId && !voiceName ? BLOCKS.pickVoice : null;
}

/**
 * Entries without a person add nothing, and a name is listed once: two pictures of Ana and one of
 * Ben give "Ana, Ben".
 */
const namesOf = (real: readonly FoundPerson[]): string =>
  [...new Set(real.flatMap(({ person }) => person?.name ?? []))].join(", ");

/**
 * Entries whose person is null block first, by their number, as there is no name to show. After
 * that one entry that fails viaPortrait blocks the take, and the message names everybody in the
 * list. An empty list passes.
 */
function realPeople(
  model: MediaModel,
  adapter: MediaAdapter | undefined,
  real: readonly FoundPerson[],
): TakeBlock | null {
  const declared = real.filter(({ person }) => person === null);
  if (declared.length > 0) return BLOCKS.declaredPerson(declared.length);
  return real.every((found) => viaPortrait(model, adapter, found))
    ? null
    : BLOCKS.realPerson(namesOf(real));
}

function openQuestions({ store, pictures, state }: Asked): TakeBlock | null {
  const open = unanswered(store, pictures, state);
  return named(
    open.map(({ path }) => path),
    BLOCKS.likenessUnanswered,
  );
}

/**
 * Spending that is unknown blocks before the sum is compared, since the total would not cover it.
 */
function pastBudget({ state, budget, usd }: Asked): TakeBlock | null {
  if (budget === undefined) return null;
  const spent = state.spend.totalUsd;
  return (
    named(unknownSpend(state), BLOCKS.unreadableLedger) ??
    (passesBudget(budget, spent, usd) ? BLOCKS.overBudget(spent, budget, usd) : null)
  );
}

export function createEstimate(deps: EstimateDeps): (request: TakeRequest) => TakeEstimate {
  const { vault, adapters, audioOf } = deps;

  /** The order of the checks decides which reason the creator reads, and what is listed as leaving by then. */
  function judge(asked: Asked): Judged {
    const { request, model, pictures, store, state } = asked;
    const provider = providerName(model.provider);
    const leaving = along(model, pictures.length);

    // The key is looked up only once the records prove readable, and the request itself is looked
    // at last.
    const unready =
      unreadableRecords(asked) ??
      (vault.get(model.provider) ? null : BLOCKS.connect(provider)) ??
      unfinished(asked);
    if (unready) return { leaving, block: unready };

    // A request that is turned away here doesn't list the clip's sound, which is added only after
    // both conditions hold.
    if (isRevoicing(request)) {
      if (!audioOf || !revoicesOneClip(request)) return { leaving, block: BLOCKS.revoicing };
      leaving.push(LEAVING.clipSound(provider));
    }

    const unfit = unfitReferences(model, request);
    if (unfit) return { leaving, block: unfit };

    const real = people(store, pictures, state);
    const atHome = realPeople(model, adapters.get(model.provider), real);
    if (atHome) return { leaving, block: atHome };

    // Each found person stands for one picture: with 3 pictures and 1 person, the pictures entry
    // says 2 and the portraits entry names the person.
    const photos = along(model, pictures.length - real.length);
    return {
      leaving: real.length > 0 ? [...photos, LEAVING.portraits(namesOf(real), provider)] : leaving,
      block: openQuestions(asked) ?? pastBudget(asked),
    };
  }

  // Models of other kinds get an empty list, so nothing is said or checked about pictures for
  // them. Without an open folder there is no state to judge, and the answer comes before any
  // check.
  function judgeInFolder(model: MediaModel, request: TakeRequest, usd: number): Judged {
    const isSeen = model.kind === "image" || model.kind === "video";
    const pictures = isSeen ? picturesOf(request) : [];
    const store = deps.store();
    if (!store) return { leaving: along(model, pictures.length), block: BLOCKS.openProject };
    const state = store.state();
    const budget = effectiveBudget(state.file.budgetUsd, deps.limit?.(store));
    return judge({ request, model, usd, pictures, store, state, budget });
  }

  return (request) => {
    const model = findModel(deps.catalog(), request.modelKey);
    if (!model) {
      return {
        usd: null,
        detail: "Unknown model",
        leaves: [],
        departures: [],
        ...BLOCKS.pickModel,
      };
    }
    const usd = takeUsd(model, request);
    const facts = takeFacts(model, request);
    // Inside the checks a missing price is NaN, while the answer keeps usd as takeUsd gave it. A
    // price of 0 passes through ?? unchanged.
    const { leaving, block } = judgeInFolder(model, request, usd ?? Number.NaN);
    // Spreading a null block adds no fields, so an estimate that may go carries no reason. The two
    // lists keep the same order, entry by entry.
    return {
      usd,
      detail: detailOf(facts),
      facts,
      leaves: leaving.map(({ line }) => line),
      departures: leaving.map(({ departure }) => departure),
      ...block,
    };
  };
}

import { createHash } from "node:crypto";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { CrewReleases } from "../../shared/crews/crews.ts";
import { canonical } from "../../shared/fingerprint.ts";
import type {
  ApplyAnswer,
  IntentEnvelope,
  MainIntent,
  RefusalRecord,
  ShowIntent,
} from "../../shared/intents.ts";
import type { Character, Crew, Draft, FormatId, Production, Take } from "../../shared/records.ts";
import type { LandedUndo } from "../../shared/writer/events.ts";
import {
  type CommandContext,
  type CommandResult,
  type CommandState,
  type RecordPatch,
  Refused,
} from "./commands/command.ts";
import { CREW_CHANGES, HANDED_OUT_ONLY, KEPT } from "./commands/meta.ts";
import { stale } from "./commands/stale.ts";
import { commandFor } from "./commands/table.ts";
import type { CommitOptions } from "./commits.ts";
import { characterFile, generationFile, productionFile } from "./paths.ts";
import { anyRecord, passes } from "./recordChecks.ts";
import { UnreadableRecord } from "./recordFiles.ts";
import type { Revisions } from "./revisions.ts";
import type { ProjectStore } from "./store.ts";

/** The one path by which a show's records change: a change is checked, made and committed without a pause. */

export interface ApplierDeps {
  /** The open folder's store. */
  store(): ProjectStore | undefined;
  revs(): Revisions;
  /** The revision of the last write. */
  clock(): number;
  /** Whether this desk writes the folder now. */
  writer(root: string): boolean;
  /** This desk's lock session for the folder. */
  session(root: string): string;
  /** Whether a show's writing streams into the folder now. */
  writing(root: string): boolean;
  now(): string;
  newId(prefix: string): string;
  words(refusal: RefusalRecord): string;
  releases: CrewReleases;
  catalog(): Catalog | undefined;
  ownCrew(id: string, format: FormatId): Crew | undefined;
  afterWrite?: CommitOptions["afterWrite"];
}

type ApplyExtra = Pick<CommandContext, "ownAs">;

type RefusedAnswer = Extract<ApplyAnswer, { ok: false }>;

export interface Applier {
  apply(envelope: IntentEnvelope, extra?: ApplyExtra): ApplyAnswer;
  /** What the change would write, without writing it. */
  dryRun(
    envelope: IntentEnvelope,
    extra?: ApplyExtra,
  ): { ok: true; patch: RecordPatch } | { ok: false; answer: RefusedAnswer };
  /** A change of the desk's own, in the folder that it was made for. Answers its Undo. */
  applyMain(store: ProjectStore, intent: MainIntent): CommandResult["inverse"];
  /** How to take back the last rewrite of each episode that this desk landed, where it still can be. */
  rewriteUndos(store: ProjectStore): LandedUndo[];
  /** Asked after every wait, before the desk writes anything into the folder. */
  stillWrites(store: ProjectStore): void;
}

/** A change of the desk's own that was refused. Its message is the refusal's words. */
export class MainRefused extends Error {
  override readonly name = "MainRefused";
  readonly refusal: RefusalRecord;

  constructor(refusal: RefusalRecord, words: string) {
    super(words);
    this.refusal = refusal;
  }
}

export function storeReader(store: ProjectStore): CommandState {
  const read = <T>(file: string): T | null => {
    const value = store.record(file);
    return value && passes<T>(anyRecord, value) ? value : null;
  };
  return {
    file: () => store.file(),
    character: (id) => read<Character>(characterFile(id)),
    production: (id) => read<Production>(productionFile(id)),
    generation: (id) => read<Take>(generationFile(id)),
    characters: () => store.state().characters,
    productions: () => store.state().productions,
    generations: () => store.state().generations,
    unreadable: () => store.state().problems.map(({ file }) => file),
  };
}

type CommandOutcome = ({ ok: true } & CommandResult) | { ok: false; refusal: RefusalRecord };

function runCommand(
  state: CommandState,
  intent: ShowIntent,
  context: CommandContext,
): CommandOutcome {
  try {
    return { ok: true, ...commandFor(intent)(state, intent, context) };
  } catch (error) {
    if (error instanceof Refused) return { ok: false, refusal: error.refusal };
    if (error instanceof UnreadableRecord) {
      return { ok: false, refusal: { code: "unreadable", file: error.file } };
    }
    throw error;
  }
}

const sameCrew = (a: Crew | undefined, b: Crew | undefined): boolean =>
  JSON.stringify(a ?? null) === JSON.stringify(b ?? null);

/** Whether an Undo would put back the crew of the show or of an episode. */
function restoresCrew(state: CommandState, intent: ShowIntent): boolean {
  if (intent.type !== "restoreShowRecords") return false;
  const { show, productions = [] } = intent.records;
  if (show !== undefined && !sameCrew(show?.crew, state.file().show?.crew)) return true;
  return productions.some(({ id, record }) => {
    try {
      return !sameCrew(record?.crew, state.production(id)?.crew);
    } catch {
      return true;
    }
  });
}

const digestOf = (folderId: string, intent: ShowIntent): string =>
  createHash("sha256")
    .update(`${folderId}\0${canonical(intent)}`)
    .digest("hex");

/** The Undos that this desk handed out and that were not used yet, each with the run whose answer it takes back. */
function createUndoBook() {
  const handedOut = new Map<string, string | undefined>();
  return {
    has: (digest: string): boolean => handedOut.has(digest),
    runOf: (digest: string): string | undefined => handedOut.get(digest),
    use: (digest: string): void => void handedOut.delete(digest),
    handOut(digest: string, runId: string | undefined): void {
      handedOut.delete(digest);
      handedOut.set(digest, runId);
      const [oldest] = handedOut.keys();
      if (handedOut.size > KEPT && oldest !== undefined) handedOut.delete(oldest);
    },
  };
}

/** The draft of the answer that is landing, which the same change marks as kept where it lies. */
function landingDraft(
  store: ProjectStore,
  intent: ShowIntent & { runId: string },
): { file: string; draft: Draft } | { refusal: RefusalRecord } {
  const found = store.findDraft(intent.runId);
  const no = (refusal: RefusalRecord) => ({ refusal });
  if (!found) return no({ code: "unknown_record", file: `drafts/${intent.runId}.json` });
  const { draft } = found;
  if (draft.settled) return no({ code: "already_settled" });
  const landing = `land${draft.task.charAt(0).toUpperCase()}${draft.task.slice(1)}`;
  return draft.status === "landed" && intent.type === landing ? found : no({ code: "wrong_task" });
}

/** The shots that a rewrite replaced are history now. */
function keptDraft({ file, draft }: { file: string; draft: Draft }, at: string) {
  const { read: _, ...answer } = draft;
  return { file, next: { ...answer, settled: { as: "kept", at }, updatedAt: at } };
}

/** The draft of the answer that an Undo takes back, or that its Redo lands again. */
function undoneDraft(store: ProjectStore, runId: string | undefined, at: string) {
  const found = runId === undefined ? null : store.findDraft(runId);
  if (!found?.draft.settled) return [];
  const { file, draft } = found;
  const { undone, ...kept } = found.draft.settled;
  const settled = undone ? kept : { ...kept, undone: true as const };
  return [{ file, next: { ...draft, settled, updatedAt: at } }];
}

type Change =
  | { ok: true; inverse: CommandResult["inverse"]; created?: Record<string, string> }
  | { ok: false; refusal: RefusalRecord };

export function createApplier(deps: ApplierDeps): Applier {
  const undos = createUndoBook();
  /** By folder and episode. */
  const rewrites = new Map<string, LandedUndo>();

  const refused = (refusal: RefusalRecord): { ok: false; refusal: RefusalRecord } => ({
    ok: false,
    refusal,
  });

  const context = (now: string, extra: ApplyExtra): CommandContext => ({
    now,
    newId: deps.newId,
    releases: deps.releases,
    catalog: deps.catalog(),
    ownCrew: deps.ownCrew,
    ...extra,
  });

  /** Why no change of this type may be made in the folder now. */
  function closedTo(root: string, { type }: ShowIntent): RefusalRecord | undefined {
    if (!deps.writer(root)) return { code: "folder_in_use" };
    return CREW_CHANGES.has(type) && deps.writing(root) ? { code: "writing_running" } : undefined;
  }

  const isStale = (intent: ShowIntent, state: CommandState, rev: number): boolean =>
    stale(intent, state, deps.revs(), rev);

  /** `rev` is the window's; the desk's own changes have none. */
  function change(
    store: ProjectStore,
    intent: ShowIntent,
    rev: number | undefined,
    extra: ApplyExtra = {},
  ): Change {
    const { root } = store;
    const closed = closedTo(root, intent);
    if (closed) return refused(closed);
    const folder = store.file().id;
    const undo = HANDED_OUT_ONLY.has(intent.type) ? digestOf(folder, intent) : undefined;
    if (undo !== undefined && !undos.has(undo)) return refused({ code: "moved_since" });
    const state = storeReader(store);
    if (deps.writing(root) && restoresCrew(state, intent)) {
      return refused({ code: "writing_running" });
    }
    const landing = "runId" in intent ? landingDraft(store, intent) : undefined;
    if (landing && "refusal" in landing) return refused(landing.refusal);
    if (rev !== undefined && isStale(intent, state, rev)) return refused({ code: "stale" });

    const at = deps.now();
    const outcome = runCommand(state, intent, context(at, extra));
    if (!outcome.ok) return outcome;
    const { patch, inverse, created } = outcome;
    const runId = "runId" in intent ? intent.runId : undo && undos.runOf(undo);
    const answered = landing ? [keptDraft(landing, at)] : undoneDraft(store, runId, at);
    // Another desk has the folder where this one slept since it looked.
    const lost = closedTo(root, intent);
    if (lost) return refused(lost);
    store.commit(
      { changes: [...patch.changes, ...answered] },
      {
        session: deps.session(root),
        intent: intent.type,
        at,
        ...(deps.afterWrite ? { afterWrite: deps.afterWrite } : {}),
      },
    );
    if (undo !== undefined) undos.use(undo);
    if (inverse?.type === "restoreShowRecords") undos.handOut(digestOf(folder, inverse), runId);
    if (inverse && intent.type === "landRewrite") {
      const { runId, productionId } = intent;
      rewrites.set(`${root}\n${productionId}`, { runId, root, productionId, inverse });
    }
    return { ok: true, inverse, ...(created ? { created } : {}) };
  }

  const answerRefused = (refusal: RefusalRecord): RefusedAnswer => ({
    ...refused(refusal),
    rev: deps.clock(),
    message: deps.words(refusal),
  });

  /** The open folder's store, when that is the folder that the window meant. */
  function storeFor({ folder }: IntentEnvelope): ProjectStore | undefined {
    const store = deps.store();
    return store && (store.file().id === folder || store.hadId(folder)) ? store : undefined;
  }

  return {
    apply(envelope, extra) {
      const store = storeFor(envelope);
      if (!store) return answerRefused({ code: "wrong_folder" });
      const outcome = change(store, envelope.intent, envelope.rev, extra);
      return outcome.ok ? { ...outcome, rev: deps.clock() } : answerRefused(outcome.refusal);
    },
    dryRun(envelope, extra = {}) {
      const no = (refusal: RefusalRecord) =>
        ({ ok: false, answer: answerRefused(refusal) }) as const;
      const store = storeFor(envelope);
      if (!store) return no({ code: "wrong_folder" });
      const { intent, rev } = envelope;
      const closed = closedTo(store.root, intent);
      if (closed) return no(closed);
      const state = storeReader(store);
      if (isStale(intent, state, rev)) return no({ code: "stale" });
      const outcome = runCommand(state, intent, context(deps.now(), extra));
      return outcome.ok ? { ok: true, patch: outcome.patch } : no(outcome.refusal);
    },
    applyMain(store, intent) {
      const outcome = change(store, intent, undefined);
      if (!outcome.ok) throw new MainRefused(outcome.refusal, deps.words(outcome.refusal));
      return outcome.inverse;
    },
    rewriteUndos(store) {
      const state = storeReader(store);
      const folder = state.file().id;
      return [...rewrites.values()].filter(
        ({ root, inverse }) =>
          root === store.root &&
          undos.has(digestOf(folder, inverse)) &&
          runCommand(state, inverse, context(deps.now(), {})).ok,
      );
    },
    stillWrites(store) {
      const refusal: RefusalRecord | undefined =
        deps.store() !== store
          ? { code: "wrong_folder" }
          : deps.writer(store.root)
            ? undefined
            : { code: "folder_in_use" };
      if (refusal) throw new MainRefused(refusal, deps.words(refusal));
    },
  };
}

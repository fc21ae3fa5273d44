import { adjustedCopy, checkAdjustment } from "../../shared/crews/adjust.ts";
import { isAsRead } from "../../shared/crews/hashes.ts";
import { cleanStarts, crewFromMivo } from "../../shared/crews/newOwn.ts";
import type {
  AdjustedCrew,
  CreateCrewAsk,
  DeclineCrewAsk,
  EditCrewAsk,
  OwnCrewResult,
  RemoveCrewAsk,
  RenameCrewAsk,
  SaveCrewAsk,
  UpdateCrewAsk,
} from "../../shared/crews/ownAsks.ts";
import { cleanName } from "../../shared/crews/ownFile.ts";
import { adjustable, stamped } from "../../shared/crews/reset.ts";
import type { ApplyAnswer, IntentEnvelope } from "../../shared/intents.ts";
import type { Crew, CrewStarts, ProjectFile, Show } from "../../shared/records.ts";
import { FORMATS } from "../../shared/show/formats.ts";
import { isRecord } from "../../shared/values.ts";
import type { OwnCrewRefusal, Refused } from "../crews/library.ts";
import { ownCrewWords } from "../crews/refusalWords.ts";
import type { RecordPatch } from "../store/commands/command.ts";
import { PROJECT_FILE } from "../store/paths.ts";
import { anyRecord, passes } from "../store/recordChecks.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";

/** Makes crews of the creator's own from the show's crew or a released one, and changes those that there are. */

export const refusedCrew = (refusal: OwnCrewRefusal) =>
  ({ ok: false, code: refusal.code, message: ownCrewWords(refusal, tm) }) as const;

const answered = <Done extends object>(
  result: ({ ok: true } & Done) | Refused,
): OwnCrewResult<Done> => (result.ok ? result : refusedCrew(result.refusal));

/** What a new show takes over from this one. */
const startsLike = ({ targetSec, style, resolution, styleNote }: Show): CrewStarts =>
  cleanStarts({ targetSec, style, resolution, ...(styleNote !== undefined && { styleNote }) });

/** The show's crew as a change would leave it. */
function crewAfter({ changes }: RecordPatch): Crew | undefined {
  const next = changes.find(({ file }) => file === PROJECT_FILE)?.next;
  return isRecord(next) && passes<ProjectFile>(anyRecord, next) ? next.show?.crew : undefined;
}

export function createOwnCrews(
  deps: Pick<
    ShowHandlerDeps,
    "store" | "applier" | "rev" | "push" | "crews" | "releases" | "catalog"
  >,
) {
  const { applier, crews, releases } = deps;

  const unchanged = (refusal: { code: "crew_moved" | "unwritable" }): AdjustedCrew => ({
    ok: false,
    rev: deps.rev(),
    refusal,
    message: ownCrewWords(refusal, tm),
  });

  return {
    list: crews.list,

    /** Changes the show's crew and keeps it as one of the creator's own: both, or neither. */
    adjust(envelope: IntentEnvelope, as: { name: string }): AdjustedCrew {
      const { show } = deps.store().file();
      const name = cleanName(as.name);
      if (!show || envelope.intent.type !== "adjustShowCrew" || !name) {
        return unchanged({ code: "crew_moved" });
      }
      const ownAs = { id: crews.newId(), name, starts: startsLike(show) };
      const trial = applier.dryRun(envelope, { ownAs });
      if (!trial.ok) return trial.answer;
      const from = crewAfter(trial.patch);
      if (!from) return unchanged({ code: "crew_moved" });

      const kept = crews.create({ ...ownAs, format: show.format, from });
      if (!kept.ok) return unchanged(kept.refusal);
      const saved = { id: ownAs.id, rev: kept.file.rev };
      let answer: ApplyAnswer | undefined;
      try {
        answer = applier.apply(envelope, { ownAs });
      } finally {
        if (!answer?.ok) crews.remove(saved);
      }
      if (!answer.ok) return answer;
      deps.push();
      return { ...answer, saved };
    },

    /** Keeps the show's crew, adjusted, as one of the creator's own. The show stays as it is. */
    save({ adjustment, name, ...read }: SaveCrewAsk): OwnCrewResult {
      const { file, productions } = deps.store().state();
      const { show } = file;
      if (!show?.crew) return refusedCrew({ code: "own_crew_gone" });
      const copy = stamped(show, releases);
      if (!copy || !isAsRead(read, show, productions) || !adjustable(show, releases)) {
        return refusedCrew({ code: "crew_moved" });
      }
      const { format } = show;
      const catalog = deps.catalog();
      const unfit = checkAdjustment({ catalog, show, copy, adjustment, clear: [] });
      if (unfit) return refusedCrew(unfit);
      if (!cleanName(name)) return refusedCrew({ code: "crew_moved" });
      const adjusted = adjustedCopy({ copy, format, adjustment, releases });
      return answered(crews.create({ name, format, from: adjusted, starts: startsLike(show) }));
    },

    /** Makes a crew from a released one before any show has it. */
    create({ format, base, adjustment, name, starts }: CreateCrewAsk): OwnCrewResult {
      if (!cleanName(name)) return refusedCrew({ code: "crew_moved" });
      const made = crewFromMivo({ format, base, adjustment, catalog: deps.catalog(), releases });
      if ("code" in made) return refusedCrew(made);
      const { minSec, maxSec } = FORMATS[format];
      const targetSec = Math.min(Math.max(starts.targetSec, minSec), maxSec);
      const { crew, resolution } = made;
      return answered(
        crews.create({
          name,
          format,
          from: crew,
          starts: { ...starts, targetSec, resolution },
        }),
      );
    },

    rename: (ask: RenameCrewAsk): OwnCrewResult => answered(crews.rename(ask)),
    remove: (ask: RemoveCrewAsk): OwnCrewResult<object> => answered(crews.remove(ask)),
    edit: (ask: EditCrewAsk): OwnCrewResult =>
      answered(crews.edit({ ...ask, catalog: deps.catalog(), releases })),
    update: (ask: UpdateCrewAsk): OwnCrewResult => answered(crews.update({ ...ask, releases })),
    decline: (ask: DeclineCrewAsk): OwnCrewResult => answered(crews.decline(ask)),
  };
}

import { randomBytes } from "node:crypto";
import type { Catalog } from "../../shared/catalog/types.ts";
import { adjustedCopy, checkAdjustment } from "../../shared/crews/adjust.ts";
import { CREW_RELEASES, type CrewReleases, DEFAULT_RESOLUTION } from "../../shared/crews/crews.ts";
import { crewHash } from "../../shared/crews/hashes.ts";
import {
  importCrew,
  type NewOwnCrew,
  newOwnCrew,
  resolutionOf,
  type UnmadeCrew,
} from "../../shared/crews/newOwn.ts";
import {
  CREW_FILE_MAX,
  cleanName,
  isOwnCrew,
  type OwnCrewEntry,
  type OwnCrewFile,
} from "../../shared/crews/ownFile.ts";
import { updateOwn } from "../../shared/crews/ownUpdates.ts";
import { byCodeUnits } from "../../shared/fingerprint.ts";
import type { CrewAdjustment, CrewGroup } from "../../shared/intents.ts";
import type { Crew, CrewRole, FormatId } from "../../shared/records.ts";
import { crewFiles, exported, readShared } from "./files.ts";

/** The creator's own crews, kept in the profile for later shows. Shows hold copies and never point here. */

export interface CrewLibraryDeps {
  /** The folder of the crew files. */
  dir: string;
  now(): string;
  /** The twelve characters of a new id. */
  random?(): string;
}

/** What the creator's sheet had read of a crew when they decided. */
interface CrewAsRead {
  id: string;
  rev: number;
}

export type OwnCrewRefusal =
  | UnmadeCrew
  | { code: "import_model_unfit"; role: CrewRole }
  | { code: "own_crew_gone" | "no_update" | "unwritable" }
  | { code: "crew_moved" | "not_a_crew" };

export type Refused<Refusal extends OwnCrewRefusal = OwnCrewRefusal> = {
  ok: false;
  refusal: Refusal;
};
export type Saved = { ok: true; file: OwnCrewFile } | Refused;
type Written = Extract<Saved, { ok: true }> | Refused<{ code: "unwritable" }>;

const refused = <Refusal extends OwnCrewRefusal>(refusal: Refusal): Refused<Refusal> => ({
  ok: false,
  refusal,
});

const ID_TRIES = 8;
const ID_LETTERS = "abcdefghijklmnopqrstuvwxyz0123456789";

const randomPart = (): string =>
  Array.from(randomBytes(12), (byte) => ID_LETTERS.charAt(byte % ID_LETTERS.length)).join("");

/** Whether two files start the same shows under the same name. */
function isTwin(a: OwnCrewFile, b: OwnCrewFile): boolean {
  const noteOf = ({ crew }: OwnCrewFile): string => crew.starts?.styleNote ?? "";
  return (
    a.format === b.format &&
    a.crew.name === b.crew.name &&
    noteOf(a) === noteOf(b) &&
    crewHash(a.crew, a.format) === crewHash(b.crew, b.format)
  );
}

export type CrewLibrary = ReturnType<typeof createCrewLibrary>;

export function createCrewLibrary({ dir, now, random = randomPart }: CrewLibraryDeps) {
  const files = crewFiles(dir);

  function newId(): string {
    for (let tries = 0; tries < ID_TRIES; tries += 1) {
      const id = `crew_${random()}`;
      // A file that does not read keeps its id: the creator may still mend it.
      if (isOwnCrew(id) && !files.has(id)) return id;
    }
    throw new Error("No free crew id");
  }

  const write = (file: OwnCrewFile): Written =>
    files.write(file) ? { ok: true, file } : refused({ code: "unwritable" });

  const build = (crew: Omit<NewOwnCrew, "id" | "savedAt"> & { id?: string }): OwnCrewFile =>
    newOwnCrew({ ...crew, id: crew.id ?? newId(), savedAt: now() });

  const save = (file: OwnCrewFile, crew: Crew, savedAt = now()): Saved =>
    write({ ...file, crew, savedAt, rev: file.rev + 1 });

  /** The crew that the creator's sheet had read, unless it moved on since. */
  function asRead({ id, rev }: CrewAsRead): Saved {
    const file = files.read(id);
    if (!file) return refused({ code: "own_crew_gone" });
    return file.rev === rev ? { ok: true, file } : refused({ code: "crew_moved" });
  }

  function change(read: CrewAsRead, to: (file: OwnCrewFile) => Saved): Saved {
    const found = asRead(read);
    return found.ok ? to(found.file) : found;
  }

  return {
    newId,
    exported,
    asRead,

    /** The crews last saved first, then the files that do not read. */
    list(): OwnCrewEntry[] {
      const entries = files.entries();
      return [
        ...entries
          .filter((entry) => entry.readable)
          .sort((a, b) => byCodeUnits(b.file.savedAt, a.file.savedAt)),
        ...entries.filter((entry) => !entry.readable),
      ];
    },

    get(id: string, format?: FormatId): OwnCrewFile | undefined {
      const file = files.read(id);
      return format === undefined || file?.format === format ? file : undefined;
    },

    create: (crew: Omit<NewOwnCrew, "id" | "savedAt"> & { id?: string }): Written =>
      write(build(crew)),

    rename: (request: CrewAsRead & { name: string }): Saved =>
      change(request, (file) => {
        const name = cleanName(request.name);
        return name ? save(file, { ...file.crew, name }) : refused({ code: "crew_moved" });
      }),

    /** A file that does not read goes by the fingerprint it was listed with. */
    remove(request: { id: string; rev?: number; fingerprint?: string }): { ok: true } | Refused {
      const { id, rev, fingerprint } = request;
      if (!files.has(id)) return refused({ code: "own_crew_gone" });
      const file = files.read(id);
      const isAsRead = file ? file.rev === rev : files.fingerprint(id) === fingerprint;
      if (!isAsRead) return refused({ code: "crew_moved" });
      return files.remove(id) ? { ok: true } : refused({ code: "unwritable" });
    },

    edit: (
      request: CrewAsRead & {
        adjustment: CrewAdjustment;
        /** Leaves the crew as it is and saves the adjusted one beside it. */
        asNew?: { name: string };
        catalog: Catalog | undefined;
        releases?: CrewReleases;
      },
    ): Saved =>
      change(request, (file) => {
        const { adjustment, asNew, catalog, releases = CREW_RELEASES } = request;
        const { format, crew } = file;
        const show = { format, resolution: resolutionOf(crew) };
        const unfit = checkAdjustment({ catalog, show, copy: crew, adjustment, clear: [] });
        if (unfit) return refused(unfit);
        const adjusted = adjustedCopy({ copy: crew, format, adjustment, releases });
        if (!asNew) return save(file, adjusted);
        const name = cleanName(asNew.name);
        if (!name) return refused({ code: "crew_moved" });
        const starts = {
          targetSec: 60,
          style: "photoreal",
          resolution: DEFAULT_RESOLUTION,
          ...crew.starts,
        } as const;
        return write(build({ name, format, from: adjusted, starts }));
      }),

    importFile(request: {
      bytes: Uint8Array;
      catalog: Catalog | undefined;
      releases?: CrewReleases;
      /** For a crew without a name. */
      fallbackName: string;
    }): { ok: true; file: OwnCrewFile; already: boolean } | Refused {
      const { bytes, catalog, releases = CREW_RELEASES, fallbackName } = request;
      const shared = bytes.length > CREW_FILE_MAX ? undefined : readShared(bytes);
      if (!shared) return refused({ code: "not_a_crew" });
      const imported = importCrew({ file: shared, catalog, releases });
      if ("code" in imported) {
        return refused(
          imported.code === "model_unfit" ? { ...imported, code: "import_model_unfit" } : imported,
        );
      }
      const { crew, starts } = imported;
      const name = imported.name || fallbackName;
      const file = build({ name, format: shared.format, from: crew, starts });
      const twin = files
        .entries()
        .filter((entry) => entry.readable)
        .find((entry) => isTwin(entry.file, file));
      if (twin) return { ok: true, file: twin.file, already: true };
      const saved = write(file);
      return saved.ok ? { ...saved, already: false } : saved;
    },

    update: (
      request: CrewAsRead & {
        version: number;
        /** The groups that both sides changed in which the release's value is taken. */
        take: readonly CrewGroup[];
        releases?: CrewReleases;
      },
    ): Saved =>
      change(request, (file) => {
        const { version, take, releases = CREW_RELEASES } = request;
        const update = updateOwn({ file, version, take, releases });
        return update ? save(file, update.result, file.savedAt) : refused({ code: "no_update" });
      }),

    decline: (request: CrewAsRead & { version: number }): Saved =>
      change(request, (file) => {
        const { origin } = file.crew;
        if (!origin) return refused({ code: "no_update" });
        const declined = { ...origin, declined: request.version };
        return save(file, { ...file.crew, origin: declined }, file.savedAt);
      }),
  };
}

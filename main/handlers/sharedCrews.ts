import { readFileSync, statSync } from "node:fs";
import { basename, dirname } from "node:path";
import type {
  ImportedCrews,
  ImportedFile,
  OwnCrewRead,
  OwnCrewResult,
} from "../../shared/crews/ownAsks.ts";
import { CREW_FILE_MAX } from "../../shared/crews/ownFile.ts";
import type { OwnCrewRefusal } from "../crews/library.ts";
import { writeWhole } from "../store/recordFiles.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { refusedCrew } from "./ownCrews.ts";

/** Crews on their way between Macs: written to a file of the creator's choice, and read from those they pick. */

const IMPORTED_AT_ONCE = 50;

/** Nothing for what is too large to be a crew, or doesn't read. */
function crewBytes(path: string): Uint8Array | undefined {
  try {
    const stats = statSync(path);
    return stats.isFile() && stats.size <= CREW_FILE_MAX ? readFileSync(path) : undefined;
  } catch {
    return undefined;
  }
}

/** False, with a file that was there before as it was, when nothing could be written. */
function exportTo(path: string, text: string): boolean {
  try {
    // A folder that went since the creator chose it is not made anew.
    statSync(dirname(path));
    writeWhole(path, text);
    return true;
  } catch {
    return false;
  }
}

export function createSharedCrews(
  deps: Pick<
    ShowHandlerDeps,
    "pickCrewExport" | "pickCrewImports" | "crews" | "releases" | "catalog"
  >,
) {
  const { crews, releases } = deps;

  function importOne(path: string): ImportedFile {
    const file = basename(path);
    const refused = (refusal: OwnCrewRefusal): ImportedFile => ({
      file,
      outcome: "refused",
      message: refusedCrew(refusal).message,
    });
    const bytes = crewBytes(path);
    if (!bytes) return refused({ code: "not_a_crew" });
    const imported = crews.importFile({
      bytes,
      catalog: deps.catalog(),
      releases,
      fallbackName: tm("show.crewImported"),
    });
    if (!imported.ok) return refused(imported.refusal);
    const { id, name = file } = imported.file.crew;
    return imported.already
      ? { file, outcome: "already", name }
      : { file, outcome: "added", id, name };
  }

  const tooMany = (path: string): ImportedFile => ({
    file: basename(path),
    outcome: "refused",
    message: tm("show.crewImportTooMany", { count: IMPORTED_AT_ONCE }),
  });

  return {
    async exportOne(ask: OwnCrewRead): Promise<OwnCrewResult<{ saved: boolean }>> {
      const seen = crews.asRead(ask);
      if (!seen.ok) return refusedCrew(seen.refusal);
      const path = await deps.pickCrewExport(seen.file.crew.name ?? "");
      if (path === null) return { ok: true, saved: false };
      const now = crews.asRead(ask);
      if (!now.ok) return refusedCrew(now.refusal);
      return exportTo(path, crews.exported(now.file))
        ? { ok: true, saved: true }
        : { ok: false, code: "unwritable", message: tm("show.crewExportFailed") };
    },

    async importAll(): Promise<ImportedCrews> {
      const paths = await deps.pickCrewImports();
      const files = (paths ?? []).map((path, i) =>
        i < IMPORTED_AT_ONCE ? importOne(path) : tooMany(path),
      );
      return { canceled: paths === null, files };
    },
  };
}

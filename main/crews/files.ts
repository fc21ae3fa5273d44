import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import {
  cleanName,
  isOwnCrew,
  type OwnCrewEntry,
  type OwnCrewFile,
  type SharedCrewFile,
} from "../../shared/crews/ownFile.ts";
import { closed, count, fits, open, pick, type RulesOf, textOf } from "../../shared/rules.ts";
import { FORMAT_IDS } from "../../shared/show/formats.ts";
import { crewCopy } from "../../shared/show/schemas.ts";
import { wholeCharacters } from "../../shared/words.ts";
import { PRIVATE, readJson, recordText, writeWhole } from "../store/recordFiles.ts";

/** The files of the creator's own crews: one for each, in a folder of the profile. */

const kind = pick(["mivo-crew"]);
const format = pick(FORMAT_IDS);

const ownFile = closed({
  kind,
  format,
  crew: crewCopy,
  savedAt: textOf(64),
  rev: count,
} satisfies RulesOf<OwnCrewFile>);

const isOwnFile = (value: unknown): value is OwnCrewFile => fits(ownFile, value);

/** A file from elsewhere may have members of newer versions, and none of the library's own. */
const sharedFile = open({ kind, format, crew: crewCopy });

const isSharedFile = (value: unknown): value is SharedCrewFile => fits(sharedFile, value);

export function readShared(bytes: Uint8Array): SharedCrewFile | undefined {
  try {
    const text = new TextDecoder("utf-8", { fatal: true }).decode(bytes);
    const value: unknown = JSON.parse(text, (_, member) =>
      typeof member === "string" ? wholeCharacters(member) : member,
    );
    return isSharedFile(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

/** The file's text, also where the creator exports it to. */
export const exported = (file: OwnCrewFile): string => recordText(file);

export function crewFiles(dir: string) {
  const pathOf = (id: string): string => join(dir, `${id}.json`);

  const reads = (value: unknown, id: string): value is OwnCrewFile =>
    isOwnFile(value) && value.crew.id === id && cleanName(value.crew.name ?? "") !== "";

  function read(id: string): OwnCrewFile | undefined {
    const value = isOwnCrew(id) ? readJson(pathOf(id)) : null;
    return reads(value, id) ? value : undefined;
  }

  /** Of no bytes where the file cannot be read at all. */
  function fingerprint(id: string): string {
    let bytes: Uint8Array = new Uint8Array();
    try {
      bytes = readFileSync(pathOf(id));
    } catch {}
    return createHash("sha256").update(bytes).digest("hex").slice(0, 32);
  }

  function names(): string[] {
    try {
      return readdirSync(dir);
    } catch {
      return [];
    }
  }

  return {
    read,
    fingerprint,
    has: (id: string): boolean => isOwnCrew(id) && existsSync(pathOf(id)),

    /** Every crew file, in the folder's order. */
    entries: (): OwnCrewEntry[] =>
      names()
        .filter((name) => name.endsWith(".json"))
        .map((name) => name.slice(0, -".json".length))
        .filter(isOwnCrew)
        .map((id) => {
          const file = read(id);
          return file
            ? { id, readable: true, file }
            : { id, readable: false, fingerprint: fingerprint(id) };
        }),

    /** False, with the earlier file as it was, when the new one could not be written or would not read again. */
    write(file: OwnCrewFile): boolean {
      const { id } = file.crew;
      if (!isOwnCrew(id) || !reads(file, id)) return false;
      try {
        writeWhole(pathOf(id), exported(file), PRIVATE);
        return true;
      } catch {
        return false;
      }
    },

    remove(id: string): boolean {
      try {
        rmSync(pathOf(id));
        return true;
      } catch {
        return false;
      }
    },
  };
}

import { useEffect } from "react";
import type { OwnCrewEntry, OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import type { FormatId } from "../../../shared/records.ts";
import { createModuleStore } from "../../app/moduleStore.ts";

/** The creator's own crews, as main last listed them: the newest first, and last those that can't be read. */

type OwnCrews = readonly OwnCrewEntry[];

const listed = createModuleStore<OwnCrews | undefined>(undefined);
let isAsked = false;

/** For whatever changed them, or may have. What can't be listed stays as it was. */
export async function refreshOwnCrews(): Promise<OwnCrews> {
  isAsked = true;
  const read = await mivo.ownCrews().catch(() => undefined);
  if (read) listed.set(read);
  return listed.get() ?? [];
}

/** Nothing before main's first answer. */
export function useOwnCrews(): OwnCrews | undefined {
  useEffect(() => {
    if (!isAsked) void refreshOwnCrews();
  }, []);
  return listed.use();
}

export const readableOwnCrewsOf = (entries: OwnCrews, format: FormatId): OwnCrewFile[] =>
  entries.flatMap((entry) => (entry.readable && entry.file.format === format ? entry.file : []));

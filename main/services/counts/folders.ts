import { existsSync } from "node:fs";
import { dirname, resolve } from "node:path";
import { PROVIDERS } from "../../../shared/catalog/providers.ts";
import { hasChannel } from "../../../shared/folderAccess.ts";
import type { Vault } from "../../providers/vault.ts";
import { isProject } from "../../store/paths.ts";
import { ProjectFolder } from "../../store/projectFolder.ts";
import type { Known } from "./leaks.ts";
import type { CountedFolder } from "./month.ts";

/** The creator's folders as the counts read them, and what must never be among the counts. */

export interface CountedFacts {
  folders: CountedFolder[];
  known: Known;
  /** Folders that are not there now: on a disk that is not connected, or gone. */
  missing: string[];
}

/** Null for a sample, and for what is no folder of the creator's. */
function readFolder(root: string): CountedFolder | null {
  try {
    const folder = new ProjectFolder(root);
    const { file, bible, productions, generations } = folder.state();
    if (file.sample === true) return null;
    return {
      channel: hasChannel({ file, bible }),
      productions,
      generations,
      journal: folder.journal(),
    };
  } catch {
    return null;
  }
}

function readFolders(given: readonly string[]): Omit<CountedFacts, "known"> & {
  paths: string[];
} {
  const roots = [...new Set(given.map((root) => resolve(root)))];
  const missing = roots.filter((root) => !existsSync(root));
  const projects = roots.filter(isProject);
  return {
    folders: projects.flatMap((root) => readFolder(root) ?? []),
    paths: [...missing, ...projects].flatMap((root) => [root, dirname(root)]),
    missing,
  };
}

/** The folders that were opened lately. */
export function countedFolders(
  recent: readonly { root: string }[],
  home: string,
  vault: Pick<Vault, "get">,
): CountedFacts {
  const { folders, paths, missing } = readFolders(recent.map(({ root }) => root));
  const secrets = PROVIDERS.flatMap(({ id }) => vault.get(id) ?? []);
  return { folders, known: { paths: [...paths, home], secrets }, missing };
}

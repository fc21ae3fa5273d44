/** What the file panels read from the disk. */
import { readdir, stat } from "node:fs/promises";
import { dirname, join } from "node:path";

export interface FolderEntry {
  readonly name: string;
  readonly path: string;
  readonly isFolder: boolean;
  readonly bytes: number;
  readonly modifiedMs: number;
}

/** The entries of a folder that a person keeps there: none whose name begins with a dot. */
export async function readFolder(folder: string): Promise<FolderEntry[]> {
  const names = (await readdir(folder)).filter((name) => !name.startsWith("."));
  const entries = await Promise.all(names.map((name) => entryOf(join(folder, name), name)));
  const order = new Intl.Collator(undefined, { numeric: true });
  return entries
    .filter((entry) => entry !== null)
    .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || order.compare(a.name, b.name));
}

async function entryOf(path: string, name: string): Promise<FolderEntry | null> {
  try {
    const found = await stat(path);
    const { size: bytes, mtimeMs: modifiedMs } = found;
    return { name, path, isFolder: found.isDirectory(), bytes, modifiedMs };
  } catch {
    // A link that leads nowhere, or a file that went while the list was read.
    return null;
  }
}

/** The folder itself, or the nearest one above it that exists. */
export async function nearestFolder(path: string): Promise<string> {
  for (let folder = path; ; folder = dirname(folder)) {
    if ((await kindOf(folder)) === "folder" || folder === dirname(folder)) return folder;
  }
}

export async function kindOf(path: string): Promise<"folder" | "file" | null> {
  const found = await stat(path).catch(() => null);
  if (!found) return null;
  return found.isDirectory() ? "folder" : "file";
}

/** The drives that the person plugged in. Somebody without a name, as in a container, has none of their own. */
export async function readVolumes(user: string | undefined): Promise<string[]> {
  const own = user ? [`/media/${user}`, `/run/media/${user}`] : [];
  const volumes = await Promise.all(
    [...own, "/Volumes"].map(async (parent) => {
      const names = await readdir(parent).catch(() => []);
      return names.map((name) => join(parent, name));
    }),
  );
  return volumes.flat();
}

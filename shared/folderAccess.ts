import type { FolderState } from "./folder.ts";

/** What a desk may do with a folder that is open, and whether the folder has a channel of its own. */

export interface FolderAccess {
  sample: boolean;
  /** Another desk writes the folder, or it asks for a newer one. */
  readOnly: boolean;
  /** It is only read until its disk has room. */
  full?: boolean;
}

/** The facts as the window reads them from its view of the folder. */
export const folderAccess = ({
  file,
  folder,
}: Pick<FolderState, "file"> & { folder: { writer: boolean } }): FolderAccess => ({
  sample: file.sample === true,
  readOnly: !folder.writer,
});

/** Why a change of the folder is refused. */
export function mayWrite({
  sample,
  readOnly,
  full,
}: FolderAccess): "sample_read_only" | "disk_full" | "folder_in_use" | undefined {
  if (sample) return "sample_read_only";
  if (!readOnly) return undefined;
  return full ? "disk_full" : "folder_in_use";
}

/** The name of a folder whose channel nobody named. */
const LAB_NAME = "Lab";

export const isWorded = (text: unknown): text is string =>
  typeof text === "string" && text.trim() !== "";

/** Whether the creator gave the folder a channel: words, a name or a bible. Its file may have been written by hand. */
export function hasChannel({ file, bible }: Pick<FolderState, "file" | "bible">): boolean {
  const { name, tagline, audience, promise, voice } = { ...file.channel };
  return (
    bible.length > 0 ||
    [tagline, audience, promise, voice].some(isWorded) ||
    (isWorded(name) && name.trim() !== LAB_NAME)
  );
}

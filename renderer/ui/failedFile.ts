import { useState, useSyncExternalStore } from "react";
import { isFolderAway, subscribeFolder } from "../app/folder.ts";

/**
 * The file of the open folder that could not be loaded, and how to say so. What failed while the folder was away may be
 * whole: once that is back in its place, it is forgotten and so tried again.
 */
export function useFailedFile(): [
  path: string | undefined,
  setFailed: (path: string | undefined) => void,
] {
  const isAway = useSyncExternalStore(subscribeFolder, isFolderAway);
  const [wasAway, setWasAway] = useState(isAway);
  const [failed, setFailed] = useState<string>();
  if (isAway !== wasAway) {
    setWasAway(isAway);
    if (!isAway) setFailed(undefined);
  }
  return [failed, setFailed];
}

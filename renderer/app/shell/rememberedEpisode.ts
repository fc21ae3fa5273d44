import { useCallback, useState } from "react";
import { isRecord } from "../../../shared/values.ts";
import { pageStore } from "../pageStore.ts";

/** The episode that was open last, of the one folder that it was in. It outlives a reload of the window. */

const KEY = "mivo.show.episode";

export function rememberedEpisode(root: string): string | null {
  try {
    const stored: unknown = JSON.parse(pageStore()?.getItem(KEY) ?? "null");
    if (!isRecord(stored) || stored.root !== root) return null;
    return typeof stored.id === "string" ? stored.id : null;
  } catch {
    return null;
  }
}

function remember(root: string, id: string | null): void {
  try {
    if (id === null) pageStore()?.removeItem(KEY);
    else pageStore()?.setItem(KEY, JSON.stringify({ root, id }));
  } catch {
    // Then a reload opens the show page.
  }
}

export function useRememberedEpisode(
  root: string,
): [id: string | null, open: (id: string | null) => void] {
  const [id, setId] = useState(() => rememberedEpisode(root));
  const open = useCallback(
    (next: string | null) => {
      setId(next);
      remember(root, next);
    },
    [root],
  );
  return [id, open];
}

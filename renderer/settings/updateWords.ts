import type { UpdateState } from "../../shared/updates.ts";
import type { Translate } from "../app/words.ts";
import { relativeTime } from "../ui/dates.ts";
import { withoutEndPunctuation } from "../ui/dots.ts";

/** How the updater stands: what keeps it from working first, then what it is at. */
export function updateStatusWords(state: UpdateState, t: Translate): string {
  const { mode, installing, downloaded, outcome, available, checkedAt, auto } = state;
  if (mode === "development") return t("connections:updates.development");
  if (mode === "local") return t("connections:updates.local");
  if (mode === "no-feed") return t("connections:updates.noFeed");
  if (mode === "misplaced") return t("connections:updates.misplaced");
  if (installing) return t("connections:updates.installing");
  if (downloaded) return t("connections:updates.ready", { version: downloaded });
  if (outcome === "checking") return t("connections:updates.checking");
  if (outcome === "downloading" && available) {
    return t("connections:updates.downloading", { version: available });
  }
  if (outcome === "error") return t("connections:updates.error");
  if (checkedAt) {
    // A short French month ends with a dot of its own.
    const ago = withoutEndPunctuation(relativeTime(checkedAt));
    return t("connections:updates.upToDate", { ago });
  }
  return auto ? t("connections:updates.notChecked") : t("connections:updates.off");
}

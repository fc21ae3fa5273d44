import type { MenuCommand, MenuItem, MenuRole } from "../../types.ts";

/** What only the desktop's own menu bar could do. */
const NOT_HERE: ReadonlySet<MenuRole> = new Set(["services", "hideOthers", "unhide"]);

/** Whether an item answers to keys and presses. */
export const isEnabled = (item: MenuItem | null | undefined): item is MenuCommand =>
  item != null &&
  item.type !== "separator" &&
  item.enabled !== false &&
  !(item.role && NOT_HERE.has(item.role));

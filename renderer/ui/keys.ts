interface KeyPress {
  key: string;
  shiftKey: boolean;
  ctrlKey: boolean;
  metaKey: boolean;
  isComposing?: boolean;
  /** React leaves out some of what the browser tells. */
  nativeEvent?: { isComposing: boolean };
}

/**
 * A key with what is held beside it: "Enter", "Shift+Tab", "Mod+Z", "Mod+Shift+Z". "Mod" is Command, or Ctrl. What
 * an input method takes for itself, as the Enter that ends a word in Japanese, is no key at all.
 */
export function keyOf({ key, shiftKey, ctrlKey, metaKey, ...event }: KeyPress): string {
  if (event.isComposing || event.nativeEvent?.isComposing) return "";
  const mod = ctrlKey || metaKey;
  // A sign typed with Shift is another sign already.
  if (key.length === 1 && !mod) return key;
  return `${mod ? "Mod+" : ""}${shiftKey ? "Shift+" : ""}${key.length === 1 ? key.toUpperCase() : key}`;
}

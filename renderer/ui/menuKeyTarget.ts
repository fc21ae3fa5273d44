/** Where a key moves the focus among the items of a menu, by their texts. `index` is -1 when none has it. */
export function menuKeyTarget(
  items: readonly string[],
  index: number,
  key: string,
): number | undefined {
  const count = items.length;
  if (count === 0) return undefined;
  switch (key) {
    case "ArrowDown":
      return (index + 1) % count;
    case "ArrowUp":
      return index < 0 ? count - 1 : (index - 1 + count) % count;
    case "Home":
      return 0;
    case "End":
      return count - 1;
  }
  if (key.length !== 1 || key.trim() === "") return undefined;
  const letter = key.toLowerCase();
  return items
    .map((_, step) => (index + 1 + step) % count)
    .find((place) => items[place]?.trim().toLowerCase().startsWith(letter));
}

/** A price as a record, a listing or a cached file gives it: a number or its decimal text, finite and never negative. */
export function readablePrice(value: unknown): number | undefined {
  const price =
    typeof value === "string" && value.trim() !== ""
      ? Number(value)
      : typeof value === "number"
        ? value
        : undefined;
  return price !== undefined && Number.isFinite(price) && price >= 0 ? price : undefined;
}

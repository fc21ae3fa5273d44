/**
 * Keeps a desk with a window up when one of its listeners fails: other work in it may be paid for.
 * Without a window nobody would notice that it goes on, so there it ends.
 */
export function outliveFaults(hasWindow: () => boolean): void {
  process.on("uncaughtException", (error) => {
    console.error(error);
    if (!hasWindow()) process.exit(1);
  });
  // The terminal may have gone that the words are for: telling that would fail in the same way.
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
}

/**
 * Keeps a desk up that the creator can see when one of its listeners fails: other work in it may be paid for.
 * Otherwise nobody would notice that it goes on, so there it ends.
 */
export function outliveFaults(isSeen: () => boolean): void {
  function fail(error: unknown): void {
    console.error(error);
    if (!isSeen()) process.exit(1);
  }
  process.on("uncaughtException", fail);
  // Not every runtime takes these for the same.
  process.on("unhandledRejection", fail);
  // The terminal may have gone that the words are for: telling that would fail in the same way.
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
}

/** A service may repeat the key that it is given, and what it says is shown, stored and shared. */

export const withoutKey = (words: string, key: string): string =>
  key === "" ? words : words.replaceAll(key, "…");

/** A call that is made with a key. Its failure is the call's own, without the key in its words. */
export async function callWith<Answer>(key: string, call: () => Promise<Answer>): Promise<Answer> {
  try {
    return await call();
  } catch (failure) {
    if (failure instanceof Error) {
      const words = withoutKey(failure.message, key);
      // The words of some failures can't be set.
      if (words !== failure.message) failure.message = words;
    }
    throw failure;
  }
}

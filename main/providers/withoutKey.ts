import { Reported } from "./failures.ts";
import { sniff } from "./sniff.ts";

/** A service may repeat the key that it is given, and what it says is shown, stored and shared. */

/** So much of a key is no word of anything else. */
const TELLING = 16;

/** Long answers are cut, which may leave only the beginning of the key. */
export function withoutKey(words: string, key: string): string {
  if (key === "") return words;
  let hidden = words.replaceAll(key, "…");
  for (let length = key.length - 1; length >= TELLING; length--) {
    hidden = hidden.replaceAll(key.slice(0, length), "…");
  }
  return hidden;
}

/** What came for a take is kept in its show's folder, words in place of media too. */
export function mediaWithoutKey(data: Uint8Array, key: string): Uint8Array {
  const words = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
  if (key === "" || sniff(data) || !words.includes(key.slice(0, TELLING))) return data;
  // Letter by letter, so that no other byte changes, whatever the encoding.
  const hidden = withoutKey(words.toString("latin1"), key).replaceAll("…", "***");
  return Buffer.from(hidden, "latin1");
}

/** A call that is made with a key. Its failure is the call's own, without the key in its words. */
export async function callWith<Answer>(key: string, call: () => Promise<Answer>): Promise<Answer> {
  try {
    return await call();
  } catch (failure) {
    if (failure instanceof Error) {
      const words = withoutKey(failure.message, key);
      // The words of some failures can't be set.
      if (words !== failure.message) failure.message = words;
      if (failure instanceof Reported && failure.said) {
        failure.said = withoutKey(failure.said, key);
      }
    }
    throw failure;
  }
}

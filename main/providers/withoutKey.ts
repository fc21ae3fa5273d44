import { literally } from "../../shared/words.ts";
import { Reported } from "./failures.ts";
import { sniff } from "./sniff.ts";

/** A service may repeat the key that it is given, and what it says is shown, stored and shared. */

/** So much of a key is no word of anything else. */
const TELLING = 16;

/** How many letters two texts begin with alike, capitals or not. */
function alike(a: string, b: string): number {
  let length = 0;
  while (length < a.length && a[length]?.toLowerCase() === b[length]?.toLowerCase()) length++;
  return length;
}

/** Long answers are cut, which may leave only the beginning of the key, and some services change its capitals. */
export function withoutKey(words: string, key: string, shown = "…"): string {
  if (key === "") return words;
  const beginning = literally(key.slice(0, TELLING));
  const [before = "", ...after] = words.split(new RegExp(beginning, "gi"));
  const rest = key.slice(TELLING);
  return [before, ...after.map((text) => text.slice(alike(text, rest)))].join(shown);
}

/** What is longer is no answer in words. */
const WORDS_MAX = 16_000_000;

/** What came for a take is kept in its show's folder, words in place of media too. */
export function mediaWithoutKey(data: Uint8Array, key: string): Uint8Array {
  if (data.length > WORDS_MAX || sniff(data)) return data;
  const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
  // Byte by byte, so that no other one changes, whatever the encoding.
  return Buffer.from(withoutKey(bytes.toString("latin1"), key, "***"), "latin1");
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

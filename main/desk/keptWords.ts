import { join } from "node:path";
import { membersIn, PRIVATE, writeWhole } from "../store/recordFiles.ts";

/**
 * What the creator has written in the window and not yet saved or sent, in `words.json` of the profile: there it waits
 * for the next window, however this one ends.
 */

interface KeptWords {
  /** By the names that the window gave it. */
  read(): Record<string, string>;
  /** Once this is done, no power cut takes it. */
  keep(name: string, words: string): void;
}

export function createKeptWords(profile: string): KeptWords {
  const file = join(profile, "words.json");

  return {
    read() {
      try {
        const words = Object.entries(membersIn(file));
        return Object.fromEntries(words.filter((one): one is [string, string] => isText(one[1])));
      } catch (error) {
        console.error("The words that were begun can't be read:", error);
        return {};
      }
    },
    keep(name, words) {
      writeWhole(file, JSON.stringify({ ...membersIn(file), [name]: words }), PRIVATE);
    },
  };
}

const isText = (value: unknown): value is string => typeof value === "string";

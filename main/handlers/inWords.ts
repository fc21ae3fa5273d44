import { Refused } from "../store/commands/command.ts";
import { refusalWords } from "../store/refusalWords.ts";
import { tm } from "../strings/lookup.ts";

/** Reads records for a press. Where they refuse to be read, it fails in the creator's words. */
export function inWords<Result>(read: () => Result): Result {
  try {
    return read();
  } catch (error) {
    throw error instanceof Refused ? new Error(refusalWords(error.refusal, tm)) : error;
  }
}

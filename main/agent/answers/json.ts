import { isRecord } from "../../../shared/values.ts";
import { wholeCharacters } from "../../../shared/words.ts";
import { reasonOf } from "../../store/recordFiles.ts";

/** Finds the JSON in a model's answer, which may stand in a fence, between sentences, or close a bracket too many. */

const STRAY_CLOSERS = 4;

/** Fails when the text holds no JSON value. */
export const readAnswerJson = (text: string): unknown => cleaned(found(text.trim()));

function found(text: string): unknown {
  const [, fenced, rest] = text.split("```");
  const blocks = rest === undefined ? [text] : [text, (fenced ?? "").replace(/^json/, "").trim()];
  for (const block of blocks) {
    try {
      return JSON.parse(block);
    } catch {
      // The object may stand elsewhere.
    }
  }
  const [start, end] = [text.indexOf("{"), text.lastIndexOf("}")];
  if (start < 0 || end < start) throw new Error("The model did not return readable JSON.");
  return parseMended(text.slice(start, end + 1));
}

/** Parses the text without the closing brackets that match no opening one, where they are few. */
function parseMended(text: string, closers = STRAY_CLOSERS): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    const stray = strayCloser(text, reasonOf(error));
    if (stray === undefined || closers === 0) throw error;
    return parseMended(text.slice(0, stray) + text.slice(stray + 1), closers - 1);
  }
}

/** Only the end of the parser's message tells where it failed: before that it may quote the text. */
function strayCloser(text: string, failure: string): number | undefined {
  const position = / at position (\d+)(?: \(line \d+ column \d+\))?$/.exec(failure)?.[1];
  if (position === undefined) return undefined;
  const at = Number(position);
  return [at, at - 1].find((index) => /[}\]]/.test(text.charAt(index)));
}

/** Half a character can come escaped, and appears only once the text is parsed. */
function cleaned(value: unknown): unknown {
  if (typeof value === "string") return wholeCharacters(value);
  if (Array.isArray(value)) return value.map(cleaned);
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [wholeCharacters(name), cleaned(member)]),
  );
}

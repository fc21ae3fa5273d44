import type { WatchedShot } from "../../../shared/answers.ts";
import type { Mouth } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";
import { MOST } from "../../../shared/writer/most.ts";
import type { Fields } from "../../providers/fields.ts";
import type { AnswerRead } from "../types.ts";
import { asNumber, fail, given, list, object, optional, positiveInteger, read } from "./fields.ts";

/** Reads what a watch saw of an episode's shots. */

/** In years: by how much a face must miss its portrait's age before the creator hears of it. */
const AGE_GAP = 6;
const OLDEST = 120;
const MOUTHS: readonly Mouth[] = ["hidden", "visible", "none"];

/** Where anything but the JSON fails, it is the list of shots that does not read. */
export function readWatchAnswer(text: string): AnswerRead<WatchedShot[]> {
  const answer = read(text, watchedShots);
  return answer.ok || answer.code === "invalid_json" ? answer : { ...answer, field: "shots" };
}

function watchedShots(answer: Fields): WatchedShot[] {
  const portraits = ages(answer.portraits);
  const shots = list(answer.shots, "shots", MOST.shots).map((shot) => watchedShot(shot, portraits));
  const numbers = new Set(shots.map(({ n }) => n));
  return shots.length > 0 && numbers.size === shots.length ? shots : fail("shots");
}

function watchedShot(value: unknown, portraits: ReadonlyMap<string, number>): WatchedShot {
  const shot = object(value, "shots");
  return patched<WatchedShot>(
    {
      n: positiveInteger(shot.n, "n"),
      mouth: mouthOf(shot.mouth || "none"),
      drift: optional(shot.drift, "drift") ?? "",
    },
    {
      pictureMouth: given(shot.pictureMouth || undefined, mouthOf),
      aged: agedMost(ages(shot.ages), portraits),
    },
  );
}

const mouthOf = (value: unknown): Mouth => MOUTHS.find((mouth) => mouth === value) ?? fail("mouth");

/** The ages by name. A face without a number, or with the 0 that the answer's shape shows, was not seen. */
function ages(value: unknown): Map<string, number> {
  const seen = Object.entries(object(value ?? {}, "ages")).map(
    ([name, age]) => [name, ageOf(age)] as const,
  );
  return new Map(seen.filter(([, age]) => age > 0));
}

function ageOf(value: unknown): number {
  const age = asNumber(value) ?? 0;
  return age >= 0 && age <= OLDEST ? age : fail("ages");
}

type Face = NonNullable<WatchedShot["aged"]>;

const gapOf = ({ age, portrait }: Face): number => Math.abs(age - portrait);

/** The face that is furthest from the age of its portrait. */
function agedMost(
  seen: ReadonlyMap<string, number>,
  portraits: ReadonlyMap<string, number>,
): Face | undefined {
  const [most] = [...seen]
    .map(([name, age]) => ({ name, age, portrait: portraits.get(name) ?? age }))
    .filter((face) => gapOf(face) >= AGE_GAP)
    .sort((a, b) => gapOf(b) - gapOf(a));
  return most;
}

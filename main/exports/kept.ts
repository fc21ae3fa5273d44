import { extname } from "node:path";
import type { FolderState } from "../../shared/folder.ts";
import type { Take, TakeOutput, TakeReference } from "../../shared/records.ts";
import { oneLine, startOf } from "../../shared/words.ts";
import { type HashOf, type Likeness, likenessIn } from "../store/likeness.ts";
import { folderName } from "../store/placement.ts";
import { oldestFirst, type TakePlace, takePlaces } from "./takePlace.ts";

/** The takes of a folder that the creator kept, as an export tells of them. */

export interface KeptTake {
  take: Take & { output: TakeOutput };
  place: TakePlace;
  /** What its files are called, without their endings. */
  base: string;
  /** The name of its copy; null where its file is not in the folder. */
  file: string | null;
  sha256: string | null;
  references: GivenPicture[];
}

/** A picture or a recording that the take was given. */
export interface GivenPicture {
  reference: TakeReference;
  sha256: string | null;
  likeness: Likeness;
}

const TAKE_NAME_MAX = 60;
const PROMPT_MAX = 40;
const LOOSE_ENDS = /[\s.,;:·–—…-]+$/u;

const isKept = (take: Take): take is KeptTake["take"] =>
  take.verdict === "kept" && take.status === "succeeded" && Boolean(take.output?.path);

function baseName(
  { prompt }: Take,
  { production, code, loose }: TakePlace,
  number: number,
): string {
  const episode = production?.episode;
  const title =
    episode === undefined ? production?.title : `Ep ${String(episode).padStart(2, "0")}`;
  const inProduction = production && [title, code].filter(Boolean).join(" ");
  const words = loose?.name ?? inProduction ?? startOf(oneLine(prompt), PROMPT_MAX);
  const name = startOf(folderName(words), TAKE_NAME_MAX).replace(LOOSE_ENDS, "");
  return `${String(number).padStart(3, "0")} ${name || "Take"}`;
}

/** The oldest first. */
export function keptTakes(state: FolderState, hash: HashOf): KeptTake[] {
  const placeOf = takePlaces(state.generations, state.productions);
  const kept = state.generations.filter(isKept).sort(oldestFirst);
  const likenessOf = likenessIn(hash, state);
  return kept.map((take, i) => {
    const place = placeOf(take);
    const base = baseName(take, place, i + 1);
    const sha256 = hash(take.output.path);
    return {
      take,
      place,
      base,
      sha256,
      file: sha256 && `${base}${extname(take.output.path).toLowerCase()}`,
      references: take.references.map((reference) => ({
        reference,
        sha256: hash(reference.path),
        likeness: likenessOf(reference),
      })),
    };
  });
}

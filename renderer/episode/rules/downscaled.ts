import { shortSideOf } from "../../../shared/catalog/sizes.ts";
import { cutClip, type Lengths } from "../../../shared/cut/sound.ts";
import type { Shot, Show, Take } from "../../../shared/records.ts";
import { landedTake } from "../../../shared/takes/landed.ts";

export interface Downscaled {
  count: number;
  /** The names of their resolutions, the smallest first. */
  sizes: string[];
}

/** The shots whose clips were filmed smaller than the show's movies are. */
export function downscaledTakes(
  show: Pick<Show, "resolution">,
  shots: readonly Shot[],
  takes: readonly Take[],
  lengths: Lengths,
): Downscaled {
  const full = shortSideOf(show.resolution) ?? 720;
  const smaller = shots.flatMap((shot) => {
    const clip = cutClip(shot, takes, lengths);
    const take = landedTake(takes, shot.selectedTake);
    // A clip that the creator attached has whatever size it has.
    if (!clip || take?.output?.path !== clip.path) return [];
    const resolution = take.params?.resolution ?? "";
    const side = shortSideOf(resolution);
    return side !== undefined && side < full ? [{ resolution, side }] : [];
  });
  const sizes = smaller.sort((a, b) => a.side - b.side).map(({ resolution }) => resolution);
  return { count: smaller.length, sizes: [...new Set(sizes)] };
}

import type { Production, Take } from "../../../shared/records.ts";
import { takeMoney } from "../../../shared/takes/money.ts";
import { takesOfSlot } from "../../takes/slots.ts";

/** Where an episode's music comes from. */
export interface MusicStatus {
  /** The model that composed it. */
  by?: string;
  /** The creator brought it. */
  own: boolean;
  /** The last piece, which did not come. */
  missed?: Take;
}

/** Nothing without music, unless a piece was missed. */
export function musicStatus(
  { id: productionId, sound }: Pick<Production, "id" | "sound">,
  takes: readonly Take[],
): MusicStatus | undefined {
  const composed = takesOfSlot({ kind: "music", productionId }, takes);
  const music = sound?.music || undefined;
  const playing = composed.find(({ output }) => music !== undefined && output?.path === music);
  const [newest] = composed;
  const missed = newest && newest !== playing && didNotCome(newest) ? { missed: newest } : {};
  if (!music) return missed.missed && { own: false, ...missed };
  return { ...(playing && { by: playing.modelLabel }), own: !playing, ...missed };
}

/** A lost one counts until the creator has settled whether it was billed. */
const didNotCome = (take: Take): boolean =>
  take.status === "failed" ||
  (take.status === "uncertain" && takeMoney(take).code === "may_be_billed");

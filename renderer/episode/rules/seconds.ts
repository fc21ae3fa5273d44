import type { Lengths } from "../../../shared/cut/sound.ts";
import type { Shot, Take } from "../../../shared/records.ts";
import { isRevoiced } from "../../../shared/shots/freshness.ts";
import { readSecOf, type WorkItem } from "../../takes/plan.ts";
import { formatNumber } from "../../ui/money.ts";

/** How long a shot, its clip and its read are. */

export interface BilledSeconds {
  /** None until the read was measured. */
  readSec: number | undefined;
  filmedSec: number;
  shotSec: number;
  /** The line runs longer than the shot. Within a clip it has its place already. */
  longer: boolean;
}

/** By how much a read may pass its shot before anybody hears it. */
const SLACK_SEC = 0.05;

export function billedSeconds(
  item: WorkItem | undefined,
  shot: Shot,
  takes: readonly Take[],
  lengths: Lengths,
): BilledSeconds {
  const { durationSec: shotSec } = shot;
  const readSec = readSecOf(shot, takes, lengths);
  const asked = item?.request.params.durationSec;
  return {
    readSec,
    filmedSec: typeof asked === "number" ? asked : shotSec,
    shotSec,
    longer: readSec !== undefined && readSec > shotSec + SLACK_SEC && !isRevoiced(shot, takes),
  };
}

export const formatSeconds = (sec: number): string => formatNumber(sec, 1);

export const upToHalfSecond = (sec: number): number => Math.ceil(sec * 2) / 2;

import type { Lengths } from "../../../shared/cut/sound.ts";
import type { Shot, Take } from "../../../shared/records.ts";
import { own } from "../../../shared/values.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { takePath } from "../../takes/requests/pieces.ts";
import { formatNumber } from "../../ui/money.ts";

/** How long a shot, its clip and its read are. */

export interface BilledSeconds {
  /** None until the read was measured. */
  readSec: number | undefined;
  filmedSec: number;
  shotSec: number;
  /** The line runs longer than the shot. */
  longer: boolean;
}

/** By how much a read may pass its shot before anybody hears it. */
const SLACK_SEC = 0.05;

export function billedSeconds(
  item: WorkItem | undefined,
  { durationSec: shotSec, read }: Shot,
  takes: readonly Take[],
  lengths: Lengths,
): BilledSeconds {
  const readSec = own(lengths, takePath(takes, read) ?? "");
  const asked = item?.request.params.durationSec;
  return {
    readSec,
    filmedSec: typeof asked === "number" ? asked : shotSec,
    shotSec,
    longer: readSec !== undefined && readSec > shotSec + SLACK_SEC,
  };
}

export const formatSeconds = (sec: number): string => formatNumber(sec, 1);

export const upToHalfSecond = (sec: number): number => Math.ceil(sec * 2) / 2;

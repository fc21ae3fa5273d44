import { fnv } from "../fingerprint.ts";
import type { Shot } from "../records.ts";

/** What the watch of a shot rests on beside its pictures: a finding no longer applies once this differs. */
export const watchFingerprint = ({
  line,
  read,
  edit,
  lips,
}: Pick<Shot, "line" | "read" | "edit" | "lips">): string =>
  fnv(JSON.stringify([line, read, edit, lips]));

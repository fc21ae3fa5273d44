/** What a reading of a project folder tells beside its records. */

export type ProblemKind =
  | "generation"
  | "character"
  | "production"
  | "draft"
  | "bible"
  | "journal"
  | "likeness"
  | "pending";

/** A record that is in the folder and does not read. Kind "pending" is a change that was not finished. */
export interface RecordProblem {
  file: string;
  kind: ProblemKind;
  reason: string;
  pending?: "waiting" | "foreign" | "changed";
  /** The record that changed since the unfinished change was made. */
  about?: string;
}

export interface Consent {
  scope: string;
  evidence?: string;
  recordedAt: string;
  withdrawnAt?: string;
}

export interface LikenessEntry {
  realPerson: boolean;
  by: "you";
  declaredAt: string;
  file?: string;
  consent?: Consent;
  previous?: Consent[];
}

/** The creator's answers, by the SHA-256 of a picture's bytes, to whether it shows a real person. */
export interface LikenessRecord {
  schema: 1;
  entries: Record<string, LikenessEntry>;
}

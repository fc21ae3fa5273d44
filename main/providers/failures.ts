/**
 * How a call to a provider can fail, told apart by what the failure says about money. Any other error
 * means that nothing was billed.
 */

/** What the creator can mend at the service. The window has a sentence for each, by the same name. */
export type RefusalReason =
  | "noCredit"
  /** There is credit, and running requests are held against it. */
  | "creditHeld"
  /** Somebody set how much may be used. */
  | "limitSet"
  /** The model is still to be activated. */
  | "modelOff"
  | "paidPlan"
  | "noVoice"
  /** The key was made for other things. */
  | "noPermission";

interface RefusalOptions extends ErrorOptions {
  reason?: RefusalReason | undefined;
  ofRequest?: boolean;
}

/** The service refused, or the desk refused to send: nothing was processed, nothing billed. */
export class Refusal extends Error {
  override readonly name: string = "Refusal";
  /** The HTTP status, when a service answered. */
  readonly status: number | undefined;
  readonly reason: RefusalReason | undefined;
  /** Known to be of what was asked, and not of the key. */
  readonly ofRequest: boolean;

  constructor(message: string, status?: number, options?: RefusalOptions) {
    super(message, options);
    this.status = status;
    this.reason = options?.reason;
    this.ofRequest = options?.ofRequest ?? false;
  }
}

/** The service refused the key, whatever was asked of it. */
export const refusesKey = ({ status, ofRequest }: Refusal): boolean =>
  !ofRequest && (status === 401 || status === 403);

/** A service that answers 401 to a key it does not take refuses with 403 what is asked, as moderation does. */
const isForbidden = ({ status }: Refusal): boolean => status === 403;

/** Words a refusal of what was asked so that it does not read as one of the key. */
export async function sparingKey<T>(
  answer: Promise<T>,
  isOfRequest: (refusal: Refusal) => boolean = isForbidden,
): Promise<T> {
  try {
    return await answer;
  } catch (cause) {
    if (!(cause instanceof Refusal && isOfRequest(cause))) throw cause;
    const message = cause.message.replace(/^(\S+) (\d{3})/, "$1 refused this request ($2)");
    throw new Refusal(message, cause.status, { cause, reason: cause.reason, ofRequest: true });
  }
}

interface ReportedOptions extends ErrorOptions {
  said?: string | undefined;
}

/** A failure of which the service itself may have told something. */
export class Reported extends Error {
  /** What it reported so far, in USD. */
  readonly cost: number | undefined;
  /** What it says went wrong, in its own words. */
  said: string | undefined;

  constructor(message: string, cost?: number, options?: ReportedOptions) {
    super(message, options);
    this.cost = cost;
    this.said = options?.said;
  }
}

/** The request left and its outcome is open: it may have been processed and billed. */
export class Uncertain extends Reported {
  override readonly name: string = "Uncertain";
}

/** The service no longer tells how a remote job ended, or the job finished without an output. */
export class TaskLost extends Uncertain {
  override readonly name = "TaskLost";
}

export type KnownUncertainCode =
  | "not_media"
  | "not_saved"
  | "record_not_written"
  /** A file that is none of its show's lies in its place. */
  | "name_taken"
  /** Its provider has it no longer. */
  | "not_kept";

interface KnownOptions extends ErrorOptions {
  /** The file that came in place of the take, by its path. */
  cameInstead?: string;
}

/** A take was made, and the desk knows what kept it from being whole. */
export class KnownUncertain extends Uncertain {
  override readonly name = "KnownUncertain";
  readonly code: KnownUncertainCode;
  readonly cameInstead: string | undefined;

  constructor(code: KnownUncertainCode, message: string, cost?: number, options?: KnownOptions) {
    super(message, cost, options);
    this.code = code;
    this.cameInstead = options?.cameInstead;
  }
}

/** A remote job ended without an output: failed, cancelled or expired. */
export class TaskEnded extends Reported {
  override readonly name = "TaskEnded";
}

/** A job is tracked at an address outside its service: nothing was asked and no key was sent. */
export class Elsewhere extends Error {
  override readonly name = "Elsewhere";
}

export type BeforeSendCode =
  | "not_connected"
  | "unreadable_cast"
  | "real_person"
  | "likeness_unanswered"
  | "unreadable_reference"
  | "disk_full";

/** The desk stopped before anything was sent. */
export class BeforeSend extends Error {
  override readonly name = "BeforeSend";
  readonly code: BeforeSendCode;

  constructor(code: BeforeSendCode, message: string, options?: ErrorOptions) {
    super(message, options);
    this.code = code;
  }
}

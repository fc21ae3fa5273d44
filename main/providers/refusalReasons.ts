import { own } from "../../shared/values.ts";
import type { RefusalReason } from "./failures.ts";
import { type Fields, fieldsOf, text } from "./fields.ts";

/** By the codes that services put beside their words. */
const REASONS: Readonly<Record<string, RefusalReason>> = {
  AccountOverdueError: "noCredit",
  "OperationDenied.ServiceOverdue": "noCredit",
  insufficientCredits: "noCredit",
  quota_exceeded: "noCredit",
  SetLimitExceeded: "limitSet",
  ModelNotOpen: "modelOff",
  "OperationDenied.ServiceNotOpen": "modelOff",
  paid_plan_required: "paidPlan",
  voice_not_found: "noVoice",
};

/** What the creator can mend, where an answer names it. */
export function refusalReason({ error, detail }: Fields): RefusalReason | undefined {
  const { code, status } = { ...fieldsOf(error), ...fieldsOf(detail) };
  return own(REASONS, text(code) ?? "") ?? own(REASONS, text(status) ?? "");
}

/*
 * Turns the codes in a service's error answer into a reason that the creator can act on. The names
 * found in the answer are tried in turn against one fixed table, and an answer without a listed
 * name gives undefined.
 */
import { own } from "../../shared/values.ts";
import type { RefusalReason } from "./failures.ts";
import { type Fields, fieldsOf, text } from "./fields.ts";

/** By the codes that services put beside their words. */
const REASONS: Readonly<Record<string, RefusalReason>> = {
  AccountOverdueError: "noCredit",
  "OperationDenied.ServiceOverdue": "noCredit",
  insufficientCredits: "noCredit",
  quota_exceeded: "noCredit",
  insufficient_quota: "noCredit",
  SetLimitExceeded: "limitSet",
  ModelNotOpen: "modelOff",
  "OperationDenied.ServiceNotOpen": "modelOff",
  paid_plan_required: "paidPlan",
  voice_not_found: "noVoice",
  missing_permissions: "noPermission",
  openrouter_credits: "noCredit",
  openrouter_in_flight_budget: "creditHeld",
  openrouter_key_limit: "limitSet",
  openrouter_workspace_budget: "limitSet",
  openrouter_guardrail_budget: "limitSet",
};

/** What the creator can mend, where an answer names it. */
export function refusalReason({ error, detail }: Fields): RefusalReason | undefined {
  // Spread last, detail wins over error where both hold the same field.
  const { code, status, metadata } = { ...fieldsOf(error), ...fieldsOf(detail) };
  const names = [code, status, fieldsOf(metadata).limit_source];
  // The first listed name wins: an unlisted code beside the limit_source openrouter_key_limit
  // still gives limitSet.
  return names.map((name) => own(REASONS, text(name) ?? "")).find(Boolean);
}

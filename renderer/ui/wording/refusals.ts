import { isWordKey, translate } from "../../app/words.ts";

/** Main answers what it refuses with a bare code, and words every other failure itself. */

/** What a desktop shell may put in front of the message of a rejected call. */
const FRAMING = /^Error invoking remote method '[^']*': (?:Error: )?/;

/** The code may have a detail after a colon. One word alone is no code. */
const CODE = /^[a-z][a-z0-9]*(?:_[a-z0-9]+)+(?::[\w-]+)?$/;

/**
 * What a write ends with for which there is no room, in the system's own words. Of a shared disk of which the creator
 * has used up their part they are only a number.
 */
const FULL_DISK = /^(?:ENOSPC|Unknown system error -(?:69|122)): /;
/** A record is written beside its file first. */
const WRITE_PROTECTED = /^EROFS: |^(EACCES|EPERM): .*\.tmp'/;

const messageOf = (error: unknown): string =>
  ((error instanceof Error && error.message) || String(error)).replace(FRAMING, "");

/** The creator's words for whatever a call to main was rejected with. */
export const bridgeErrorText = (error: unknown): string => refusalOrText(messageOf(error));

/** For a screen that knows more of a refusal than its code says. */
export const isRefusedAs = (code: string, error: unknown): boolean => messageOf(error) === code;

function refusalOrText(text: string): string {
  if (FULL_DISK.test(text)) return translate("common:refused.disk_full");
  if (WRITE_PROTECTED.test(text)) return translate("common:refused.write_protected");
  const code = text.trim();
  if (!CODE.test(code)) return text;
  const key = [`creator:refused.${code}` as const, `common:refused.${code}` as const].find(
    isWordKey,
  );
  return translate(key ?? "common:refused.unknown", { code });
}

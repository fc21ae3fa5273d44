import { type Fields, fieldsOf, isFields, objects, text } from "./fields.ts";

/** What a service says of a failure, with every secret hidden: these texts are shown, stored and shared. */

const SECRETS: readonly (readonly [secret: RegExp, shown: string])[] = [
  // A key: enough of it stays to tell which one it was.
  [/(?<![A-Za-z0-9])(sk[-_][\w-]{6})[\w-]+/g, "$1…"],
  // Words begin like these: only what is as long as a key, with a digit in it, is one.
  [/(?<![A-Za-z0-9])((?:rw_|ark-)(?=[\w-]*\d)[\w-]{6})[\w-]{14,}/g, "$1…"],
  [/\b(bearer\s+)[^\s"']+/gi, "$1***"],
  // The quotes may be escaped: services quote requests inside their messages.
  [
    /\b((?:xi-api-key|authorization|api[-_]?key)\\*["']?\s*[:=]\s*\\*["']?)[^\s"'\\,;}]+/gi,
    "$1***",
  ],
  // X-Tos-Signature and X-Amz-Signature among them: whoever holds the address can open it.
  [/https:(?:\\*\/){2}[^\s"'?]*\?[^\s"']*?(?:signature|sig)=[^\s"']*/gi, "[signed url]"],
];

export const scrub = (words: string): string =>
  SECRETS.reduce((scrubbed, [secret, shown]) => scrubbed.replace(secret, shown), words);

const TEXT_MAX = 500;

export function errorText(provider: string, status: number, answer: Fields): string {
  const { detail, message } = answer;
  const words = reasonIn(answer) ?? structured(detail) ?? text(message) ?? JSON.stringify(answer);
  return scrub(`${provider} ${status}: ${words}`.slice(0, TEXT_MAX));
}

/** For the test of a connection: the window words what went wrong by the status at the end. */
export const statusAlone = (provider: string, status: number): string => `${provider} ${status}`;

/** What an answer says went wrong, in the service's own words: some fail with status 200. */
export function saidIn(answer: Fields): string | undefined {
  const reason = reasonIn(answer) ?? text(fieldsOf(answer.detail).message);
  return reason && scrub(reason.slice(0, TEXT_MAX));
}

function reasonIn({ error, errors }: Fields): string | undefined {
  const [first = {}] = objects(errors);
  return text(error) ?? text(fieldsOf(error).message) ?? text(first.message) ?? text(first.code);
}

const structured = (detail: unknown): string | undefined =>
  isFields(detail) ? JSON.stringify(detail) : undefined;

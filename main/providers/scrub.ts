import type { Fields } from "./fields.ts";

/** What a service says of a failure, with every secret hidden: these texts are shown, stored and shared. */

const SECRETS: readonly (readonly [secret: RegExp, shown: string])[] = [
  // A key: enough of it stays to tell which one it was.
  [/(?<![A-Za-z0-9])(sk[-_][\w-]{6})[\w-]+/g, "$1…"],
  [/\b(bearer\s+)[^\s"']+/gi, "$1***"],
  // The quotes may be escaped: services quote requests inside their messages.
  [
    /\b((?:xi-api-key|authorization|api[-_]?key)\\*["']?\s*[:=]\s*\\*["']?)[^\s"'\\,;}]+/gi,
    "$1***",
  ],
  // X-Tos-Signature and X-Amz-Signature among them: whoever holds the address can open it.
  [/https:\/\/[^\s"'?]*\?[^\s"']*?(?:signature|sig)=[^\s"']*/gi, "[signed url]"],
];

export const scrub = (text: string): string =>
  SECRETS.reduce((scrubbed, [secret, shown]) => scrubbed.replace(secret, shown), text);

const TEXT_MAX = 500;

export function errorText(provider: string, status: number, answer: Fields): string {
  const { error, detail, message } = answer;
  const text = [error, messageOf(error), structured(detail), message].find(
    (words) => typeof words === "string",
  );
  return scrub(`${provider} ${status}: ${text ?? JSON.stringify(answer)}`.slice(0, TEXT_MAX));
}

const messageOf = (error: unknown): unknown =>
  typeof error === "object" && error !== null && "message" in error ? error.message : undefined;

const structured = (detail: unknown): string | undefined =>
  typeof detail === "object" && detail !== null ? JSON.stringify(detail) : undefined;

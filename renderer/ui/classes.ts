/**
 * Falsy names drop out, so a condition can stand inline: "press", false, "wide" gives "press
 * wide".
 */
export const joinClasses = (...names: (string | false | null | undefined)[]): string =>
  names.filter(Boolean).join(" ");

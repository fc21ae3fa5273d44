import type { Facts } from "./types.ts";

/** The language to meet a person in who has chosen none. */
export const macLocale = ({
  preferredLanguages,
  locale,
}: Pick<Facts, "preferredLanguages" | "locale">): string => preferredLanguages[0] ?? locale;

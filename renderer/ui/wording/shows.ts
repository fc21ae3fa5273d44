import type { Show } from "../../../shared/records.ts";
import { translate } from "../../app/words.ts";

/** A new show is called "Untitled" until its plan is written. */
export function showTitleText({ title, plan }: Pick<Show, "title" | "plan">): string {
  const given = title.trim();
  const isNamed = given !== "" && (plan.length > 0 || given !== "Untitled");
  return isNamed ? given : translate("show:page.untitled");
}

/** How long an episode or a film is. */
export function lengthWords(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  if (whole < 120) return translate("show:length.seconds", { s: whole });
  const [m, s] = [Math.floor(whole / 60), whole % 60];
  return s === 0
    ? translate("show:length.minutes", { m })
    : translate("show:length.minutesSeconds", { m, s });
}

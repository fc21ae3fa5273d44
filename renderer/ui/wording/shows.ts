import type { Show } from "../../../shared/records.ts";
import { translate } from "../../app/words.ts";

/** A new show is called "Untitled" until its plan is written. */
export function showTitleText({ title, plan }: Pick<Show, "title" | "plan">): string {
  const given = title.trim();
  const isNamed = given !== "" && (plan.length > 0 || given !== "Untitled");
  return isNamed ? given : translate("show:page.untitled");
}

import { byMark } from "../../app/marks.ts";

const DECISION_SELECTOR = [
  byMark("decision"),
  byMark("decision-area"),
  byMark("toast-avoid"),
].join();

/**
 * What a toast must not cover: an open menu, and the page's decisions with all that belongs to them and the words that
 * describe them.
 */
export function decisionAreas(page: ParentNode): Element[] {
  const areas = new Set<Element>(document.querySelectorAll(byMark("floating")));
  for (const decision of page.querySelectorAll(DECISION_SELECTOR)) {
    areas.add(decision.closest(byMark("decision-area")) ?? decision);
    for (const id of decision.getAttribute("aria-describedby")?.split(/\s+/) ?? []) {
      const words = document.getElementById(id);
      if (words) areas.add(words);
    }
  }
  return [...areas];
}

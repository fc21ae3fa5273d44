/*
 * Moves the toast stack into the corner that chooseToastCorner picks, and does so again as the
 * page changes. Each round measures everything anew: what must stay free, the header, the reel,
 * and the stack itself at both widths. The result goes onto the stack as attributes and custom
 * properties.
 */
import { byMark, markName } from "../../app/marks.ts";
import { chooseToastCorner, NARROW_TOAST_WIDTH, TOAST_GAP, TOAST_WIDTH } from "./corners.ts";
import { decisionAreas } from "./decisionAreas.ts";

const boxesOf = (elements: Iterable<Element>): DOMRect[] =>
  [...elements]
    .filter((element) => element.checkVisibility())
    .map((element) => element.getBoundingClientRect());

/** Lays the stack where it covers no decision of the page, or of the dialog that lies over it. */
function place(stack: HTMLElement): void {
  // While a dialog is open, only its own presses count. An inert scrim is passed over.
  const page = document.querySelector(`${byMark("dialog-scrim")}:not([inert])`) ?? document;
  const avoided = {
    decisions: boxesOf(decisionAreas(page)),
    paid: boxesOf(page.querySelectorAll(byMark("paid"))),
  };
  const header = document.querySelector("#root header")?.getBoundingClientRect().bottom ?? 0;
  const reel = document.querySelector(byMark("reel"))?.getBoundingClientRect();
  // With the reel's top at 600 in a window 720 high this is 120; without a reel, or with one of no
  // height, it is 0.
  const foot = reel?.height ? Math.max(0, Math.round(innerHeight - reel.top)) : 0;

  const setWidth = (width: number) => stack.style.setProperty("--toast-w", `${width}px`);
  // Reading the offsets makes the browser lay the stack out at the width just set, since a narrow
  // toast may wrap into more lines.
  const sizeAt = (width: number) => {
    setWidth(width);
    return { width: stack.offsetWidth, height: stack.offsetHeight };
  };
  const { corner, narrow } = chooseToastCorner(
    { wide: sizeAt(TOAST_WIDTH), narrow: sizeAt(NARROW_TOAST_WIDTH) },
    { width: innerWidth, height: innerHeight },
    avoided,
    { left: TOAST_GAP, top: header + TOAST_GAP, gap: TOAST_GAP, bottom: foot },
  );
  // Measuring left the narrow width on the stack, so the chosen one has to be set again.
  setWidth(narrow ? NARROW_TOAST_WIDTH : TOAST_WIDTH);
  stack.dataset.corner = corner;
  stack.toggleAttribute("data-narrow", narrow);
  stack.style.setProperty("--toast-top", `${header + TOAST_GAP}px`);
  stack.style.setProperty("--toast-bottom", `${foot + TOAST_GAP}px`);
}

/** Whatever can move a decision, or make one. */
const MOVING = [
  "class",
  "disabled",
  "inert",
  "aria-describedby",
  ...(["decision", "decision-area", "toast-avoid", "paid"] as const).map(markName),
];

/** Before the next frame, and again whenever the page changes, until the function that it answers is called. */
export function keepPlaced(stack: HTMLElement): () => void {
  let frame = 0;
  const placeSoon = () => {
    // Many changes before a frame end in one placing.
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => place(stack));
  };
  const page = new MutationObserver((changes) => {
    // Changes inside the stack are left out: a new list of toasts starts keepPlaced again anyway.
    if (changes.some(({ target }) => !stack.contains(target))) placeSoon();
  });
  place(stack);
  page.observe(document.body, { childList: true, subtree: true, attributeFilter: MOVING });
  addEventListener("resize", placeSoon);
  return () => {
    page.disconnect();
    removeEventListener("resize", placeSoon);
    // A placing that is still due must not run after the end.
    cancelAnimationFrame(frame);
  };
}

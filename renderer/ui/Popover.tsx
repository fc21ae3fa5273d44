import {
  type ComponentProps,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import { byMark, marked } from "../app/marks.ts";
import { joinClasses } from "./classes.ts";
import { focusablesIn, isFocusLost } from "./focus.ts";
import { keyOf } from "./keys.ts";
import { Overlay } from "./Overlay.tsx";
import {
  type Placement,
  type PreferredSide,
  placeFloating,
  placeSteadily,
} from "./placeFloating.ts";
import "./Popover.css";

export interface PopoverProps extends ComponentProps<"div"> {
  /** What it belongs to: its press, as a rule, which opens and closes it. */
  anchor: RefObject<HTMLElement | null>;
  onClose(): void;
  prefer?: PreferredSide | undefined;
  /** The most that it is high, in pixels. */
  cap?: number;
  /** Its top edge stays where it is while its contents change. */
  steady?: boolean | undefined;
  /** "dialog" for one that opens within a dialog. */
  layer?: "page" | "dialog" | undefined;
}

const CHOSEN = ["pressed", "checked", "selected"].map((state) => `[aria-${state}="true"]`).join();

/** Lies beside its anchor, within the window. It only asks its owner to close it. */
export function Popover({
  anchor,
  onClose,
  prefer = "below",
  cap = 560,
  steady = false,
  layer = "page",
  className,
  style,
  ...attributes
}: PopoverProps) {
  const ref = useRef<HTMLDivElement>(null);
  const [placement, setPlacement] = useState<Placement | null>(null);

  const place = useEffectEvent(() => {
    const panel = ref.current;
    if (!panel || !anchor.current) return;
    const size = { width: panel.offsetWidth, height: panel.offsetHeight };
    const window = { width: innerWidth, height: innerHeight };
    const owner = anchor.current.getBoundingClientRect();
    const next =
      steady && placement
        ? placeSteadily(placement, owner, window)
        : placeFloating(owner, size, window, prefer, placement);
    setPlacement((last) => (last && isSame(last, next) ? last : next));
  });

  useLayoutEffect(() => {
    const panel = ref.current;
    if (!panel) return;
    place();
    // Before it is painted: what grows above its anchor would lie over it.
    const sizes = new ResizeObserver(() => flushSync(place));
    sizes.observe(panel);
    return () => sizes.disconnect();
  }, []);

  const isPlaced = placement !== null;
  useLayoutEffect(() => {
    const panel = ref.current;
    if (!isPlaced || !panel || panel.contains(document.activeElement)) return;
    const reachable = focusablesIn(panel);
    const first = (selector: string) => reachable.find((element) => element.matches(selector));
    (first(byMark("autofocus")) ?? first(CHOSEN) ?? reachable[0])?.focus();
  }, [isPlaced]);

  useLayoutEffect(() => {
    const panel = ref.current;
    return () => {
      const owner = anchor.current;
      if (!owner || !panel?.contains(document.activeElement)) return;
      const around = owner.closest<HTMLElement>(byMark("keeps-focus"));
      setTimeout(() => {
        // The anchor is a press, or holds one. What was chosen may have taken it away by now.
        if (isFocusLost()) owner.focus();
        if (isFocusLost()) focusablesIn(owner)[0]?.focus();
        if (isFocusLost()) around?.focus({ preventScroll: true });
      });
    };
  }, [anchor]);

  const onPress = useEffectEvent((event: MouseEvent) => {
    const { target } = event;
    const own = [ref.current, anchor.current];
    if (!(target instanceof Element) || own.some((element) => element?.contains(target))) return;
    onClose();
    // The scrim of a dialog around it would ask to close that one too.
    if (target.matches(byMark("dialog-scrim"))) event.stopPropagation();
  });
  const onWheel = useEffectEvent((event: WheelEvent) => {
    // What it belongs to would scroll away from it.
    if (event.target instanceof Node && !ref.current?.contains(event.target))
      event.preventDefault();
  });
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented) return;
    const key = keyOf(event);
    if (key === "Escape" || (ref.current && leaves(ref.current, key))) {
      event.preventDefault();
      onClose();
    }
  });
  const onResize = useEffectEvent(() => onClose());
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    // Heard first, since a press may be kept from whoever lies around it.
    addEventListener("mousedown", (event) => onPress(event), { capture: true, signal });
    addEventListener("wheel", (event) => onWheel(event), { passive: false, signal });
    addEventListener("keydown", (event) => onKey(event), { signal });
    addEventListener("resize", () => onResize(), { signal });
    return () => listening.abort();
  }, []);

  return (
    <Overlay
      {...attributes}
      {...marked("floating")}
      ref={ref}
      className={joinClasses("popover", `popover-${layer}`, className)}
      style={{
        ...style,
        ...(placement ?? { visibility: "hidden" }),
        maxHeight: Math.min(cap, placement?.maxHeight ?? cap),
      }}
    />
  );
}

const isSame = (one: Placement, other: Placement): boolean =>
  one.left === other.left && one.top === other.top && one.maxHeight === other.maxHeight;

/** Whether Tab would go from the panel to what lies around it. */
function leaves(panel: HTMLElement, key: string): boolean {
  if ((key !== "Tab" && key !== "Shift+Tab") || !panel.contains(document.activeElement))
    return false;
  const reachable = focusablesIn(panel);
  const last = reachable.at(key === "Tab" ? -1 : 0);
  return !last || last === document.activeElement;
}

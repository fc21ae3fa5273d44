/*
 * Measures an element before the first paint and again whenever its size changes.
 */
import { type RefObject, useLayoutEffect, useRef, useState } from "react";

/** An element's width in pixels, as it is laid out. */
export function useElementWidth<E extends HTMLElement>(): [RefObject<E | null>, number] {
  const ref = useRef<E>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const element = ref.current;
    // The effect runs once, so the ref must be set at mount or the width stays 0.
    if (!element) return;
    const measure = () => setWidth(element.offsetWidth);
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, []);
  return [ref, width];
}

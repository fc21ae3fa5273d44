import { useCallback, useEffect, useRef } from "react";

/** Whether the component is still on the page, for what comes of a call that it waited for. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(() => isShown.current, []);
}

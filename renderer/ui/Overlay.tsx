import type { ComponentProps, SyntheticEvent } from "react";
import { createPortal } from "react-dom";

/**
 * What lies over the page, in its body. React hands events on to the components around it all the same, and a press
 * in a dialog is none on what it was opened from.
 */
export const Overlay = ({
  onPressBeside,
  ...attributes
}: ComponentProps<"div"> & {
  /** The overlay itself was pressed, and nothing in it. */
  onPressBeside?: () => void;
}) =>
  createPortal(
    // biome-ignore lint/a11y: the keys have ways of their own to close it.
    <div
      {...attributes}
      onClick={stop}
      onPointerDown={stop}
      onMouseDown={(event) => {
        stop(event);
        // The second half of a double press belongs to what opened the overlay.
        const isOnItself = event.target === event.currentTarget;
        if (isOnItself && event.detail < 2) onPressBeside?.();
      }}
    />,
    document.body,
  );

const stop = (event: SyntheticEvent) => event.stopPropagation();

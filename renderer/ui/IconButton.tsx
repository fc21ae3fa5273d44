import { joinClasses } from "./classes.ts";
import { Press, type PressProps } from "./Press.tsx";
import "./IconButton.css";

interface IconButtonProps extends Omit<PressProps, "look" | "small" | "price"> {
  /** Its name, which is also shown where the pointer rests. */
  label: string;
  /** One that is seldom needed. */
  dim?: boolean;
  width?: number;
  height?: number;
}

/** A press that is an icon. */
export const IconButton = ({
  label,
  dim,
  width = 32,
  height = 32,
  className,
  style,
  ...attributes
}: IconButtonProps) => (
  <Press
    title={label}
    {...attributes}
    look="quiet"
    aria-label={label}
    className={joinClasses("iconButton", dim && "iconButton-dim", className)}
    style={{ width, height, ...style }}
  />
);

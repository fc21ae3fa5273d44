import type { ComponentProps } from "react";
import { joinClasses } from "./classes.ts";
import "./Field.css";

interface Look {
  /** It reads as text until it is pointed at, in the type of what stands around it. */
  inPlace?: boolean;
}

const classOf = (inPlace: boolean | undefined, className: string | undefined) =>
  joinClasses(inPlace ? "field-inPlace" : "field", className);

export const Field = ({ inPlace, className, ...attributes }: ComponentProps<"input"> & Look) => (
  <input {...attributes} className={classOf(inPlace, className)} />
);

/** For more than a line: it grows with its text. */
export const TextArea = ({
  inPlace,
  className,
  ...attributes
}: ComponentProps<"textarea"> & Look) => (
  <textarea rows={1} {...attributes} className={classOf(inPlace, className)} />
);

/*
 * Wraps a native range input in its label, with the value as words beside it. Other attributes,
 * such as onChange or disabled, go to the input; the caller holds the value.
 */
import type { ComponentProps, CSSProperties, ReactNode } from "react";
import "./Slider.css";

interface SliderProps extends Omit<ComponentProps<"input">, "type" | "value" | "min" | "max"> {
  value: number;
  min?: number;
  max?: number;
  label: ReactNode;
  /** The value in words, which are also read out. */
  shown: string;
}

export const Slider = ({ value, min = 0, max = 100, label, shown, ...attributes }: SliderProps) => {
  // The share of the way from min to max, for the styles: 75 between 50 and 150 gives 25%. The two
  // ends must differ, as their distance divides.
  const at: CSSProperties & Record<"--at", string> = {
    "--at": `${(100 * (value - min)) / (max - min)}%`,
  };
  return (
    <label className="slider" style={at}>
      <span>{label}</span>
      <span aria-hidden>{shown}</span>
      <input
        type="range"
        value={value}
        min={min}
        max={max}
        aria-valuetext={shown}
        {...attributes}
      />
    </label>
  );
};

/*
 * Draws a single choice among a few words as chips, folding the word and detail of each option
 * into one piece of content and leaving the rest of the option to Choice.
 */
import { Choice } from "../../ui/Choice.tsx";
import "./ChoiceChips.css";

interface Chip<Value> {
  value: Value;
  word: string;
  /** Under the word. */
  detail?: string;
}

/** One of a few words, each with what it comes to. */
export const ChoiceChips = <Value extends string>({
  label,
  options,
  value,
  onChange,
}: {
  label: string;
  options: readonly Chip<Value>[];
  /**
   * NoInfer lets the options alone settle Value, so a value outside them fails to compile.
   */
  value: NoInfer<Value> | undefined;
  onChange(value: NoInfer<Value>): void;
}) => (
  <Choice
    look="chips"
    className="choiceChips"
    label={label}
    value={value}
    onChange={onChange}
    options={options.map(({ word, detail, ...option }) => ({
      ...option,
      words: (
        <>
          {word}
          {detail && <small>{detail}</small>}
        </>
      ),
    }))}
  />
);

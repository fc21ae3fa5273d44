/**
 * The browser keeps one history for all texts of the page: where there is nothing to undo in the one that is being written,
 * it would change another, perhaps out of sight, which is then saved. Answers how to let it again.
 */
export function keepOtherTexts(): () => void {
  const keep = (event: InputEvent): void => {
    const isOther = event.target !== document.activeElement;
    if (isOther && /^history(Undo|Redo)$/.test(event.inputType)) event.preventDefault();
  };
  addEventListener("beforeinput", keep, true);
  return () => removeEventListener("beforeinput", keep, true);
}

/**
 * React sets a text's default anew with each letter, which ends the run of typing that one Undo takes back: while a text is
 * written, its default is a value of no effect. Answers how to end that.
 */
export function keepRunsWhole(): () => void {
  const keep = ({ target }: FocusEvent): void => {
    if (!(target instanceof HTMLTextAreaElement)) return;
    const { defaultValue: value } = target;
    Object.defineProperty(target, "defaultValue", { value, writable: true, configurable: true });
  };
  addEventListener("focusin", keep);
  return () => removeEventListener("focusin", keep);
}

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

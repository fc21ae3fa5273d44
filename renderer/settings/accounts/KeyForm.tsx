import { type KeyboardEvent, type SubmitEvent, useEffect, useId, useRef, useState } from "react";
import { Field } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";
import { Press, type PressProps } from "../../ui/Press.tsx";
import "./KeyForm.css";

interface KeyFormProps {
  label: string;
  /** What such a key looks like. */
  placeholder: string | undefined;
  press: string;
  /** In its place while the key is tried. */
  pressing: string;
  checking: boolean;
  look?: PressProps["look"];
  onSave(key: string): void;
  /** By Escape, which otherwise goes to what lies around the form. */
  onLeave?: (() => void) | undefined;
}

/** Takes a key, and forgets it as soon as it is handed on. */
export function KeyForm({
  label,
  placeholder,
  press,
  pressing,
  checking,
  look = "plain",
  onSave,
  onLeave,
}: KeyFormProps) {
  const id = useId();
  const field = useRef<HTMLInputElement>(null);
  const [key, setKey] = useState("");
  useEffect(() => field.current?.focus(), []);

  function save(event: SubmitEvent): void {
    event.preventDefault();
    if (!key.trim() || checking) return;
    onSave(key);
    setKey("");
    // The press can't be pressed again until there is another key.
    field.current?.focus();
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (!onLeave || keyOf(event) !== "Escape") return;
    // The dialog around it stays.
    event.preventDefault();
    // What comes of a key that is being tried is told in the form.
    if (!checking) onLeave();
  }

  return (
    <form className="keyForm" onSubmit={save} onKeyDown={onKeyDown}>
      <label htmlFor={id}>{label}</label>
      <Field
        id={id}
        ref={field}
        type="password"
        autoComplete="off"
        placeholder={placeholder}
        value={key}
        onChange={(event) => setKey(event.currentTarget.value)}
      />
      <Press type="submit" look={look} busy={checking} disabled={!checking && !key.trim()}>
        {checking ? pressing : press}
      </Press>
    </form>
  );
}

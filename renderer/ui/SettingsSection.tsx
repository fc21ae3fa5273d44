import { type ReactNode, useId } from "react";
import { keepFocus } from "./focus.ts";
import "./SettingsSection.css";

/** A part of a sheet: its name, and beside it what it holds. */
export function SettingsSection({ title, children }: { title: ReactNode; children: ReactNode }) {
  const id = useId();
  return (
    <section ref={keepFocus} tabIndex={-1} className="settingsSection" aria-labelledby={id}>
      <h3 id={id}>{title}</h3>
      <div>{children}</div>
    </section>
  );
}

import { type ReactNode, useId } from "react";
import "./SettingsSection.css";

/** A part of a sheet: its name, and beside it what it holds. */
export function SettingsSection({ title, children }: { title: ReactNode; children: ReactNode }) {
  const id = useId();
  return (
    <section className="settingsSection" aria-labelledby={id}>
      <h3 id={id}>{title}</h3>
      <div>{children}</div>
    </section>
  );
}

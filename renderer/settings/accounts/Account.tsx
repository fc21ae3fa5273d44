import { type ReactNode, useId } from "react";
import type { ProviderId } from "../../../shared/records.ts";
import { marked } from "../../app/marks.ts";
import { keepFocus } from "../../ui/focus.ts";
import { OnDot } from "../../ui/OnDot.tsx";
import "./Account.css";

interface AccountProps {
  id: ProviderId;
  name: string;
  /** A word beside the name. */
  tag?: string | undefined;
  connected: boolean;
  /** What it holds, or the press that it needs. */
  right?: ReactNode;
  about: ReactNode;
  /** Below all that. */
  children?: ReactNode;
}

/** An account with a provider: whether it is connected, what it holds, and what can be done with it. */
export function Account({ id, name, tag, connected, right, about, children }: AccountProps) {
  const nameId = useId();
  return (
    <fieldset
      ref={keepFocus}
      className="account"
      aria-labelledby={nameId}
      tabIndex={-1}
      {...marked("account", id)}
    >
      <OnDot on={connected} />
      <b>
        <span id={nameId}>{name}</span>
        {tag && <small>{tag}</small>}
      </b>
      {right && <div className="account-right">{right}</div>}
      <div className="account-about">{about}</div>
      <div className="account-more">{children}</div>
    </fieldset>
  );
}

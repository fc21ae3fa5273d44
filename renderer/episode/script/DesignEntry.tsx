import type { ReactNode } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Thumbnail } from "../../ui/Thumbnail.tsx";
import "./DesignEntry.css";

/** Somebody of the cast, or a place, in the inspector's lists. */
export const DesignEntry = ({
  picture,
  format,
  name,
  look,
  facts,
  current = false,
}: {
  picture: string | undefined;
  /** Of its picture: upright, or wide. */
  format: FormatId;
  name: ReactNode;
  look: string;
  facts: string;
  /** In the selected shot. */
  current?: boolean;
}) => (
  <li
    className={joinClasses("designEntry", !isUpright(format) && "designEntry-wide")}
    aria-current={current || undefined}
  >
    <Thumbnail path={picture} />
    <div>
      <h3>{name}</h3>
      {look.trim() && <p>{look}</p>}
      <small>{facts}</small>
    </div>
  </li>
);

import type { ReactNode } from "react";
import "./TileBadge.css";

/** What a tile says of its picture, in its lower left corner. */
export const TileBadge = ({
  tone = "normal",
  children,
}: {
  tone?: "normal" | "caution";
  children: ReactNode;
}) => <div className={`tileBadge tileBadge-${tone}`}>{children}</div>;

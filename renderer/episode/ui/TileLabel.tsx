import type { ReactNode } from "react";
import "./TileLabel.css";

/** Over the whole of a tile. */
export const TileLabel = ({ children }: { children: ReactNode }) => (
  <div className="tileLabel">{children}</div>
);

import type { ReactNode } from "react";
import { useProject } from "../app/store.tsx";
import { EpisodeGone } from "./EpisodeGone.tsx";
import { EpisodePage } from "./EpisodePage.tsx";
import { useEpisodeData } from "./state/data.ts";

export interface EpisodeRouteProps {
  productionId: string;
  onBack: () => void;
  /** Opens another episode in place of this one. */
  onOpen: (productionId: string) => void;
  /** What the window adds to the bar: its way home, and its own presses. */
  bar: { start: ReactNode; end: ReactNode };
}

/** The page of an episode. */
export function EpisodeRoute({ productionId, ...page }: EpisodeRouteProps) {
  const data = useEpisodeData(useProject(), productionId);
  return data ? <EpisodePage key={data.key} data={data} {...page} /> : <EpisodeGone {...page} />;
}

import { late } from "../late.tsx";

/** On which an open show is seen. */
export const ShowPage = late(async () => (await import("../../show/ShowPage.tsx")).ShowPage);
export const EpisodeRoute = late(
  async () => (await import("../../episode/EpisodeRoute.tsx")).EpisodeRoute,
);

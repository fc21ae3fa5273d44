/** The steps of an episode, in the order in which it comes to be. */
export const EPISODE_STEPS = ["script", "board", "film", "cut"] as const;

export type EpisodeStep = (typeof EPISODE_STEPS)[number];

/** How much a writer's answer may hold. The records and commands that take answers in hold to it too. */
export const MOST = {
  /** A season's episodes, or a film's scenes. */
  beats: 200,
  plants: 100,
  /** A cast, or the newcomers of an episode. */
  people: 200,
  places: 200,
  /** The shots of an episode, or of one scene. */
  shots: 600,
  /** The characters that a shot names. */
  inShot: 50,
  /** The bytes of a character's or a place's name, as a prompt counts them. */
  nameBytes: 200,
};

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
  /** The people of a show, its places and its episodes, and an episode's scenes and shots together. */
  listed: 10_000,
  /** The bytes of a character's or a place's name, as a prompt counts them. */
  nameBytes: 200,
};

type Scene = { shots: readonly { characters: readonly unknown[] }[] };

/** Whether the scenes of an episode hold no more shots, and people in them, than an answer may. */
export function fitsEpisode(scenes: readonly Scene[]): boolean {
  const shots = scenes.flatMap((scene) => scene.shots);
  const people = shots.reduce((sum, { characters }) => sum + characters.length, 0);
  return scenes.length + shots.length <= MOST.listed && people <= MOST.shots * MOST.inShot;
}

import type { ProjectView } from "../../../shared/folder.ts";
import type { Production, Shot, Show } from "../../../shared/records.ts";
import { lastBoatHome } from "./show.fixture.ts";

const { file, characters, productions } = lastBoatHome;
const { look: _, originality: __, ...show } = file.show as Show;

const undrawnShot = ({
  picture: _,
  pictureOf: __,
  read: ___,
  readOf: ____,
  selectedTake: _____,
  ...shot
}: Shot): Shot => shot;

const undrawnEpisode = (episode: Production): Production => ({
  ...episode,
  sequences: episode.sequences.map((one) => ({ ...one, shots: one.shots.map(undrawnShot) })),
});

/** "Last Boat Home" with its third episode written, and nothing drawn, read or filmed. */
export const undrawn: ProjectView = {
  ...lastBoatHome,
  file: {
    ...file,
    show: { ...show, places: show.places.map(({ picture: _, ...place }) => place) },
  },
  characters: characters.map((one) => ({ ...one, images: [] })),
  productions: productions.slice(0, 1).map(undrawnEpisode),
  generations: [],
};

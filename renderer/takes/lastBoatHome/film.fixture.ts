import type { ProjectView } from "../../../shared/folder.ts";
import type { PlanBeat, Sequence, Shot, Show } from "../../../shared/records.ts";
import { lastBoatHome } from "./show.fixture.ts";

/** The third episode of "Last Boat Home", told as a film in scenes. Nothing is drawn yet, nor its plan accepted. */

const SCENES: readonly (Omit<Sequence, "id" | "summary" | "shots"> & { shots: number })[] = [
  {
    title: "Not his name",
    place: "place_wheel",
    time: "dusk",
    seconds: 15,
    shots: 3,
    turn: "Ines stops believing her mother.",
    light: "The sunset through the tall windows, the console in the dark.",
    ambience: "Gauges tick, the wind is held back.",
    music: "One held cello note after “Why not?”",
    axis: "Maude left, Ines right.",
  },
  {
    title: "The twelfth passenger",
    place: "place_ferry",
    time: "blue hour",
    seconds: 20,
    shots: 4,
    turn: "He was married to her.",
  },
  {
    title: "Ten minutes to the island",
    place: "place_deck",
    time: "night",
    seconds: 12,
    shots: 2,
    music: "Comes back on the cut",
  },
];

const unmade = ({ picture: _p, read: _r, selectedTake: _t, ...shot }: Shot): Shot => ({
  ...shot,
  takes: [],
  status: "planned",
});

const { file, productions } = lastBoatHome;
const { planAcceptedAt: _, ...show } = file.show as Show;

const plan = SCENES.map(
  ({ shots: __, split: ___, axis: ____, ...scene }, at): PlanBeat => ({
    ...scene,
    n: at + 1,
    summary: scene.turn ?? "She counts them again, and he is there.",
  }),
);

export const lastBoatFilm: ProjectView = {
  ...lastBoatHome,
  file: { ...file, show: { ...show, format: "film", plan } },
  generations: lastBoatHome.generations.filter(({ links }) => links?.productionId === undefined),
  productions: productions
    .filter(({ id }) => id === "prod_3")
    .map((one) => {
      const shots = one.sequences.flatMap((sequence) => sequence.shots).map(unmade);
      const sequences = SCENES.map(
        ({ shots: count, ...scene }, at): Sequence => ({
          ...scene,
          id: `seq_${at + 1}`,
          summary: "",
          shots: shots.splice(0, count),
        }),
      );
      return { ...one, episode: 1, brief: { ...one.brief, format: "film" as const }, sequences };
    }),
};

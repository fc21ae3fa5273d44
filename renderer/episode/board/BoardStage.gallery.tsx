import type { ProjectView } from "../../../shared/folder.ts";
import type { Production, Shot, Show, Take } from "../../../shared/records.ts";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { Episode } from "../EpisodePage.gallery.tsx";

const { file, characters, generations } = lastBoatHome;
const show = file.show as Show;
const [third] = lastBoatHome.productions as [Production];

const withShow = (members: Partial<Show>, view = lastBoatHome): ProjectView => ({
  ...view,
  file: { ...view.file, show: { ...show, ...members } },
});

const withThird = (members: Partial<Production>): ProjectView => ({
  ...lastBoatHome,
  productions: [{ ...third, ...members }],
});

/** Written, and nothing drawn yet. */
const { look: _, originality: __, ...unseen } = show;
const written: ProjectView = {
  ...lastBoatHome,
  file: {
    ...file,
    show: { ...unseen, places: show.places.map(({ picture: _, ...place }) => place) },
  },
  characters: characters.map((one) => ({ ...one, images: [] })),
  productions: [
    {
      ...third,
      sequences: third.sequences.map((sequence) => ({
        ...sequence,
        shots: sequence.shots.map(
          ({ picture: _, pictureOf: __, read: ___, readOf: ____, ...shot }): Shot => shot,
        ),
      })),
    },
  ],
  generations: [],
};

const designOf = (role: "look" | "portrait") =>
  generations.find(({ links }) => links?.role === role) as Take;

/** Its look is there, and somebody's portrait on its way. */
const { output: ___, ...portrait } = designOf("portrait");
const preparing = withShow(
  { ...written.file.show, ...(show.look && { look: show.look }) },
  {
    ...written,
    generations: [
      {
        ...{ ...portrait, id: "gen_running", status: "running", phase: "developing" },
        remote: { id: "job", submittedAt: "2026-12-14T21:40:53.000Z" },
      },
      designOf("look"),
    ],
  },
);

const [sequence] = third.sequences as [Production["sequences"][0]];
const { shots } = sequence;
const withShots = (those: Shot[]) => withThird({ sequences: [{ ...sequence, shots: those }] });

/** As long as episodes are written. */
const fourteen = withShots([
  ...shots,
  ...shots.slice(0, 5).map((shot): Shot => ({ ...shot, id: `${shot.id}_again` })),
]);

/** Nothing is left to draw or to read. */
const drawn = withShots(shots.filter(({ picture, read }) => picture && read));

export default drawings(import.meta.url, {
  board: () => <Episode />,
  fourteen: () => <Episode view={fourteen} />,
  written: () => <Episode view={written} />,
  preparing: () => <Episode view={preparing} />,
  drawn: () => <Episode view={drawn} />,
  wide: () => <Episode view={withShow({ format: "series" })} />,
  sample: () => <Episode view={{ ...lastBoatHome, file: { ...file, sample: true } }} />,
  overCeiling: () => <Episode view={withThird({ brief: { ...third.brief, budgetUsd: 2 } })} />,
});

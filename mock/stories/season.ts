import { FORMATS } from "../../shared/show/formats.ts";
import { fitted, type More } from "./lengths.ts";
import { type Said, type Shot, type Story, storyOf } from "./stories.ts";

/** The episodes of a season, shot by shot. */

type Format = "vertical" | "series";

const EDGE_SECONDS = 6;

/** What happens every day, with the lines of its turn. */
const usual = ({ usual }: Story, turn: number): Shot[] =>
  usual.map(({ lines, ...shot }) => {
    const line = lines?.[turn % lines.length];
    return line ? { ...shot, line } : { ...shot, canGo: true };
  });

function edge({ pictures }: Story, said: Said | undefined): Shot[] {
  const picture = said && pictures[said.still];
  return picture ? [{ ...picture, ...said, seconds: EDGE_SECONDS }] : [];
}

/** An episode that is not written out: a usual day between what its beat opens and closes on. */
function outlined(story: Story, n: number): Shot[] {
  const { opens, closes, says = [] } = story.season.plan.find((beat) => beat.n === n) ?? {};
  const day = usual(story, n).map((shot) => {
    const said = says.find(({ still }) => still === shot.still);
    return said ? { ...shot, line: said.line } : shot;
  });
  return [...edge(story, opens), ...day, ...edge(story, closes)];
}

function moreOf(story: Story, n: number): More {
  const { episodes } = story.season;
  const written = episodes.find((episode) => episode.n === n);
  const { after, from, to } = (written ?? episodes[0])?.longer ?? { after: 1, from: 1, to: 1 };
  return {
    at: written ? after : to + 1,
    round: (turn) => usual(story, written ? turn : n + 1 + turn).slice(from - 1, to),
  };
}

const tell = (format: Format, n: number, shots: readonly Shot[], seconds: number): Shot[] =>
  fitted(shots, seconds, FORMATS[format].shotSec, moreOf(storyOf(format), n));

function shotsOf(story: Story, n: number): Shot[] {
  const written = story.season.episodes.find((episode) => episode.n === n);
  return written?.shots ?? outlined(story, n);
}

export const episode = (format: Format, n: number, seconds: number): Shot[] =>
  tell(format, n, shotsOf(storyOf(format), n), seconds);

/** The episode after a note. */
export function episodeAgain(format: Format, n: number, seconds: number): Shot[] {
  const story = storyOf(format);
  const again = n === 1 ? story.rewrites.episode?.shots : undefined;
  return tell(format, n, again ?? shotsOf(story, n).filter(({ canGo }) => !canGo), seconds);
}

import { cutToPlan } from "../../shared/cut/crew.ts";
import { layoutEpisode, type PlacedClip, type PlacedShot } from "../../shared/cut/layout.ts";
import type { Lengths } from "../../shared/cut/sound.ts";
import { playedSec } from "../../shared/cut/timing.ts";
import type { PlayedClip } from "../../shared/intents.ts";
import type { Character, SpokenLine, Take, TakeReference } from "../../shared/records.ts";
import { lineText } from "../../shared/shots/freshness.ts";
import { renamedIn } from "../../shared/show/called.ts";
import { landedPath } from "../../shared/takes/landed.ts";
import { own } from "../../shared/values.ts";
import { watchFingerprint } from "../../shared/writer/watch.ts";
import { assertWatchSafe } from "../agent/likenessGuard.ts";
import type { FilmedShot } from "../agent/types.ts";
import { tm } from "../strings/lookup.ts";
import { createCheckPictures } from "./checkPictures.ts";
import type { CheckMaker } from "./checks.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import type { ReadInput } from "./renderInput.ts";

/** Makes ready what a model is shown that watches an episode: its cast's designs, and each shot as the cut plays it. */

const MOST_SHOTS = 600;
/** The last moment at which a clip surely still shows a picture, before its out point. */
const LAST_FRAME = 1 / 30;

const missing = () => new Error(tm("show.watchMissing"));

/** A shot of the cut, with what the watch has of it. */
interface WatchedShot extends PlacedShot {
  /** The file of its picture. */
  picture: string;
  /** The file of its clip, unless it is a still. */
  film: string | undefined;
  spoken: SpokenLine | undefined;
  /** The ids of those who are seen or heard in it. */
  people: string[];
}

function watchedShot(placed: PlacedShot, takes: readonly Take[]): WatchedShot {
  const { shot } = placed;
  const isFilmed = !shot.still && shot.selectedTake !== undefined;
  const film = isFilmed ? landedPath(takes, shot.selectedTake) : undefined;
  const picture = landedPath(takes, shot.picture);
  if (!picture || (isFilmed && !film)) throw missing();
  // The narrator is neither seen nor read: their shot is looked at as one where nobody speaks.
  const spoken = lineText(shot) && shot.line?.characterId ? shot.line : undefined;
  const people = new Set([...shot.characters, spoken?.characterId].flatMap((id) => id ?? []));
  return { ...placed, picture, film, spoken, people: [...people] };
}

/** Every file that the check shows something of, with whoever may be seen in it. */
function sourcesOf(cast: readonly Character[], shots: readonly WatchedShot[]): TakeReference[] {
  const source = (path: string, characterId?: string): TakeReference => ({
    path,
    role: "reference",
    ...(characterId !== undefined && { characterId }),
  });
  return [
    ...cast.flatMap(({ id, images }) => designsOf(images).map((path) => source(path, id))),
    ...shots.flatMap(({ film, picture, people }) => [
      ...(people.length > 0 ? people : [undefined]).map((id) => source(film ?? picture, id)),
      source(picture),
    ]),
  ];
}

/** A character's portrait and full body. */
function designsOf([portrait, body]: readonly string[]): [portrait: string, body: string] {
  if (!portrait || !body) throw missing();
  return [portrait, body];
}

/** The seconds of its clip at which a shot is looked at: while its line is heard, else from end to end. */
function momentsOf({ clip, line, startSec, spoken, hearing }: WatchedShot, lengths: Lengths) {
  const isRead = hearing.read !== undefined && own(lengths, hearing.read);
  if (!clip || (spoken && !hearing.inClip && !isRead)) throw missing();
  const { inSec, outSec } = clip.range;
  const from = line ? inSec + line.atSec - startSec : inSec;
  const to = line ? from + line.durationSec : outSec;
  const last = Math.max(inSec, outSec - LAST_FRAME);
  const moments = [from, (from + to) / 2, to].map((sec) => Math.min(Math.max(sec, inSec), last));
  return [...new Set(moments)];
}

const played = ({ range: { inSec, outSec }, fast }: PlacedClip): PlayedClip => ({
  inSec,
  outSec,
  playedSec: playedSec({ inSec, outSec }, fast),
});

export function createPrepareWatch(
  deps: Pick<ShowHandlerDeps, "cut" | "temp" | "watchImage">,
  readInput: ReadInput,
): CheckMaker["prepareWatch"] {
  return async (store, productionId, extract) => {
    const input = await readInput(store, productionId, "cut", { card: false });
    const { show, production, characters, generations: takes, durations: lengths } = input;
    const { shots: placed } = layoutEpisode(production.sequences, {
      takes,
      lengths,
      board: false,
      toPlan: cutToPlan(show),
    });
    if (placed.length === 0 || placed.length > MOST_SHOTS) throw missing();
    const shots = placed.map((shot) => watchedShot(shot, takes));
    const seen = new Set(shots.flatMap(({ shot }) => shot.characters));
    const heard = new Set(shots.map(({ spoken }) => spoken?.characterId));
    // Somebody who is only heard need not be drawn.
    const cast = characters.filter(
      ({ id, images }) => seen.has(id) || (heard.has(id) && images[0] && images[1]),
    );
    const sources = sourcesOf(cast, shots);
    assertWatchSafe(store, { sources });

    const pictures = createCheckPictures(deps, store.root);
    const references = cast.flatMap(({ name, images }) => {
      const [portrait, body] = designsOf(images);
      return [
        { name, role: "portrait" as const, image: pictures.of(portrait) },
        { name, role: "body" as const, image: pictures.of(body) },
      ];
    });
    const nameOf = (id: string) => characters.find((one) => one.id === id)?.name;

    /** Its members stand in the order in which the model reads them. */
    function filmed(watched: WatchedShot): FilmedShot {
      const { shot, n, film, picture, spoken } = watched;
      const speaker = spoken?.characterId && nameOf(spoken.characterId);
      const renamed = renamedIn(shot.description, characters);
      return {
        of: watchFingerprint(shot),
        n,
        shotId: shot.id,
        ...(shot.selectedTake !== undefined && { clip: shot.selectedTake }),
        ...(shot.picture !== undefined && { picture: shot.picture }),
        description: shot.description,
        cast: shot.characters.map((id) => nameOf(id) ?? id),
        ...(renamed && { renamed }),
        ...(speaker && { speaker }),
        ...(spoken && { words: spoken.text }),
        onScreen: spoken !== undefined && !spoken.offScreen,
        route: film === undefined ? "still" : shot.lips ? "lips" : "default",
        frames: film
          ? momentsOf(watched, lengths).map((atSec) => pictures.of(film, atSec))
          : [pictures.of(picture)],
        ...(film && spoken && { pictureImage: pictures.of(picture) }),
      };
    }
    const clips = Object.fromEntries(
      shots.flatMap(({ shot, clip }) => (clip ? [[shot.id, played(clip)]] : [])),
    );
    const frames = { references, shots: shots.map(filmed), clips };
    if (extract) await pictures.extract();
    return { task: "watch", sources, frames };
  };
}

/// <reference types="vite/types/importMeta.d.ts" />
import { STYLES } from "../shared/show/looks.ts";
import { dataOf } from "./exchange.ts";
import { pick } from "./pick.ts";
import { FILM, type Shot, STORIES, type Story } from "./stories/stories.ts";

/** Finds the still that shows what a picture's request tells. */

/** Each is read when it is asked for: together they would hold up the start. */
const files = import.meta.glob<string>("./stills/*.jpg", { query: "?inline", import: "default" });

/* Captions: the words that a still is asked for with. Several may name the same one */

/** What a picture shows, and where. */
interface Subject {
  text: string;
  place: string;
}

interface Caption extends Subject {
  still: string;
}

const shotCaption = ({ still, description, camera, place }: Omit<Shot, "seconds">): Caption => ({
  still,
  text: `${description} ${camera}`,
  place,
});
const designCaption = (still: string, text: string): Caption => ({ still, text, place: "" });

const captionsOf = (story: Story): Caption[] => [
  designCaption(story.look.still, `Key art for the show ${story.title}`),
  ...story.cast.flatMap(({ name, look, portrait, body }) => [
    designCaption(portrait, `Character reference portrait of ${name}, head and shoulders: ${look}`),
    designCaption(body, `Character reference of ${name}, full body from head to feet: ${look}`),
  ]),
  ...story.places.map(({ name, look, still }) =>
    designCaption(still, `Establishing shot of ${name}: ${look}`),
  ),
  ...[...story.season.episodes, ...Object.values(story.rewrites)].flatMap(({ shots }) =>
    shots.map(shotCaption),
  ),
  ...Object.entries(story.pictures).map(([still, picture]) => shotCaption({ still, ...picture })),
];

/* The search */

/** Less than a word that tells the hour. */
const SAME_PLACE = 0.1;

const wordsIn = (text: string): Set<string> => new Set(text.toLowerCase().match(/\p{L}+/gu));

/** The still of the caption that shares the most with a subject. A word counts the more, the fewer captions have it. */
function searchIn(captions: readonly Caption[]): (subject: Subject) => string {
  const known = captions.map((caption) => ({ ...caption, words: [...wordsIn(caption.text)] }));
  const uses = new Map<string, number>();
  for (const word of known.flatMap(({ words }) => words)) uses.set(word, (uses.get(word) ?? 0) + 1);
  const weigh = (words: readonly string[]) =>
    words.reduce((sum, word) => sum + Math.log(known.length / (uses.get(word) ?? 1)) ** 2, 0);
  const lengths = known.map(({ words }) => Math.sqrt(weigh(words)));

  return ({ text, place }) => {
    const asked = wordsIn(text);
    const nearness = known.map((caption, i) => {
      const shared = caption.words.filter((word) => asked.has(word));
      return weigh(shared) / (lengths[i] ?? 1) + (caption.place === place ? SAME_PLACE : 0);
    });
    const most = Math.max(...nearness);
    // What the stories know nothing of still gets a picture of its own.
    const found = most > SAME_PLACE ? known[nearness.indexOf(most)] : pick(known, text);
    return found?.still ?? "";
  };
}

const [drama, keepers] = STORIES.map(captionsOf);
const filmed = FILM.scenes.flatMap(({ shots }) => shots.map(shotCaption));
const upright = searchIn(drama ?? []);
const wide = searchIn([...(keepers ?? []), ...filmed]);

const OPENINGS = Object.values(STYLES).flatMap(({ direction, designed }) =>
  designed ? [direction, designed] : [direction],
);

/** What a prompt is about, without the looks that it repeats: the show's, everybody's, and the place's. */
export function subjectOf(prompt: string): Subject {
  const opening = OPENINGS.find((one) => prompt.startsWith(one)) ?? "";
  const told = prompt.slice(opening.length);
  const [, shot = told] = /^.*A single film still: (.*)$/s.exec(told) ?? [];
  const [, place = ""] = / Setting: ([^—]*) — /.exec(shot) ?? [];
  return { text: shot.replace(/ (?:Framing|Characters|Setting|The world): .*$/s, ""), place };
}

export const stillFor = (prompt: string, isUpright: boolean): string =>
  (isUpright ? upright : wide)(subjectOf(prompt));

/** The still as a JPEG. */
export async function stillFile(still: string): Promise<Uint8Array> {
  const read = files[`./stills/${still}.jpg`];
  if (!read) throw new Error(`There is no still called ${still}.`);
  return dataOf(await read());
}

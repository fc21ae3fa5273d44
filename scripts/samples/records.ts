/*
 * Turns a sample's description into the records of a finished project: the project file,
 * characters, takes and one production with a single sequence. `recordsOf` numbers the places,
 * people and shots by their order in the lists, and links the records by these ids. It reads no
 * clock and makes no random ids here, so the same sample is given the same ids and times. Pictures
 * are only named by path; nothing is drawn or written to disk.
 */
import type { Character, Production, ProjectFile, Shot, Take } from "../../shared/records.ts";
import { OWN_PICTURE_FOLDER, ownPictureTake } from "../../shared/takes/ownPictures.ts";
import type { Sample } from "./sample.ts";

/** What a sample's folder says: a finished show that its maker wrote and drew without any model. */

export interface SampleRecords {
  file: ProjectFile;
  characters: Character[];
  production: Production;
  takes: Take[];
}

/** To be raised when a sample changes: the copies that creators have are then replaced. */
const VERSION = 1;
/**
 * Fixed, not the present time, so that making the records again doesn't change them.
 */
const MADE_AT = "2026-12-01T18:00:00.000Z";
const PRODUCTION_ID = "prod_1";

/**
 * The only place that forms a picture's path: takes, portraits, places and the show's look all use
 * it, so they name the same file.
 */
export const picturePath = (picture: string): string =>
  `media/${OWN_PICTURE_FOLDER}/${picture}.jpg`;
/** Of a kind that tells its length by itself: were it measured, another desk might find the movie out of date. */
export const MUSIC = "media/music/music_1.mp3";

/**
 * Seconds of all shots, 0 if there are none. For Open Late it is 6 × 3 + 2 × 4.5 = 27.
 */
export const lengthOf = ({ shots }: Sample): number =>
  shots.reduce((sum, { seconds }) => sum + seconds, 0);

export function recordsOf(sample: Sample): SampleRecords {
  const { id, title, format, logline, episode, poster } = sample;
  // Ids count from 1: "Dot", at index 1 of the cast, becomes char_2. An unknown name throws, so a
  // typo in a shot stops the work here. Names must be unique within their list, as a repeated one
  // gets the id of the first.
  const idIn = (named: readonly { name: string }[], name: string, prefix: string): string => {
    const index = named.findIndex((one) => one.name === name);
    if (index < 0) throw new Error(`${title} has no “${name}”`);
    return `${prefix}_${index + 1}`;
  };

  const places = sample.places.map(({ name, look, picture }) => ({
    id: idIn(sample.places, name, "place"),
    name,
    look,
    picture: picturePath(picture),
  }));
  // `images` keeps its order: the portrait first, then the picture of the whole body.
  const characters = sample.cast.map(
    ({ name, role, look, personality, portrait, body }): Character => ({
      id: idIn(sample.cast, name, "char"),
      name,
      role,
      look,
      personality,
      images: [portrait, body].map(picturePath),
      status: "approved",
      by: "you",
      tags: [],
      createdAt: MADE_AT,
      updatedAt: MADE_AT,
    }),
  );

  // Takes and shots are numbered by the same index: gen_3 is made for shot_3, and shot_3 names
  // gen_3 as its picture and its only take. Filter or sort one list alone and the links break.
  const takes = sample.shots.map(({ picture }, n) =>
    ownPictureTake({
      id: `gen_${n + 1}`,
      path: picturePath(picture),
      mediaType: "image/jpeg",
      name: `${picture}.jpg`,
      format,
      productionId: PRODUCTION_ID,
      shotId: `shot_${n + 1}`,
      use: "picture",
      at: MADE_AT,
    }),
  );
  const shots = sample.shots.map(
    ({ description, size, seconds, cast, place }, n): Shot => ({
      id: `shot_${n + 1}`,
      description,
      prompt: description,
      durationSec: seconds,
      camera: "slow push in",
      characters: cast.map((name) => idIn(sample.cast, name, "char")),
      place: idIn(sample.places, place, "place"),
      size,
      still: true,
      picture: `gen_${n + 1}`,
      takes: [`gen_${n + 1}`],
      status: "selected",
    }),
  );

  const { summary } = episode;
  const lengthSec = lengthOf(sample);
  // The hyphens leave the id: "open-late" becomes prj_openlate. The shots' total serves both as
  // the show's target and as the length in the brief.
  return {
    file: {
      schema: 1,
      id: `prj_${id.replaceAll("-", "")}`,
      createdAt: MADE_AT,
      channel: {
        name: title,
        tagline: logline,
        audience: "",
        promise: "",
        voice: "",
        destinations: [],
      },
      show: {
        format,
        title,
        logline,
        style: "painted",
        styleNote: sample.styleNote,
        // Who pastes a script has written it: no model is named as the writer.
        idea: sample.shots.map(({ description }) => description).join("\n"),
        pasted: true,
        language: "en",
        targetSec: lengthSec,
        seasonSize: 1,
        plan: [{ n: 1, ...episode }],
        planAcceptedAt: MADE_AT,
        places,
        look: picturePath(poster),
        resolution: "720p",
      },
      sample: true,
      sampleVersion: VERSION,
    },
    characters,
    takes,
    production: {
      id: PRODUCTION_ID,
      status: "direction",
      scripts: [],
      notes: [],
      createdAt: MADE_AT,
      updatedAt: MADE_AT,
      episode: 1,
      title: episode.title,
      logline: summary,
      brief: { audience: "", centralPoint: "", format, tone: "", idea: summary, lengthSec },
      sequences: [{ id: "seq_1", title: episode.title, summary, music: sample.music, shots }],
      sound: { music: MUSIC },
    },
  };
}

/*
 * Keeps a project folder as a map from path to JSON text and runs commands against it. `series`
 * and `film` fill such a folder; `run` hands the folder to a command as its state and then writes
 * the changes of the answer, and `undo` sends the inverse down the same path. Records are parsed
 * anew at each read, so nothing a test holds on to changes with the folder. The context gives a
 * fixed time and counted ids, which lets tests name both in advance.
 */
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREW_RELEASES } from "../../../shared/crews/crews.ts";
import type { ShowIntent } from "../../../shared/intents.ts";
import type {
  Character,
  Production,
  ProjectFile,
  Sequence,
  Shot,
  Show,
  Take,
} from "../../../shared/records.ts";
import { take as landedTake } from "../../../shared/takes/takes.fixture.ts";
import { freeze } from "../../../shared/values.ts";
import { originalityOf } from "../../../shared/writer/originality.ts";
import { characterFile, generationFile, PROJECT_FILE, productionFile } from "../paths.ts";
import { recordText, UnreadableRecord } from "../recordFiles.ts";
import { wholeCharacter } from "../wholeRecords.ts";
import { restoreShowRecords } from "./changed.ts";
import type { Command, CommandContext, CommandResult, CommandState } from "./command.ts";
import { requireProduction } from "./lookUps.ts";
import { replaceShot } from "./putRecords.ts";

/** A project folder in memory, for the tests of commands. What it gives out is frozen, as the store's records are. */
export interface Folder extends CommandState {
  /** The text of every record file, by its path. */
  files: Map<string, string>;
  /**
   * Writes straight into the folder, past any command, so there is no Undo for it.
   */
  put(file: string, record: object): void;
  /** Runs a command and writes what it answers. */
  run<T extends ShowIntent>(command: Command<T>, intent: T): CommandResult;
  /**
   * The result it answers with has an inverse of its own, so undoing that one is the Redo.
   */
  undo(result: CommandResult): CommandResult;
}

/**
 * Later than `BEFORE`, which the ready-made records carry, so a record stamped by a command can be
 * told from an untouched one.
 */
export const NOW = "2026-03-01T12:00:00.000Z";
const BEFORE = "2026-01-01T00:00:00.000Z";

/**
 * Each call starts its own count. A folder makes one context and keeps it, so ids go on counting
 * over several runs.
 */
export function contextFor(): CommandContext {
  let made = 0;
  return {
    now: NOW,
    // One counter serves all prefixes: asking for `shot` and then `seq` gives `shot_new1` and
    // `seq_new2`.
    newId: (prefix) => `${prefix}_new${++made}`,
    releases: CREW_RELEASES,
    catalog: undefined,
    // A command that asks for a crew of one's own finds none; a test that needs one has to call
    // the command with another context.
    ownCrew: () => undefined,
  };
}

function createFolder(records: {
  show: Show;
  characters: Character[];
  productions: Production[];
  takes: Take[];
}): Folder {
  const files = new Map<string, string>();
  const context = contextFor();
  // Storing text cuts the tie to the object passed in, so changing that object later does not
  // reach the folder. The inner `void` drops the map that `set` returns.
  const put = (file: string, record: object): void => void files.set(file, recordText(record));
  // Follows the contract of `CommandState`: null for a file that is not there, a throw for one
  // that does not parse. A test gets an unreadable record by setting broken text in `files`.
  const read = (file: string) => {
    const text = files.get(file);
    if (text === undefined) return null;
    try {
      const record = JSON.parse(text);
      // Modules run in strict mode, so a command that assigns to a frozen record throws instead of
      // changing it unnoticed.
      freeze(record);
      return record;
    } catch {
      throw new UnreadableRecord(file, "not JSON");
    }
  };
  const reads = (file: string): boolean => {
    try {
      return read(file) !== null;
    } catch {
      return false;
    }
  };
  // Lists skip records that do not read, where reading one by id throws; `unreadable` names the
  // skipped ones. The order is that in which the files were first put, as a map keeps it.
  const all = (kind: string) =>
    [...files.keys()].filter((file) => file.startsWith(`${kind}/`) && reads(file)).map(read);

  const project: ProjectFile = {
    schema: 1,
    id: "prj_harbour",
    createdAt: BEFORE,
    channel: {
      name: "Harbour",
      tagline: "",
      audience: "",
      promise: "",
      voice: "",
      destinations: [],
    },
    show: records.show,
    budgetUsd: 50,
  };
  put(PROJECT_FILE, project);
  for (const character of records.characters) put(characterFile(character.id), character);
  for (const production of records.productions) put(productionFile(production.id), production);
  for (const take of records.takes) put(generationFile(take.id), take);

  const folder: Folder = {
    files,
    put,
    file: () => read(PROJECT_FILE),
    character: (id) => read(characterFile(id)),
    production: (id) => read(productionFile(id)),
    generation: (id) => read(generationFile(id)),
    // Listed characters pass through `wholeCharacter`, while `character(id)` gives the record as
    // it was written.
    characters: () => all("characters").map(wholeCharacter),
    productions: () => all("productions"),
    generations: () => all("generations"),
    unreadable: () => [...files.keys()].filter((file) => !reads(file)),
    run(command, intent) {
      // The whole answer is there before the first write, so a command that refuses leaves the
      // folder as it was.
      const result = command(folder, intent, context);
      for (const { file, next } of result.patch.changes) {
        // Null stands for removal, so undoing the creation of a record deletes its file again.
        if (next === null) files.delete(file);
        else put(file, next);
      }
      return result;
    },
    undo({ inverse }) {
      // The inverse may also be null, as after a command without changes, or an `editBrief`, which
      // needs a different command. Throwing makes such a test fail here and also narrows the type
      // for the next line.
      if (inverse?.type !== "restoreShowRecords") throw new Error("no Undo of records");
      return folder.run(restoreShowRecords, inverse);
    },
  };
  return folder;
}

const character = (id: string, name: string, images: string[] = []): Character => ({
  id,
  name,
  role: "lead",
  look: `${name} in a grey coat`,
  personality: "dry",
  images,
  status: "approved",
  by: "agent",
  tags: [],
  createdAt: BEFORE,
  updatedAt: BEFORE,
});

/**
 * The members come last, so a test can replace any default, the empty lists included.
 */
export const shot = (id: string, members: Partial<Shot> = {}): Shot => ({
  id,
  description: `What ${id} shows`,
  prompt: `What ${id} shows`,
  durationSec: 4,
  camera: "static",
  characters: [],
  takes: [],
  status: "planned",
  ...members,
});

const production = (
  id: string,
  format: Show["format"],
  episode: number,
  sequences: Sequence[],
): Production => ({
  id,
  status: "direction",
  scripts: [],
  notes: [],
  createdAt: BEFORE,
  episode,
  title: "The Bell",
  logline: "A bell rings at night.",
  brief: { audience: "", centralPoint: "", format, tone: "", idea: "A bell", lengthSec: 60 },
  sequences,
  updatedAt: BEFORE,
});

/** A take that landed, made for the first shot of the first episode. */
export const take = (id: string, members: Partial<Take> = {}): Take =>
  landedTake({
    id,
    links: { productionId: "prod_one", shotId: "shot_a", role: "picture" },
    output: { path: `media/lab/${id}.png`, mediaType: "image/png" },
    ...members,
  });

/**
 * One character has an image and the other has none, so both cases are at hand in either folder.
 */
const CAST = [
  character("char_mara", "Mara Voss", ["media/lab/mara.png"]),
  character("char_tom", "Tom Reed"),
];

/**
 * Both folders share these takes, and no test can disturb another through them, because each
 * folder keeps its own text.
 */
const TAKES = [
  take("gen_picture"),
  take("gen_read", {
    kind: "voice",
    output: { path: "media/lab/read.mp3", mediaType: "audio/mpeg" },
  }),
  take("gen_clip", {
    kind: "video",
    output: { path: "media/lab/clip.mp4", mediaType: "video/mp4" },
  }),
  take("gen_own", { origin: "own" }),
];

/** The members by which a test's show differs. It passed its originality check, unless they say otherwise. */
function checked(show: Show, members: Partial<Show>): Show {
  // The members go in before the check is worked out, so the check belongs to the show as the test
  // wants it. It is worked out with `CAST`, the same cast that both folders are given.
  const whole = { ...show, ...members };
  const of = originalityOf(whole, CAST) ?? "";
  // The show is spread last, so an `originality` among the members wins over the passed check.
  return { originality: { at: BEFORE, of, findings: [] }, ...whole };
}

/** A series with one episode of three shots. */
export const series = (members: Partial<Show> = {}): Folder =>
  createFolder({
    show: checked(
      {
        format: "series",
        title: "Harbour Lights",
        logline: "A harbour keeps its secrets.",
        idea: "A harbour at night",
        style: "painted",
        language: "en",
        targetSec: 60,
        seasonSize: 8,
        plan: [
          { n: 1, title: "The Bell", summary: "A bell rings." },
          { n: 2, title: "The Boat", summary: "A boat comes in." },
        ],
        places: [{ id: "place_quay", name: "The Quay", look: "wet stones" }],
        resolution: "720p",
        crew: newShowCrew("series"),
      },
      members,
    ),
    characters: CAST,
    productions: [
      production("prod_one", "series", 1, [
        {
          id: "seq_one",
          title: "The Bell",
          summary: "A bell rings at night.",
          shots: [
            shot("shot_a", {
              characters: ["char_mara"],
              line: { characterId: "char_mara", text: "Who is there?" },
            }),
            shot("shot_b"),
            shot("shot_c"),
          ],
        },
      ]),
    ],
    takes: TAKES,
  });

/** A film of two planned scenes. */
export const film = (members: Partial<Show> = {}): Folder =>
  createFolder({
    show: checked(
      {
        format: "film",
        title: "The Last Ferry",
        logline: "The ferry leaves without its captain.",
        idea: "A ferry at dawn",
        style: "photoreal",
        language: "en",
        targetSec: 120,
        plan: [
          { n: 1, title: "The Quay", summary: "She waits.", seconds: 52, place: "The Quay" },
          { n: 2, title: "The Deck", summary: "She boards.", seconds: 60 },
        ],
        places: [{ id: "place_quay", name: "The Quay", look: "wet stones" }],
        resolution: "720p",
        crew: newShowCrew("film"),
      },
      members,
    ),
    characters: CAST,
    productions: [
      production("prod_film", "film", 1, [
        {
          id: "seq_quay",
          title: "The Quay",
          summary: "She waits.",
          place: "place_quay",
          seconds: 12,
          music: "low strings",
          shots: [shot("shot_a"), shot("shot_b"), shot("shot_c")],
        },
        {
          id: "seq_deck",
          title: "The Deck",
          summary: "She boards.",
          seconds: 8,
          shots: [shot("shot_d"), shot("shot_e")],
        },
      ]),
    ],
    takes: TAKES,
  });

/**
 * Reads the folder at the time of the call, so shots fetched before a command do not show what it
 * changed.
 */
export const shotsOf = (folder: Folder, id: string): Shot[] =>
  requireProduction(folder, id).sequences.flatMap(({ shots }) => shots);

/** Changes a shot of the folder before anything else happens. */
export function withShot(
  folder: Folder,
  id: string,
  shotId: string,
  members: Partial<Shot>,
): Folder {
  // The callback answers with a list that takes the place of the shot; a list of one keeps the
  // number of shots.
  const edited = replaceShot(requireProduction(folder, id), shotId, (one) => [
    { ...one, ...members },
  ]);
  // Goes round `run`, so no inverse knows of it. Done between a command and its Undo, it can make
  // the restore refuse.
  folder.put(productionFile(id), edited);
  // This is the same folder, changed in place and returned so that the call can wrap `series()` or
  // `film()`.
  return folder;
}

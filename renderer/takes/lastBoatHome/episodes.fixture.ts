import { cutFilePath } from "../../../shared/cut/movieFile.ts";
import type { Production, Shot, Take, TakeLinks, TakeRole } from "../../../shared/records.ts";
import { pictureFingerprint, readFingerprint } from "../../../shared/shots/freshness.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { production, shot } from "../takes.fixture.ts";
import { cast, mediaOf, show } from "./design.fixture.ts";
import { script, type Written } from "./script.fixture.ts";

/** The episodes of "Last Boat Home": two are done, and in the third each of nine shots stands otherwise. */

const MADE_BY = {
  image: { model: "openai/gpt-image-2.5-sunburst", label: "GPT Image 2.5 Sunburst", usd: 0.05 },
  video: { model: "minimax/hailuo-3", label: "Hailuo 3", usd: 1 },
  voice: { model: "elevenlabs/eleven-v4", label: "Eleven v4", usd: 0.01 },
};
const FILES = {
  image: ["jpg", "image/jpeg"],
  video: ["mp4", "video/mp4"],
  voice: ["mp3", "audio/mpeg"],
} as const;

/** One that landed, unless its members say otherwise. */
export function takeOf(
  kind: keyof typeof MADE_BY,
  id: string,
  still: string,
  links: TakeLinks,
  { status = "succeeded", ...members }: Partial<Take> = {},
): Take {
  const { model, label: modelLabel, usd } = MADE_BY[kind];
  const [extension, mediaType] = FILES[kind];
  const landed = {
    output: { path: mediaOf(id, still, extension), mediaType },
    costUsd: usd,
    costSource: "provider",
    finishedAt: "2026-12-13T20:01:30.000Z",
  } as const;
  return take({
    id,
    kind,
    model,
    modelLabel,
    links,
    status,
    estimateUsd: usd,
    createdAt: "2026-12-13T20:00:00.000Z",
    ...(status === "succeeded" && landed),
    ...members,
  });
}

interface Made {
  shot: Shot;
  takes: Take[];
}

interface Stage {
  drawn?: boolean;
  read?: boolean;
  /** The take that was last filmed. It is chosen where it landed. */
  clip?: Partial<Take>;
}

function made(key: keyof typeof script, { drawn = true, read = true, clip }: Stage): Made {
  const { motif, ...words }: Written = script[key];
  const written = shot(`shot_${key}`, words);
  const speaker = cast.find(({ id }) => id === written.line?.characterId);
  const links = (role: TakeRole): TakeLinks => ({
    productionId: `prod_${key.charAt(0)}`,
    shotId: written.id,
    ...(speaker && { characterId: speaker.id }),
    role,
  });
  const pictureId = `gen_picture${key}`;
  const readId = `gen_read${key}`;
  const clipId = `gen_clip${key}`;
  const filmed =
    clip &&
    takeOf("video", clipId, motif, links(written.lips ? "lips" : "clip"), {
      references: [{ path: mediaOf(pictureId, motif), role: "first_frame" }],
      params: { ratio: "9:16", resolution: "1080p", durationSec: 5, audio: true },
      ...(written.lips && { prompt: `${speaker?.name} says: "${written.line?.text}"` }),
      createdAt: "2026-12-14T21:00:00.000Z",
      ...clip,
    });
  return {
    shot: {
      ...written,
      ...(drawn && {
        picture: pictureId,
        pictureOf: pictureFingerprint(written, show, cast),
      }),
      ...(speaker && read && { read: readId, readOf: readFingerprint(written, speaker) }),
      ...(filmed?.output && { selectedTake: clipId }),
    },
    takes: [
      ...(drawn ? [takeOf("image", pictureId, motif, links("picture"))] : []),
      ...(speaker && read
        ? [takeOf("voice", readId, motif, links("read"), { prompt: written.line?.text ?? "" })]
        : []),
      ...(filmed ? [filmed] : []),
    ],
  };
}

const FINISHED: Stage = { clip: {} };
const EARLIER = "gen_earlier3x2";

const first = [made("1x1", FINISHED), made("1x2", FINISHED), made("1x3", FINISHED)];
const second = [made("2x1", FINISHED), made("2x2", FINISHED), made("2x3", FINISHED)];
/** One shot for each state of its filming. */
const third = [
  made("3x1", FINISHED),
  // Its picture is another one since it was filmed.
  made("3x2", {
    clip: { references: [{ path: mediaOf(EARLIER, "ines-night"), role: "first_frame" }] },
  }),
  // Held as a picture.
  made("3x3", {}),
  made("3x4", {
    clip: {
      status: "running",
      phase: "developing",
      remote: { id: "job_4", submittedAt: "2026-12-14T21:40:00.000Z" },
    },
  }),
  made("3x5", {
    clip: {
      status: "failed",
      error: 'OpenRouter: failed "The model is under high load. Please try again later."',
      finishedAt: "2026-12-14T21:02:00.000Z",
    },
  }),
  made("3x6", {
    clip: {
      status: "uncertain",
      said: "The upstream provider is overloaded. Please try again later.",
      finishedAt: "2026-12-14T21:10:00.000Z",
    },
  }),
  made("3x7", {}),
  made("3x8", { drawn: false }),
  // Its clip follows a recorded voice, which is not there yet.
  made("3x9", { read: false }),
];

export const shotTakes: Take[] = [
  ...[...third, ...second, ...first].flatMap(({ takes }) => takes),
  takeOf("image", EARLIER, "ines-night", {
    productionId: "prod_3",
    shotId: "shot_3x2",
    characterId: "char_ines",
    role: "picture",
  }),
];

function episode(n: number, shots: readonly Made[], members: Partial<Production>): Production {
  const at = `2026-12-1${n + 1}T20:00:00.000Z`;
  return production(
    shots.map((one) => one.shot),
    { id: `seq_${n}`, title: "" },
    {
      id: `prod_${n}`,
      episode: n,
      brief: {
        audience: "",
        centralPoint: "",
        format: "vertical",
        tone: "",
        lengthSec: show.targetSec,
        budgetUsd: 9,
      },
      createdAt: at,
      updatedAt: at,
      ...members,
    },
  );
}

/** The one written last first, as a folder gives them. */
export const episodes: Production[] = [
  episode(3, third, {
    title: "The name on the ticket",
    logline: "Ines may ask the passenger anything except his name. She asks him his name.",
  }),
  episode(2, second, {
    title: "The warm seat",
    logline:
      "Ines buys a ticket of her own and sits down three rows behind the man who never gets off.",
    cut: cutFilePath("prod_2"),
  }),
  episode(1, first, {
    title: "Twelve on, eleven off",
    logline:
      "Twelve people go aboard the last ferry home. Ines counts eleven off it, and one window stays lit.",
    cut: cutFilePath("prod_1"),
  }),
];

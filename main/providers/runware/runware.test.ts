import { expect, test } from "vitest";
import type { Turn } from "../../../mock/exchange.ts";
import { declaredModel } from "../../../shared/catalog/fixtures.ts";
import type { ClipAsk, Frame, PictureAsk } from "../contracts.ts";
import { ending } from "../endings.fixture.ts";
import { standIn } from "../standIn.fixture.ts";
import { balance } from "./account.ts";
import { picture, readTask, submitClip } from "./takes.ts";
import { readPaid } from "./tasks.ts";

const { mock, ctx } = await standIn("runware");

/**
 * The 4 that opens the third group makes this a version 4 UUID. It mixes capitals and small
 * letters, so the id check has to take both.
 */
const ID = "6F1E9B52-0c3d-4a7e-9b21-5d8f0a1c2e3b";
/**
 * A valid id as well, so a row that carries it is passed over for belonging to another task and
 * not for its form.
 */
const OTHER = "00000000-0000-4000-8000-000000000000";
const media = Buffer.from("made");
const png = { data: Buffer.from("png"), mediaType: "image/png" };
/**
 * The data URI of the png above, as it should stand in a request body.
 */
const PNG = "data:image/png;base64,cG5n";
const first: Frame = { ...png, role: "first_frame" };
const last: Frame = { ...png, role: "last_frame" };

const drawing: PictureAsk = {
  model: declaredModel("runware:bytedance:seedream@5.0-pro"),
  prompt: "A red door",
  ratio: "3:2",
  resolution: "2K",
  references: [],
};
const clip: ClipAsk = {
  model: declaredModel("runware:bytedance:seedance@2.5"),
  prompt: "It opens",
  durationSec: 5,
  resolution: "1080p",
  ratio: "21:9",
  audio: true,
  frames: [],
  references: [],
  assetIds: [],
};

/**
 * Both ways of sending under the same id, so that one table of answers can be played to each.
 */
const SENDS = {
  picture: () => picture(ctx, drawing, ID),
  clip: () => submitClip(ctx, clip, ID),
};

/* What is asked */

test("a picture and a clip are asked in pixels, and a clip with frames in their shape", async () => {
  // The picture's reader takes the image and cost out of this answer, while the clip's reader
  // gives back the id alone.
  const taken = { status: 200, body: { data: [{ imageBase64Data: "bWFkZQ==", cost: 0.1 }] } };
  mock.script("runware", "picture", taken);
  // The 3 matches the three clips that are sent below.
  mock.script("runware", "clip", taken, 3);
  const references = [png];
  expect(await ending(picture(ctx, { ...drawing, references }, ID))).toBe(
    '{"data":"made","costUsd":0.1}',
  );
  expect(await ending(SENDS.clip())).toBe(`{"id":"${ID}"}`);
  await submitClip(ctx, { ...clip, references, audio: false }, ID);
  // The last frame is given first on purpose: the body must still name the first frame ahead of
  // it.
  await submitClip(ctx, { ...clip, frames: [last, first] }, ID);
  // These fields are the same in all four bodies.
  const asked = { taskUUID: ID, numberResults: 1, includeCost: true };
  const film = {
    ...asked,
    taskType: "videoInference",
    model: "bytedance:seedance@2.5",
    positivePrompt: "It opens",
    duration: 5,
    settings: { audio: true },
    outputType: "URL",
    outputFormat: "MP4",
    deliveryMethod: "async",
  };
  // The pixels for 1080p at 21:9. The clip with frames must carry the resolution in their place,
  // as its first frame sets the shape.
  const size = { width: 2206, height: 946 };
  const frameImages = [
    { image: PNG, frame: "first" },
    { image: PNG, frame: "last" },
  ];
  // Each body is a list that holds a single task, in the order of the four sends.
  expect(mock.requests.map(({ body }) => body)).toEqual([
    [
      {
        ...asked,
        taskType: "imageInference",
        model: "bytedance:seedream@5.0-pro",
        positivePrompt: "A red door",
        width: 2496,
        height: 1664,
        inputs: { referenceImages: [PNG] },
        outputType: "base64Data",
        outputFormat: "PNG",
        deliveryMethod: "sync",
      },
    ],
    [{ ...film, ...size }],
    [{ ...film, ...size, inputs: { referenceImages: [PNG] }, settings: { audio: false } }],
    [{ ...film, resolution: "1080p", inputs: { frameImages } }],
  ]);
});

/**
 * Both kinds of wrong id end in these words: the version 1 id that comes from replacing -4 with
 * -1, and the id with one digit too many.
 */
const NO_ID = "Refusal: Runware needs a UUID v4 for its task; nothing was sent.";
const SECONDS = "Refusal: Seedance 2.5 takes 4 to 30 seconds; nothing was sent.";

// Several cases stand just outside a limit: 11 references where 10 are allowed, 31 seconds where
// 30 are. The last one takes a listed resolution with a ratio that it lacks, so it passes the
// check on the resolution and fails at the size lookup. Where more than one thing is wrong, the
// order of the checks decides the words.
test.each<[what: string, ask: () => Promise<unknown>, why: string]>([
  [
    "picture without an id",
    () => picture(ctx, drawing),
    "Refusal: Runware: no task id or no 3:2 size at 2K; nothing was sent.",
  ],
  [
    "picture in an unknown shape",
    () => picture(ctx, { ...drawing, ratio: "5:4" }, ID),
    "Refusal: Runware: no task id or no 5:4 size at 2K; nothing was sent.",
  ],
  ["picture under another kind of id", () => picture(ctx, drawing, ID.replace("-4", "-1")), NO_ID],
  [
    "picture with 11 references",
    () => picture(ctx, { ...drawing, references: Array.from({ length: 11 }, () => png) }, ID),
    "Refusal: Seedream 5.0 Pro takes at most 10 reference images; nothing was sent.",
  ],
  [
    "clip without an id",
    () => submitClip(ctx, clip),
    "Refusal: Runware: no task id; nothing was sent.",
  ],
  ["clip under another kind of id", () => submitClip(ctx, clip, `${ID}0`), NO_ID],
  [
    "clip without words",
    () => submitClip(ctx, { ...clip, prompt: " " }, ID),
    "Refusal: Seedance needs a scene description; nothing was sent.",
  ],
  ["clip of 31 seconds", () => submitClip(ctx, { ...clip, durationSec: 31 }, ID), SECONDS],
  [
    "clip in 4K",
    () => submitClip(ctx, { ...clip, resolution: "4K" }, ID),
    "Refusal: Seedance 2.5 makes no 4K; nothing was sent.",
  ],
  [
    "clip with a frame and a reference",
    () => submitClip(ctx, { ...clip, frames: [first], references: [png] }, ID),
    "Refusal: Seedance takes either endpoint frames or reference images, not both.",
  ],
  [
    "clip in an unknown shape",
    () => submitClip(ctx, { ...clip, resolution: "720p", ratio: "3:2" }, ID),
    "Refusal: Seedance 2.5 makes no 3:2 at 720p; nothing was sent.",
  ],
])("a %s is not sent", async (_what, ask, why) => {
  expect(await ending(ask())).toBe(why);
  // The right words are not enough: an ask that was refused only after it went out would fail
  // here.
  expect(mock.requests).toEqual([]);
});

/* What is answered */

const both = (words: string) => ({ picture: words, clip: words });
/**
 * invalidPrompt names neither passing trouble nor the key, so the cost alone decides between
 * TaskEnded and Refusal. A case may add fields or replace the code, as its own are spread last.
 */
const wrong = (error: object) => ({ errors: [{ code: "invalidPrompt", ...error }] });
/**
 * The ending for a picture when the answer holds neither a row nor an error about its task.
 */
const NONE =
  "Uncertain: Runware accepted the picture but returned none; Mivo asks about it by its task id.";
/**
 * A clip counts as taken on unless an error about its own task says otherwise.
 */
const TAKEN = `{"id":"${ID}"}`;
const ASKED = "Mivo asks about it, nothing is sent again.";

// Passing trouble and errors without a name are Uncertain, since the task may still be made. Of
// the named errors, a cost of 0.2 gives TaskEnded, while a cost of 0 counts as no charge and gives
// a Refusal. Where the two ways differ, the clip is taken on and the picture is not there yet. In
// the last case the wanted row stands second, and its cost of -1 is dropped.
test.each<[way: string, body: object, endings: Record<keyof typeof SENDS, string>]>([
  [
    "that names passing trouble",
    { errors: [{ code: "providerTimeout", message: "late", taskUUID: ID }] },
    both(`Uncertain: Runware: providerTimeout — late — ${ASKED}`),
  ],
  [
    "with an error that has no name, and a cost",
    { error: { cost: 0.2 } },
    both(`Uncertain $0.2: Runware: error — ${ASKED}`),
  ],
  [
    "with a charge for a failure",
    wrong({ cost: 0.2, message: "api_key=secret" }),
    both("TaskEnded $0.2: Runware: invalidPrompt — api_key=***"),
  ],
  ["with a refusal", wrong({ cost: 0 }), both("Refusal: Runware: invalidPrompt")],
  [
    "that refuses the key",
    { errors: [{ code: "invalidApiKey" }] },
    both("Refusal 401: Runware: invalidApiKey"),
  ],
  [
    "with the reason in the task's own row",
    { data: [{ taskUUID: ID, status: "error", error: { code: "invalidPrompt", message: "no" } }] },
    both("Refusal: Runware: invalidPrompt — no"),
  ],
  ["about another task", wrong({ taskUUID: OTHER }), { picture: NONE, clip: TAKEN }],
  ["without rows", { data: "none", errors: [null, []] }, { picture: NONE, clip: TAKEN }],
  [
    "that comes too early",
    { data: [{ taskUUID: ID, status: "processing" }] },
    {
      picture:
        "Uncertain: Runware is still making the picture; Mivo asks about it by its task id, nothing is sent again.",
      clip: TAKEN,
    },
  ],
  [
    "with an empty picture",
    { data: [{ taskUUID: ID, imageBase64Data: "", cost: 0.1 }] },
    { picture: "Uncertain $0.1: Runware returned an empty picture.", clip: TAKEN },
  ],
  [
    "with more than was asked",
    {
      data: [
        { taskUUID: OTHER, imageBase64Data: "b3RoZXI=" },
        { taskUUID: ID, imageBase64Data: "bWFkZQ==", cost: -1 },
      ],
    },
    { picture: '{"data":"made"}', clip: TAKEN },
  ],
])("an answer %s", async (_way, body, endings) => {
  // Both operations get the same body, so a difference between the endings comes from how each
  // reads it.
  mock.script("runware", "picture", { status: 200, body });
  mock.script("runware", "clip", { status: 200, body });
  expect({
    picture: await ending(SENDS.picture()),
    clip: await ending(SENDS.clip()),
  }).toEqual(endings);
});

test("an answer that breaks its reader may stand for money spent", async () => {
  // The async wrapper turns a throw from readPaid into a rejection, which ending can read.
  const read = async () =>
    readPaid(() => {
      // The reader fails after the answer has come, when the money may be gone already. The error
      // must therefore end as Uncertain, with the reader's own words kept.
      throw new RangeError("too long");
    });
  expect(await ending(read())).toBe("Uncertain: Runware's answer could not be read: too long");
});

/* What became of it */

test("a clip, and a picture whose answer was lost, are asked about by the same id", async () => {
  const [filmed, drawn] = [crypto.randomUUID(), crypto.randomUUID()];
  mock.script("runware", "clip", { media, costUsd: 0.7 });
  await submitClip(ctx, clip, filmed);
  // The picture is made at a cost of 0.1, but its sender never gets the answer. Asking by the id
  // is then the way to the picture.
  mock.script("runware", "picture", { media, ends: "reset-after", costUsd: 0.1 });
  expect(await ending(picture(ctx, drawing, drawn))).toMatch(/^Uncertain: /);
  for (const [kind, id, costUsd] of [
    ["video", filmed, 0.7],
    ["image", drawn, 0.1],
  ] as const) {
    const state = await readTask(ctx, { id }, kind);
    // Matched in part, because a ready state also carries its fetch function.
    expect(state).toMatchObject({ state: "ready", costUsd });
    // The check on the state lets TypeScript see fetch. In another state the value is false, which
    // fails the comparison with the media.
    expect(state.state === "ready" && (await state.fetch())).toEqual(media);
    expect(mock.requests.at(-1)).toMatchObject({ operation: "file" });
    // The last request went to the file's address, and the storage behind it must not see the key.
    expect(mock.requests.at(-1)?.headers).not.toHaveProperty("authorization");
  }
});

/**
 * Without arguments this is an answer with an empty list, which says nothing about the task.
 */
const rows = (...data: object[]): Turn => ({ status: 200, body: { data } });
/**
 * The error comes with status 200, so it has to be judged by its code and not by the status.
 */
const problem = (error: object): Turn => ({ status: 200, body: { errors: [error] } });
/**
 * Marks an error as one of the making itself. Without it, an error may concern just the question
 * about the task and leave the task open.
 */
const generation = { taskType: "videoInference" };

// TaskEnded and TaskLost close a task, while a plain Error leaves it open to be asked about again.
// So invalidFrame from a videoInference ends the task at its cost of 0.2, but invalidTask from a
// getResponse is a plain Error, and so is serverBusy, which may pass. Rows without an id count as
// the task's own, and a success wins over a processing row before it.
test.each<[way: string, turn: Turn, ending: string]>([
  ["says nothing", rows(), '{"state":"running","phase":"processing","assumed":true}'],
  [
    "is told of among others",
    rows({ taskUUID: OTHER, status: "success" }, { taskUUID: ID, status: "queued" }),
    '{"state":"running","phase":"queued"}',
  ],
  [
    "has its picture in the answer",
    rows({ status: "processing" }, { status: "success", imageBase64Data: "bWFkZQ==", cost: 0.1 }),
    '{"state":"ready","costUsd":0.1}',
  ],
  [
    "has no output",
    rows({ status: "success", cost: 0.3 }),
    "TaskLost $0.3: Runware: the task succeeded without a result.",
  ],
  ["went wrong", rows({ status: "error", cost: 0.3 }), "TaskEnded $0.3: Runware: error"],
  [
    "went wrong and says why",
    rows({ status: "error", cost: 0.3, error: { code: "providerTimeout", message: "late" } }),
    "TaskEnded $0.3: Runware: providerTimeout — late",
  ],
  [
    "is not known",
    problem({ code: "taskNotFound", ...generation }),
    "TaskLost: Runware does not know this task: Runware: taskNotFound",
  ],
  [
    "has expired",
    problem({ code: "taskExpired" }),
    "TaskLost: Runware does not know this task: Runware: taskExpired",
  ],
  [
    "finds the key expired",
    problem({ code: "tokenExpired" }),
    "Refusal 401: Runware 401: Runware: tokenExpired",
  ],
  [
    "refuses the key",
    problem({ code: "unauthorised" }),
    "Refusal 401: Runware 401: Runware: unauthorised",
  ],
  [
    "ended for good",
    problem({ code: "invalidFrame", message: "grey", cost: 0.2, ...generation }),
    "TaskEnded $0.2: Runware: invalidFrame — grey",
  ],
  [
    "meets passing trouble",
    problem({ code: "serverBusy", ...generation }),
    "Error: Runware: serverBusy",
  ],
  ["fails without a name", problem({ ...generation }), "Error: Runware: error"],
  [
    "was asked about wrongly",
    problem({ code: "invalidTask", taskType: "getResponse" }),
    "Error: Runware: invalidTask",
  ],
  [
    "is not told of any more",
    { status: 404, body: { errors: [{ code: "gone" }] } },
    "TaskLost: Runware no longer tells this task's outcome: Runware 404: Runware: gone",
  ],
  ["may not be asked about", { status: 403, body: {} }, "Refusal 403: Runware 403: Runware: error"],
  ["is slowed down", { status: 429, body: {} }, "Error: Runware 429: Runware: error"],
  ["fails to answer", { status: 503, body: {} }, "Error: Runware 503: Runware: error"],
])("a task that %s", async (_way, turn, expected) => {
  mock.script("runware", "poll", turn);
  // An error's cost or status is part of the string, so a cost that gets lost on the way fails the
  // case as well.
  expect(await ending(readTask(ctx, { id: ID }, "video"))).toBe(expected);
});

/**
 * Here the results lie one level deeper than in a plain answer, under response in the task's row.
 * Without arguments the inner list is empty: the task is named, but nothing was made.
 */
const answered = (...data: object[]) => rows({ taskUUID: ID, response: [{ data, error: null }] });

// Each case is the second of two answers; the first one only says that nothing is waiting.
test.each<[way: string, details: Turn, ending: string]>([
  [
    "was made",
    answered({ imageBase64Data: "bWFkZQ==", cost: 0.1 }),
    '{"state":"ready","costUsd":0.1}',
  ],
  [
    "is no longer kept",
    answered({ cost: 0.1 }),
    "TaskLost $0.1: Runware: the task succeeded without a result.",
  ],
  ["was answered with nothing", answered(), "TaskLost: Runware does not know this task"],
  [
    "failed",
    rows({ taskUUID: ID, response: [{ data: [], error: { code: "serverError", message: "no" } }] }),
    "TaskEnded: Runware: serverError — no",
  ],
  [
    "is still being made",
    rows({ taskUUID: ID, request: [{}], response: [] }),
    '{"state":"running","phase":"processing"}',
  ],
  ["is not remembered", rows(), "TaskLost: Runware does not know this task"],
  ["can't be recalled now", { status: 503, body: {} }, "Error: Runware 503: Runware: error"],
])("a picture that was answered at once and %s", async (_way, details, expected) => {
  // The order matters: the waiting result is asked for first, the details after it, both under the
  // same id.
  const asked = [
    [{ taskType: "getResponse", taskUUID: ID }],
    [{ taskType: "getTaskDetails", taskUUID: ID }],
  ];
  // Nothing waits to be fetched: the service may say so, or just name nothing.
  for (const notWaiting of [problem({ code: "taskNotFound" }), rows()]) {
    // Empties the recorded list in place. Without this, the second round would compare four
    // requests with the two expected.
    mock.requests.length = 0;
    // Scripted first, this answers getResponse; the details scripted next are for the second
    // question.
    mock.script("runware", "poll", notWaiting);
    mock.script("runware", "poll", details);
    // Some endings are given only by their beginning, such as the one for a task that isn't known,
    // so containing the words is enough.
    expect(await ending(readTask(ctx, { id: ID }, "image"))).toContain(expected);
    expect(mock.requests.map(({ body }) => body)).toEqual(asked);
  }
});

test("a clip that is done without an address is lost at its cost, whatever its details leave open", async () => {
  // The expected cost of 0.3 can come from this answer alone, as the one scripted after it names
  // none.
  mock.script("runware", "poll", rows({ status: "success", cost: 0.3 }));
  // Taken by itself, this would describe a task still being made. It must not reopen one that was
  // already reported as a success.
  mock.script("runware", "poll", rows({ taskUUID: ID, request: [{}], response: [] }));
  expect(await ending(readTask(ctx, { id: ID }, "video"))).toBe(
    "TaskLost $0.3: Runware: the task succeeded without a result.",
  );
});

// The id is no UUID, so readTask has to refuse it before anything is asked; the empty request list
// proves that order.
test("no key goes to a task of another kind", async () => {
  expect(await ending(readTask(ctx, { id: "cgt-7" }, "video"))).toBe(
    "Refusal: Invalid Runware task id; no key sent.",
  );
  expect(mock.requests).toEqual([]);
});

// The largest number found is the balance: 0 and 5 give 5, 7 and 5 give 7. A balance written as
// text isn't taken for a number, and with no number left the ask fails rather than report zero.
test.each([
  [{ balance: 12.5 }, '{"usd":12.5}'],
  [{ balance: { amount: 3, currency: "USD" } }, '{"usd":3}'],
  [{ balance: { amount: 0, freeBalance: 5, currency: "USD" } }, '{"usd":5}'],
  [{ balance: { amount: 7, freeBalance: 5, currency: "USD" } }, '{"usd":7}'],
  [{ balance: "12.5" }, "Error: Runware did not say what the key can spend."],
])("an account that answers %o", async (row, expected) => {
  mock.script("runware", "account", rows(row));
  expect(await ending(balance(ctx))).toBe(expected);
});

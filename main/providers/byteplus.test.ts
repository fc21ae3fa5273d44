/*
 * Runs the BytePlus adapter against a mock server and compares both what was sent and what came
 * back. Each test scripts the answers of an operation (picture, clip, poll, file or account),
 * calls the adapter and reads mock.requests. Results and failures alike are turned into one line
 * of text by ending, so that a table can list them side by side. The tests count on mock.requests
 * being empty when they start.
 */
import { expect, test } from "vitest";
import type { Turn } from "../../mock/exchange.ts";
import { seedance, seedream } from "../../shared/catalog/fixtures.ts";
import { seedream as draw, ping, readSeedance, submitSeedance } from "./byteplus.ts";
import type { ClipAsk, Frame, PictureAsk } from "./contracts.ts";
import { ending } from "./endings.fixture.ts";
import { standIn } from "./standIn.fixture.ts";

const { mock, ctx } = await standIn("byteplus");

const media = Buffer.from("made");
const png = { data: Buffer.from("png"), mediaType: "image/png" };
/**
 * The data address of the bytes in png: "cG5n" is "png" in base64.
 */
const PNG = "data:image/png;base64,cG5n";
const first: Frame = { ...png, role: "first_frame" };
const last: Frame = { ...png, role: "last_frame" };

const picture: PictureAsk = {
  model: seedream,
  prompt: "A red door",
  ratio: "21:9",
  resolution: "2K",
  references: [],
};
/**
 * A clip that passes every check. The tests below spread it and change single fields, so a refusal
 * can come only from what they changed.
 */
const clip: ClipAsk = {
  model: seedance,
  prompt: "It opens",
  durationSec: 4,
  resolution: "720p",
  ratio: "9:16",
  audio: true,
  frames: [],
  references: [],
  assetIds: [],
};

/**
 * The bodies in the order in which they were sent.
 */
const sent = () => mock.requests.map(({ body }) => body);

test("a picture is asked in pixels, where its size is known", async () => {
  // The 3 matches the three pictures drawn below.
  mock.script("byteplus", "picture", { media }, 3);
  expect(await ending(draw(ctx, { ...picture, references: [png] }))).toBe('{"data":"made"}');
  await draw(ctx, { ...picture, ratio: "5:4" });
  await draw(ctx, { ...picture, resolution: "4K", ratio: "2:3" });
  const asked = {
    model: "dola-seedream-5-0-pro-260628",
    prompt: "A red door",
    output_format: "png",
    response_format: "b64_json",
    watermark: false,
  };
  // The first size is listed for 2K and 21:9. No size is listed for 5:4, so the bare "2K" goes out
  // and the service picks the pixels. 4K is asked as 1K, whose 2:3 is 832x1248. The image field is
  // there only when references are.
  expect(sent()).toEqual([
    { ...asked, size: "3024x1296", image: [PNG] },
    { ...asked, size: "2K" },
    { ...asked, size: "832x1248" },
  ]);
});

test("a clip is asked with its frames, or with portraits and references", async () => {
  mock.script("byteplus", "clip", { status: 200, body: { id: "cgt-7" } }, 3);
  await submitSeedance(ctx, { ...clip, durationSec: 30, references: [png], assetIds: ["a-1"] });
  await submitSeedance(ctx, { ...clip, assetIds: ["a-1"] });
  // The last frame is given first on purpose: the order is kept as it came, and the role alone
  // tells the two apart.
  await submitSeedance(ctx, { ...clip, audio: false, frames: [last, first] });
  const image = (url: string, role: string) => ({ type: "image_url", image_url: { url }, role });
  const asked = {
    model: "dreamina-seedance-2-5-260628",
    duration: 4,
    resolution: "720p",
    ratio: "9:16",
    generate_audio: true,
    watermark: false,
    draft: false,
    output_format: "mp4",
  };
  const words = { type: "text", text: "It opens" };
  const portrait = image("asset://a-1", "reference_image");
  // Goes along as soon as there is a portrait or a reference, but not with frames.
  const references = { omni_reference_task_type: "reference" };
  // The text leads, portraits follow and references come last. With frames the ratio asked for,
  // 9:16, gives way to "adaptive".
  expect(sent()).toEqual([
    {
      ...{ ...asked, ...references, duration: 30 },
      content: [words, portrait, image(PNG, "reference_image")],
    },
    { ...asked, ...references, content: [words, portrait] },
    {
      ...{ ...asked, generate_audio: false, ratio: "adaptive" },
      content: [words, image(PNG, "last_frame"), image(PNG, "first_frame")],
    },
  ]);
});

const BOTH = "Refusal: Seedance takes either endpoint frames or reference images, not both.";
const TWICE = "Refusal: One first frame and one last frame at most.";

// Each row breaks one rule of checkScene or checkFrames. The row with two last frames has a first
// frame as well, so that the count is what refuses it and not the lack of a first frame.
test.each<[what: string, wrong: Partial<ClipAsk>, why: string]>([
  ["without words", { prompt: " \n" }, "Refusal: Seedance needs a scene description."],
  ["too short", { durationSec: 3 }, "Refusal: Seedance 2.5 takes 4 to 30 seconds."],
  ["of half seconds", { durationSec: 7.5 }, "Refusal: Seedance 2.5 takes 4 to 30 seconds."],
  ["too long", { durationSec: 31 }, "Refusal: Seedance 2.5 takes 4 to 30 seconds."],
  ["with a frame and a reference", { frames: [first], references: [png] }, BOTH],
  ["with a frame and a portrait", { frames: [first], assetIds: ["a-1"] }, BOTH],
  ["with two first frames", { frames: [first, first] }, TWICE],
  ["with two last frames", { frames: [last, first, last] }, TWICE],
  ["with only a last frame", { frames: [last] }, "Refusal: A last frame needs a first frame."],
])("a clip %s is not sent", async (_what, wrong, why) => {
  expect(await ending(submitSeedance(ctx, { ...clip, ...wrong }))).toBe(why);
  // The refusal has to come before anything is sent, since a clip that was sent may cost money.
  expect(mock.requests).toEqual([]);
});

test("a picture takes ten references and no more", async () => {
  mock.script("byteplus", "picture", { media });
  const with10 = Array.from({ length: 10 }, () => png);
  await draw(ctx, { ...picture, references: with10 });
  // The eleventh reference is refused before sending, so the one request counted below is that of
  // the ten.
  expect(await ending(draw(ctx, { ...picture, references: [...with10, png] }))).toBe(
    "Refusal: Seedream takes at most 10 reference images.",
  );
  expect(mock.requests).toHaveLength(1);
});

// All of these answers have status 200, so the work may have been done and charged: the outcome is
// Uncertain and not a Refusal. The reason is taken from the failed image where there is one, else
// from the answer itself, and a cost is named where usage gives it. The id "../images" counts as
// none, as it does not have the form of a task id.
test.each([
  [
    "picture" as const,
    { data: [{ error: {} }], usage: { cost: 0.2 } },
    "Uncertain $0.2: Seedream accepted the request but returned no image.",
  ],
  [
    "picture" as const,
    { data: [{ error: { code: "Sensitive", message: "It may contain a real person." } }] },
    "Uncertain: Seedream accepted the request but returned no image. It says: It may contain a real person.",
  ],
  [
    "picture" as const,
    { error: { message: "The model is down." } },
    "Uncertain: Seedream accepted the request but returned no image. It says: The model is down.",
  ],
  [
    "clip" as const,
    { id: "../images" },
    "Uncertain: BytePlus accepted the scene but returned no task id. Check the ModelArk console.",
  ],
])("a %s that was taken on without a result may be billed", async (operation, body, why) => {
  mock.script("byteplus", operation, { status: 200, body });
  expect(
    await ending(operation === "picture" ? draw(ctx, picture) : submitSeedance(ctx, clip)),
  ).toBe(why);
});

/* Tasks */

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
/**
 * Thirty hours is longer ago than the 23 and 25 hours used below, so in those rows the time the
 * task reports decides, not the time of submission.
 */
const remote = { id: "cgt-7", submittedAt: hoursAgo(30) };

test("a clip is followed to its file, which never sees the key", async () => {
  mock.script("byteplus", "clip", { media, costUsd: 0.7 });
  const job = await submitSeedance(ctx, clip);
  expect(job.poll).toBe(`${ctx.base}/contents/generations/tasks/${job.id}`);
  // The job is spread last, so its id replaces that of remote and the poll asks for the clip just
  // submitted.
  const state = await readSeedance(ctx, { ...remote, ...job });
  expect(state).toMatchObject({ state: "ready", costUsd: 0.7 });
  // The comparison narrows the union for the type checker; were the state another one, false would
  // be compared with the media and the test would fail.
  expect(state.state === "ready" && (await state.fetch())).toEqual(media);
  const seen = mock.requests.map(({ operation, headers }) => [operation, headers.authorization]);
  // The key goes along with the submission and the poll, but the file is fetched without an
  // authorization header.
  expect(seen).toEqual([
    ["clip", "Bearer key"],
    ["poll", "Bearer key"],
    ["file", undefined],
  ]);
});

/**
 * An address whose query carries a signature. It is put into an error message below, to see that
 * it is replaced before the text reaches anyone.
 */
const signed = "https://files.example/a.mp4?X-Tos-Signature=secret";
const usage = { cost: 0.3 };

// Sorts the answers to a poll by what can follow. TaskEnded and TaskLost are final for the task,
// with the cost where usage gives it. A plain Error, as for 429 and 500, says nothing about the
// task. The 401 stays a Refusal, because it concerns the key and not the clip.
test.each<[way: string, turn: Turn, ending: string]>([
  [
    "says nothing",
    { status: 200, body: {} },
    '{"state":"running","phase":"queued","assumed":true}',
  ],
  ["works", { status: 200, body: { status: "running" } }, '{"state":"running","phase":"running"}'],
  ["failed", { status: 200, body: { status: "failed" } }, "TaskEnded: Seedance failed"],
  [
    "was stopped, and quotes a signed address",
    { status: 200, body: { status: "cancelled", error: { message: `No ${signed}` }, usage } },
    "TaskEnded $0.3: Seedance cancelled: No [signed url]",
  ],
  [
    "has no video",
    { status: 200, body: { status: "succeeded", usage } },
    "TaskLost $0.3: Seedance succeeded without a video.",
  ],
  ["is gone", { status: 410, body: {} }, "TaskLost: BytePlus task cgt-7 no longer exists."],
  [
    "is not told of",
    { status: 400, body: { error: "no" } },
    "TaskLost: BytePlus no longer tells task cgt-7's outcome: BytePlus 400: no",
  ],
  ["refuses the key", { status: 401, body: { error: "no" } }, "Refusal 401: BytePlus 401: no"],
  [
    "waits for a limit of its account's",
    { status: 429, body: { error: { code: "SetLimitExceeded", message: "paused" } } },
    "Error: BytePlus 429: paused",
  ],
  ["is slowed down", { status: 429, body: { error: "slow" } }, "Error: BytePlus 429: slow"],
  ["fails to answer", { status: 500, body: { error: "busy" } }, "Error: BytePlus 500: busy"],
])("a task that %s", async (_way, turn, expected) => {
  mock.script("byteplus", "poll", turn);
  expect(await ending(readSeedance(ctx, remote))).toBe(expected);
});

// The file is served for 24 hours, so a 403 is a passing failure at 23 hours and final at 25. A
// 400 stays a passing one even then. In the last row the task claims to be some 45 years old, but
// it was submitted an hour ago; the later of the two times counts, so the clip is not given up.
test.each<[string, status: number, ageHours: number, ending: string, sentAt?: string]>([
  ["is away for the moment", 403, 23, "Error: The output could not be downloaded (download 403)."],
  [
    "has gone with its day",
    403,
    25,
    "KnownUncertain $0.3: BytePlus made this clip and billed it, and keeps it no longer.",
  ],
  ["can't be read yet", 400, 25, "Error: The output could not be downloaded (download 400)."],
  [
    "was asked for only after it is said to be done",
    403,
    400_000,
    "Error: The output could not be downloaded (download 403).",
    hoursAgo(1),
  ],
])("a clip that %s", async (_, status, ageHours, expected, submittedAt = remote.submittedAt) => {
  // The service gives its times in whole seconds, not milliseconds.
  const updated_at = Math.floor(Date.parse(hoursAgo(ageHours)) / 1000);
  // The address lies on the origin of the mock server, so that the download reaches the scripted
  // file.
  const video_url = `${new URL(ctx.base).origin}/byteplus/files/cgt-7.mp4`;
  const task = { status: "succeeded", content: { video_url }, usage, updated_at };
  mock.script("byteplus", "poll", { status: 200, body: task });
  mock.script("byteplus", "file", { status });
  const state = await readSeedance(ctx, { ...remote, submittedAt });
  // Reading the task succeeds in every row; only the fetch fails, as the file is not touched
  // before it is called.
  expect(state.state === "ready" && (await ending(state.fetch()))).toBe(expected);
});

// The id becomes part of the path, so a wrong one could lead the key elsewhere. Refused are the
// empty id, a prefix with nothing after it, one that climbs out of the path and one without the
// prefix.
test.each(["", "cgt-", "cgt-7/../..", "7"])("no key goes to a task called %o", async (id) => {
  expect(await ending(readSeedance(ctx, { ...remote, id }))).toBe(
    "Refusal: Invalid task id; no key sent.",
  );
  expect(mock.requests).toEqual([]);
});

// The first ping has no scripted answer and passes; it must reach the account operation alone,
// which makes nothing.
test("a key proves itself by a free read", async () => {
  await ping(ctx);
  expect(mock.requests).toMatchObject([{ operation: "account" }]);
  mock.script("byteplus", "account", { status: 401, body: { error: "who?" } });
  expect(await ending(ping(ctx))).toBe("Refusal 401: BytePlus 401: who?");
});

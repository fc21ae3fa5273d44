import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import type { Operation, Turn } from "../../../mock/exchange.ts";
import { estimateImage } from "../../../shared/catalog/estimates.ts";
import { mediaModel } from "../../../shared/catalog/fixtures.ts";
import { readWavHeader } from "../../../shared/wavHeader.ts";
import type { ClipAsk, PictureAsk } from "../contracts.ts";
import { ending } from "../endings.fixture.ts";
import { mockEndpoints } from "../hosts.ts";
import { sniff } from "../sniff.ts";
import { NOBODY, standIn } from "../standIn.fixture.ts";
import { readVideo, submitVideo } from "./clip.ts";
import { imageCatalog } from "./mediaCatalog.ts";
import { generateImage } from "./picture.ts";
import { generateMusic, speakOpenRouter } from "./sound.ts";

const { mock, ctx } = await standIn("openrouter");

const model = (kind: "image" | "video" | "voice" | "music", id: string) =>
  mediaModel(kind, id, { kind: "unknown" });

const media = Buffer.from("made");
const png = { data: Buffer.from("png"), mediaType: "image/png" };
const PNG = { type: "image_url", image_url: { url: "data:image/png;base64,cG5n" } };

const picture: PictureAsk = {
  model: model("image", "google/gemini-3-pro-image"),
  prompt: "A red door",
  ratio: "16:9",
  resolution: "1K",
  references: [],
};
const clip: ClipAsk = {
  model: model("video", "alibaba/wan-3.0"),
  prompt: "It opens",
  durationSec: 5,
  resolution: "720p",
  ratio: "9:16",
  audio: false,
  frames: [],
  references: [],
  assetIds: [],
};
const line = { model: model("voice", "elevenlabs/eleven-v4"), text: "Who is there?" };
const music = { model: model("music", "google/lyria-3-clip-preview"), prompt: "A waltz" };

const SENDS = {
  picture: () => generateImage(ctx, picture),
  clip: () => submitVideo(ctx, clip),
  speech: () => speakOpenRouter(ctx, { ...line, voiceName: "george" }),
  music: () => generateMusic(ctx, music),
} satisfies Partial<Record<Operation, () => Promise<unknown>>>;
type Send = keyof typeof SENDS;
const sends = Object.keys(SENDS) as Send[];

const CHECK =
  "The request may have been billed; check your OpenRouter account before trying again.";
const json = (words: string) => ({ picture: words, clip: words });
const sound = (words: string) => ({ speech: words, music: words });
const LOST = {
  ...json(`Uncertain: OpenRouter: the answer was lost after sending. ${CHECK}`),
  ...sound(
    "Uncertain: OpenRouter: the answer was lost after sending; check the account before trying again.",
  ),
};
const everywhere = (words: string) => ({ ...json(words), ...sound(words) });

test.each<[way: string, turn: Turn, made: number, endings: Record<Send, string>]>([
  ["is reset before anything is made", { ends: "reset-before" }, 0, LOST],
  ["is reset with the work done", { ends: "reset-after" }, 1, LOST],
  ["is redirected", { redirect: "/elsewhere" }, 0, LOST],
  [
    "is cut within its answer",
    { ends: "cut" },
    1,
    {
      ...json(`Uncertain: OpenRouter: the answer was cut off. ${CHECK}`),
      speech: "Uncertain: OpenRouter: the media answer was cut off.",
      music: "Uncertain: OpenRouter: the music stream was cut off.",
    },
  ],
  [
    "is refused",
    { status: 402, body: { error: { message: "no credits" } } },
    0,
    everywhere("Refusal 402: OpenRouter 402: no credits"),
  ],
  [
    "is refused for its key",
    { status: 401, body: { error: "who?" } },
    0,
    everywhere("Refusal 401: OpenRouter 401: who?"),
  ],
  [
    "is refused for what it asks",
    { status: 403, body: { error: { message: "flagged" } } },
    0,
    everywhere("Refusal 403: OpenRouter refused this request (403): flagged"),
  ],
  [
    "comes too soon",
    { status: 429, body: { error: "slow" } },
    0,
    everywhere("Error: OpenRouter 429: slow"),
  ],
  [
    "meets a server error",
    { status: 502, body: { error: "oops" } },
    0,
    {
      // All or nothing: a picture that fails is not billed.
      picture: "Error: OpenRouter 502: oops",
      clip: "Uncertain: OpenRouter 502: oops — the request may have been processed; check the account before retrying.",
      ...sound("Uncertain: OpenRouter 502: oops — the request may have been processed."),
    },
  ],
])("a paid send that %s says so, and is sent once", async (_way, turn, made, endings) => {
  const ends: Partial<Record<Send, string>> = {};
  for (const send of sends) {
    mock.script("openrouter", send, { media, ...turn });
    ends[send] = await ending(SENDS[send]());
  }
  expect(ends).toEqual(endings);
  expect(mock.requests.map(({ operation }) => operation)).toEqual(sends);
  expect(mock.work).toHaveLength(made * sends.length);
});

test("a paid send that never leaves is free", async () => {
  const unreached = { key: "key", base: mockEndpoints(NOBODY).openrouter };
  expect(await ending(generateImage(unreached, picture))).toBe(
    "Error: OpenRouter: could not reach the service; nothing was sent.",
  );
  for (const voiceName of [undefined, "  "]) {
    expect(await ending(speakOpenRouter(ctx, { ...line, voiceName }))).toBe(
      "Refusal: An explicit voice is required.",
    );
  }
  expect(mock.requests).toEqual([]);
});

test("takes come with what OpenRouter says they cost", async () => {
  for (const send of sends) mock.script("openrouter", send, { media, costUsd: 0.25 });
  expect(await ending(SENDS.picture())).toBe('{"data":"made","costUsd":0.25}');
  expect(await ending(SENDS.speech())).toBe('{"data":"made"}');
  expect(await ending(SENDS.music())).toBe('{"data":"made","costUsd":0.25}');
  const state = await readVideo(ctx, await SENDS.clip());
  expect(state).toMatchObject({ state: "ready", costUsd: 0.25 });
  expect(state.state === "ready" && (await state.fetch())).toEqual(media);
  const { headers } = mock.requests.at(-1) ?? {};
  expect(headers).toMatchObject({ authorization: "Bearer key", "x-title": "Mivo" });
});

/* What is asked */

test("a request carries what was asked, and leaves out what was not", async () => {
  for (const send of sends) mock.script("openrouter", send, { media }, send === "clip" ? 2 : 1);
  await ending(generateImage(ctx, { ...picture, references: [png] }));
  await ending(submitVideo(ctx, clip));
  await ending(
    submitVideo(ctx, {
      ...clip,
      audio: true,
      frames: [{ ...png, role: "last_frame" }],
      references: [png],
      drivingAudio: { data: Buffer.from("mp3"), mediaType: "audio/mpeg" },
    }),
  );
  await ending(speakOpenRouter(ctx, { ...line, voiceId: "river", voiceName: "george" }));
  await ending(generateMusic(ctx, music));
  const film = {
    model: "alibaba/wan-3.0",
    prompt: "It opens",
    duration: 5,
    resolution: "720p",
    aspect_ratio: "9:16",
  };
  expect(mock.requests.map(({ body }) => body)).toEqual([
    {
      model: "google/gemini-3-pro-image",
      prompt: "A red door",
      aspect_ratio: "16:9",
      resolution: "1K",
      input_references: [PNG],
    },
    { ...film, generate_audio: false },
    {
      ...film,
      frame_images: [{ ...PNG, frame_type: "last_frame" }],
      input_references: [PNG],
      provider: {
        options: {
          "atlas-cloud": { audio: "data:audio/mpeg;base64,bXAz", prompt_extend: false },
        },
      },
    },
    {
      model: "elevenlabs/eleven-v4",
      voice: "river",
      input: "Who is there?",
      response_format: "mp3",
    },
    {
      model: "google/lyria-3-clip-preview",
      messages: [{ role: "user", content: "A waltz" }],
      modalities: ["text", "audio"],
      audio: { format: "mp3" },
      stream: true,
    },
  ]);
});

test("a request names nothing that its model's list lacks", async () => {
  mock.script("openrouter", "clip", { media });
  const models = await imageCatalog(ctx.base);
  const sunburst = models.find(({ id }) => id === "openai/gpt-image-2.5-sunburst");
  if (!sunburst) throw new Error("Not listed");
  for (const ratio of sunburst.ratios) {
    const { costUsd = Number.NaN } = await generateImage(ctx, {
      ...picture,
      ratio,
      model: sunburst,
    });
    expect(costUsd).toBeGreaterThan(0.03);
    expect(costUsd).toBeLessThan(estimateImage(sunburst, "1K", 0) ?? 0);
  }
  await submitVideo(ctx, { ...clip, audio: true, model: model("video", "heygen/heygen-video-1") });
  const bodies = mock.requests
    .filter(({ path }) => !path.includes("models"))
    .map(({ body }) => body);
  expect(bodies[0]).toEqual({
    model: sunburst.id,
    prompt: "A red door",
    aspect_ratio: "1:1",
    quality: "high",
  });
  expect(bodies.at(-1)).not.toHaveProperty("generate_audio");
});

/* What is answered */

const usage = { cost: 0.3 };

test.each<[way: string, body: object, ending: string]>([
  [
    "without a picture",
    { data: [{}], usage },
    "Uncertain $0.3: OpenRouter accepted the request but returned no image.",
  ],
  [
    "with an error, though its status is 200",
    { error: { code: 502, message: "The key sk-or-v1-0123456789ab has no provider" } },
    "Uncertain: OpenRouter accepted the request but returned no image. It says: The key sk-or-v1-… has no provider",
  ],
  [
    "with a picture at an unsafe address",
    { data: [{ url: "http://files.example/a.png" }], usage },
    "Uncertain $0.3: OpenRouter made the image but it could not be downloaded: The provider returned an unsafe media address.",
  ],
  [
    "with a picture as a data address",
    { data: [{ b64_json: "data:image/png;base64,cG5n" }], usage },
    '{"data":"png","costUsd":0.3}',
  ],
  [
    "with a cost that is none",
    { data: [{ b64_json: "cG5n" }], usage: { cost: -1 } },
    '{"data":"png"}',
  ],
])("a picture's answer %s", async (_way, body, expected) => {
  mock.script("openrouter", "picture", { status: 200, body });
  expect(await ending(SENDS.picture())).toBe(expected);
});

test.each(["speech", "music"] as const)(
  "%s that comes to an error is no recording, though its status is 200",
  async (send) => {
    mock.script("openrouter", send, { status: 200, body: { error: { message: "Too loud" } } });
    expect(await ending(SENDS[send]())).toBe(
      "Uncertain: OpenRouter accepted the request but returned no recording. It says: Too loud",
    );
  },
);

test("a model that speaks in bare samples is asked again, and heard", async () => {
  const nadine = {
    model: model("voice", "heygen/heygen-voice-1"),
    text: "Who is there?",
    voiceName: "nadine",
  };
  const { data } = await speakOpenRouter(ctx, nadine);
  expect(mock.requests.map(({ body }) => body)).toMatchObject([
    { response_format: "mp3" },
    { response_format: "pcm" },
  ]);
  expect(mock.work).toHaveLength(1);
  expect(sniff(data)?.ext).toBe("wav");
  expect(readWavHeader(data, data.length)?.durationSec).toBeCloseTo((data.length - 44) / 48_000);
});

const samples = { status: 400, body: { error: { message: 'Only response_format="pcm".' } } };

test.each<[type: string, bytesPerSec: number | undefined, head?: string]>([
  ["audio/pcm, but in a file", undefined, "ID3"],
  ["audio/pcm;rate=16000;channels=2", 64_000],
  ["audio/pcm", 48_000],
  ["audio/pcm;rate=0;channels=99", 48_000],
  ["audio/mpeg", undefined],
])("samples of the type %s", async (type, bytesPerSec, head = "") => {
  const service = createServer((request, response) => {
    const isFirst = !request.headers.accept?.includes("pcm");
    if (isFirst) response.writeHead(samples.status).end(JSON.stringify(samples.body));
    else
      response
        .writeHead(200, { "Content-Type": type })
        .end(Buffer.concat([Buffer.from(head), Buffer.alloc(1000)]));
  });
  await new Promise<void>((resolve) => service.listen(0, "127.0.0.1", resolve));
  onTestFinished(() => void service.close());
  const { port } = service.address() as AddressInfo;
  const there = { key: "key", base: `http://127.0.0.1:${port}` };
  const { data } = await speakOpenRouter(there, { ...line, voiceName: "george" });
  expect(readWavHeader(data, data.length)?.durationSec).toBe(bytesPerSec && 1000 / bytesPerSec);
});

test("a picture is fetched with the key from the service alone", async () => {
  mock.script("openrouter", "clip", { media });
  const job = await SENDS.clip();
  const url = `${job.poll}/content?index=0`;
  mock.script("openrouter", "picture", { status: 200, body: { data: [{ url }], usage } });
  expect(await ending(SENDS.picture())).toBe('{"data":"made","costUsd":0.3}');
  expect(mock.requests.at(-1)).toMatchObject({
    operation: "file",
    headers: { authorization: "Bearer key" },
  });
});

test.each([
  ["without an id", {}, undefined],
  ["tracked at another address", { id: "7", polling_url: "https://elsewhere.example/7" }, "7"],
  ["without an address", { id: "7" }, "7"],
])("a clip's job %s", async (_way, body, id) => {
  mock.script("openrouter", "clip", { status: 202, body });
  expect(await ending(SENDS.clip())).toBe(
    id === undefined
      ? "Uncertain: OpenRouter accepted the video but returned no job id. Check your activity page."
      : JSON.stringify({ id, poll: `${ctx.base}/videos/${id}` }),
  );
});

test.each<[way: string, turn: Turn, ending: string]>([
  [
    "says nothing",
    { status: 200, body: {} },
    '{"state":"running","phase":"pending","assumed":true}',
  ],
  [
    "works",
    { status: 200, body: { status: "in_progress" } },
    '{"state":"running","phase":"in_progress"}',
  ],
  [
    "was stopped",
    { status: 200, body: { status: "canceled" } },
    'TaskEnded: OpenRouter: canceled ""',
  ],
  [
    "failed, and quotes a key",
    { status: 200, body: { status: "failed", error: { authorization: "secret" }, usage } },
    'TaskEnded $0.3: OpenRouter: failed {"authorization":"***"}',
  ],
  [
    "has no output",
    { status: 200, body: { status: "completed", usage } },
    "TaskLost $0.3: OpenRouter: the job finished without an output.",
  ],
  [
    "is not known",
    { status: 404, body: { error: "gone" } },
    "TaskLost: OpenRouter no longer tells this job's outcome: OpenRouter 404: gone",
  ],
  ["refuses the key", { status: 403, body: { error: "no" } }, "Refusal 403: OpenRouter 403: no"],
  ["is slowed down", { status: 429, body: { error: "slow" } }, "Error: OpenRouter 429: slow"],
  ["fails to answer", { status: 503, body: { error: "busy" } }, "Error: OpenRouter 503: busy"],
])("a job that %s", async (_way, turn, expected) => {
  mock.script("openrouter", "poll", turn);
  expect(await ending(readVideo(ctx, { poll: `${ctx.base}/videos/7` }))).toBe(expected);
});

test.each([{}, { poll: "nowhere" }, { poll: "https://elsewhere.example/api/v1/videos/7" }])(
  "a job at %o is not asked about",
  async (remote) => {
    expect(await ending(readVideo(ctx, remote))).toBe(
      "Elsewhere: The job is tracked at another address; nothing was asked, no key sent.",
    );
  },
);

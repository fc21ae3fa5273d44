/*
 * Runs real takes through the runner and the media adapters against a local mock server, and
 * checks what their records say at the end. A test scripts how the mock answers a service's
 * operation, generates takes from the SENDS table and waits for each to end. It then compares
 * status, cost and error, and counts the requests that the mock saw, since a paid request must not
 * go out twice unnoticed. Scripts have to be set before the takes are generated, and the mock's
 * counts start anew with each test.
 */
import { readFileSync } from "node:fs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Operation, Turn } from "../../mock/exchange.ts";
import { type Mock, startMock } from "../../mock/server.ts";
import type { ServiceId } from "../../mock/services.ts";
import { DIRECT_MODELS, ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { mediaModel } from "../../shared/catalog/fixtures.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import type { Take } from "../../shared/records.ts";
import { PAUSED } from "../../shared/takes/phase.ts";
import { mockEndpoints } from "../providers/hosts.ts";
import { mediaAdapters } from "../providers/registry.ts";
import { NOBODY } from "../providers/standIn.fixture.ts";
import { holdTimeouts } from "../providers/timeouts.fixture.ts";
import { NOW } from "../store/commands/commands.fixture.ts";
import { desk, MP4, PNG, request, type TestDesk } from "./runner.fixture.ts";

/** Each way in which a paid request can end, at every service, and what the record of the take says then. */

let mock: Mock;
/**
 * Kept from the setup, for the tests in which a request gets no end but its timeout.
 */
let passTimeouts: ReturnType<typeof holdTimeouts>;

beforeEach(async () => {
  mock = await startMock();
  passTimeouts = holdTimeouts();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await mock.close();
});

/**
 * The first four are reached through OpenRouter and get their prices here; DIRECT_MODELS adds
 * those of the services that are called directly.
 */
const models: readonly MediaModel[] = [
  mediaModel("image", "google/gemini-3-pro-image", { kind: "image", perImage: 0.1 }),
  mediaModel("video", "alibaba/wan-3.0", { kind: "per-second", byResolution: { "720p": 0.1 } }),
  mediaModel("voice", "elevenlabs/eleven-v4", { kind: "voice", perThousandChars: 0.1 }),
  mediaModel("music", "google/lyria-3-clip-preview", { kind: "music", perClip: 0.1 }),
  ...DIRECT_MODELS,
];
const ofKind = (kind: MediaModel["kind"]) => models.filter((model) => model.kind === kind);
const catalog: Catalog = {
  image: ofKind("image"),
  video: ofKind("video"),
  voice: ofKind("voice"),
  music: ofKind("music"),
  text: [],
  fetchedAt: NOW,
};

/**
 * The order matters: the table of mendable errors further down picks its sends by index, such as
 * SENDS[4] for the BytePlus picture. Each pair of service and operation stands here once, because
 * outcomes() uses the pair as its key and a second one would overwrite the first.
 */
const SENDS = [
  ["openrouter", "picture", "google/gemini-3-pro-image"],
  ["openrouter", "clip", "alibaba/wan-3.0"],
  ["openrouter", "speech", "elevenlabs/eleven-v4"],
  ["openrouter", "music", "google/lyria-3-clip-preview"],
  ["byteplus", "picture", "dola-seedream-5-0-pro-260628"],
  ["byteplus", "clip", "dreamina-seedance-2-5-260628"],
  ["elevenlabs", "speech", "eleven_v3"],
  ["elevenlabs", "revoice", ELEVEN_STS_MODEL.id],
  ["runware", "picture", "bytedance:seedream@5.0-pro"],
  ["runware", "clip", "bytedance:seedance@2.5"],
] as const satisfies [ServiceId, Operation, string][];
/**
 * A union of the exact rows, so a send written out by hand in a test has to match one of them to
 * type-check.
 */
type Send = (typeof SENDS)[number];
const CLIPS = SENDS.filter(([, operation]) => operation === "clip");

const VOICE_ID = "dvbL7qkNGZY1IqPGZAjM";
const MP3 = Buffer.from("ID3 a recording");
const mediaOf = (operation: Operation): Buffer =>
  operation === "picture" ? PNG : operation === "clip" ? MP4 : MP3;

/**
 * The vault gives this key for whatever it is asked. It holds small letters, so its upper-case
 * form is a different text, which one of the tests below relies on.
 */
const KEY = "0f2c-8a41-77de";

const deskAt = (origin: string): TestDesk =>
  desk(
    {},
    {
      vault: { get: () => KEY },
      catalog: () => catalog,
      adapters: mediaAdapters(),
      endpoints: mockEndpoints(origin),
      // Stands in for reading the sound of the clip that a revoice names, so no real film has to
      // lie in the folder.
      audioOf: async () => ({ data: MP3, mediaType: "audio/mpeg" }),
    },
  );

/**
 * One set of parameters serves all kinds: a picture gets a voice and a duration too. A revoice
 * needs more, as the sender tells it from plain speech by the role in `links` and takes its clip
 * from the first reference.
 */
function generate({ runner }: TestDesk, [provider, operation, id]: Send): Take {
  return runner.generate(
    request({
      kind: models.find((model) => model.id === id)?.kind ?? "image",
      modelKey: `${provider}:${id}`,
      params: { voiceId: provider === "openrouter" ? "george" : VOICE_ID, durationSec: 5 },
      ...(operation === "revoice" && {
        links: { role: operation },
        references: [{ path: "media/lab/clip.mp4", role: "reference" }],
      }),
    }),
  );
}

/**
 * Puts status and cost into one short text. A cost from the provider shows as its number, as in
 * "succeeded, $0.25"; any other is only held against the estimate, so no expectation has to know a
 * model's price. Free means that no cost is on record: a cost of 0 from the provider would read
 * "$0".
 */
function told(take: Take | null): string {
  if (!take) return "no record";
  const { status, costUsd, costSource, estimateUsd } = take;
  if (costUsd === undefined) return `${status}, free`;
  if (costSource === "provider") return `${status}, $${costUsd}`;
  return `${status}, ${costUsd === estimateUsd ? "its price" : "another price"}`;
}

/** What becomes of each send, and how many of them reached their service. */
async function outcomes(it: TestDesk, sends: readonly Send[]): Promise<Record<string, string>> {
  // All takes are generated before the first is awaited, so they are under way together.
  const taken = sends.map((send) => [send, generate(it, send)] as const);
  const ends: Record<string, string> = {};
  for (const [[provider, operation], take] of taken) {
    ends[`${provider} ${operation}`] = told(await it.end(take));
  }
  return ends;
}

/** What a service or a kind of request makes differently. */
type Unlike = Partial<Record<ServiceId | Operation | `${ServiceId} ${Operation}`, string>>;

/**
 * The closest exception wins: the pair, then the service, then the operation, then the common
 * ending. With `{ runware: "succeeded, $0.25" }` both Runware sends differ, while "openrouter
 * picture" as a key changes that single send.
 */
const expected = (sends: readonly Send[], ending: string, unlike: Unlike = {}) =>
  Object.fromEntries(
    sends.map(([provider, operation]) => [
      `${provider} ${operation}`,
      unlike[`${provider} ${operation}`] ?? unlike[provider] ?? unlike[operation] ?? ending,
    ]),
  );

/**
 * Looks at jobs, downloads of files and lists of voices are left out. Requests that were refused
 * or dropped do count, which is how a second attempt would show.
 */
const paidRequests = () =>
  mock.requests.filter(({ operation }) => !["poll", "file", "voices"].includes(operation));

/** No cost is told with a recording. */
const voices = (ending: string): Unlike => ({ speech: ending, revoice: ending });
/** OpenRouter charges nothing for a picture that it says it could not make. */
const NOT_DRAWN: Unlike = { "openrouter picture": "failed, free" };
/** Runware is asked what became of the task. */
const FOUND = { runware: "succeeded, $0.25" };

// `made` tells whether the mock did the work, which the record cannot always know: "is dropped"
// and "is done and dropped" differ in it, yet most services leave both uncertain. A clear refusal
// is free, while an unclear end keeps the price on record, because the work may have been charged.
test.each<[way: string, turn: Turn, made: boolean, ending: string, unlike?: Unlike]>([
  ["goes well", {}, true, "succeeded, $0.25", voices("succeeded, its price")],
  ["is refused", { status: 400 }, false, "failed, free"],
  ["is refused for its key", { status: 401 }, false, "failed, free"],
  ["comes too soon", { status: 429 }, false, "failed, free"],
  ["comes to the wrong server", { status: 421 }, false, "failed, free"],
  ["meets a server error", { status: 500 }, false, "uncertain, its price", NOT_DRAWN],
  ["meets a gateway's error", { status: 502, body: "" }, false, "uncertain, its price"],
  ["is sent elsewhere", { redirect: "/elsewhere" }, false, "uncertain, its price"],
  ["is dropped", { ends: "reset-before" }, false, "uncertain, its price"],
  ["is never answered", { ends: "silent" }, false, "uncertain, its price"],
  ["is done and dropped", { ends: "reset-after" }, true, "uncertain, its price", FOUND],
  ["is cut within its answer", { ends: "cut" }, true, "uncertain, its price", FOUND],
  ["falls silent within its answer", { ends: "stall" }, true, "uncertain, its price", FOUND],
  [
    "brings no media",
    { media: Buffer.from("<html>") },
    true,
    "uncertain, $0.25",
    voices("uncertain, its price"),
  ],
])(
  "a paid request that %s is told truly, and sent once",
  async (_way, turn, made, ending, unlike) => {
    // The turn is spread last, so a row can replace the fitting media or the cost, as "brings no
    // media" does with its web page.
    for (const [provider, operation] of SENDS) {
      mock.script(provider, operation, { media: mediaOf(operation), costUsd: 0.25, ...turn });
    }
    // Not awaited yet: a silent or stalled answer would keep this promise open, so the timeouts
    // have to be passed between its start and its end.
    const ends = outcomes(deskAt(mock.origin), SENDS);
    if (turn.ends === "silent" || turn.ends === "stall") {
      await passTimeouts(() => paidRequests().length, SENDS.length);
    }
    expect(await ends).toEqual(expected(SENDS, ending, unlike));
    // Ten sends and ten paid requests: nothing was sent again, even where the answer was lost.
    // Work is counted apart, as ten or none.
    expect(paidRequests()).toHaveLength(SENDS.length);
    expect(mock.work).toHaveLength(made ? SENDS.length : 0);
  },
);

const PICTURE: Operation[] = ["picture"];
const CLIP: Operation[] = ["clip"];
const SOUND: Operation[] = ["speech", "revoice", "music"];
/**
 * The handler box of an MP4 track: four bytes of version and flags and four more come before the
 * four letters that name the track's kind, "vide" or "soun".
 */
const track = (handler: string) => `hdlr\0\0\0\0\0\0\0\0${handler}`;

// Half files test the end as well as the beginning. The whole WebP declares 8 bytes, just the
// length of "WEBPVP8 ", while the half one declares 128 and has far fewer. The half JPEG has an
// end marker, but ahead of its scan, where it belongs to the small copy. The film without its
// index holds the letters "vide" inside other text, which must not pass for a track. A film with
// sound also serves where a recording is wanted.
test.each<[came: string, head: string, fits: Operation[]]>([
  ["a PNG", "\x89PNG\r\n\x1a\n… IEND\xaeB`\x82", PICTURE],
  ["half a PNG", "\x89PNG\r\n\x1a\n… IDAT…", []],
  ["a JPEG", "\xff\xd8\xff\xe0… \xff\xda… \xff\xd9", PICTURE],
  ["half a JPEG behind its small copy", "\xff\xd8\xff\xe1 \xff\xd9 \xff\xda…", []],
  ["a JPEG that ends in its header", "\xff\xd8\xff\xe0 JFIF", []],
  ["a WebP", "RIFF\x08\0\0\0WEBPVP8 ", PICTURE],
  ["half a WebP", "RIFF\x80\0\0\0WEBPVP8 …", []],
  ["an AVIF", "\0\0\0\x1cftypavif…", PICTURE],
  ["a film", `\0\0\0\x18ftypisom… ${track("vide")}… ${track("soun")}`, [...CLIP, ...SOUND]],
  ["a QuickTime film without sound", `\0\0\0\x14ftypqt  … ${track("vide")}`, CLIP],
  ["a film without its index", "\0\0\0\x18ftypisom… mdat… https://www.videolan.org", []],
  ["an M4A", `\0\0\0\x18ftypM4A … ${track("soun")}`, SOUND],
  ["an MP3", "ID3\x04…", SOUND],
  ["a WAV", "RIFF\x80\0\0\0WAVEfmt ", SOUND],
  ["a web page", "<!doctype html>", []],
  ["a JSON text", `{"url":"https://files.test/1.png"}`, []],
  ["unknown bytes", "\x80\x81\x82", []],
])("%s lands only as what it can be used for, and is kept all the same", async (_, head, fits) => {
  // In latin1 each character becomes one byte, so "\x89" stays the single byte 0x89; as UTF-8 it
  // would become two and spoil the signature. The "…" is cut to one filler byte.
  const media = Buffer.from(head, "latin1");
  const it = deskAt(mock.origin);
  for (const send of SENDS) {
    const [provider, operation] = send;
    mock.script(provider, operation, { media });
    const take = await it.end(generate(it, send));
    const fitsHere = fits.includes(operation);
    expect([operation, take?.status]).toEqual([operation, fitsHere ? "succeeded" : "uncertain"]);
    // Where the bytes did not land there is no output path, so the place of the file is read from
    // the sentence in the error. Either way the file must equal what was sent, byte for byte.
    const [, kept = ""] = / It is kept as (\S+)\. /.exec(take?.error ?? "") ?? [];
    expect(readFileSync(it.store.p(take?.output?.path ?? kept))).toEqual(media);
    expect(take?.errorCode).toBe(fitsHere ? undefined : "not_media");
    expect(take?.costUsd).toBeGreaterThan(0);
  }
  expect(paidRequests()).toHaveLength(SENDS.length);
});

const bytePlus = (code: string, message = "The request failed.") => ({ error: { code, message } });
const openRouter = (limit_source: string) => ({
  error: { code: 402, message: "Limit exceeded.", metadata: { limit_source } },
});
/**
 * Writes the code into both fields; the rows with a `detail` of their own cover answers that have
 * only `status`.
 */
const elevenLabs = (code: string) => ({ detail: { code, status: code, message: "No." } });

// The status alone does not decide: 403 stands for no credit, a model that is off, a set limit or
// nothing that can be mended, depending on the body. Runware even reports its lack of credit with
// a 200. An undefined code means that the take just failed, without advice for the creator.
test.each<[Send, status: number, body: object, code: string | undefined]>([
  [SENDS[4], 403, bytePlus("AccountOverdueError"), "noCredit"],
  [SENDS[5], 403, bytePlus("OperationDenied.ServiceOverdue"), "noCredit"],
  [SENDS[5], 403, bytePlus("OperationDenied.ServiceNotOpen"), "modelOff"],
  [SENDS[4], 404, bytePlus("ModelNotOpen"), "modelOff"],
  [SENDS[4], 429, bytePlus("SetLimitExceeded"), "limitSet"],
  [SENDS[4], 429, bytePlus("ServerOverloaded"), undefined],
  [SENDS[5], 403, bytePlus("AccessDenied"), undefined],
  [SENDS[6], 401, { detail: { status: "quota_exceeded", message: "3 left." } }, "noCredit"],
  [SENDS[6], 402, elevenLabs("paid_plan_required"), "paidPlan"],
  [SENDS[6], 404, elevenLabs("voice_not_found"), "noVoice"],
  [SENDS[7], 401, { detail: { status: "missing_permissions", message: "No." } }, "noPermission"],
  [SENDS[0], 402, openRouter("openrouter_credits"), "noCredit"],
  [SENDS[1], 403, openRouter("openrouter_key_limit"), "limitSet"],
  [SENDS[2], 403, openRouter("openrouter_workspace_budget"), "limitSet"],
  [SENDS[3], 403, openRouter("openrouter_guardrail_budget"), "limitSet"],
  [SENDS[8], 200, { errors: [{ code: "insufficientCredits", message: "No." }] }, "noCredit"],
])("what a creator can mend is recorded: %j, %i %j", async (send, status, body, code) => {
  mock.script(send[0], send[1], { status, body });
  const it = deskAt(mock.origin);
  const take = await it.end(generate(it, send));
  expect([told(take), take?.errorCode]).toEqual(["failed, free", code]);
  expect(take?.error).not.toMatch(/^BytePlus 403/);
  expect(paidRequests()).toHaveLength(1);
});

test.each(["AccountOverdueError", "OperationDenied.ServiceOverdue"])(
  "a clip whose account is overdue by then (%s) comes once that is paid",
  async (code) => {
    // Two refused looks, one for each round of the loop below; the look after the second resume
    // gets the mock's usual answer.
    mock.script("byteplus", "poll", { status: 403, body: bytePlus(code) }, 2);
    const it = deskAt(mock.origin);
    const take = generate(it, SENDS[5]);
    for (const _ of [1, 2]) {
      expect((await it.end(take))?.phase).toBe(PAUSED.noCredit);
      // The pause ends the following of the job, so without this the take would stay paused.
      // Resuming looks at the same job again, and the single paid request at the end proves that
      // no new clip was ordered.
      it.runner.resume(it.store, it.runner.behind(it.store));
    }
    expect(told(await it.end(take))).toBe("succeeded, its price");
    expect(paidRequests()).toHaveLength(1);
  },
);

test("of a batch of lines ElevenLabs is sent two at once, for small plans take no more", async () => {
  const it = deskAt(mock.origin);
  const takes = Array.from({ length: 6 }, () =>
    generate(it, ["elevenlabs", "speech", "eleven_v3"]),
  );
  // Checked before anything is awaited, so no line can have ended and made room for the next. The
  // other four must still succeed later.
  expect(takes.filter(({ phase }) => phase === "sending")).toHaveLength(2);
  for (const take of takes) expect((await it.end(take))?.status).toBe("succeeded");
});

test("a key that its service repeats comes into no record", async () => {
  const quoting: Turn = { status: 400, body: { error: { message: `${KEY} may not do this` } } };
  const it = deskAt(mock.origin);
  const errors = async (
    operationOf: (send: Send) => Operation,
    sends: readonly Send[],
    times = 1,
  ) => {
    // `operationOf` chooses where the quoting answer comes: at the send itself, or at the looks
    // that follow a clip which was taken on without trouble.
    for (const send of sends) mock.script(send[0], operationOf(send), quoting, times);
    const ends = sends.map((send) => it.end(generate(it, send)));
    return (await Promise.all(ends)).map((take) => take?.error);
  };
  const told = [
    ...(await errors(([, operation]) => operation, SENDS)),
    // A clip counts as lost after twelve looks, and Runware is asked in two ways at each.
    ...(await errors(() => "poll", CLIPS, 2 * 12)),
  ];
  // The "…" stands where the key was, so the match proves both that it was cut out and that the
  // service's words around it were kept.
  for (const error of told) expect(error).toMatch(/… may not do this/);
});

test("words that came in place of a take are kept without the key in them", async () => {
  const it = deskAt(mock.origin);
  for (const send of SENDS) {
    const [provider, operation] = send;
    mock.script(provider, operation, {
      media: Buffer.from(`<p>é ${KEY} ${KEY.toUpperCase()}</p>`),
    });
    const { cameInstead = "" } = (await it.end(generate(it, send))) ?? {};
    // Both spellings of the key are replaced, and the "é" shows that the text around them is still
    // sound UTF-8.
    expect(readFileSync(it.store.p(cameInstead), "utf8")).toBe("<p>é *** ***</p>");
  }
});

test("credit that running requests hold is waited for, by each kind of take", async () => {
  const headers = { "Retry-After": "5" };
  const body = openRouter("openrouter_in_flight_budget");
  const sends = SENDS.filter(([provider]) => provider === "openrouter");
  for (const [provider, operation] of sends) {
    // The scripts are used up in order: two refusals, then the answer that brings the media. Each
    // send thus makes three paid requests, twelve for the four OpenRouter sends. Other 402 answers
    // end a take at once; this limit source is the one that is waited for.
    mock.script(provider, operation, { status: 402, headers, body }, 2);
    mock.script(provider, operation, { media: mediaOf(operation), costUsd: 0.25 });
  }
  expect(await outcomes(deskAt(mock.origin), sends)).toEqual(
    expected(sends, "succeeded, $0.25", voices("succeeded, its price")),
  );
  expect(paidRequests()).toHaveLength(3 * sends.length);
});

test("a picture whose answer was lost is found where its service says that nothing waits", async () => {
  mock.script("runware", "picture", { media: PNG, costUsd: 0.25, ends: "reset-after" });
  // The first question finds nothing waiting, which alone does not mean that the picture is lost.
  // The second, for the task's details, finds it along with its cost. The list at the end must
  // match in length too, so exactly these two looks are made, in this order.
  mock.script("runware", "poll", { status: 200, body: { data: [] } });
  const it = deskAt(mock.origin);
  const take = generate(it, ["runware", "picture", "bytedance:seedream@5.0-pro"]);
  expect(told(await it.end(take))).toBe("succeeded, $0.25");
  expect(mock.requests.filter(({ operation }) => operation === "poll")).toMatchObject([
    { body: [{ taskType: "getResponse" }] },
    { body: [{ taskType: "getTaskDetails" }] },
  ]);
});

// Here it is certain that nothing arrived, unlike with a connection that drops after it was made,
// so the take fails free of charge instead of staying uncertain.
test("a request that reaches no service is free, and says so", async () => {
  const it = deskAt(NOBODY);
  for (const take of SENDS.map((send) => generate(it, send))) {
    const end = await it.end(take);
    expect(told(end)).toBe("failed, free");
    expect(end?.error).toMatch(/^[\w ]+: could not reach the service; nothing was sent\.$/);
  }
});

// A job that fails costs only what its service reports. One that vanishes may have been charged,
// so its price stays on record, and it is not ordered anew.
test.each<[way: string, turn: Turn, ending: string]>([
  ["fails", { job: "fails" }, "failed, free"],
  ["fails and costs something", { job: "fails", costUsd: 0.25 }, "failed, $0.25"],
  ["vanishes", { job: "vanishes" }, "uncertain, its price"],
])("a clip that was taken on and %s", async (_way, turn, ending) => {
  for (const [provider, operation] of CLIPS)
    mock.script(provider, operation, { media: MP4, ...turn });
  expect(await outcomes(deskAt(mock.origin), CLIPS)).toEqual(expected(CLIPS, ending));
  expect(paidRequests()).toHaveLength(CLIPS.length);
});

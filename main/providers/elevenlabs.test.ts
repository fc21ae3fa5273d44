/*
 * Checks the ElevenLabs calls against a mock service that plays scripted answers and lists the
 * requests it got. Most tests compare the one line that ending makes of an answer or a failure,
 * which pins the failure's class, status and words together. The rest of the ground is how a name
 * becomes voice ids, when an account's voices are read again, and which 401 answers are worded as
 * refusals of the request. The counts hold only if the list of requests starts empty for each
 * test.
 */
import { expect, test } from "vitest";
import { declaredModel } from "../../shared/catalog/fixtures.ts";
import {
  createElevenLabs,
  speak,
  speechToSpeech,
  subscription,
  voiceResolver,
} from "./elevenlabs.ts";
import { ending } from "./endings.fixture.ts";
import { standIn } from "./standIn.fixture.ts";

const { mock, ctx } = await standIn("elevenlabs");

const media = Buffer.from("made");
const audio = { data: Buffer.from("mp3"), mediaType: "audio/mpeg" };
const line = { model: declaredModel("elevenlabs:eleven_v3"), text: "Who is there?" };

test("a line and a recording are asked in a voice", async () => {
  mock.script("elevenlabs", "speech", { media });
  mock.script("elevenlabs", "revoice", { media });
  const river = "dvbL7qkNGZY1IqPGZAjM";
  expect(await ending(speak(ctx, { ...line, voiceId: river }))).toBe('{"data":"made"}');
  expect(await ending(speechToSpeech(ctx, { voiceId: river, audio }))).toBe('{"data":"made"}');
  // The paths are compared without the output_format query that addressOf adds. The noise setting
  // is the text "true" because form fields travel as strings, while the spoken line goes as JSON.
  expect(mock.requests).toMatchObject([
    {
      path: `/v1/text-to-speech/${river}`,
      headers: { "xi-api-key": "key", accept: "audio/mpeg" },
      body: { text: "Who is there?", model_id: "eleven_v3" },
    },
    {
      path: `/v1/speech-to-speech/${river}`,
      headers: { "xi-api-key": "key", accept: "audio/mpeg" },
      body: { model_id: "eleven_multilingual_sts_v2", remove_background_noise: "true" },
    },
  ]);
});

// An id has 8 to 40 letters or digits: "short" has 5, the last case has 41, and hyphens, dots and
// slashes would otherwise end up in the request's path.
test.each([undefined, "", "short", "with-a-hyphen", "../../voices", "a".repeat(41)])(
  "nothing is spoken in a voice called %o",
  async (voiceId) => {
    expect(await ending(speak(ctx, { ...line, voiceId }))).toBe("Refusal: Invalid voice id.");
    expect(await ending(speechToSpeech(ctx, { voiceId: voiceId ?? "", audio }))).toBe(
      "Refusal: Invalid voice id.",
    );
    // The id is checked while the address is built, so a bad one fails before any request.
    expect(mock.requests).toEqual([]);
  },
);

test("an error is no recording, though its status is 200", async () => {
  const error = { status: 200, body: { detail: { message: "Too loud" } } };
  mock.script("elevenlabs", "speech", error);
  mock.script("elevenlabs", "revoice", error);
  const voiceId = "SAz9YHcvj6GT2YYXdXww";
  for (const asked of [speak(ctx, { ...line, voiceId }), speechToSpeech(ctx, { voiceId, audio })]) {
    expect(await ending(asked)).toBe(
      "Uncertain: ElevenLabs accepted the request but returned no recording. It says: Too loud",
    );
  }
});

/* Voices by name */

const voices = [
  { name: "Roger - laid-back", voice_id: "suffixed" },
  { name: "River", voice_id: "exact" },
  { name: "river - calm", voice_id: "later" },
  { name: "Nora", voice_id: "Emil" },
  { voice_id: "nameless" },
];

// A full name is tried first, then the part before " - ", both without regard to case, then the id
// exactly as asked: "Emil" is found and "emil" is not. A known successor's id follows the listed
// one, or stands alone, as for Sarah. Twenty letters and digits with at least one digit pass as an
// unlisted id; NarratorOfTheHarbour has twenty letters but no digit, so it counts as a name.
test.each([
  ["RIVER", '["exact","dvbL7qkNGZY1IqPGZAjM"]'],
  ["roger", '["suffixed","gOupLcAkjEnguROwi4oS"]'],
  ["Emil", '["Emil"]'],
  ["nameless", '["nameless"]'],
  ["Sarah", '["OZ0L6eISlOejga3XjDFt"]'],
  ["x7AddedSinceTheRead0", '["x7AddedSinceTheRead0"]'],
  [
    "NarratorOfTheHarbour",
    "Refusal: ElevenLabs: the account has no voice named NarratorOfTheHarbour.",
  ],
  ["emil", "Refusal: ElevenLabs: the account has no voice named emil."],
  ["Adam", "Refusal: ElevenLabs: the account has no voice named Adam."],
  ["constructor", "Refusal: ElevenLabs: the account has no voice named constructor."],
])("the voice called %s", async (name, expected) => {
  mock.script("elevenlabs", "voices", { status: 200, body: { voices } });
  // A new resolver for each case keeps one case's voices from answering the next.
  expect(await ending(voiceResolver()(ctx, name))).toBe(expected);
});

test("an account's voices are read once, and again after a failure", async () => {
  const { revoice } = createElevenLabs();
  const asked = () => ending(Promise.resolve(revoice?.(ctx, { voice: "nora", audio })));
  mock.script("elevenlabs", "voices", { status: 401, body: { detail: { status: "no" } } });
  mock.script("elevenlabs", "revoice", { media }, 3);
  const refused = 'Refusal 401: ElevenLabs 401: {"status":"no"}';
  expect(await Promise.all([asked(), asked()])).toEqual([refused, refused]);
  // Both calls waited on the same pending read, so one request failed them both.
  expect(mock.requests).toHaveLength(1);
  const made = '{"data":"made"}';
  expect([await Promise.all([asked(), asked()]), await asked()]).toEqual([[made, made], made]);
  const operations = mock.requests.map(({ operation }) => operation);
  // The failed read was forgotten, so the next pair shares a second one, and the fifth call still
  // uses its result.
  expect(operations).toEqual(["voices", "voices", "revoice", "revoice", "revoice"]);
});

test("a voice that has ended is followed by its successor, though the account still lists it", async () => {
  const { revoice } = createElevenLabs();
  const old = { name: "George", voice_id: "JBFqnCBsd6RMkjVDRZzb" };
  mock.script("elevenlabs", "voices", { status: 200, body: { voices: [old] } });
  const asked = () => ending(Promise.resolve(revoice?.(ctx, { voice: "George", audio })));
  const tried = () => mock.requests.map(({ path }) => path.split("/").at(-1));

  // This first attempt has to end as a noVoice refusal: inVoice goes on to the next id for no
  // other failure.
  mock.script("elevenlabs", "revoice", {}, 1);
  mock.script("elevenlabs", "revoice", { media });
  expect(await asked()).toBe('{"data":"made"}');
  expect(tried()).toEqual(["voices", old.voice_id, "6WwXjDDEMyNmFG95zycZ"]);

  // Any other failure may have been billed, or would be repeated.
  mock.script("elevenlabs", "revoice", { status: 500 });
  expect(await asked()).toMatch(/^Uncertain/);
  // Three requests came from the first call, so this one added a single attempt: the voices were
  // remembered and the successor was not tried.
  expect(tried()).toHaveLength(4);
});

/* A key that was made for some things alone */

const lacking = (permission: string) => ({
  status: 401,
  body: {
    detail: {
      status: "missing_permissions",
      message: `The key lacks the permission ${permission}.`,
    },
  },
});
/**
 * This is the wording of sparingKey, which turns "ElevenLabs 401: ..." into "ElevenLabs refused
 * this request (401): ...".
 */
const refused = (permission: string) =>
  `Refusal 401: ElevenLabs refused this request (401): ${JSON.stringify(lacking(permission).body.detail)}`;

// Without the list, a name is found only through a known successor or as an unlisted id. Nora is
// neither, so the failure of the read itself comes through.
test.each([
  ["roger", '["gOupLcAkjEnguROwi4oS"]'],
  ["x7AddedSinceTheRead0", '["x7AddedSinceTheRead0"]'],
  ["Nora", refused("voices_read")],
])("a key that may not list the voices finds %s as far as it can", async (name, expected) => {
  mock.script("elevenlabs", "voices", lacking("voices_read"));
  expect(await ending(voiceResolver()(ctx, name))).toBe(expected);
});

test("a take that a key may not make does not read as a refused key", async () => {
  mock.script("elevenlabs", "speech", lacking("text_to_speech"));
  mock.script("elevenlabs", "revoice", lacking("speech_to_speech"));
  const voiceId = "SAz9YHcvj6GT2YYXdXww";
  expect(await ending(speak(ctx, { ...line, voiceId }))).toBe(refused("text_to_speech"));
  expect(await ending(speechToSpeech(ctx, { voiceId, audio }))).toBe(refused("speech_to_speech"));
});

// The status is again 401, but no permission is lacking: the case is told by "quota_exceeded" in
// the refusal's message, so the service's detail has to stay in that message.
test("an account whose characters are used up does not read as a refused key", async () => {
  const detail = { status: "quota_exceeded", message: "You have 5 credits remaining." };
  mock.script("elevenlabs", "speech", { status: 401, body: { detail } });
  expect(await ending(speak(ctx, { ...line, voiceId: "SAz9YHcvj6GT2YYXdXww" }))).toBe(
    `Refusal 401: ElevenLabs refused this request (401): ${JSON.stringify(detail)}`,
  );
});

test("a plan says how many characters it has and has used", async () => {
  // Nothing is scripted here, so the numbers are the mock's own; used comes from character_count
  // and limit from character_limit.
  expect(await subscription(ctx)).toEqual({ tier: "creator", used: 1200, limit: 100_000 });
});

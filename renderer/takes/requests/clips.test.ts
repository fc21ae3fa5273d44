/*
 * Checks what a shot turns into when it is sent to a video model: the clip's length, its reference
 * files, its parameters and the wording of its prompt, and whether the shot must first wait for a
 * read of its line. Most of it goes through two helpers: film builds a request from one shot, and
 * waits asks needsRead about one. Both spread a test's members over a small base shot. The model
 * matters throughout, since the default one speaks a line itself while Wan is driven by a
 * recording.
 */
import { expect, test } from "vitest";
import type { Shot, Show, SpokenLine } from "../../../shared/records.ts";
import { readFingerprint } from "../../../shared/shots/freshness.ts";
import { context, ines, landed, production, shot } from "../takes.fixture.ts";
import { clipLength, clipRequest, needsRead } from "./clips.ts";
import { isSeedance25 } from "./clipWording.ts";

const takes = [landed("gen_picture"), landed("gen_end"), landed("gen_read", { kind: "voice" })];
const said = { characterId: "char_ines", text: "Twelve.", delivery: "low" };
/**
 * Two people are in the shot, so the prompts can name somebody who is spoken to or seen past a
 * shoulder.
 */
const drawn: Partial<Shot> = { picture: "gen_picture", characters: ["char_ines", "char_tomas"] };

/**
 * The members come after the drawn ones, so a test can also take the picture away. readSec stands
 * for the length of the recorded line.
 */
const film = (members: Partial<Shot>, show: Partial<Show> = {}, readSec?: number) =>
  clipRequest(
    context(show, takes),
    production([shot("shot_1", { ...drawn, ...members })]),
    "shot_1",
    readSec,
  );
const filmedWith = (video: string) => ({ models: { video: `openrouter:${video}` } });
/**
 * The key contains "wan-3.0", which is what makes clipPrompt choose the Wan form.
 */
const WAN = filmedWith("alibaba/wan-3.0");

// The shortest length that covers the need wins, and the longest where none does, in whatever
// order they are offered: 12 of 10 and 5 makes 10. With no usable offer the need is rounded up to
// whole seconds, so 6.2 makes 7, and NaN and -1 count as no offer.
test.each([
  [[5, 10], 6.2, 10],
  [[10, 5], 12, 10],
  [[4, 6], 6.4, 6],
  [[], 6.2, 7],
  [[Number.NaN, -1], 0.3, 1],
])("of %j seconds on offer, %s needed make %s", (offered, needed, length) => {
  expect(clipLength(offered, needed)).toBe(length);
});

test("a clip runs past its shot, or as long as its line", () => {
  const secondsOf = (...film_: Parameters<typeof film>) => film(...film_).params.durationSec;
  expect(secondsOf({})).toBe(5);
  // One short word asks for less than the 5 seconds of the plain shot, while a recording of 9.2
  // seconds needs 10. Off screen no mouth has to keep up, so the length is that of the plain shot
  // again.
  expect(secondsOf({ lips: true, line: said })).toBe(4);
  expect(secondsOf({ lips: true, line: said }, {}, 9.2)).toBe(10);
  expect(secondsOf({ lips: true, line: { ...said, offScreen: true } })).toBe(5);
});

test("a recorded line drives the mouth where the model can follow it", () => {
  const members = { lips: true, line: said, read: "gen_read", camera: "A slow push in." };
  const driven = film(members, WAN);
  expect(driven.references).toEqual([
    { path: "media/lab/gen_picture", role: "first_frame" },
    { path: "media/lab/gen_read", role: "audio" },
  ]);
  // The voice comes from the recording, so the model isn't asked for sound of its own.
  expect(driven.params.audio).toBe(false);
  expect(driven.links?.role).toBe("lips");
  expect(driven.prompt).toContain("Ines speaks the line of the recording to Tomas, low:");
  // The camera move is left out, and so are the words, which the recording holds. "No dialogue."
  // would contradict a moving mouth; wanSpeech adds it only where there is neither a line to speak
  // nor a recording.
  expect(driven.prompt).not.toMatch(/push in|No dialogue|Twelve/u);

  const spoken = film(members);
  // The shot has the same read, but this model speaks the line itself: only the picture is sent,
  // and the words stand in the prompt.
  expect(spoken.references).toHaveLength(1);
  expect(spoken.params.audio).toBe(true);
  expect(spoken.prompt).toContain(
    `Ines says in English, in a middle-aged man's warm British storyteller voice, low: "Twelve." The mouth`,
  );
});

// A view from behind would hide the mouth that has to move, so the shot's own camera gives way to
// one that faces the speaker.
test("a mouth that speaks is filmed from the side that its picture shows", () => {
  const members = { lips: true, line: said, camera: "From behind Ines, over her shoulder" };
  expect(film(members).prompt).toContain(
    "medium close-up of Ines, three-quarter toward the camera.",
  );
  expect(film(members).prompt).not.toMatch(/behind|shoulder/u);
});

test("a clip says who is meant by an earlier name in its line, which is said as it is written", () => {
  const from = context({}, takes);
  const characters = from.characters.map((one) =>
    one.name === "Tomas" ? { ...one, name: "Jonas", formerNames: ["Tomas"] } : one,
  );
  const line = { ...said, text: "Tomas, wait." };
  const speaks = production([shot("shot_1", { ...drawn, lips: true, line })]);
  const { prompt } = clipRequest({ ...from, characters }, speaks, "shot_1");
  // The look still says Tomas because only the name was changed here. The line keeps the old name
  // too, so the cast has to link it to Jonas.
  expect(prompt).toContain("; Jonas, called Tomas here — Tomas in a grey coat.");
  expect(prompt).toContain('low: "Tomas, wait."');
});

// generalSpeech sets a colon right after the manner, so a stop that was kept would give "still.:"
// in front of the words.
test("a delivery that ends in a stop is told inside the sentence", () => {
  const line = { ...said, delivery: "Low, and then lower still." };
  expect(film({ lips: true, line }).prompt).toContain(', Low, and then lower still: "Twelve."');
});

const inSync = { lips: true, line: said };
/**
 * The take on record always says "[low] Twelve."; tests change the shot's line or the take's voice
 * to make the two disagree.
 */
const waits = (members: Partial<Shot>, show?: Partial<Show>, voiceId = "george") => {
  const read = landed("gen_read", { kind: "voice", prompt: "[low] Twelve.", params: { voiceId } });
  return needsRead(context(show, [read]), production([shot("shot_1", members)]), "shot_1");
};

// All three conditions are needed for a first read: a mouth in sync, a model that follows
// recordings, and no read yet. Each of the last three cases lacks one of them.
test("the shot waits for its first read only where that drives it", () => {
  expect(waits(inSync, WAN)).toBe(true);
  expect(waits({ ...inSync, read: "gen_read" }, WAN)).toBe(false);
  expect(waits({ line: said }, WAN)).toBe(false);
  expect(waits(inSync)).toBe(false);
});

// Only the spoken words count, so marks, brackets and delivery make no read outdated. "T" does,
// though "Twelve." begins with it. Where the speaker is gone or the line is blank, no new read
// could come, and the shot must not wait for one.
test.each<[string, Partial<SpokenLine>, boolean]>([
  ["more words", { text: "Twelve. And eleven off, as on any other night." }, true],
  ["fewer", { text: "T" }, true],
  ["other marks", { text: "Twelve…" }, false],
  ["a bracket", { text: "[low] Twelve." }, false],
  ["another delivery", { delivery: "shouted" }, false],
  ["nobody who could read it again", { text: "Eleven.", characterId: "char_gone" }, false],
  ["other words, off screen", { text: "Eleven.", offScreen: true }, true],
  ["no words any more", { text: " " }, false],
])("a shot whose line has %s since it was read waits for another read: %j", (_, changed, isDue) => {
  const members = { ...inSync, line: { ...said, ...changed }, read: "gen_read" };
  // Both models agree here: once a shot has a read, other words make it outdated even where the
  // model would speak the line itself.
  expect([waits(members), waits(members, WAN)]).toEqual([isDue, isDue]);
});

// Without lips the clip doesn't depend on the recording, so a missing read holds nothing up, but
// one that says other words does.
test("a line that is laid over its shot is read again, too, and waited for only once it was read", () => {
  const line = { ...said, text: "Eleven." };
  expect([waits({ line, read: "gen_read" }), waits({ line })]).toEqual([true, false]);
});

// The words still match, and only the voice differs. The default model never hears the recording,
// so there the voice makes no difference.
test("only a mouth that follows its read waits for one in its speaker's other voice", () => {
  const read = { ...inSync, read: "gen_read" };
  expect([waits(read, WAN, "sarah"), waits(read, {}, "sarah")]).toEqual([true, false]);
});

test("a read that is right by its print is, whatever its take's record says", () => {
  const line = { ...said, text: "Eleven." };
  const read = { ...inSync, line, read: "gen_read" };
  expect(waits(read)).toBe(true);
  // The take's prompt still says "Twelve.", but the print kept on the shot matches its line and
  // speaker as they are now, and that decides.
  expect(waits({ ...read, readOf: readFingerprint(shot("shot_1", read), ines) })).toBe(false);
});

test("a clip ends on a picture of its own only where it starts on one", () => {
  const rolesOf = (members: Partial<Shot>) =>
    film({ lastPicture: "gen_end", ...members }).references.map(({ role }) => role);
  expect(rolesOf({})).toEqual(["first_frame", "last_frame"]);
  // No take has this id, so there is no first frame, and the last one is left out too instead of
  // being sent alone.
  expect(rolesOf({ picture: "gen_gone" })).toEqual([]);
});

// The digits may be joined by a stop or a hyphen, but neither a digit nor a stop may follow the 5,
// which keeps out 2.55 and 2.5.1.
test.each([
  ["openrouter:bytedance/seedance-2.5", true],
  ["runware:bytedance:seedance@2-5", true],
  ["openrouter:bytedance/seedance-2.55", false],
  ["openrouter:bytedance/seedance-2.5.1", false],
])("%s is of the family: %s", (key, isOne) => {
  expect(isSeedance25(key)).toBe(isOne);
});

// Sent as they stand, for money: a change of their wording is seen here.
const silent: Partial<Shot> = {
  description: "Ines turns a sign that reads CLOSED",
  camera: "Over Ines, slowly",
  place: "place_1",
  line: said,
  sound: "Rain. ",
};

test("a clip whose line is laid over it is told in the form of its model", () => {
  // Cut after each stop, so that a changed sentence shows as one changed line. The rule on
  // lettering holds a stop of its own and therefore fills two entries.
  expect(film(silent).prompt.split(/(?<=\.) /u)).toMatchInlineSnapshot(`
    [
      "Black-and-white film noir: hard low-key light, deep shadows, the pattern of window blinds, wet streets and high contrast.",
      "Ines turns a sign that reads CLOSED.",
      "over Ines's shoulder onto Tomas.",
      "Characters: Ines — Ines in a grey coat; Tomas — Tomas in a grey coat.",
      "Bare planks.",
      "That is how the place first looks: where this shot has moved, lit or changed something in it, the shot is right.",
      "Natural, subtle motion that continues the first frame; one continuous shot, no cuts.",
      "Faces, hair and clothes stay exactly as in the first frame.",
      "Ines's mouth stays out of view; the line is laid over in the edit.",
      "Sound: Rain.",
      "No one speaks: no voice, no words.",
      "Any lettering in the frame stays exactly as it is.",
      "No other text, no subtitles, no background music.",
    ]
  `);
  // The action ends without a stop because wanPrompt puts it in as it is, where generalPrompt
  // passes it through sentence. "No dialogue." appears since the line is laid over and nothing
  // drives the mouth.
  expect(film(silent, WAN).prompt).toMatchInlineSnapshot(`
    "Generate single shot.
    Black-and-white film noir: hard low-key light, deep shadows, the pattern of window blinds, wet streets and high contrast.
    Shot 1 [0-5s] over Ines's shoulder onto Tomas. Ines turns a sign that reads CLOSED
    Characters: Ines — Ines in a grey coat; Tomas — Tomas in a grey coat.
    Setting: Bare planks. That is how the place first looks: where this shot has moved, lit or changed something in it, the shot is right.
    Faces, hair and clothes stay exactly as in the first frame.
    Ines's mouth stays out of view; the line is laid over in the edit. No dialogue.
    Sound: Rain. No BGM, generate only ambient and action sounds.
    Any lettering in the frame stays exactly as it is. No other text, no subtitles, no on-screen text, no watermark. No character position changes, no costume changes, no scale drift."
  `);
  expect(film(silent, filmedWith("bytedance/seedance-2.5")).prompt).toMatchInlineSnapshot(`
    "Audio: voices and environmental sounds only. No music of any kind.
    Ines turns a sign that reads CLOSED
    Ines — Ines in a grey coat; Tomas — Tomas in a grey coat — keep each character's face, hair, wardrobe and proportions exactly as in the first frame. Normal human eyes, no glowing eyes.
    Scene: Bare planks. That is how the place first looks: where this shot has moved, lit or changed something in it, the shot is right. Look: Black-and-white film noir: hard low-key light, deep shadows, the pattern of window blinds, wet streets and high contrast.
    Camera: over Ines's shoulder onto Tomas. One continuous shot that continues the first frame, no cuts.
    Ines's mouth stays out of view; the line is laid over in the edit.
    Sound: Rain. No one speaks: no voice, no words. No music, no background music, no BGM, no score, no instrumental, no melody, no synth effects, no ambient pad.
    Any lettering in the frame stays exactly as it is. No other text, no subtitles, no on-screen text."
  `);
});

// The brackets mark the words on the sign. They go, but the prompt must still know that there is
// lettering to keep.
test("a clip is told of lettering in brackets without them", () => {
  const { prompt } = film({ description: "看板に【営業中】とある。" });
  expect(prompt).toContain("看板に営業中とある。");
  expect(prompt).toContain("Any lettering in the frame stays exactly as it is.");
});

// A time on a screen counts as lettering although nothing in the description quotes it. Without
// any, the prompt rules out text altogether.
test("a clip keeps what its picture may have to be read", () => {
  const kept = "Any lettering in the frame stays exactly as it is. No other text, no subtitles,";
  expect(film({ description: "A phone shows 23:15." }).prompt).toContain(kept);
  expect(film({}).prompt).toContain(" No text, no subtitles, no background music.");
});

// This family takes the spoken words in braces and the manner ahead of the speaker. asksToSay
// splits at braces as well as at quotes, so it finds the line in this form too.
test("a line that the model speaks stands in its prompt as its family takes it", () => {
  const speaks = film({ lips: true, line: said }, filmedWith("bytedance/seedance-2.5"));
  expect(speaks.prompt).toContain(
    "In English, in a middle-aged man's warm British storyteller voice, low, Ines says: {Twelve.} Everyone else keeps their mouth naturally closed while Ines speaks; the eyes stay off the lens.",
  );
});

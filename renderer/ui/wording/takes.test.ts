/*
 * Pins down what the creator reads about takes: why one failed, what it cost, what is known of one
 * whose outcome is uncertain, and the toast that brings the news. The records come from the take
 * fixture, whose defaults, such as the model name “Model” and a price of $0.10, show through in
 * the expected words. A case sets just the members that it is about. Patterns check the part of a
 * sentence that tells the cause, and plain strings check the whole of it.
 */
import { expect, it, test } from "vitest";
import type { Take } from "../../../shared/records.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { production, shot } from "../../takes/takes.fixture.ts";
import {
  agentOverrunMessage,
  generationToast,
  knownErrorText,
  newsOfMany,
  providerAnswer,
  shotNumberOf,
  takeErrorText,
  takeMoneyText,
  uncertainTakeText,
} from "./takes.ts";

/**
 * The members are spread last, so a status among them would replace “failed”.
 */
const failed = (members: Partial<Take>) => take({ status: "failed", ...members });

// A number counts only right behind the provider's name: “it answered 401” gets the general
// sentence. With 400 and 429 the rest of the text decides, so “IP detected” is about someone's
// rights and “bad ip address” is not.
test.each<[error: string, words: RegExp]>([
  ["OpenRouter 401: no", /refused the key/],
  ["Runware 403: no", /refused the key/],
  ["OpenRouter refused this request (403): flagged", /did not make this take\.$/],
  ["OpenRouter 402: insufficient credits", /no credit left/],
  ["OpenRouter 429: quota exceeded", /used up its quota/],
  ["OpenRouter 429: RESOURCE_EXHAUSTED", /used up its quota/],
  ["OpenRouter 429: slow down", /too many requests/],
  ["OpenRouter: it answered 401: no", /did not make this take\.$/],
  ["OpenRouter 400: bad ip address", /did not make this take\.$/],
  ["OpenRouter 400: IP detected", /someone else’s work/],
  ["OpenRouter 400: copyright or likeness", /someone else’s work/],
  ["OpenRouter 400: looks like a real-person photo", /a real person’s/],
  ["OpenRouter is not connected.", /nothing was sent\. Connect it/],
  ["Runware: could not reach the service; nothing was sent.", /^Mivo could not reach OpenRouter/],
  [
    "The take was made and saved as media/a.mp4, but its record could not be written: full",
    /record/,
  ],
])("a take that failed with “%s”", (error, words) => {
  // The words name the take's own provider, OpenRouter here, even where the error speaks of
  // Runware.
  expect(takeErrorText(failed({ error }))).toMatch(words);
});

it("goes by a take's code first, and by its sentence where it has no words for the code", () => {
  const error = "OpenRouter 402: no";
  expect(takeErrorText(failed({ errorCode: "real_person", error }))).toMatch(/real person’s photo/);
  expect(takeErrorText(failed({ errorCode: "real_person" }))).toMatch(/real person’s photo/);
  expect(takeErrorText(failed({ errorCode: "of_next_year", error }))).toMatch(/no credit left/);
  // A blank error explains nothing, and a take that did not fail gets no words even if it carries
  // an error.
  expect(takeErrorText(failed({ error: " " }))).toBeUndefined();
  expect(takeErrorText(take({ error }))).toBeUndefined();
});

// The error is about too many requests in all these cases, so words taken from it and not from the
// code would fail the match.
test.each([
  ["noCredit", /no credit left/],
  ["creditHeld", /still running hold your credit/],
  ["limitSet", /a limit that was set/],
  ["modelOff", /not activated on your account/],
  ["paidPlan", /paid plans/],
  ["noVoice", /no such voice/],
  ["noPermission", /the key lacks the permission/],
])("a take that its service refused with the code %s", (errorCode, words) => {
  expect(takeErrorText(failed({ errorCode, error: "BytePlus 429: slow down" }))).toMatch(words);
});

it("leaves it to the provider to say what Mivo has no words for", () => {
  expect(knownErrorText(failed({ error: "OpenRouter 402: no" }))).toMatch(/no credit left/);
  // takeErrorText has a general sentence for such an error. knownErrorText answers undefined,
  // which lets a caller tell the two apart.
  expect(knownErrorText(failed({ error: "OpenRouter 400: no such size" }))).toBeUndefined();
  expect(knownErrorText(failed({}))).toBeUndefined();
});

it("never says that nothing was charged for a take that was", () => {
  const refused = { error: "OpenRouter 400: copyright" };
  expect(takeErrorText(failed(refused))).toMatch(/Nothing was charged/);
  expect(takeErrorText(failed({ ...refused, costUsd: 0.4, costSource: "provider" }))).toBe(
    "OpenRouter did not make this take.",
  );
});

// The same $0.10 reads as an estimate, as held or as possibly billed, depending on the status. A
// cost from the provider stands without “est.”, and a settlement by the creator replaces the
// doubt.
test.each<[string, Partial<Take>]>([
  ["$0.25", { costUsd: 0.25, costSource: "provider" }],
  ["$0.10 est.", {}],
  ["up to $0.10 held", { status: "running" }],
  ["Not billed", { status: "failed" }],
  ["$0.10 · may be billed", { status: "uncertain" }],
  ["$0.10 · billed · settled by you", { status: "uncertain", settled: "billed", settledBy: "you" }],
  [
    "Out of the spending · settled by you",
    { status: "uncertain", settled: "not-billed", settledBy: "you" },
  ],
])("a take's money reads “%s”", (words, members) => {
  // No-break spaces in the text are made plain, so that the cases can be typed with ordinary ones.
  expect(takeMoneyText(take(members)).replaceAll("\u00a0", " ")).toBe(words);
});

// Without a shot number the news begins with the model. A landed take that cost $0.40 against a
// price of $0.10 is a caution and not an ok, and a running take is no news at all.
test.each<[Partial<Take>, number | undefined, ReturnType<typeof generationToast>]>([
  [{ kind: "video" }, undefined, { text: "Model · Video landed", tone: "ok" }],
  [{ kind: "video" }, 12, { text: "Shot 12 · Model · Video landed", tone: "ok" }],
  [
    { costUsd: 0.4, costSource: "provider" },
    2,
    { text: "Shot 2 · Model · Image landed: billed $0.40, over its $0.10 price", tone: "caution" },
  ],
  [{ status: "failed" }, undefined, { text: "Model: failed", tone: "error" }],
  [
    { status: "failed", error: "no" },
    2,
    { text: "Shot 2 · Model: OpenRouter did not make this take.", tone: "error" },
  ],
  [
    { status: "uncertain" },
    undefined,
    { text: "Model: outcome uncertain — check your account", tone: "caution" },
  ],
  [
    { status: "uncertain", errorCode: "not_saved" },
    undefined,
    {
      text: "Model: OpenRouter made this take and billed it, but this Mac could not save it. Make room on its disk: the take then comes by itself, unless Mivo was closed since.",
      tone: "caution",
    },
  ],
  [
    { status: "uncertain", errorCode: "not_kept", provider: "byteplus" },
    undefined,
    {
      text: "Model: BytePlus ModelArk made this clip and billed it, but Mivo came for it more than a day later, when BytePlus ModelArk no longer had it.",
      tone: "caution",
    },
  ],
  [{ status: "running" }, 2, undefined],
])("the news of %j in shot %s", (members, shot, news) => {
  // toEqual passes over members that are undefined, so a toast without an answer still matches.
  expect(generationToast(take(members), undefined, shot)).toEqual(news);
});

const known = { id: "job", submittedAt: "", at: "" };

// A remote job or an intent is what lets a take come back after Mivo was closed. With neither, the
// sentence has to warn that closing loses it.
test.each<[string, Partial<Take>, boolean]>([
  ["a picture that this desk alone has", {}, false],
  ["a clip, which its provider has, too", { kind: "video", remote: known }, true],
  ["a picture that its provider knows by the desk's own id", { intent: known }, true],
])("without room, %s comes also after Mivo was closed: %s", (_, members, comes) => {
  const text = uncertainTakeText(take({ status: "uncertain", errorCode: "not_saved", ...members }));
  expect(text).toMatch(comes ? /comes by itself\.$/ : /unless Mivo was closed since\.$/);
});

// The second case has no cameInstead: the path has to be read out of the error, where it stands
// among other sentences joined by “Later:”.
test.each<[string, Partial<Take>]>([
  ["its record names", { cameInstead: "media/lab/gen_1.mp3", error: "Another sentence." }],
  [
    "an earlier record names in its error",
    {
      error:
        "Lost. Later: The provider returned a sound in place of an image. It is kept as media/lab/gen_1.mp3. Check your account before trying again. Later: Gone.",
    },
  ],
])("tells where a file lies that came in place of a take and that %s", (_, members) => {
  const told = /^OpenRouter sent back a file .* in the show’s folder as media\/lab\/gen_1\.mp3\./;
  const uncertain = take({ status: "uncertain", ...members });
  expect(uncertainTakeText(uncertain)).toMatch(told);
  const remote = { id: "job", submittedAt: "" };
  // With a remote job the text goes on behind the path and ends with opening the take again.
  expect(uncertainTakeText({ ...uncertain, remote })).toMatch(/mp3\. .* open this one again\.$/);
});

it("tells of a clip that came damaged first, and whole later, that it waits for room", () => {
  // Both members are set, and not_saved goes first: the creator is told to make room, not where
  // the damaged file lies.
  const members = { errorCode: "not_saved", cameInstead: "media/lab/gen_1.mp4" };
  expect(uncertainTakeText(take({ status: "uncertain", ...members }))).toMatch(/Make room/);
});

// White space, line breaks too, shrinks to single spaces, and 201 letters are cut to 200 with an
// ellipsis. A failed take and one that was not saved keep the provider's words back.
test.each<[string, Partial<Take>, string | undefined]>([
  ["nothing", { error: "OpenRouter returned no image." }, undefined],
  ["its words, in one line", { said: " The model\n is  down." }, "The model is down."],
  ["more than there is room for", { said: "a".repeat(201) }, `${"a".repeat(200)}…`],
  ["what the desk's own words overtook", { said: "Busy", errorCode: "not_saved" }, undefined],
  ["why it failed, which stands elsewhere", { said: "Busy", status: "failed" }, undefined],
])("a provider says of a lost take: %s", (_, members, words) => {
  // The && keeps undefined as it is; the template alone would turn it into text.
  const answer = words && `OpenRouter answered: ${words}`;
  const lost = take({ status: "uncertain", ...members });
  expect(providerAnswer(lost)).toBe(answer);
  // The toast has to carry the same answer, or none in the same cases.
  expect(generationToast(lost)?.answer).toBe(answer);
});

it("names the file that has the name of a take", () => {
  const members = { status: "uncertain", errorCode: "name_taken" } as const;
  expect(uncertainTakeText(take(members))).toMatch(/has its name, gen_1, and stays/);
});

it("tells of several takes in the plural", () => {
  // One take stands for all six: its error gives the words, and the count only turns them into the
  // plural.
  const many = (members: Partial<Take>) => newsOfMany(take(members), 6)?.text;
  expect(many({ status: "failed", error: "no" })).toBe(
    "6 takes · Model: OpenRouter did not make these takes.",
  );
  expect(many({ status: "uncertain", errorCode: "not_saved" })).toMatch(
    /^6 takes · Model: OpenRouter made these takes and billed them/,
  );
});

it("counts a shot among all those of its episode", () => {
  const [first] = production([shot("a"), shot("b")]).sequences;
  const [second] = production([shot("c")]).sequences;
  // The first two productions only supply the scenes. Laid into one episode, they hold a and b,
  // then c, so c is the third shot although it is the first of its scene.
  const episode = production(
    [],
    {},
    { sequences: [first, second].flatMap((scene) => scene ?? []) },
  );
  const number = (links: Take["links"] = {}) => shotNumberOf([episode], { links });
  expect(number({ productionId: episode.id, shotId: "c" })).toBe(3);
  // There is no number for a shot that the episode does not have, nor where a link is missing.
  expect(number({ productionId: episode.id, shotId: "gone" })).toBeUndefined();
  expect(number({ productionId: episode.id })).toBeUndefined();
  expect(number()).toBeUndefined();
});

// The size of the overrun picks the sentence: with nothing reserved there is no factor to tell,
// 1.05 against 1 is told as the $0.05 between them, and 2.5 against 1 as a multiple.
test.each([
  [0.004, 0, "OpenRouter billed <$0.01 for an answer Mivo had priced at nothing."],
  [1.05, 1, "OpenRouter billed this answer $0.05 more than Mivo had reserved for it."],
  [2.5, 1, "OpenRouter billed this answer 2.5 times what Mivo had reserved for it."],
])("%d billed for a run with %d reserved", (costUsd, reservedUsd, words) => {
  const message = agentOverrunMessage({ costUsd, reservedUsd, provider: "OpenRouter" });
  expect(message).toContain(words);
});

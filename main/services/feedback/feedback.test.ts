/*
 * Takes notes from the press that sends them to their answer or removal, against one mock server
 * that all tests share. Each test gets a folder of its own and a clock that stands still until the
 * test moves it, so waits of minutes or a year cost no time. A second call of start on the same
 * folder plays a restart, and kept reads what is really on the disk. Turns scripted on the mock
 * decide how the next request of an operation ends.
 */
import { createHash } from "node:crypto";
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { Turn } from "../../../mock/exchange.ts";
import { type Mock, startMock } from "../../../mock/server.ts";
import type { FeedbackDraft } from "../../../shared/feedback.ts";
import { createFeedback, type FeedbackDeps } from "./feedback.ts";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let mock: Mock;
let dir: string;
let time: number;
const told = vi.fn<FeedbackDeps["told"]>();

beforeAll(async () => {
  mock = await startMock();
});
afterAll(() => mock.close());
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), "mivo-feedback-"));
  time = Date.now();
});
afterEach(() => {
  rmSync(dir, { recursive: true, force: true });
  // The mock outlives the test, so its record is emptied here; the counts of requests in the next
  // test start at zero.
  mock.requests.length = 0;
  told.mockClear();
});

/** The desk of this profile, as after a start. */
const start = (deps: Partial<FeedbackDeps> = {}) =>
  createFeedback({
    dir,
    base: `${mock.origin}/feedback/`,
    version: "1.4.0",
    language: () => "fr",
    mac: { macos: "15.1", chip: "arm64" },
    told,
    // Reads the variable at each call, so that moving the time also reaches a desk that has
    // already started.
    now: () => time,
    ...deps,
  });

/**
 * The spaces at the ends and the CRLF are there to be tidied: the note is expected to read "The
 * rain\nstopped."
 */
const DRAFT: FeedbackDraft = {
  kind: "broke",
  text: " The rain\r\nstopped. ",
  from: "menu",
  room: "board",
  details: false,
};

const file = () => join(dir, "feedback.json");
const kept = () => JSON.parse(readFileSync(file(), "utf8"));
const operations = () => mock.requests.map(({ operation }) => operation);
const answerWith = (body: object, times = 1) =>
  mock.script("feedback", "answer", { status: 200, body }, times);

test("a note is kept, sent as it is shown, and owned by a secret that does not leave with it", async () => {
  const feedback = start();
  const { note, state } = await feedback.send({ ...DRAFT, details: true });
  expect(note).toMatchObject({ delivery: "sent", text: "The rain\nstopped.", unseen: false });
  // The reference is the first ten characters of the id, with a hyphen after the fifth.
  expect(note.reference).toBe(`${note.id.slice(0, 5)}-${note.id.slice(5, 10)}`);
  expect(state.notes).toEqual([note]);

  const [sent] = mock.requests;
  // The secret is read from the file, because the request holds nothing but its hash. The exact
  // comparison below would fail if the secret were sent along.
  const { secret, request } = kept().notes[0];
  expect(sent?.body).toEqual(request);
  expect(request).toEqual({
    id: note.id,
    secretHash: createHash("sha256").update(Buffer.from(secret, "base64url")).digest("hex"),
    kind: "broke",
    text: "The rain\nstopped.",
    language: "fr",
    version: "1.4.0",
    from: "menu",
    details: { macos: "15.1", chip: "arm64", room: "board" },
  });
  expect(sent?.headers).toMatchObject({ "user-agent": "Mivo/1.4.0", accept: "application/json" });
  expect(sent?.headers.authorization).toBeUndefined();

  const { note: plain } = await feedback.send(DRAFT);
  expect(mock.requests.at(-1)?.body).not.toHaveProperty("details");
  expect(feedback.state().notes.map(({ id }) => id)).toContain(plain.id);
});

test("an answer is news until it is seen, and a fix until the creator of this version is told", async () => {
  const feedback = start();
  const { id } = (await feedback.send(DRAFT)).note;
  await feedback.check();
  // A round that brings nothing is told as well, with both flags false.
  expect(told).toHaveBeenLastCalledWith({ news: false, changed: false }, feedback.state());

  // An answered or sent note has its own next time, and check passes it over before that, so the
  // clock has to move first.
  time += 15 * MINUTE;
  const reply = { text: "Mended.", at: "2026-01-02T00:00:00Z" };
  // The fix names the version that start gives to this desk, which is what puts the note into
  // fixedHere.
  answerWith({ id, status: "answered", reply, fixedIn: "1.4.0" });
  await feedback.check();
  expect(told).toHaveBeenLastCalledWith({ news: true, changed: true }, feedback.state());
  // A new desk on the same folder shows that the news was written to the disk, not just held in
  // memory.
  expect(start().state()).toMatchObject({ unseen: 1, fixedHere: [id], notes: [{ reply }] });
  expect(feedback.seen(id)).toMatchObject({ unseen: 0, fixedHere: [] });

  // The fix stays true when a later answer leaves it out.
  time += 15 * MINUTE;
  // This answer has no reply and no fixedIn. The old reply goes with it, while the fix stays.
  answerWith({ id, status: "closed" });
  await feedback.check();
  expect(feedback.state().notes[0]).toMatchObject({ status: "closed", fixedIn: "1.4.0" });
  expect(feedback.state().notes[0]?.reply).toBeUndefined();
  // Even a day later a closed note is not asked about again, so the number of requests stands
  // still.
  time += DAY;
  const asked = operations().length;
  await feedback.check();
  expect(operations()).toHaveLength(asked);
});

/** Runs what sends one request. A late answer counts as none once the request has arrived. */
async function meeting<T>({ ends }: Turn, work: () => Promise<T>): Promise<T> {
  // These two turns leave the request hanging until its deadline. The others end by themselves and
  // need no help.
  if (ends !== "silent" && ends !== "stall") return work();
  const ending = new AbortController();
  // The next deadline is replaced by a signal that the test ends by hand, which spares the real
  // wait.
  vi.spyOn(AbortSignal, "timeout").mockReturnValueOnce(ending.signal);
  const arrived = mock.requests.length;
  const done = work();
  // Ending the request before it has arrived would test a note that the mock never saw, and the
  // counts of requests would not hold.
  await expect.poll(() => mock.requests.length).toBeGreaterThan(arrived);
  ending.abort();
  return done;
}

const LONG = { filler: "x".repeat(20_000) };

// Each row gives the turn of the mock and the problem that the note must show. A broken or late
// connection and a redirect count as offline, 429 and 500 as busy. A 400 is closed only by its
// "unavailable" body; a bare 400 is a refusal, tested further down.
test.each<[string, Turn, string]>([
  ["lost after the note arrived", { ends: "reset-after" }, "offline"],
  ["cut", { ends: "cut" }, "offline"],
  ["late", { ends: "silent" }, "offline"],
  ["stalled", { ends: "stall" }, "offline"],
  ["a redirect", { redirect: "/elsewhere" }, "offline"],
  ["busy", { status: 429 }, "busy"],
  ["a server error", { status: 500 }, "busy"],
  ["closed", { status: 503 }, "closed"],
  ["closed for now", { status: 400, body: { error: "unavailable" } }, "closed"],
])(
  "a note whose answer is %s stays, and is sent again as the same one",
  async (_, turn, problem) => {
    mock.script("feedback", "note", turn);
    const { note } = await meeting(turn, () => start().send(DRAFT));
    expect(note).toMatchObject({ delivery: "unconfirmed", problem });

    const feedback = start();
    // The first wait is two minutes, so a check right after the restart must send nothing.
    await feedback.check();
    expect(mock.requests).toHaveLength(1);
    time += 2 * MINUTE;
    await feedback.check();
    expect(told).toHaveBeenLastCalledWith({ news: false, changed: true }, feedback.state());
    expect(feedback.state().notes).toMatchObject([{ id: note.id, delivery: "sent" }]);
    // The whole body is the same, with its id and the hash of its secret, so the second request
    // stands for the same note and not for a new one.
    expect(mock.requests[1]?.body).toEqual(mock.requests[0]?.body);
  },
);

test.each<[string, Turn]>([
  ["refused", { status: 400 }],
  ["taken for another", { status: 200, body: { id: "0".repeat(26) } }],
  ["answered at length", { status: 200, body: LONG }],
])("a note that is %s is sent again by a press alone", async (_, turn) => {
  mock.script("feedback", "note", turn);
  const feedback = start();
  const { id, problem } = (await feedback.send(DRAFT)).note;
  expect(problem).toBe("refused");
  // A refusal is not retried with time: after a whole day neither the timer's check nor a focus
  // sends the note.
  time += DAY;
  await feedback.check();
  await feedback.focus();
  expect(mock.requests).toHaveLength(1);
  // The first press takes the note in hand. The second finds it there and returns at once, so it
  // still sees "sending" and adds no request.
  const [, second] = await Promise.all([feedback.sendAgain(id), feedback.sendAgain(id)]);
  expect(mock.requests).toHaveLength(2);
  expect(second.note.delivery).toBe("sending");
  expect(feedback.state().notes[0]?.delivery).toBe("sent");
});

test("a service that can't be reached is tried at longer and longer intervals", async () => {
  const feedback = start({ base: "http://127.0.0.1:9" });
  await feedback.send(DRAFT);
  const waits: number[] = [];
  for (let tries = 1; tries <= 10; tries++) {
    const { nextAt } = kept().notes[0];
    waits.push((nextAt - time) / MINUTE);
    // The clock lands exactly on nextAt, which already counts as due, so each check makes one more
    // try.
    time = nextAt;
    await feedback.check();
  }
  // The wait doubles from 2 minutes up to 256. The next step would be 512, but 360 minutes, six
  // hours, is the ceiling.
  expect(waits).toEqual([2, 4, 8, 16, 32, 64, 128, 256, 360, 360]);
});

test.each<[string, Turn]>([
  ["late", { ends: "silent" }],
  ["cut", { ends: "cut" }],
  ["too long", { status: 200, body: LONG }],
  ["of another note", { status: 200, body: { id: "0".repeat(26), status: "closed" } }],
  ["strange", { status: 200, body: { status: "lost" } }],
])("an answer about a note that is %s changes nothing", async (_, turn) => {
  const feedback = start();
  await feedback.send(DRAFT);
  time += 15 * MINUTE;
  // A first good answer is fetched, so that there is a reply which the bad one could spoil.
  await feedback.check();
  const before = feedback.state();
  expect(before.notes[0]?.reply?.text).toContain("Thank you");
  mock.script("feedback", "answer", turn);
  time += 15 * MINUTE;
  await meeting(turn, feedback.check);
  // The state is equal although failures and nextAt have moved in the file: those two are not part
  // of what is shown.
  expect(feedback.state()).toEqual(before);
  // Each failure doubles the wait.
  expect(kept().notes[0]).toMatchObject({ failures: 1, nextAt: time + 30 * MINUTE });
});

test("a busy service is left alone for a while, also by whoever looks at the notes", async () => {
  const feedback = start();
  for (const _ of [1, 2, 3]) await feedback.send(DRAFT);
  mock.requests.length = 0;
  time += 10 * MINUTE;
  // One busy answer ends the round after its first question, with two notes still unasked, and the
  // refresh right after it asks nothing.
  mock.script("feedback", "answer", { status: 429 });
  await feedback.refresh();
  await feedback.refresh();
  expect(operations()).toEqual(["answer"]);
  // Now the three notes are asked about by the first refresh, and none by the second, which comes
  // within five seconds: 1 + 3 = 4.
  time += 15 * MINUTE;
  await feedback.refresh();
  await feedback.refresh();
  expect(operations()).toHaveLength(4);
});

test("sixty questions an hour are the most", async () => {
  const feedback = start();
  for (let sent = 0; sent < 20; sent++) await feedback.send(DRAFT);
  mock.requests.length = 0;
  for (let rounds = 0; rounds < 5; rounds++) {
    // Five seconds are just enough for a refresh to ask about a note again. Five rounds over 20
    // notes would make 100 questions, and the limit stops them at 60.
    time += 5000;
    await feedback.refresh();
  }
  expect(operations()).toHaveLength(60);
  // The hour has passed, so all 20 notes can be asked about again: 60 + 20 = 80.
  time += 60 * MINUTE;
  await feedback.refresh();
  expect(operations()).toHaveLength(80);
});

test("rounds that run side by side ask about each note once", async () => {
  const feedback = start();
  await Promise.all(Array.from({ length: 6 }, () => feedback.send(DRAFT)));
  expect(feedback.state().notes).toHaveLength(6);
  expect(kept().notes).toHaveLength(6);
  mock.requests.length = 0;
  time += 15 * MINUTE;
  // The notes are due for all three rounds, which would make 18 questions if the rounds did not
  // know of each other.
  await Promise.all([feedback.check(), feedback.focus(), feedback.refresh()]);
  expect(operations()).toHaveLength(6);
});

test("a note goes once the service has deleted it, and stays while that is not known", async () => {
  const feedback = start();
  const { id } = (await feedback.send(DRAFT)).note;
  // A 500 does not say whether the note was deleted, so it has to stay here.
  mock.script("feedback", "removal", { status: 500 });
  expect((await feedback.remove(id)).note).toMatchObject({ id });
  // The second press waits for the first, then finds no note and asks the service nothing. That
  // leaves two removals in all, with the failed one.
  const [first, second] = await Promise.all([feedback.remove(id), feedback.remove(id)]);
  expect([first.note, second.note]).toEqual([null, null]);
  expect(operations()).toEqual(["note", "removal", "removal"]);
  expect(kept().notes).toEqual([]);
  await expect(feedback.sendAgain(id)).rejects.toThrow("feedback: no such note");
});

test("a note that the service has lost is marked, and removed without it", async () => {
  const feedback = start();
  const { id } = (await feedback.send(DRAFT)).note;
  mock.script("feedback", "answer", { status: 404 });
  time += 5000;
  expect((await feedback.refresh()).notes[0]?.gone).toBe(true);
  // The note is already marked as gone, so no removal is sent for it.
  expect((await feedback.remove(id)).note).toBeNull();
  expect(operations()).toEqual(["note", "answer"]);
});

test("a note on its way can't be removed", async () => {
  const feedback = start();
  // Not awaited on purpose: the note is added before the first wait inside send, so the state
  // shows it while its request is still under way.
  const sending = feedback.send(DRAFT);
  const [note] = feedback.state().notes;
  const { note: left } = await feedback.remove(note?.id ?? "");
  expect(left?.delivery).toBe("sending");
  expect((await sending).note.delivery).toBe("sent");
});

test("notes are kept for a year", async () => {
  await start().send(DRAFT);
  // One millisecond short of 365 days the note is kept; at exactly 365 days it goes, from the file
  // too.
  time += 365 * DAY - 1;
  expect(start().state().notes).toHaveLength(1);
  time += 1;
  expect(start().state().notes).toEqual([]);
  expect(kept().notes).toEqual([]);
});

test("nothing is sent that this Mac could not keep", async () => {
  const feedback = start();
  // The text is one character long but has nothing to see in it, and counts as empty.
  await expect(feedback.send({ ...DRAFT, text: "\u200B" })).rejects.toThrow(
    "feedback: a note is 1–4000 characters",
  );
  // A folder in the place of the file makes the write fail.
  mkdirSync(file());
  await expect(feedback.send(DRAFT)).rejects.toThrow("feedback: this Mac could not keep the note");
  expect([feedback.state().notes, mock.requests]).toEqual([[], []]);
});

async function damaged(): Promise<string> {
  const feedback = start();
  for (const text of ["one", "two", "three"]) await feedback.send({ ...DRAFT, text });
  const content = kept();
  // The file stays valid JSON, but the secret of the middle note no longer fits the hash in its
  // request.
  content.notes[1].secret = "A".repeat(43);
  const text = JSON.stringify(content);
  writeFileSync(file(), text);
  return text;
}

/**
 * Starts a new desk at each call, so the file is read afresh each time.
 */
const texts = () =>
  start()
    .state()
    .notes.map(({ text }) => text);
const aside = () => readdirSync(dir).filter((name) => name.startsWith("feedback.unreadable-"));

test("one damaged note costs no other, whenever the desk ends", async () => {
  const text = await damaged();
  expect(texts().sort()).toEqual(["one", "three"]);
  // The second start finds a file that was already mended, so just one copy is set aside, with the
  // damaged text to the byte.
  expect(texts().sort()).toEqual(["one", "three"]);
  expect(aside().map((name) => readFileSync(join(dir, name), "utf8"))).toEqual([text]);
});

test("a damaged file stands until its notes could be written anew", async () => {
  const text = await damaged();
  // A folder in the place of the temporary file makes the rewrite fail. The sound notes are shown
  // all the same, and the damaged file is not touched.
  mkdirSync(`${file()}.${process.pid}.tmp`);
  expect(texts().sort()).toEqual(["one", "three"]);
  expect(readFileSync(file(), "utf8")).toBe(text);
  time += 1;
  expect(texts().sort()).toEqual(["one", "three"]);
  expect(kept().notes).toHaveLength(2);
});

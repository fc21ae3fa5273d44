/*
 * Presses the sender against a faked bridge and checks what reaches generateMany, what the creator
 * is told and what can be pressed again. A test opens an episode, sends items of its work plan and
 * sets what main answers; push tells newer records, before, during or after a press. What is under
 * way is marked in the sender's module and not in the function that sendWith returns, so two
 * presses meet the same marks however they were made.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { beforeEach, expect, test, vi } from "vitest";
import type { BatchSlot } from "../../../shared/bridge.ts";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { Take } from "../../../shared/records.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { begunText, keepText, placeNow } from "../../app/begunTexts.ts";
import type { Answers } from "../../app/bridge.fixture.ts";
import { change } from "../../app/changeLine.ts";
import { awaitedPicks, clearReplacement, replacementsKey } from "../../takes/replacements.ts";
import { catalog, landed } from "../../takes/takes.fixture.ts";
import {
  dataNow,
  episodeView,
  ID,
  now,
  openEpisode,
  pictureFor,
  push,
  shot,
} from "./episode.fixture.ts";
import { noteNow } from "./notes.ts";
import { type SendOptions, sendTakes } from "./sender.ts";

const toast = vi.fn();
/**
 * The episode has to be open by now, as the boot's info is read here. The data and the default
 * items are read anew at each press, so a second press sees what was pushed since the first.
 */
const sendWith = (members: { catalog?: typeof catalog; providers?: ProviderInfo[] }) => {
  const { info } = mivo.boot;
  return (items = dataNow().work.board, options: SendOptions = {}, episode = ID) =>
    sendTakes(dataNow(episode), items, options, {
      toast,
      info,
      catalog,
      providers: [],
      ...members,
    });
};
/**
 * One slot for each request, in the same order: the sender matches answers to items by their
 * place.
 */
const refused = (requests: TakeRequest[]) => ({
  slots: requests.map(({ modelKey }): BatchSlot => ({ modelKey, refused: "Not this." })),
});
/**
 * Until a take with the id gen_new is pushed, the episode doesn't show it, and the sender's own
 * mark holds the item back.
 */
const accepted = (requests: TakeRequest[]) =>
  requests.map(({ modelKey }): BatchSlot => ({ modelKey, take: landed("gen_new") }));
const view = () => episodeView([shot("shot_1"), shot("shot_2")]);

// The toast is shared by the whole module, and the last test compares its full list of calls.
beforeEach(() => {
  toast.mockClear();
});

test("a press sends once, also when its step was left and opened again", async () => {
  const { asked } = openEpisode(view());
  const send = sendWith({});
  // The first send marks its items before it first awaits anything, so the second finds them under
  // way in the same tick.
  expect(await Promise.all([send(), send()])).toEqual([true, false]);
  // The call is answered by now, but its takes are not told yet. For up to 8 seconds that still
  // counts as sent.
  expect(await send()).toBe(false);
  expect(asked("generateMany")).toHaveLength(1);
  expect(asked("generateMany")[0]?.[1]).toEqual([0.05, 0.05]);
});

test("a take that ended can be asked for again at once, and none while it is on its way", async () => {
  const { asked, answers } = openEpisode(view());
  const links = { role: "picture", productionId: ID, shotId: "shot_1" } as const;
  const told = (members: Partial<Take>) =>
    push({ generations: [landed("gen_new", { links, ...members })] });
  // The take is told as running before the answer names it. The sender's mark then no longer
  // counts, and it is the item's own running state that stops the second press.
  answers.generateMany = (requests) => {
    told({ status: "running" });
    return { slots: accepted(requests) };
  };
  const first = () => dataNow().work.board.slice(0, 1);
  const send = sendWith({});
  expect([await send(first()), await send(first())]).toEqual([true, false]);
  // A failed take is still a told one, so the item is free at once and not after the 8 seconds.
  told({ status: "failed", error: "Filtered." });
  expect(await send(first())).toBe(true);
  expect(asked("generateMany")).toHaveLength(2);
});

test("a portrait that two episodes need is paid for once, also while its first press saves the creator's words", async () => {
  const { file, productions } = view();
  const [first] = productions;
  if (!first) throw new Error("no episode");
  const second = { ...first, id: "prod_2", episode: 2 };
  const { asked } = openEpisode(
    episodeView([shot("shot_1")], { file, productions: [first, second] }),
  );
  const send = sendWith({});
  // Both sends start before either is awaited. A design slot is marked by folder and not by
  // episode, so the second press meets the mark of the first.
  const both = [ID, second.id].map((id) => send(dataNow(id).work.prep.slice(0, 1), {}, id));
  expect(await Promise.all(both)).toEqual([true, false]);
  expect(asked("generateMany")).toHaveLength(1);
});

test("what main refused can be sent again at once", async () => {
  const { asked, answers } = openEpisode(view(), { generateMany: refused });
  const send = sendWith({});
  expect(await send()).toBe(false);
  // Both slots are refused in the same words, which are told once and not joined twice.
  expect(toast).toHaveBeenCalledWith("Not this.", "error");
  // A call that fails altogether leaves no take either, so it clears the marks just as a refusal
  // does.
  answers.generateMany = () => {
    throw new Error("The line is down.");
  };
  expect(await send()).toBe(false);
  expect(asked("generateMany")).toHaveLength(2);
});

test("of a press that main refused in part, only the rest can be sent again, and only what went replaces", async () => {
  const drawn = ["shot_1", "shot_2"].map((id) => shot(id, { picture: `gen_${id}` }));
  // Takes the first request and refuses the others. The press still counts as sent, as one take
  // was made.
  const inPart: Answers["generateMany"] = ([first, ...others]) => ({
    slots: [...(first ? accepted([first]) : []), ...refused(others).slots],
  });
  const { asked, answers } = openEpisode(episodeView(drawn), { generateMany: inPart });
  const [first, second] = dataNow().work.board;
  if (!first || !second) throw new Error("no items");
  const marks = replacementsKey(now().file.id, ID);
  const send = sendWith({});
  expect(await send([first, second], { replace: true })).toBe(true);
  // The first still waits for its replacement. The mark of the second went when it was refused, so
  // nothing is left to clear.
  expect([first, second].map(({ key }) => clearReplacement(marks, key))).toEqual([true, false]);
  answers.generateMany = (requests) => ({ slots: accepted(requests) });
  // The first is held back by its untold take, while the second goes out in a batch of its own.
  expect([await send([first]), await send([second])]).toEqual([false, true]);
  expect(asked("generateMany")).toHaveLength(2);
});

test("a redraw replaces a picture also where another one is dated ahead of the clock", async () => {
  const [first, ahead, redraw] = ["2026-01-01", "2031-01-01", "2031-01-02"].map((createdAt, n) =>
    pictureFor("shot_1", `gen_${n}`, { createdAt }),
  ) as [Take, Take, Take];
  openEpisode(
    episodeView([shot("shot_1", { picture: first.id })], { generations: [ahead, first] }),
    { generateMany: (requests) => ({ slots: accepted(requests) }) },
  );
  expect(await sendWith({})(dataNow().work.board, { replace: true })).toBe(true);
  // The picture of 2031-01-01 was there before the press. Measured by the clock alone it would
  // pass for the redraw, so the mark is dated after the takes that the episode already has.
  expect(awaitedPicks(now(), ID)).toEqual([]);
  push({ generations: [redraw, ahead, first] });
  expect(awaitedPicks(now(), ID)).toMatchObject([{ intent: { takeId: redraw.id } }]);
});

test("takes are made of the newest records, at the price that was shown, with the creator's note", async () => {
  const { asked, answers } = openEpisode(view());
  const shown = dataNow().work.board;
  const reworded = episodeView([shot("shot_1", { description: "A whale." }), shot("shot_2")]);
  // The new description arrives 5 ms after the press. A send that didn't wait for the changes to
  // finish would still ask for the old one.
  answers.apply = async () => {
    await sleep(5);
    return { ok: true, rev: push({ productions: reworded.productions }).rev, inverse: null };
  };
  void change({ type: "acceptPlan" });
  // It runs twice for an item: on the request as shown, for the price, and on the one made of the
  // newest records, which is sent.
  const noted = (request: TakeRequest) => ({ ...request, prompt: `${request.prompt} Louder.` });
  expect(await sendWith({})(shown, { ask: noted })).toBe(true);
  const [[requests]] = asked("generateMany") as [[TakeRequest[]]];
  expect(requests[0]?.prompt).toMatch(/A whale\..* Louder\.$/s);
});

test("a note goes with its take, and stays where that was refused, went without it or was outrun by more words", async () => {
  const { answers } = openEpisode(view(), { generateMany: refused });
  const { board } = dataNow().work;
  const notes = board.map(({ key }) => placeNow(["note", ID, key]));
  const write = (place: (typeof notes)[number] | undefined, text: string, seen?: string) =>
    place && keepText({ ...place, text, seen });
  const left = () => notes.map((place) => begunText(place));
  for (const place of notes) write(place, "Louder.");
  // An ask that changes nothing still sends the notes along, as the sender goes by whether one was
  // given.
  const sendNoted = () => sendWith({})(board, { ask: (request) => request });
  await sendNoted();
  expect(left()).toMatchObject([{ text: "Louder." }, { text: "Louder." }]);

  answers.generateMany = (requests) => ({ slots: accepted(requests) });
  // The notes are taken up before the first await, so the words written on the next line come too
  // late for this take.
  const sending = sendNoted();
  write(notes[1], "Louder. Redder.");
  await sending;
  // The first note went with its take. The second has more words than were sent, so it stays, now
  // tied to gen_new.
  expect(left()).toMatchObject([undefined, { text: "Louder. Redder.", seen: "gen_new" }]);

  openEpisode(view());
  const [first, second] = dataNow().work.board.map(({ key }) => placeNow(["note", ID, key]));
  write(first, "He hesitates.");
  write(second, "For a take that is there.", "gen_earlier");
  // Without an ask the notes are not sent. One that named no take stays and is tied to the new
  // one; one written for an earlier take goes.
  await sendWith({})();
  expect([first, second].map((place) => place && begunText(place))).toMatchObject([
    { text: "He hesitates.", seen: "gen_0" },
    undefined,
  ]);
});

test("what is written while a take is sent stays in its field when the take is told before its press is answered", async () => {
  const { answers } = openEpisode(view());
  const [item] = dataNow().work.board;
  if (!item) throw new Error("no item");
  const note = { productionId: ID, of: item.key };
  const told = landed("gen_new");
  // Three readings: during the call, after its answer, and once a later take is the newest, when
  // the field is empty again.
  const seen: string[] = [];
  answers.generateMany = ([{ modelKey } = { modelKey: "" }]) => {
    keepText({ ...placeNow(["note", ID, item.key]), text: "Redder." });
    seen.push(noteNow({ ...note, newest: told }));
    return { slots: [{ modelKey, take: told }] };
  };
  expect(await sendWith({})([item])).toBe(true);
  seen.push(noteNow({ ...note, newest: told }), noteNow({ ...note, newest: landed("gen_later") }));
  expect(seen).toEqual(["Redder.", "Redder.", ""]);
});

test("nothing is paid for that landed or was sent while the press waited", async () => {
  const { asked } = openEpisode(view());
  const shown = dataNow().work.board;
  const links = { role: "picture", productionId: "prod_1", shotId: "shot_1" } as const;
  const drawn = episodeView([shot("shot_1"), shot("shot_2", { picture: "gen_2" })]);
  // By the time the records are read again, shot_1 has a running take and shot_2 its picture. Both
  // items drop out, and main isn't asked for an empty batch.
  void change(() => {
    const running = landed("gen_1", { status: "running", links });
    push({ productions: drawn.productions, generations: [running, ...now().generations] });
    return { type: "acceptPlan" };
  });
  expect(await sendWith({})(shown)).toBe(false);
  expect(asked("generateMany")).toEqual([]);
});

test("without a price or a key nothing is sent, and the creator is told", async () => {
  const { asked, mivo } = openEpisode(view());
  // No provider is listed here, which holds nothing back, so the press gets as far as the missing
  // price.
  expect(await sendWith({ catalog: { ...catalog, image: [] } })()).toBe(false);
  expect(await sendWith({ providers: mivo.boot.providers })()).toBe(false);
  // Compares the words up to the first colon, and leaves out the action that the second toast
  // carries.
  expect(toast.mock.calls.map(([words, tone]) => [words.split(":")[0], tone])).toEqual([
    ["No readable price for this press", "error"],
    ["OpenRouter is not connected on this Mac", "caution"],
  ]);
  expect(asked("generateMany")).toEqual([]);
});

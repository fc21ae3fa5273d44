/*
 * These tests drive the runner through a whole desk: a take is generated, something changes or a
 * faked provider answers, and the take's last record is compared with the calls that reached the
 * provider. They lean on the gap after generate, which writes the record and returns while the
 * sending starts some turns later. Changes to the folder, key or catalog made right after the
 * press thus meet a take that is on record but has not gone. The later tests let the provider put
 * takes off, and move the clock or the sleep by hand to see how long and how often the runner asks
 * again.
 */
import { rmSync, truncateSync, writeFileSync } from "node:fs";
import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { seedance } from "../../shared/catalog/fixtures.ts";
import type { Character, Take, TakeReference } from "../../shared/records.ts";
import { Busy } from "../providers/busy.ts";
import type { ClipAsk } from "../providers/contracts.ts";
import { TaskEnded } from "../providers/failures.ts";
import { NOW, take } from "../store/commands/commands.fixture.ts";
import type { ProjectStore } from "../store/store.ts";
import {
  askable,
  catalog,
  clip,
  createClock,
  desk,
  draws,
  fails,
  films,
  type Picture,
  PNG,
  request,
  said,
  times,
} from "./runner.fixture.ts";

/**
 * No take's output points to this picture, so it needs a declared answer about its likeness before
 * it may go along.
 */
const LOOSE = "media/lab/loose.png";
const reference = (path: string, members: Partial<TakeReference> = {}): TakeReference => ({
  path,
  role: "reference",
  ...members,
});

/** A picture that an earlier take made, so that nobody asks whether it shows a real person. */
function drawn(store: ProjectStore, name: string): string {
  // The name's bytes after the PNG make each picture's content its own, and let a test read back
  // which one was sent.
  const path = store.writeMedia("lab", `${name}.png`, Buffer.concat([PNG, Buffer.from(name)]));
  store.saveGeneration(take(`gen_${name}`, { output: { path, mediaType: "image/png" } }));
  return path;
}

/**
 * The members are laid over the character's present record. An unknown id changes nothing, and no
 * error tells of it.
 */
function change(store: ProjectStore, id: string, members: Partial<Character>): void {
  const character = store.state().characters.find((one) => one.id === id);
  if (character) store.saveCharacter({ ...character, ...members });
}

/** What changes between the press, which checks the same, and the moment of sending. */
test.each<[string, (store: ProjectStore) => void, string]>([
  [
    "a cast record that does not read",
    (store) => writeFileSync(store.p("characters/char_tom.json"), "{"),
    "unreadable_cast · characters/char_tom.json cannot be read: no reference image is sent until it is repaired.",
  ],
  [
    "a real person's photo",
    (store) => change(store, "char_mara", { realPerson: true }),
    "real_person · A real person's photo stays on this machine: no reference image was sent.",
  ],
  [
    "a photo declared a real person's",
    (store) => store.declareLikeness([LOOSE], true),
    "real_person · A real person's photo stays on this machine: no reference image was sent.",
  ],
  [
    "another picture, which nobody answered for",
    (store) => store.writeMedia("lab", "loose.png", Buffer.concat([PNG, PNG])),
    "likeness_unanswered · A reference image waits for “Is this a real person?”: nothing was sent.",
  ],
  [
    "a picture that left the folder",
    (store) => rmSync(store.p(LOOSE)),
    `unreadable_reference · Missing media: ${LOOSE}`,
  ],
])("%s is never sent", async (_, meanwhile, why) => {
  const { runner, store, end, calls } = desk({ picture: draws() });
  store.writeMedia("lab", "loose.png", PNG);
  // The press checks the likeness as well, so it must be answered before generate; otherwise the
  // take would be blocked there and never get as far as sending.
  store.declareLikeness([LOOSE], false);
  const references = [reference(LOOSE, { characterId: "char_mara" })];
  const take = runner.generate(request({ references }));
  // This still comes before the references are read: carryOut first waits for its place and a
  // further turn, and neither can pass while the test runs on without awaiting.
  meanwhile(store);
  expect(said(await end(take))).toBe(`failed · no cost · ${why}`);
  expect(calls).toEqual([]);
});

test("a picture is not sent once its show's folder is gone from its place, and its take says so", async () => {
  const { runner, store, told, end, calls } = desk({ picture: draws() });
  const take = runner.generate(request({ references: [reference(drawn(store, "quay"))] }));
  rmSync(store.root, { recursive: true });
  await end(take);
  // The last take told is checked, since the folder that would hold its record has been removed.
  expect(said(told.at(-1) ?? null)).toBe(
    "failed · no cost · unreadable_reference · The show's folder is no longer where it was: nothing was sent. Open it where it is now.",
  );
  expect(calls).toEqual([]);
});

test("a take is not sent without a key, nor to a provider that makes no such thing here", async () => {
  let key: string | null = "key";
  const { runner, end } = desk({ picture: draws() }, { vault: { get: () => key } });
  // This desk has an adapter for pictures alone, so a clip gets through the press and fails on its
  // way out.
  expect(said(await end(runner.generate(clip())))).toBe(
    "failed · no cost · OpenRouter does not make this in this Mivo; nothing was sent.",
  );
  const take = runner.generate(request());
  // The runner asks the vault for the key at each use and keeps no copy, so a key removed after
  // the press is missing when the take goes.
  key = null;
  expect(said(await end(take))).toBe(
    "failed · no cost · not_connected · OpenRouter is not connected.",
  );
});

test("a real person goes by a verified portrait, and every picture is named for who is on it", async () => {
  const submit = vi.fn(async (..._: [unknown, ClipAsk]) => ({ id: "job" }));
  // The poll ends the job at once, so the take comes to its end after submit and no clip has to
  // land.
  const { runner, store, end } = desk({ clip: { submit, poll: fails(new TaskEnded("over")) } });
  change(store, "char_mara", { realPerson: true, assets: { byteplus: ["asset-1", "asset-2"] } });
  const references = [
    reference(drawn(store, "quay")),
    reference(drawn(store, "tom"), { characterId: "char_tom" }),
    reference("media/lab/mara.png", { characterId: "char_mara" }),
  ];
  const presets = { camera: "dolly-in" };
  await end(
    runner.generate(clip({ modelKey: seedance.key, prompt: " They meet. ", presets, references })),
  );
  const ask = submit.mock.lastCall?.[1];
  // Two portraits are on record for her, but one reference calls for one asset.
  expect(ask?.assetIds).toEqual(["asset-1"]);
  // What follows the PNG's own bytes is the name that drawn added. Mara's file is not among them:
  // she goes by her asset alone.
  expect(
    ask?.references.map(({ data }) => Buffer.from(data).toString("latin1", PNG.length)),
  ).toEqual(["quay", "tom"]);
  // Assets are numbered before files. Mara is the last reference and still image 1; quay and Tom
  // follow as 2 and 3, and quay shows no character, so the sentence passes over it.
  expect(ask?.prompt.split("\n\n")).toEqual([
    "They meet.",
    expect.stringMatching(/^Camera: /),
    "Reference images: image 1 is Mara Voss; image 3 is Tom Reed. Keep each one's face, build and wardrobe.",
  ]);
});

/** A desk whose picture service answers when it is told to, and three takes with 60 MB of references each. */
function crowded() {
  const answers: (() => void)[] = [];
  let time = Date.parse(NOW);
  // Each call stays open until answerAll resolves it, so its take keeps holding its references.
  const picture: Picture = () =>
    new Promise((resolve) => answers.push(() => resolve({ data: PNG })));
  const it = desk({ picture }, { now: () => time });
  const large = drawn(it.store, "large");
  // Here truncating makes the file longer. The runner counts the size on disk: two takes hold 120
  // MB, and a third would make 180, past the 150 allowed. Three are fewer than this model's four
  // at once, so the bytes alone hold the third back.
  truncateSync(it.store.p(large), 60_000_000);
  const asked = request({ modelKey: askable.key, references: [reference(large)] });
  const takes = [it.runner.generate(asked), it.runner.generate(asked), it.runner.generate(asked)];
  return {
    ...it,
    takes: takes.map(
      ({ id }) =>
        () =>
          it.store.generation(id),
    ),
    // The further turn gives a surplus call time to show, so the count is exact and not merely
    // reached.
    async reached(count: number) {
      while (it.calls.length < count) await nextTurn();
      await nextTurn();
      expect(it.calls).toHaveLength(count);
    },
    answerAll() {
      // The clock moves before the answers, so whatever goes after them is stamped a minute later.
      time += 60_000;
      for (const answer of answers.splice(0)) answer();
    },
  };
}

test("sends wait while others hold 150 MB of references, and their records say so", async () => {
  const { runner, store, calls, takes, reached, answerAll } = crowded();
  // Each record is written before anything goes.
  expect(calls).toEqual([]);
  expect(takes.map((take) => take()?.phase)).toEqual(["sending", "sending", "queued"]);
  // Without references it adds no bytes, and so it passes the large take that still waits.
  const light = runner.generate(request());
  expect(store.generation(light.id)?.phase).toBe("sending");
  await reached(3);
  answerAll();
  await reached(4);
  const last = takes[2]?.();
  expect(last?.phase).toBe("sending");
  // By then the service can be asked about it for as long as about any other.
  expect(last?.intent?.at).toBe("2026-03-01T12:01:00.000Z");
});

test.each([
  ["a service", {}, 8],
  ["a service that takes few", { modelKey: askable.key }, 4],
])("of a batch %s is sent no more at once than it takes", async (_, members, most) => {
  let here = 0;
  const picture: Picture = async () => {
    here += 1;
    await nextTurn();
    if (here > most) throw new Error("too many requests");
    here -= 1;
    return { data: PNG };
  };
  const { runner, end, calls } = desk({ picture });
  const takes = Array.from({ length: 30 }, () => runner.generate(request(members)));
  // The phase written at the press already tells who got a place: the rest of the thirty stand as
  // queued.
  expect(takes.filter(({ phase }) => phase === "sending")).toHaveLength(most);
  for (const take of takes) expect((await end(take))?.status).toBe("succeeded");
  expect(calls).toHaveLength(30);
});

test("what still waits is not sent to a model that billed past its price meanwhile", async () => {
  let offered = catalog;
  const { runner, end, calls } = desk(
    { picture: draws(0.9) },
    {
      catalog: () => offered,
      priceBroken: (key) => {
        // Billing 0.9 breaks the price, and the model leaves the catalog. The fifth and sixth take
        // look it up again in goes, find nothing and fail unsent.
        offered = { ...catalog, image: catalog.image.filter((model) => model.key !== key) };
      },
    },
  );
  const asked = request({ modelKey: askable.key });
  const takes = Array.from({ length: 6 }, () => runner.generate(asked));
  const ends = await Promise.all(takes.map(end));
  expect(calls).toHaveLength(4);
  expect(said(ends[5] ?? null)).toBe(
    `failed · no cost · ${askable.label} is no longer offered at this price: nothing was sent.`,
  );
});

test("what still waits is not sent for more than its press showed", async () => {
  let offered = catalog;
  const { runner, end, calls } = desk({ picture: draws(0.1) }, { catalog: () => offered });
  const takes = Array.from({ length: 10 }, () => runner.generate(request()));
  const pricing = { kind: "image", perImage: 0.2 } as const;
  // Eight takes are already marked as sending and are not priced again. The two that wait are, and
  // 0.2 is more than the estimate on their records.
  offered = { ...catalog, image: catalog.image.map((model) => ({ ...model, pricing })) };
  const ends = await Promise.all(takes.map(end));
  expect(calls).toHaveLength(8);
  expect(said(ends[9] ?? null)).toContain("is no longer offered at this price: nothing was sent.");
});

test("a take that another desk gave up while it waited is not sent", async () => {
  const { runner, store, takes, reached, answerAll } = crowded();
  const waiting = takes[2]?.();
  if (!waiting) throw new Error("no take waits");
  const givenUp: Take = { ...waiting, status: "failed" };
  // This goes to the folder behind the runner's back, whose own copy still says queued. When the
  // turn comes, goes must read the record from disk to notice.
  store.saveGeneration(givenUp);
  // Both calls must be open before answerAll, which can answer only those that have arrived.
  await reached(2);
  answerAll();
  while (runner.active().length > 0) await nextTurn();
  await reached(2);
  expect(takes[2]?.()).toEqual(givenUp);
});

test("a take that waits as the desk quits is not sent, and reads as unsent", async () => {
  const { runner, takes, calls, reached, answerAll } = crowded();
  await reached(2);
  runner.stopSending();
  answerAll();
  // A third call would never be answered and would keep its take active for ever, so the loop also
  // ends on a surplus call.
  while (runner.active().length > 0 && calls.length === 2) await nextTurn();
  expect(calls).toHaveLength(2);
  expect(takes[2]?.()).toMatchObject({ status: "submitting", phase: "queued" });
});

/* A service that takes a picture on only later */

const held = (waitMs = 5000) => new Busy("OpenRouter 402: held", 402, waitMs, "creditHeld");

test("what a service takes on only later stands as unsent until then, and is sent again", async () => {
  let asked = 0;
  const picture: Picture = async () => {
    if (++asked < 3) throw held();
    return { data: PNG, costUsd: 0.1 };
  };
  const { runner, told, end } = desk({ picture });
  expect(said(await end(runner.generate(request())))).toBe("succeeded · 0.1 by provider");
  // Each refusal puts the take back to queued on record before the wait, and goes writes it as
  // sending again before the next call. The landed take has no phase.
  expect(told.map(({ phase }) => phase)).toEqual([
    ...["sending", "queued", "sending", "queued", "sending"],
    undefined,
  ]);
});

test("a batch that is more than the credit holds at once is made all the same", async () => {
  let here = 0;
  const picture: Picture = async () => {
    // The credit covers two pictures at a time. Every picture that arrives clears the provider's
    // shared patience, so the refusals of thirty takes don't add up to an end.
    if (here === 2) throw held();
    here += 1;
    await nextTurn();
    await nextTurn();
    here -= 1;
    return { data: PNG };
  };
  const { runner, end } = desk({ picture });
  const takes = Array.from({ length: 30 }, () => runner.generate(request()));
  for (const take of takes) expect((await end(take))?.status).toBe("succeeded");
});

// Waits of 5 seconds allow the first send and 60 more, five minutes in all. A wait of a day is
// longer than that, so the first refusal already ends the take.
test.each([
  ["for ever", 5000, 61],
  ["until tomorrow", 86_400_000, 1],
])("a picture that a service puts off %s ends free of charge", async (_, waitMs, sends) => {
  const { runner, end, calls } = desk({ picture: fails(held(waitMs)) });
  expect(said(await end(runner.generate(request())))).toBe(
    "failed · no cost · creditHeld · OpenRouter 402: held",
  );
  expect(calls).toHaveLength(sends);
});

test("a quit while a service puts a picture off leaves it unsent", async () => {
  const { runner, store, end, calls } = desk(
    { picture: fails(held()) },
    {
      // The runner sleeps after it has written the take as queued, so a quit at this moment finds
      // it unsent. Once awake, goes sees that sending has stopped and leaves the record alone.
      sleep: async () => {
        expect(store.generation(take.id)?.phase).toBe("queued");
        runner.stopSending();
      },
    },
  );
  const take = runner.generate(request());
  expect(said(await end(take))).toBe("submitting · no cost · queued");
  expect(calls).toHaveLength(1);
  // A second desk on the same store stands for the next start. It knows nothing of the take but
  // its record.
  const next = desk({ picture: draws() }, {}, store);
  next.runner.resume(store);
  expect(said(await next.end(take))).toBe(
    "failed · no cost · The app stopped before this request was sent. Nothing was billed.",
  );
  expect(next.calls).toEqual([]);
});

test("a picture that is put off is not sent again where its record no longer says that it is unsent", async () => {
  const { runner, store, told, calls } = desk({ picture: fails(held()) });
  const take = runner.generate(request());
  // The press has saved its record by now, so the first write to fail is the one that would mark
  // the take as queued. Without it the refusal becomes the take's end.
  store.saveGeneration = () => {
    throw new Error("No space left.");
  };
  while (runner.active().length > 0) await nextTurn();
  expect(calls).toHaveLength(1);
  expect(said(told.findLast(({ id }) => id === take.id) ?? null)).toBe(
    "failed · no cost · creditHeld · OpenRouter 402: held",
  );
});

test("a clip is sent while more pictures than go at once wait for credit", async () => {
  // This sleep never ends, so each refused picture goes on waiting. The clip gets its turn because
  // a take held for credit leaves its place in the line.
  const sleep = () => new Promise<void>(() => {});
  const { runner, calls } = desk({ picture: fails(held()), ...films(fails(held())) }, { sleep });
  for (const ask of [...times(20, request()), clip()]) runner.generate(ask);
  await expect.poll(() => calls).toContain("submit");
});

test("a service that has too many requests is sent no more pictures than go there at once", async () => {
  const tooMany = new Busy("OpenRouter 429: slow down", 429, 5000);
  const sleep = () => new Promise<void>(() => {});
  const { runner, calls } = desk({ picture: fails(tooMany) }, { sleep });
  // Without a held credit as the reason, a refused take keeps its place while it sleeps. Eight
  // places stay taken, and the other twelve pictures are not sent.
  times(20, request()).map(runner.generate);
  await expect.poll(() => calls.length).toBe(8);
});

test("a board waits no longer for credit that never comes back than one picture, nor does the next board", async () => {
  const clock = createClock();
  const { runner, end, calls } = desk({ picture: fails(held(60_000)) }, clock);
  // Both boards share one desk and one clock. The patience is dropped when the last take to the
  // provider ends, so the second board gets five minutes of its own, up to minute 10.
  for (const minutes of [5, 10]) {
    const takes = times(12, request({ modelKey: askable.key })).map(runner.generate);
    for (const take of takes) expect((await end(take))?.errorCode).toBe("creditHeld");
    expect(clock.now() - Date.parse(NOW)).toBe(minutes * 60_000);
  }
  // Four go at once, and are asked for once a minute.
  expect(calls.length).toBeLessThanOrEqual(2 * (12 + 4 * 5 + 12));
});

test("takes wait on for credit for as long as others are made", async () => {
  const clock = createClock();
  let free = clock.now();
  const picture: Picture = async () => {
    if (clock.now() < free) throw held(60_000);
    // Each picture blocks the next for four minutes, less than the five that a wait may last. The
    // tenth can't be made before minute 36, which works because every arrival starts the patience
    // afresh.
    free += 4 * 60_000;
    return { data: PNG };
  };
  const { runner, end } = desk({ picture }, clock);
  const takes = times(10, request()).map(runner.generate);
  for (const take of takes) expect((await end(take))?.status).toBe("succeeded");
});

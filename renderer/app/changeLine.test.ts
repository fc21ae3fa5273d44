import { beforeEach, expect, test, vi } from "vitest";
import type { ApplyAnswer, IntentEnvelope } from "../../shared/intents.ts";
import { fakeBridge } from "./bridge.fixture.ts";
import { change, finishChanges, holdForRefused, inLine } from "./changeLine.ts";
import { folderView } from "./folder.fixture.ts";
import { setFolderSnapshot } from "./folder.ts";

let desk: ReturnType<typeof fakeBridge>;
/** Main's answers are held until they are let go, each with the view that tells of its change. */
let answers: (() => void)[];

beforeEach(() => {
  answers = [];
  setFolderSnapshot(null);
  setFolderSnapshot(folderView());
  desk = fakeBridge({}, { apply: held });
  vi.stubGlobal("mivo", desk.mivo);
  vi.stubGlobal("document", { activeElement: null });
  vi.stubGlobal("HTMLElement", class {});
});

const held = ({ rev }: IntentEnvelope) =>
  new Promise<ApplyAnswer>((answer) =>
    answers.push(() => {
      setFolderSnapshot(folderView({ rev: rev + 1 }));
      answer({ ok: true, rev: rev + 1, inverse: null });
    }),
  );

const accept = { type: "acceptPlan" } as const;
const sent = () => desk.asked("apply").map(([envelope]) => (envelope as IntentEnvelope).rev);
const turn = () => new Promise(setImmediate);

test("a change starts once the one before is back, and is made of what came with it", async () => {
  const seen: number[] = [];
  const made = [1, 2].map(() =>
    change(({ rev }) => {
      seen.push(rev);
      return accept;
    }),
  );
  await turn();
  expect(sent()).toEqual([1]);
  answers[0]?.();
  await turn();
  expect([sent(), seen]).toEqual([
    [1, 2],
    [1, 2],
  ]);
  answers[1]?.();
  expect(await Promise.all(made)).toMatchObject([{ rev: 2 }, { rev: 3 }]);
});

test("a change that a landed take outran is made anew, and one that is decided is not", async () => {
  desk.answers.apply = ({ rev }) => {
    if (rev > 1) return { ok: true, rev, inverse: null };
    setFolderSnapshot(folderView({ rev: 2 }));
    return { ok: false, rev: 2, message: "This changed.", refusal: { code: "stale" } };
  };
  expect(await change(() => accept)).toMatchObject({ rev: 2 });
  expect(sent()).toEqual([1, 2]);

  setFolderSnapshot(folderView());
  await expect(change(accept)).rejects.toThrow("This changed.");
  setFolderSnapshot(folderView());
  await expect(inLine((apply) => apply(() => accept, { rev: 1 }))).rejects.toThrow("This changed.");
  expect(sent()).toEqual([1, 2, 1, 1]);
});

test("the steps of a turn stay together, and a failure is its caller's alone", async () => {
  const both = inLine(async (apply) => {
    await apply(accept);
    await apply(accept);
    throw new Error("No third step.");
  });
  const next = change(accept);
  const finished = finishChanges();
  for (const place of [0, 1]) {
    await turn();
    expect(answers).toHaveLength(place + 1);
    answers[place]?.();
  }
  await expect(both).rejects.toThrow("No third step.");
  await turn();
  answers[2]?.();
  expect(await next).toMatchObject({ rev: 4 });
  expect(await finished).toBe(true);
});

test("another folder ends the line without a word, and no change reaches it", async () => {
  const under = inLine(async (apply) => {
    await apply(accept);
    return apply(accept);
  });
  const waiting = change(accept);
  await turn();
  setFolderSnapshot(folderView({ root: "/elsewhere" }));
  answers[0]?.();
  expect(await Promise.all([under, waiting])).toEqual([null, null]);
  expect(sent()).toHaveLength(1);
});

test("nothing that rests on the folder goes on past a text that was refused", async () => {
  const show = vi.fn();
  const settled = holdForRefused(show);
  expect(await finishChanges()).toBe(false);
  expect(show).toHaveBeenCalledTimes(1);
  settled();
  expect(await finishChanges()).toBe(true);
});

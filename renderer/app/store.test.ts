/*
 * Runs the window's store against a fake bridge, with main's answers and events played by hand.
 * `open` creates the store and follows main at once, so the first reads are already under way when
 * a test begins. Toasts leave by timers, which is why the clock is faked and moved to exact
 * milliseconds. The language, the folder snapshot and the first frame are module state outside the
 * store, so they outlast a single test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Take } from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import { copy } from "../../shared/values.ts";
import type { AgentEvent } from "../../shared/writer/events.ts";
import { production, shot } from "../takes/takes.fixture.ts";
import { fakeBridge } from "./bridge.fixture.ts";
import { folderView } from "./folder.fixture.ts";
import { currentFolderSnapshot, currentRev, subscribeFolder } from "./folder.ts";
import { firstFrame, tellFirstFrame } from "./late.tsx";
import { createStore } from "./store.tsx";
import { applyWindowLanguage, currentLanguage } from "./words.ts";

/** What the page finds. */
const querySelector = vi.fn((): object | null => null);

beforeEach(() => {
  vi.useFakeTimers();
  // Setting a language writes to `documentElement`, and a toast asks `querySelector` for the focus
  // before it leaves.
  vi.stubGlobal("document", { documentElement: {}, querySelector });
});
afterEach(async () => {
  vi.useRealTimers();
  // The language is shared by the module, so a test that chose French would otherwise change the
  // wording in the next.
  await applyWindowLanguage("en");
});

function open(desk = fakeBridge()) {
  vi.stubGlobal("mivo", desk.mivo);
  // The global bridge has to be in place first, since the store's actions and `follow` call `mivo`
  // directly.
  const store = createStore(desk.mivo.boot);
  const end = store.follow();
  return { desk, store, end, texts: () => store.get().toasts.map(({ text }) => text) };
}

test("four toasts are kept, each for as long as it takes to read", () => {
  const { store, texts } = open();
  const { toast } = store.get();
  toast("first");
  toast("info");
  toast("pressed", "ok", { label: "Undo", run() {} });
  toast("caution", "caution");
  toast("error", "error");
  // The fifth toast pushes out the oldest: three are kept and the new one is added.
  expect(texts()).toEqual(["info", "pressed", "caution", "error"]);
  // Only a plain toast without an action leaves after 3600 ms. The other three stay for 7000 ms,
  // so they are still there at 3600 + 3399 = 6999 and gone one millisecond later.
  vi.advanceTimersByTime(3600);
  expect(texts()).toEqual(["pressed", "caution", "error"]);
  vi.advanceTimersByTime(3399);
  expect(texts()).toHaveLength(3);
  vi.advanceTimersByTime(1);
  expect(texts()).toEqual([]);
});

test("what is told again and again is there once, as the newest", () => {
  const { store, texts } = open();
  // A toast with the same text replaces the earlier one and goes to the end, so “full” ends up
  // after “undone”. Timers of replaced toasts still run, but find no toast with their id.
  for (const text of ["full", "undone", "full", "full"]) store.get().toast(text, "error");
  expect(texts()).toEqual(["undone", "full"]);
  vi.advanceTimersByTime(7000);
  expect(texts()).toEqual([]);
});

test("no toast goes while the keyboard is on the press of one", () => {
  const { store, texts } = open();
  store.get().toast("error", "error");
  // Answers one question only: at 7000 ms the focus is on a toast, which gives it 3600 ms more. At
  // 10,600 ms the page finds nothing and the toast goes.
  querySelector.mockReturnValueOnce({});
  vi.advanceTimersByTime(10_599);
  expect(texts()).toEqual(["error"]);
  vi.advanceTimersByTime(1);
  expect(texts()).toEqual([]);
});

test("a view is there for code outside the page before it is drawn", () => {
  const { desk, store, end } = open();
  let drawn: unknown;
  const stop = subscribeFolder(() => {
    drawn = store.get().project;
  });
  desk.tell("onProject", folderView({ rev: 4 }));
  // The null shows that the subscriber ran before the store had the view, whereas an undefined
  // would mean that it never ran. The snapshot must come first, so that its readers have the new
  // revision.
  expect([drawn, currentRev()]).toEqual([null, 4]);
  expect(store.get().project).toBe(currentFolderSnapshot());
  stop();

  store.get().setProject(null);
  expect([store.get().project, currentFolderSnapshot()]).toEqual([null, null]);
  end();
  // After `end` the subscriptions are gone, so a further view from main leaves the store as it is.
  desk.tell("onProject", folderView());
  expect(store.get().project).toBeNull();
});

test("what main repeats draws nothing again", async () => {
  const project = folderView({ generations: [take()] });
  const { desk, store } = open(fakeBridge({ project }));
  const before = store.get();
  // Providers are read once on following and once more after 4000 ms, hence the two requests.
  await vi.advanceTimersByTimeAsync(4000);
  expect(desk.asked("providers")).toHaveLength(2);
  desk.tell("onProject", copy(project));
  desk.tell("onProviders", copy(before.providers));
  // The copies are equal but new objects. Identity is checked, not equality, since a new state
  // object would draw every reader again.
  expect(store.get()).toBe(before);

  const changed = take({ status: "failed" });
  desk.tell("onProject", copy({ ...project, generations: [changed, take({ id: "gen_2" })] }));
  // Even when the takes change, the unchanged parts of the project keep their identity.
  expect(store.get().project?.file).toBe(project.file);
});

test("what can't be read at the start stays as it was", async () => {
  const unreadable = () => {
    throw new Error("no");
  };
  const desk = fakeBridge({}, { appInfo: unreadable, providers: unreadable, catalog: unreadable });
  const { store } = open(desk);
  const before = store.get();
  await vi.advanceTimersByTimeAsync(4000);
  expect(store.get()).toBe(before);
  // Failures are swallowed only for the reads that `follow` starts by itself. A caller who asks
  // for a refresh is told of the failure.
  await expect(before.refreshProviders()).rejects.toThrow("no");
});

const links = { productionId: "prod_1", shotId: "shot_2" };
const clip = (status: Take["status"], id = "gen_1") =>
  take({ id, links, status, provider: "openrouter", model: "m", modelLabel: "Sunburst" });

test("a take is told of when it ends, once, by its place in the episode", () => {
  const productions = [production([shot("shot_1"), shot("shot_2")])];
  const generations = [clip("running"), clip("succeeded", "gen_seen")];
  const { desk, texts } = open(fakeBridge({ project: folderView({ productions, generations }) }));
  // The first event repeats the status known from the project, the second changes it and is told,
  // and the third equals what was told last.
  for (const status of ["running", "succeeded", "succeeded"] as const) {
    desk.tell("onGeneration", clip(status));
  }
  // Its record was written once more, for its cost.
  desk.tell("onGeneration", clip("succeeded", "gen_seen"));
  expect(texts()).toEqual(["Shot 2 · Sunburst · Image landed"]);
});

test("takes that were billed above their prices are told of by themselves", () => {
  const { desk, texts } = open();
  // The takes alternate between the two kinds of news. Each kind has its own topic and count, so
  // 0.1 and 0.1 make one toast, 0.5 and 0.6 the other.
  for (const [id, costUsd] of Object.entries({ gen_a: 0.1, gen_b: 0.5, gen_c: 0.1, gen_d: 0.6 })) {
    desk.tell("onGeneration", { ...clip("succeeded", id), costUsd, costSource: "provider" });
  }
  expect(texts()).toEqual(["2 takes landed", "2 takes landed, billed over their prices"]);
});

test("a batch that lands, or fails for one reason, is one toast that counts", () => {
  const { desk, texts } = open();
  for (let n = 0; n < 36; n++) {
    desk.tell("onGeneration", clip("succeeded", `gen_${n}`));
    // Each landing comes 3000 ms after the last, within the 3600 ms of a plain toast. The toast
    // keeps its id and starts its time again, so the count goes on to 36.
    vi.advanceTimersByTime(3000);
  }
  expect(texts()).toEqual(["36 takes landed"]);
  const failed = (id: string, error: string) => ({ ...clip("failed", id), error });
  desk.tell("onGeneration", failed("gen_a", "OpenRouter 402: no"));
  desk.tell("onGeneration", failed("gen_b", "OpenRouter 500: no"));
  desk.tell("onGeneration", failed("gen_c", "OpenRouter 402: no"));
  // The reason is part of the topic: both 402 failures share a toast, which keeps its place when
  // the second one arrives, and the 500 stands alone.
  expect(texts()).toEqual([
    "36 takes landed",
    "2 takes · Sunburst: OpenRouter did not make these takes: the account has no credit left for them.",
    "Sunburst: OpenRouter did not make this take.",
  ]);
  // Now the toast for the batch has gone, while the failures have their longer time. The late take
  // therefore starts a new count at one.
  vi.advanceTimersByTime(3600);
  desk.tell("onGeneration", clip("succeeded", "gen_late"));
  expect(texts()).toHaveLength(3);
  expect(texts()).toContain("Sunburst · Image landed");
});

test("a run that cost more than was held for it is told of, any other is not", () => {
  const { desk, store, texts } = open();
  const failed: AgentEvent = { runId: "run_1", type: "error", error: "Lost." };
  desk.tell("onAgent", failed);
  expect(texts()).toEqual([]);
  const beyond = { costUsd: 0.2, reservedUsd: 0.1, provider: "OpenRouter" };
  desk.tell("onAgent", { ...failed, beyond });
  expect(store.get().toasts).toMatchObject([{ tone: "caution", text: /OpenRouter/ }]);
});

test("main's answer to a choice is what the window shows", async () => {
  const { desk, store } = open();
  // The creator asks for “system” and main answers with the language that this comes to; the
  // window keeps both.
  desk.answers.setLanguage = () => "fr";
  await store.get().chooseLanguage("system");
  expect(store.get().info).toMatchObject({ language: "fr", languagePreference: "system" });
  expect(currentLanguage()).toBe("fr");
  desk.answers.setPreviews = () => false;
  // Main answers false to a request for true, and its answer wins.
  await store.get().choosePreviews(true);
  await store.get().chooseHideAccount(true);
  expect(store.get().info).toMatchObject({ previews: false, hideAccount: true });
});

test("of two quick choices of a language the last one holds", async () => {
  const { store } = open();
  await applyWindowLanguage("en");
  const { chooseLanguage } = store.get();
  // French may take longer to load than English, so its words can arrive after the second choice.
  // Neither the info nor the words may then fall back to French.
  await Promise.all([chooseLanguage("fr"), chooseLanguage("en")]);
  expect([store.get().info.language, currentLanguage()]).toEqual(["en", "en"]);
});

test("main takes a start for one that went well once its page is drawn", async () => {
  const appInfo = vi.fn(() => fakeBridge().mivo.boot.info);
  open(fakeBridge({}, { appInfo }));
  await Promise.resolve();
  // `firstFrame` is one promise for the whole module and stays settled once told. A test above
  // that called `tellFirstFrame` would make this check fail.
  expect(appInfo).not.toHaveBeenCalled();
  tellFirstFrame();
  // The store began waiting on this promise earlier, so its callback has run by the time the test
  // goes on.
  await firstFrame;
  expect(appInfo).toHaveBeenCalled();
});

/*
 * Checks that words begun in a field, but not yet saved, reach their record when the folder is
 * opened again, and only in the folder they belong to. Each test keeps a text with `keepText`,
 * passes a view to `takeUpTexts` and reads what the fake bridge was asked to apply. The folder
 * snapshot is shared module state, so it is set before placing a text and again on each opening.
 * Changes are sent asynchronously, which is why `finishChanges` is awaited before anything is
 * checked.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { ProjectView } from "../../../shared/folder.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import { cueText, shotText, spokenText } from "../../episode/script/texts.ts";
import { episodeKey } from "../../episode/state/episodeStore.ts";
import { takeUndoStep } from "../../episode/state/undo.ts";
import {
  beatText,
  castText,
  filmText,
  placeText,
  plantText,
  showText,
} from "../../show/rules/texts.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { keepText, placeNow } from "../begunTexts.ts";
import { fakeBridge } from "../bridge.fixture.ts";
import { finishChanges } from "../changeLine.ts";
import { setFolderSnapshot } from "../folder.ts";
import { takeUpTexts, textAt } from "./takeUpTexts.ts";

const [episode] = lastBoatHome.productions;
const [scene] = episode?.sequences ?? [];
const [shot] = scene?.shots ?? [];
if (!episode || !scene || !shot) throw new Error("no shot");
const { root, file } = lastBoatHome;

test.each([
  showText("title"),
  beatText(2, "cliffhanger"),
  filmText("pitch"),
  plantText(1, "payoff"),
  castText("char_ines", "role"),
  placeText("place_booth", "look"),
  shotText(episode.id, shot.id, "camera"),
  spokenText(episode.id, shot.id, "delivery"),
  cueText(episode.id, scene.id),
])("the text at $at is found by its name alone", (text) => {
  // The round trip through JSON leaves plain data only, as after storage, so the lookup can rest
  // on nothing but the place itself.
  const found = textAt(JSON.parse(JSON.stringify(text.at)));
  expect(found?.at).toEqual(text.at);
  // Finding the same place is not enough: the text found must also write the same change.
  expect(found?.write(lastBoatHome, "New", "Old")).toEqual(text.write(lastBoatHome, "New", "Old"));
});

let desk: ReturnType<typeof fakeBridge>;
/**
 * Any intent would do here: the test only looks for this very value on the undo stack.
 */
const inverse: WindowIntent = { type: "acceptPlan" };

beforeEach(() => {
  setFolderSnapshot(null);
  setFolderSnapshot(lastBoatHome);
  desk = fakeBridge({}, { apply: ({ rev }) => ({ ok: true, rev, inverse }) });
  vi.stubGlobal("mivo", desk.mivo);
  // With no active element and an empty `HTMLElement`, no field counts as being written in.
  vi.stubGlobal("document", { activeElement: null });
  vi.stubGlobal("HTMLElement", class {});
});

const begin = (text: string) =>
  keepText({
    ...placeNow(["shot", episode.id, shot.id, "description"]),
    text,
    seen: shot.description,
  });
async function open(view: ProjectView): Promise<void> {
  setFolderSnapshot(view);
  takeUpTexts(view, vi.fn());
  await finishChanges();
}
const saved = () => desk.asked("apply").map(([envelope]) => envelope);

test("a shot's text that was begun is saved without its field, and can be undone", async () => {
  begin("A gull cries.");
  await open(lastBoatHome);
  const patch = { description: "A gull cries." };
  expect(saved()).toMatchObject([{ intent: { type: "editShowShot", shotId: shot.id, patch } }]);
  // The step lies under the episode's own key, so the episode's Undo finds it.
  expect(takeUndoStep(episodeKey({ root }, episode.id))).toEqual([inverse]);
});

test("words for a shot that is gone are told once", async () => {
  const told = vi.fn();
  desk.answers.apply = ({ rev }) => ({
    ok: false,
    rev,
    refusal: { code: "unknown_shot" },
    message: "That shot is gone.",
  });
  keepText({ ...placeNow(["shot", episode.id, "shot_gone", "sound"]), text: "Gulls" });
  // The second round finds nothing left to take up, so the refusal is not told again.
  for (const _ of [1, 2]) {
    takeUpTexts(lastBoatHome, told);
    await finishChanges();
  }
  expect(told.mock.calls).toEqual([["That shot is gone. You wrote: “Gulls”"]]);
});

// The copy differs in root and identity and gets nothing, and its opening must leave the kept text
// in place. The renamed folder differs in root alone, so its identity still matches.
test("a folder that was renamed has its texts, and a copy has none, wherever the first one is", async () => {
  begin("A gull cries.");
  await open({ ...lastBoatHome, root: "/copy", identity: "2 2" });
  expect(saved()).toEqual([]);
  await open({ ...lastBoatHome, root: "/renamed" });
  expect(saved()).toHaveLength(1);
});

test("a folder that was put back from a copy of it has its texts", async () => {
  begin("A gull cries.");
  // The reverse case: the identity is new but the root is the same, which is enough.
  await open({ ...lastBoatHome, identity: "2 2" });
  expect(saved()).toHaveLength(1);
});

test("a show that has the folder's name by now is given no text of the one before", async () => {
  begin("A gull cries.");
  // Root and identity both match here, yet another project id in the file rules the text out.
  await open({ ...lastBoatHome, file: { ...file, id: "prj_other" } });
  expect(saved()).toEqual([]);
});

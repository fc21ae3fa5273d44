import { vi } from "vitest";
import type { BootSnapshot } from "../../../shared/bridge.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { ApplyAnswer, IntentEnvelope, WindowIntent } from "../../../shared/intents.ts";
import type { Shot, Take } from "../../../shared/records.ts";
import { type Answers, fakeBridge } from "../../app/bridge.fixture.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { currentFolderSnapshot, setFolderSnapshot } from "../../app/folder.ts";
import { catalog, ines, landed, production, shot, show } from "../../takes/takes.fixture.ts";
import { episodeData, isWritable } from "./data.ts";
import { episodeKey } from "./episodeStore.ts";

/** An open episode outside of any page, and a main process that makes its picks and renames. */

export const ID = "prod_1";

export const pictureFor = (shotId: string, id: string, members: Partial<Take> = {}): Take =>
  landed(id, { links: { role: "picture", productionId: ID, shotId }, ...members });

let folders = 0;

/** Each is a folder of its own: what the window keeps of one is nothing to another. */
export const episodeView = (shots: Shot[], members: Partial<ProjectView> = {}): ProjectView => {
  folders += 1;
  const empty = folderView();
  return folderView({
    root: `/shows/${folders}`,
    file: { ...empty.file, id: `prj_${folders}`, show: show({ crew: undefined }) },
    characters: [ines],
    productions: [production(shots)],
    ...members,
  });
};

export function openEpisode(
  view: ProjectView,
  answers: Partial<Answers> = {},
  boot: Partial<BootSnapshot> = {},
) {
  const desk = fakeBridge(boot, { apply, ...answers });
  vi.stubGlobal("mivo", desk.mivo);
  vi.stubGlobal("document", { activeElement: null });
  vi.stubGlobal("HTMLElement", class {});
  vi.stubGlobal("localStorage", { getItem: () => null, setItem() {} });
  setFolderSnapshot(view);
  return {
    ...desk,
    key: episodeKey(view, ID),
    intents: () => desk.asked("apply").map(([envelope]) => (envelope as IntentEnvelope).intent),
  };
}

export function now(): ProjectView {
  const view = currentFolderSnapshot();
  if (!view) throw new Error("no folder is open");
  return view;
}

/** As main tells that the folder has changed. */
export function push(members: Partial<ProjectView>): ProjectView {
  setFolderSnapshot({ ...now(), rev: now().rev + 1, ...members });
  return now();
}

export const dataNow = (episode = ID) => {
  const beside = { catalog, lengths: {}, awaited: new Set<never>(), writable: isWritable(now()) };
  const data = episodeData(now(), episode, beside);
  if (!data?.work) throw new Error("no plan");
  return { ...data, work: data.work };
};

const withShot = (shotId: string, members: Partial<Shot>): ProjectView["productions"] =>
  now().productions.map((one) => ({
    ...one,
    sequences: one.sequences.map((scene) => ({
      ...scene,
      shots: scene.shots.map((each) => (each.id === shotId ? { ...each, ...members } : each)),
    })),
  }));

/** The Undo of each change is the same change with what stood there before. */
function apply({ intent }: IntentEnvelope): ApplyAnswer {
  let inverse: WindowIntent | null = null;
  if (intent.type === "pickForShot") {
    const { shotId, takeId } = intent;
    const before = now().productions[0]?.sequences[0]?.shots.find(({ id }) => id === shotId);
    inverse = { ...intent, takeId: before?.picture ?? null };
    push({ productions: withShot(shotId, { picture: takeId ?? "" }) });
  } else push({});
  return { ok: true, rev: now().rev, inverse };
}

export { shot };

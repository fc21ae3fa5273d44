/*
 * Answers the window's calls about folders and guards the paths it sends. Opening goes through the
 * shared opener, or for a sample through a copy made first. A change passes two stages: the
 * project file must be readable, then the applier runs and the window is sent the new view. Calls
 * that need an open folder get it from `folder.required()`, which fails when there is none.
 */
import { join } from "node:path";
import { CHANNELS } from "../../../shared/bridge.ts";
import type { Desk } from "../../agent/desk.ts";
import type { TimingReader } from "../../cut/timingReader.ts";
import type { Application } from "../../shell/types.ts";
import { PROJECT_FILE, projectFile } from "../../store/paths.ts";
import { inWords, projectFileIn } from "../../store/projectFileIn.ts";
import { reasonOf } from "../../store/recordFiles.ts";
import { placeSample, readManifest, SAMPLES } from "../../store/samples.ts";
import { inside } from "../../store/within.ts";
import { tm } from "../../strings/lookup.ts";
import type { OpenFromMenuOrBridge } from "../folders/asking.ts";
import { listed } from "../folders/names.ts";
import type { Folders } from "../folders/opening.ts";
import type { Places } from "../folders/places.ts";
import type { Handle } from "../gate/gate.ts";
import type { OpenFolder } from "../openFolder.ts";
import type { Settings } from "../settings.ts";

/** The window's calls about folders: which there are, opening and leaving them, and changes of the open one. */

export interface FolderCalls {
  shell: Pick<Application, "revealFile" | "openFolder">;
  folder: OpenFolder;
  folders: Folders;
  openFromMenuOrBridge: OpenFromMenuOrBridge;
  places: Places;
  settings: Settings;
  /** Where the sample shows lie that ship. */
  samples: string;
  desk: Pick<Desk, "applier" | "version">;
  timing: TimingReader;
}

export function answerFolders(handle: Handle, calls: FolderCalls): void {
  const { shell, folder, folders, places, settings, timing } = calls;
  const { applier, version } = calls.desk;

  /** The creator's own copy of a sample. */
  function sampleCopy(id: string): string {
    // Two places are in play: `calls.samples` holds what ships, and this is where the creator's
    // copies go.
    const samples = join(places.mivoHome, SAMPLES);
    try {
      return placeSample({ bundle: calls.samples, samples, id, version }).root;
    } catch (error) {
      // One known reason gets its own words; any other error goes on as it came.
      throw reasonOf(error) === "sample_missing" ? new Error(tm("errors.sample.missing")) : error;
    }
  }

  handle(CHANNELS.recentProjects, () => listed(settings.read().recent));
  handle(CHANNELS.openProject, (root, wish) =>
    calls.openFromMenuOrBridge(root, {
      readOnly: wish?.readOnly === true,
      dropped: wish?.dropped === true,
    }),
  );
  handle(CHANNELS.samples, () => readManifest(calls.samples));
  handle(CHANNELS.openSample, (id) => {
    const opened = folders.open(sampleCopy(id));
    // A folder in use comes back as a value with `held` and not as an error, so it is turned into
    // one here.
    if ("held" in opened) throw new Error(tm("errors.folderInUse"));
    return opened;
  });
  handle(CHANNELS.closeProject, folders.close);
  handle(CHANNELS.apply, (envelope) => {
    const { root } = folder.required();
    try {
      // Read for its failure alone. A throw here leaves before the second `try`, so
      // `folder.push()` below doesn't run for a folder that is gone.
      projectFileIn(root);
    } catch (error) {
      // The window keeps the creator's text until it is told that the folder is back.
      folders.missesFile();
      throw error;
    }
    try {
      // The `finally` runs before this result leaves, so the window is sent the new view ahead of
      // the answer to its call.
      return applier.apply(envelope);
    } catch (error) {
      throw inWords(error);
    } finally {
      // A change that failed may have written a part of it.
      folder.push();
    }
  });
  handle(CHANNELS.mediaTiming, (path) => timing(folder.required().root, path));
  handle(CHANNELS.reveal, async (path) => {
    if (path === "" && !folder.store()) return shell.openFolder(places.sheetPath());
    const { root } = folder.required();
    // `inside` gives null for a path that leads out of the folder, such as "../secret", and the
    // call is refused before the shell sees it.
    const file = path === "" ? root : inside(root, path);
    if (file === null) throw new Error("invalid_payload");
    await shell.revealFile(path === PROJECT_FILE ? projectFile(root) : file);
  });
}

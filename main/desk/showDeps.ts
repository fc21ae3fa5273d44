/*
 * Gathers from the desk and its neighbours what the handlers of a show call. Some members are
 * handed on as they are, others are wrapped so that the store, the connection and the catalog are
 * looked up at each call and not fixed when this object is made.
 */
import { EVENTS } from "../../shared/bridge.ts";
import type { CrewReleases } from "../../shared/crews/crews.ts";
import type { Desk } from "../agent/desk.ts";
import type { Writer } from "../agent/writer.ts";
import type { InHiddenFolder } from "../exports/hiddenFolder.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import type { Pictures } from "../shell/types.ts";
import { projectFileIn } from "../store/projectFileIn.ts";
import type { Folders } from "./folders/opening.ts";
import type { Places } from "./folders/places.ts";
import type { OpenFolder } from "./openFolder.ts";
import type { Pickers } from "./pickers.ts";

/** What the presses of a show need of the desk. */

export interface ShowCalls {
  shell: Pick<Pictures, "decodeIsolated">;
  desk: Desk;
  writer: Pick<Writer, "forShows">;
  folder: OpenFolder;
  folders: Folders;
  places: Places;
  pickers: Pickers;
  releases: CrewReleases;
  inHiddenFolder: InHiddenFolder;
}

export function showDeps(calls: ShowCalls): ShowHandlerDeps {
  const { shell, desk, writer, folder, folders, places, pickers } = calls;
  const { releases, inHiddenFolder } = calls;
  const { version, temp, cut, applier, crews, jobs, locks, connections } = desk;
  // The two spreads come first, so a member named below wins over one of the same name in them.
  // Functions such as `places.mivoHome` and `jobs.writingIn` are handed over without their object
  // and so can't rely on `this`.
  return {
    ...writer.forShows,
    ...pickers,
    version,
    temp,
    inHiddenFolder,
    cut,
    applier,
    crews,
    releases,
    // The result of `projectFileIn` isn't used, but if it throws, the caller gets that error and
    // no store.
    store() {
      const store = folder.required();
      projectFileIn(store.root);
      return store;
    },
    home: places.mivoHome,
    open: folders.openToWrite,
    writing: jobs.writingIn,
    rev: folder.clock,
    push: folder.push,
    hold: locks.hold,
    unhold: locks.unhold,
    // Tells only whether there is access, so the handlers learn nothing else about it here.
    connected: () => connections.access("openrouter") !== null,
    emit: (progress) => desk.send(EVENTS.onCut, progress),
    decodePicture: (bytes, mediaType) => shell.decodeIsolated(bytes, mediaType),
    catalog: () => desk.catalog().get(),
  };
}

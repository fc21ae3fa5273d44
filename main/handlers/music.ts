import { mkdirSync, statSync } from "node:fs";
import { rm } from "node:fs/promises";
import { dirname, extname, isAbsolute } from "node:path";
import type { ImportedMusic } from "../../shared/bridge.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import type { Measure } from "../cut/measure.ts";
import { mediaPlace } from "../cut/showPath.ts";
import { copyWhole, newId } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { inPlace } from "./inPlace.ts";
import { productionOf } from "./productionOf.ts";

/** Brings a piece of the creator's own music into an episode. */

/** The extensions of the files that are music. */
export const MUSIC_TYPES = ["mp3", "m4a", "wav", "aif", "aiff", "aac", "flac"];

const isMusic = (file: string, type: string): boolean =>
  isAbsolute(file) &&
  MUSIC_TYPES.includes(type) &&
  statSync(file, { throwIfNoEntry: false })?.isFile() === true;

export function createImportMusic(
  deps: Pick<
    ShowHandlerDeps,
    "store" | "pickMusic" | "applier" | "rev" | "hold" | "unhold" | "push" | "cut"
  >,
  measure: Measure,
): (productionId: string, file?: string) => Promise<ImportedMusic | null> {
  const { applier } = deps;

  function choose(store: ProjectStore, productionId: string, music: string): WindowIntent | null {
    applier.stillWrites(store);
    const answer = applier.apply({
      intent: { type: "editEpisodeSound", productionId, patch: { music } },
      rev: deps.rev(),
      folder: store.file().id,
    });
    if (!answer.ok) throw new Error(answer.message);
    return answer.inverse;
  }

  /** As a movie would find it, which could not be made with music that has no length. */
  async function requireSound(root: string, music: string): Promise<void> {
    const { [music]: seconds = 0 } = await measure(root, [music]);
    // Without the program that reads most kinds, nobody knows.
    if (seconds === 0 && deps.cut.cutAvailable()) throw new Error(tm("show.ownMusicDamaged"));
  }

  async function bring(
    store: ProjectStore,
    productionId: string,
    source: string,
  ): Promise<ImportedMusic> {
    const { root } = store;
    applier.stillWrites(store);
    const type = extname(source).slice(1).toLowerCase();
    if (!isMusic(source, type)) throw new Error("invalid_payload");

    const id = newId("music");
    const music = `media/music/${id}.${type}`;
    const copy = mediaPlace(root, music);
    let inverse: WindowIntent | null;
    deps.hold(root, id);
    try {
      // At once: by the time that its turn came, the show's folder may be moved, and this would make it anew.
      mkdirSync(dirname(copy), { recursive: true });
      await copyWhole(source, copy);
      await requireSound(root, music);
      inverse = choose(store, productionId, music);
    } catch (error) {
      await rm(copy, { force: true });
      throw error;
    } finally {
      deps.unhold(root, id);
    }
    deps.push();
    return { ...store.state(), inverse };
  }

  return async (productionId, file) => {
    const store = deps.store();
    productionOf(store, productionId);
    const source = file ?? (await deps.pickMusic());
    return source === null ? null : inPlace(store, bring(store, productionId, source));
  };
}

import { mkdirSync, rmSync, statSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { type CutForm, cutFilePath, type RenderedMovie } from "../../shared/cut/movieFile.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { type CutPrintRecord, cutCurrent, cutPrint, printOf } from "../cut/print.ts";
import { mediaPlace } from "../cut/showPath.ts";
import { newId, syncFile } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { inPlace } from "./inPlace.ts";
import { type ReadInput, specOf } from "./renderInput.ts";

/** Renders an episode into its folder, and tells whether the movie there is still the one of its records. */

export interface Renders {
  renderCut(productionId: string, which: CutForm): Promise<RenderedMovie>;
  renderCurrent(productionId: string, which: CutForm): Promise<boolean>;
  /** Does work with an episode's movies once all earlier work with them has ended. */
  inTurn<Result>(
    store: ProjectStore,
    productionId: string,
    work: () => Promise<Result>,
  ): Promise<Result>;
}

type RenderDeps = Pick<
  ShowHandlerDeps,
  "store" | "hold" | "unhold" | "cut" | "emit" | "applier" | "push"
>;

export function createRenders(deps: RenderDeps, readInput: ReadInput): Renders {
  /** The last work that was asked for, by folder and episode. */
  const last = new Map<string, Promise<unknown>>();

  const inTurn: Renders["inTurn"] = async ({ root }, productionId, work) => {
    const key = `${root}:${productionId}`;
    const before = last.get(key);
    const turn = before ? before.then(work, work) : work();
    last.set(key, turn);
    try {
      return await turn;
    } finally {
      if (last.get(key) === turn) last.delete(key);
    }
  };

  async function render(
    store: ProjectStore,
    productionId: string,
    which: CutForm,
  ): Promise<RenderedMovie> {
    const { root } = store;
    const spec = specOf(await readInput(store, productionId, which), which);
    const print = mediaPlace(root, printOf(productionId, which));
    const tell = (done: number) => deps.emit({ root, productionId, which, done });
    // At once: by the time that its turn came, the show's folder may be moved, and this would make it anew.
    mkdirSync(dirname(spec.out), { recursive: true });
    rmSync(print, { force: true });
    tell(0);
    const { durationSec } = await deps.cut.renderCut(spec, tell);
    await leavePrint(print, spec, root);

    const path = cutFilePath(productionId, which);
    if (which === "cut") {
      deps.applier.applyMain(store, { type: "cutRendered", productionId, path });
      deps.push();
    }
    tell(1);
    return { path, durationSec };
  }

  return {
    inTurn,
    async renderCut(productionId, which) {
      const store = deps.store();
      const job = newId("cut");
      deps.hold(store.root, job);
      try {
        const rendering = inTurn(store, productionId, () => render(store, productionId, which));
        return await inPlace(store, rendering);
      } finally {
        deps.unhold(store.root, job);
      }
    },
    async renderCurrent(productionId, which) {
      try {
        const store = deps.store();
        const spec = specOf(await readInput(store, productionId, which), which);
        return cutCurrent(store.root, productionId, spec, which);
      } catch {
        return false;
      }
    },
  };
}

/** Without its print a movie counts as out of date, which costs no more than another render. */
export async function leavePrint(print: string, spec: RenderSpec, root: string): Promise<void> {
  try {
    // A power cut must not leave the print of a movie that is not on the disk.
    await syncFile(spec.out);
    const record: CutPrintRecord = { spec: cutPrint(spec, root), bytes: statSync(spec.out).size };
    writeFileSync(print, JSON.stringify(record));
  } catch {
    rmSync(print, { force: true });
  }
}

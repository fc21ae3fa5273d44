import { rmSync } from "node:fs";
import { basename, extname } from "node:path";
import type { OwnPictureAsk } from "../../shared/bridge.ts";
import type { HandlerResult } from "../../shared/handlerResult.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import { PICTURE_MEDIA_TYPES } from "../../shared/pictureHeader.ts";
import { OWN_PICTURE_FOLDER } from "../../shared/takes/ownPictures.ts";
import type { PictureSize } from "../shell/types.ts";
import { MainRefused } from "../store/applier.ts";
import { pendingMayWrite } from "../store/manifests.ts";
import { generationFile } from "../store/paths.ts";
import { newId } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { inPlace } from "./inPlace.ts";
import { productionOf } from "./productionOf.ts";
import { type OwnPicture, readOwnPicture } from "./readOwnPicture.ts";

/** Brings a picture that the creator made into a shot: as the shot's picture, or as the one on which its clip ends. */

type Brought = HandlerResult<{ takeId: string; inverse: WindowIntent | null }> | null;

const EXTENSIONS = { png: ".png", jpeg: ".jpg", webp: ".webp" } as const;

const refused = (code: string, message: string) => ({ ok: false, code, message }) as const;
const shotGone = () => refused("refused", tm("show.ownPictureShotGone"));

/** A header may promise what no decoder can show. */
const decodedAs = (size: PictureSize | null, { width, height }: OwnPicture): boolean =>
  (size?.width === width && size.height === height) ||
  (size?.width === height && size.height === width);

const holdsShot = (store: ProjectStore, { productionId, shotId }: OwnPictureAsk): boolean =>
  productionOf(store, productionId).production.sequences.some(({ shots }) =>
    shots.some(({ id }) => id === shotId),
  );

/** Whether no record of the folder can ever name the copy. */
function isLeftOver(store: ProjectStore, takeId: string, error: unknown): boolean {
  if (error instanceof MainRefused) return true;
  try {
    return !store.hasGeneration(takeId) && !pendingMayWrite(store.root, generationFile(takeId));
  } catch {
    return false;
  }
}

export function createOwnPicture(
  deps: Pick<ShowHandlerDeps, "store" | "pickPicture" | "decodePicture" | "applier" | "push">,
): (ask: OwnPictureAsk) => Promise<Brought> {
  const { applier } = deps;

  function bring(
    store: ProjectStore,
    ask: OwnPictureAsk,
    { data, type }: OwnPicture,
    name: string,
  ): Brought {
    const stem = basename(name, extname(name));
    const path = store.keepMedia(data, stem, EXTENSIONS[type], OWN_PICTURE_FOLDER);
    if (path === null) return refused("folder", tm("show.ownPictureFolder"));
    const take = { id: newId("gen"), path, mediaType: PICTURE_MEDIA_TYPES[type], name };
    try {
      const inverse = applier.applyMain(store, { type: "landOwnPicture", ...ask, take });
      return { ok: true, takeId: take.id, inverse };
    } catch (error) {
      if (isLeftOver(store, take.id, error)) rmSync(store.p(path), { force: true });
      if (error instanceof MainRefused) return refused("refused", error.message);
      throw error;
    } finally {
      deps.push();
    }
  }

  async function bringFrom(
    source: string,
    store: ProjectStore,
    ask: OwnPictureAsk,
  ): Promise<Brought> {
    applier.stillWrites(store);
    if (!holdsShot(store, ask)) return shotGone();
    const picture = await readOwnPicture(source, productionOf(store, ask.productionId).show);
    if (!picture.ok) return picture;
    const decoded = await deps.decodePicture(picture.data, PICTURE_MEDIA_TYPES[picture.type]);
    if (!decodedAs(decoded, picture)) {
      return refused("unreadable", tm("show.ownPictureDamaged"));
    }
    applier.stillWrites(store);
    return bring(store, ask, picture, basename(source));
  }

  return async (ask) => {
    const store = deps.store();
    if (!holdsShot(store, ask)) return shotGone();
    const source = await deps.pickPicture(ask.use);
    return source === null ? null : inPlace(store, bringFrom(source, store, ask));
  };
}

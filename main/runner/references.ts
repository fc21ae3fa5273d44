import { posix } from "node:path";
import { ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { picturesOf } from "../../shared/catalog/takePrice.ts";
import { BLOCKS, type TakeBlock } from "../../shared/catalog/takeSentences.ts";
import type { FrameRole, MediaModel } from "../../shared/catalog/types.ts";
import type { ReferenceRole } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";

/** Whether a model takes what would go along with a request. */

/** A re-voicing sends the sound of one clip, and to the one model that speaks it anew. */
export const revoicesOneClip = ({ modelKey, references }: TakeRequest): boolean =>
  modelKey === ELEVEN_STS_MODEL.key &&
  references.length === 1 &&
  references[0]?.role === "reference";

/** A name may hold two dots; a way out of the folder may not. */
const isPlainPath = (path: string): boolean =>
  posix.normalize(path) === path && !path.startsWith("/") && !path.split("/").includes("..");

function filmsItsPicture({ references }: TakeRequest): boolean {
  const count = (role: ReferenceRole) => references.filter((one) => one.role === role).length;
  return (
    count("first_frame") === 1 &&
    count("last_frame") <= 1 &&
    count("reference") === 0 &&
    count("audio") <= 1
  );
}

function unfitForClip(model: MediaModel, request: TakeRequest): TakeBlock | null {
  const roles = picturesOf(request).map(({ role }) => role);
  const frames = roles.filter((role): role is FrameRole => role.endsWith("_frame"));
  const refused = frames.find((role) => !model.frames?.includes(role));
  if (refused) return BLOCKS.frameNotTaken(model.label, refused);
  if (frames.length === roles.length) return null;
  if (!model.maxReferences) return BLOCKS.framesOnly(model.label);
  return frames.length > 0 ? BLOCKS.framesOrReferences : null;
}

export function unfitReferences(model: MediaModel, request: TakeRequest): TakeBlock | null {
  const { references, links } = request;
  if (!references.every(({ path }) => isPlainPath(path))) return BLOCKS.referencePath;
  const most = model.maxReferences ?? 0;
  if (model.kind === "image" && picturesOf(request).length > most) {
    return BLOCKS.tooManyReferences(model.label, most);
  }
  const films = links?.role === "clip" || links?.role === "lips";
  if (films && !filmsItsPicture(request)) return BLOCKS.filming;
  const hears = model.kind === "video" && model.audioIn === true;
  if (!hears && references.some(({ role }) => role === "audio")) {
    return BLOCKS.audioNotTaken(model.label);
  }
  return model.kind === "video" ? unfitForClip(model, request) : null;
}

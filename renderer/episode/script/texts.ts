/*
 * Builds the objects through which a text field reads and writes a shot's text, its spoken line or
 * a scene's music. Reading looks the record up in the view it is given, and writing only returns
 * an intent for the caller to send. Shot and line texts are written through shotChange, lines by
 * way of lineWith first, so a patch is made from the shot as that view holds it. A cue makes its
 * own scene intent, which also carries the text that was seen before.
 */
import type { ProjectView } from "../../../shared/folder.ts";
import type { ShotFields, WindowIntent } from "../../../shared/intents.ts";
import type { Shot, SpokenLine } from "../../../shared/records.ts";
import { filmScenes } from "../../../shared/show/scenes.ts";
import { type Patch, patched } from "../../../shared/values.ts";
import { translate } from "../../app/words.ts";
import { productionIn, shotsOf } from "../../takes/slots.ts";
import type { ShowText } from "../../ui/draftField.ts";

/** The texts that are edited in the script, each where it stands in its episode, and how a shot is changed. */

export type ShotPatch = Patch<ShotFields>;

const shotIn = (view: ProjectView, productionId: string, shotId: string): Shot | undefined =>
  shotsOf(productionIn(view, productionId)).find(({ id }) => id === shotId);

/** Of the shot as it is by then. */
export const shotChange =
  (productionId: string, shotId: string, made: (shot: Shot) => ShotPatch) =>
  (view: ProjectView): WindowIntent => {
    const shot = shotIn(view, productionId, shotId);
    // A shot that is gone by then gives an empty patch under its id, and `made` is not called.
    return { type: "editShowShot", productionId, shotId, patch: shot ? made(shot) : {} };
  };

/** A line goes out whole. */
export const lineWith =
  (made: (line: SpokenLine, shot: Shot) => Patch<SpokenLine>) =>
  (shot: Shot): ShotPatch => {
    // A shot without a line starts from an empty text, so a delivery written first still goes out
    // with a text beside it.
    const { line = { text: "" } } = shot;
    return { line: patched(line, made(line, shot)) };
  };

export const shotText = (
  productionId: string,
  shotId: string,
  key: "description" | "camera" | "sound",
): ShowText => ({
  at: ["shot", productionId, shotId, key],
  read(view) {
    const shot = shotIn(view, productionId, shotId);
    // Undefined says that the shot is gone, an empty string that it has no such text yet.
    return shot && (shot[key] ?? "");
  },
  write: (view, text) => shotChange(productionId, shotId, () => ({ [key]: text }))(view),
});

export const spokenText = (
  productionId: string,
  shotId: string,
  key: "text" | "delivery",
): ShowText => ({
  at: ["line", productionId, shotId, key],
  read(view) {
    const line = shotIn(view, productionId, shotId)?.line;
    return line && (line[key] ?? "");
  },
  write(view, text) {
    // An emptied delivery is sent as undefined, an emptied text stays an empty string.
    const made = lineWith(() => (key === "text" ? { text } : { delivery: text || undefined }));
    return shotChange(productionId, shotId, made)(view);
  },
});

/** What the music does in a scene. */
export const cueText = (productionId: string, sceneId: string): ShowText => ({
  at: ["cue", productionId, sceneId],
  read(view) {
    const scene = productionIn(view, productionId)?.sequences.find(({ id }) => id === sceneId);
    return scene && (scene.music ?? "");
  },
  write: (_, music, seen) => ({
    type: "editShowScene",
    productionId,
    sceneId,
    patch: { music },
    expect: seen ? { music: seen } : {},
  }),
  unsaved(text, view) {
    const production = productionIn(view, productionId);
    // Places count from 0 and a missing scene gives -1, so the second scene is found at 1 and told
    // as 2.
    const at = production ? filmScenes(production).findIndex(({ id }) => id === sceneId) : -1;
    return at < 0
      ? undefined
      : translate("episode:script.musicNotSaved", { n: at + 1, text: text || "—" });
  },
});

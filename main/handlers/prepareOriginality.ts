/*
 * Turns a show's design pictures into the sources and images of an originality check. Whatever can
 * refuse the check comes first: a show that does not read, no `of` to file the answer under, a
 * design whose file is gone, and `assertWatchSafe` on the sources. Pictures are asked for after
 * that.
 */
import { originalityOf, originalitySources } from "../../shared/writer/originality.ts";
import { UnreadableShow } from "../agent/landing.ts";
import { assertWatchSafe } from "../agent/likenessGuard.ts";
import { tm } from "../strings/lookup.ts";
import { createCheckPictures } from "./checkPictures.ts";
import type { CheckMaker } from "./checks.ts";
import type { ShowHandlerDeps } from "./deps.ts";

/** Makes ready a show's design pictures, to be checked for being its own. */
export function createPrepareOriginality(
  deps: Pick<ShowHandlerDeps, "cut" | "temp" | "watchImage">,
): CheckMaker["prepareOriginality"] {
  return async (store, extract) => {
    const { file, characters } = store.state();
    if (!file.show) throw new UnreadableShow();
    const designs = originalitySources(file.show, characters);
    const of = originalityOf(file.show, characters);
    if (of === undefined) throw new Error(tm("show.originalityMissing"));
    // Stops at the first missing file, so where two are gone the second is named on the next try.
    const gone = designs.find(({ path }) => !store.hasMedia(path));
    if (gone) {
      const design = tm(`show.design.${gone.kind}`, { name: gone.name });
      throw new Error(tm("show.designMissing", { design, file: gone.path }));
    }

    const sources = designs.map(({ path, characterId }) => ({
      path,
      role: "reference" as const,
      ...(characterId !== undefined && { characterId }),
    }));
    assertWatchSafe(store, { sources });
    const pictures = createCheckPictures(deps, store.root);
    const images = designs.map(({ path, ...design }) => ({ ...design, image: pictures.of(path) }));
    // Has to follow the `pictures.of` calls above, which say what is wanted.
    if (extract) await pictures.extract();
    return { task: "originality", sources, images, of };
  };
}

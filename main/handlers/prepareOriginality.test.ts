/*
 * Runs the preparation of the originality check on a filmed folder, first with its designs in
 * place and then with one deleted.
 */
import { rmSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { openFilmed } from "./filmed.fixture.ts";
import { createPrepareOriginality } from "./prepareOriginality.ts";

test("the designs are looked at where each is in its folder, and the one that is not is named", async () => {
  const { deps, store } = openFilmed();
  const prepare = createPrepareOriginality(deps);
  await expect(prepare(store, false)).resolves.toMatchObject({
    images: [{ key: "portrait:char_mara" }, { key: "body:char_mara" }],
  });
  // The second call uses the same prepare function, so the refusal shows that the folder is looked
  // at again on each call.
  rmSync(join(store.root, "media", "lab", "gen_body.png"));
  await expect(prepare(store, false)).rejects.toThrow(
    "“Mara Voss · full body” is not in the show’s folder any more: draw it again, or put media/lab/gen_body.png back.",
  );
});

/** A script of 60 shots: a key, a saved text's way back to the screen and the way from shot to shot. */
import { type Folder, shot } from "../main/store/commands/commands.fixture.ts";
import { productionFile } from "../main/store/paths.ts";
import { timeEdits } from "./edits.fixture.ts";
import { largeShow } from "./largeShow.fixture.ts";

const EPISODE = "prod_1";

/** Every thirtieth take is one of the episode: in the large folder each of its shots has a picture. */
function folderOf(takes: number): Folder {
  const folder = largeShow(takes);
  const episode = folder.production(EPISODE);
  if (!episode) throw new Error("no episode");
  const shots = Array.from({ length: 60 }, (_, n) =>
    shot(`shot_${30 * n}`, {
      characters: ["char_mara"],
      place: "place_quay",
      line: { characterId: "char_mara", text: "Somebody was here before us." },
      picture: `gen_${30 * n}`,
    }),
  );
  const sequences = [{ id: "seq_one", title: "", summary: "", shots }];
  folder.put(productionFile(EPISODE), { ...episode, sequences });
  return folder;
}

await timeEdits({
  folderOf,
  episode: EPISODE,
  field: `[aria-label="What we see in shot 20"]`,
  more: {
    selecting: `
      const { activeElement } = document;
      const isNumber = activeElement.matches("[aria-pressed]");
      const number = isNumber ? activeElement : document.querySelector('[aria-label="Shot 20"]');
      number.focus();
      number.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowDown", bubbles: true }));`,
  },
});

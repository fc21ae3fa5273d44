/*
 * Puts together the records of a large show in memory, from the single production of a small
 * series and as many takes as the caller asks for. Folders of different sizes thus differ in their
 * takes alone.
 */
import { type Folder, series, shot, take } from "../main/store/commands/commands.fixture.ts";
import { productionFile } from "../main/store/paths.ts";

/** A show of 30 episodes of 25 shots, with its takes. */
export function largeShow(takes = 3000): Folder {
  const folder = series();
  const [episode] = folder.productions();
  if (!episode) throw new Error("no episode");
  for (let n = 1; n <= 30; n++) {
    const shots = Array.from({ length: 25 }, (_, i) => shot(`shot_${n}x${i}`));
    const sequences = [{ id: "seq_one", title: "", summary: "", shots }];
    folder.put(productionFile(`prod_${n}`), { ...episode, id: `prod_${n}`, episode: n, sequences });
  }
  const references = Array.from({ length: 3 }, (_, i) => ({
    path: `media/lab/gen_${i}.png`,
    role: "reference" as const,
    characterId: "char_mara",
  }));
  for (let i = 0; i < takes; i++) {
    // Take 0 and take 30 go to prod_1, take 31 to prod_2. The shot's number is the take's own, so
    // an episode that is to own its takes names its shots shot_0, shot_30 and so on.
    const links = {
      productionId: `prod_${1 + (i % 30)}`,
      shotId: `shot_${i}`,
      role: "picture",
    } as const;
    const prompt = "A harbour at night, wet stones, a bell that rings by itself. ".repeat(8);
    folder.put(`generations/gen_${i}.json`, take(`gen_${i}`, { prompt, links, references }));
  }
  return folder;
}

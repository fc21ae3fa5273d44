// Makes the runs possible wherever they start: the programs they drive, and a current build.
import { buildIfChanged } from "../scripts/build.mjs";
import { setUp } from "../scripts/setup.mjs";

export default async function () {
  setUp({ anywhere: true });
  await buildIfChanged();
}

/** From the press on a role's other models to the next frame: for a film of 15 minutes, and for a vertical show. */
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { hold, median } from "./limits.ts";

const ROUNDS = 15;

// It builds the page by where it lies itself.
const script = pathToFileURL(join(process.cwd(), "scripts", "gallery.mjs")).href;
const { openGallery }: typeof import("../scripts/gallery.mjs") = await import(script);
const gallery = await openGallery(
  join(process.cwd(), "renderer", "show", "adjust", "CrewAdjustDialog.gallery.tsx"),
);

const SHOW_OTHERS = `(async () => {
  const others = document.querySelector(".roleModelMenu-others");
  const start = performance.now();
  others.click();
  await new Promise((drawn) =>
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = drawn;
      port2.postMessage("");
    }),
  );
  return performance.now() - start;
})()`;

async function timeOf(drawing: "show" | "own"): Promise<number> {
  const times: number[] = [];
  const page = await gallery.draw(drawing);
  const role = page.getByRole("group", { name: "Films the shots" }).getByRole("button").first();
  for (let round = 0; round < ROUNDS; round++) {
    await role.click();
    // The models above the others have their prices by then.
    await page.waitForTimeout(200);
    times.push(Number(await page.evaluate(SHOW_OTHERS)));
    await page.keyboard.press("Escape");
  }
  return median(times);
}

const vertical = await timeOf("show");
const film = await timeOf("own");
await gallery.close();
console.log(`${vertical.toFixed(1)} ms for a vertical show, ${film.toFixed(1)} ms for a film`);
hold(
  "the other models of a role of a long film, over those of a vertical show",
  film / vertical,
  2,
  " times",
);

import { afterAll, beforeAll, expect, test } from "vitest";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import { openGallery } from "../scripts/gallery.mjs";
import { changeForReal } from "./changes.ts";

let gallery: Awaited<ReturnType<typeof openGallery>>;
beforeAll(async () => {
  gallery = await openGallery("renderer/app/news.gallery.tsx");
});
afterAll(() => gallery.close());

test("a drawing's show is changed by main's own rules, and shows what became of it", async () => {
  const page = await gallery.draw("records");
  await changeForReal(page, lastBoatHome);
  const shot = { productionId: "prod_3", shotId: "shot_3x1" };
  const apply = (intent: object, rev: number) => {
    const envelope = { intent, rev, folder: lastBoatHome.file.id };
    return page.evaluate((sent) => Reflect.get(globalThis, "mivo").apply(sent), envelope);
  };
  const told = page.evaluate(
    `new Promise((tell) => mivo.onProject(({ productions }) => tell(productions[0].sequences[0].shots[0])))`,
  );
  const silence = { type: "editShowShot", ...shot, patch: { line: undefined } };
  expect(await apply(silence, 1)).toMatchObject({ ok: true, rev: 2 });
  expect(await told).toMatchObject({ id: "shot_3x1" });
  expect(await told).not.toHaveProperty("line");

  expect(await apply(silence, 1)).toMatchObject({ ok: false, refusal: { code: "stale" } });
  expect(await apply({ type: "removeShowShot", ...shot }, 2)).toMatchObject({ ok: true });
  await page.getByText("shot_3x1").waitFor({ state: "detached" });
});

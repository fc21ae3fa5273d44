import {
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { drawPicture } from "../../mock/media.ts";
import { tempFolder } from "../desk/desk.fixture.ts";
import { PENDING_DIR } from "../store/paths.ts";
import { tm } from "../strings/lookup.ts";
import { openShow, type ShowDesk } from "./show.fixture.ts";

const ASK = { productionId: "prod_one", shotId: "shot_a", use: "picture" } as const;
const wide = await drawPicture({ prompt: "A pier", note: "", width: 192, height: 108 });

/** The creator picks a picture that they made. */
async function chosen(desk: ShowDesk, meanwhile?: () => unknown): Promise<void> {
  const file = join(tempFolder(), "My pier.png");
  writeFileSync(file, wide);
  desk.shell.openFiles.mockImplementationOnce(async () => {
    await meanwhile?.();
    return [file];
  });
  desk.shell.decodeIsolated.mockResolvedValueOnce({ width: 192, height: 108 });
}

const owned = ({ store }: ShowDesk): string[] =>
  existsSync(store.p("media", "own")) ? readdirSync(store.p("media", "own")) : [];

test("a picture of the creator's is kept in the show, and chosen for its shot", async () => {
  const desk = await openShow();
  expect(await desk.call("ownPicture", ASK)).toBeNull();
  await chosen(desk);
  const answer = await desk.call("ownPicture", ASK);
  if (!answer?.ok) throw new Error(answer?.message);
  const take = desk.store.generation(answer.takeId);
  expect(take).toMatchObject({ origin: "own", caption: "My pier.png", status: "succeeded" });
  expect(take?.output?.path).toMatch(/^media\/own\/My-pier-[0-9a-f]{4}\.jpg$/);
  expect(owned(desk)).toHaveLength(1);
  const [shot] = desk.store.production("prod_one")?.sequences[0]?.shots ?? [];
  expect(shot?.picture).toBe(answer.takeId);
});

test("a show that is renamed while a picture is chosen for it is told as that", async () => {
  const desk = await openShow();
  const { root } = desk.store;
  await chosen(desk, () => renameSync(root, `${root}, renamed`));
  await expect(desk.call("ownPicture", ASK)).rejects.toThrow(tm("errors.folderMoved"));
  expect(existsSync(root)).toBe(false);
});

test("a picture that a change may still bring into the show stays", async () => {
  const desk = await openShow();
  await chosen(desk);
  // As the desk that runs has it.
  const { ProjectStore } = await import("../store/store.ts");
  vi.spyOn(ProjectStore.prototype, "commit").mockImplementationOnce(() => {
    mkdirSync(desk.store.p(PENDING_DIR), { recursive: true });
    writeFileSync(desk.store.p(PENDING_DIR, "cmt_1.json"), "{");
    throw new Error("The disk is full.");
  });
  await expect(desk.call("ownPicture", ASK)).rejects.toThrow("The disk is full.");
  expect(owned(desk)).toHaveLength(1);
});

const removal = { type: "removeShowShot", productionId: "prod_one", shotId: "shot_a" } as const;

test.each<[string, (desk: ShowDesk) => unknown, object]>([
  [
    "whose shot goes while it is chosen",
    (desk) =>
      chosen(desk, () =>
        desk.call("apply", { intent: removal, rev: desk.view.rev, folder: desk.view.file.id }),
      ),
    { code: "refused", message: expect.stringContaining("no longer in the episode") },
  ],
  [
    "that no decoder shows",
    async (desk) => {
      await chosen(desk);
      desk.shell.decodeIsolated.mockReset().mockResolvedValueOnce(null);
    },
    { code: "unreadable", message: expect.stringContaining("cut short or damaged") },
  ],
  [
    "whose folder is a link",
    async (desk) => {
      await chosen(desk);
      mkdirSync(desk.store.p("media"), { recursive: true });
      symlinkSync(tempFolder(), desk.store.p("media", "own"));
    },
    { code: "folder" },
  ],
])("nothing is left of a picture %s", async (_, happens, refusal) => {
  const desk = await openShow();
  await happens(desk);
  expect(await desk.call("ownPicture", ASK)).toMatchObject({ ok: false, ...refusal });
  expect(owned(desk)).toEqual([]);
});

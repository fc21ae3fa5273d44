import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import type { Character } from "../../shared/records.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { characterFile } from "../store/paths.ts";
import { assertWatchSafe } from "./likenessGuard.ts";
import { openWritersDesk } from "./writer.fixture.ts";

test("a check sends what is known to show nobody real", async () => {
  const folder = series();
  const [mara] = folder.characters() as [Character];
  const real = { ...mara, id: "char_ida", realPerson: true, images: ["media/ida.png"] };
  folder.put(characterFile("char_ida"), real);
  const { store } = await openWritersDesk(folder);
  mkdirSync(join(store.root, "media", "lab"), { recursive: true });
  const files = {
    take: "lab/gen_picture",
    ida: "ida",
    friend: "friend",
    drawn: "drawn",
    new: "new",
  };
  for (const [name, file] of Object.entries(files)) {
    writeFileSync(join(store.root, "media", `${file}.png`), name);
  }
  store.declareLikeness(["media/friend.png"], true);
  store.declareLikeness(["media/drawn.png"], false);

  const check = (...names: string[]) => {
    const sources = names.map(
      (name) => ({ path: `media/${name}.png`, role: "reference" }) as const,
    );
    return () => assertWatchSafe(store, { sources });
  };
  expect(check("lab/gen_picture", "drawn")).not.toThrow();
  expect(check("lab/gen_picture", "ida", "new")).toThrow(
    "real person’s photo: it stays on this Mac",
  );
  expect(check("friend")).toThrow("real person’s photo: it stays on this Mac");
  expect(check("new", "friend")).toThrow("Answer “Is this a real person?”");
  expect(check("gone")).toThrow("Draw every shot’s picture");

  writeFileSync(join(store.root, "likeness.json"), "{");
  expect(check("drawn")).toThrow(
    "likeness.json cannot be read. It may protect a real person’s face",
  );
});

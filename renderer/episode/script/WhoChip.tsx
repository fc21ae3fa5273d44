import type { Character } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";
import { useWords } from "../../app/words.ts";
import { PersonIcon } from "../../ui/icons.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { spokenBy } from "../rules/speakers.ts";
import { ShotChip } from "./ShotChip.tsx";
import type { ShotField } from "./shotEdits.ts";

export function WhoChip({
  shot,
  n,
  characters,
  writable,
  edits,
}: ShotField & { characters: readonly Character[] }) {
  const t = useWords();
  const names = shot.characters.flatMap(
    (id) => characters.find((character) => character.id === id)?.name ?? [],
  );
  const who = names.join(", ") || t("episode:script.nobody");
  const toggle = (id: string) =>
    edits.change((now) => {
      const { characters: there, line } = now;
      const seen = there.includes(id) ? there.filter((one) => one !== id) : [...there, id];
      const speaks = line?.characterId === id;
      return { characters: seen, ...(speaks && { line: patched(line, spokenBy(id, now, seen)) }) };
    });
  return (
    <ShotChip
      icon={<PersonIcon />}
      words={who}
      writable={writable && characters.length > 0}
      label={t("episode:script.whoLabel", { n, who })}
      menu={t("episode:script.whoMenu", { n })}
      items={() =>
        characters.map(({ id, name }) => (
          <MenuItem
            key={id}
            many
            checked={shot.characters.includes(id)}
            onSelect={() => void toggle(id)}
          >
            {name}
          </MenuItem>
        ))
      }
    />
  );
}

import type { ShowPlace } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { PlaceIcon } from "../../ui/icons.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuSeparator } from "../../ui/MenuSeparator.tsx";
import { ShotChip } from "./ShotChip.tsx";
import type { ShotField } from "./shotEdits.ts";

export function WhereChip({
  shot,
  n,
  places,
  writable,
  edits,
}: ShotField & { places: readonly ShowPlace[] }) {
  const t = useWords();
  const nowhere = t("episode:script.nowhere");
  const where = places.find(({ id }) => id === shot.place)?.name ?? nowhere;
  return (
    <ShotChip
      icon={<PlaceIcon />}
      words={where}
      writable={writable && places.length > 0}
      label={t("episode:script.whereLabel", { n, where })}
      menu={t("episode:script.whereMenu", { n })}
      items={(close) => {
        const item = (place: string | undefined, name: string) => (
          <MenuItem
            key={place}
            checked={shot.place === place}
            onSelect={() => {
              close();
              void edits.change(() => ({ place }));
            }}
          >
            {name}
          </MenuItem>
        );
        return (
          <>
            {places.map(({ id, name }) => item(id, name))}
            <MenuSeparator />
            {item(undefined, nowhere)}
          </>
        );
      }}
    />
  );
}

/*
 * Draws a menu of the takes of one slot, ticks the held one and hands another pick to the caller.
 * It draws nothing when no take differs from what is held, which is also the case for an empty
 * list.
 */
import type { Take } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import { formatSeconds } from "../rules/seconds.ts";

/** The takes of a slot, where there is another than it holds. */
export function OtherTakeMenu({
  label,
  takes,
  held,
  onPick,
}: {
  label: string;
  /** The newest first. */
  takes: readonly FinishedTake[];
  /** Whether the slot holds it. */
  held(take: Take): boolean;
  onPick(take: FinishedTake): void;
}) {
  const t = useWords();
  if (takes.every(held)) return null;
  return (
    <MenuPress
      small
      menu={label}
      items={(close) =>
        takes.map((take, place) => {
          // Takes are named by counting back from the end: of three, place 0 is take 3 and place 2
          // is take 1. A new take put in front therefore leaves the older numbers as they are.
          const isHeld = held(take);
          const sec = take.params?.durationSec;
          return (
            <MenuItem
              key={take.id}
              checked={isHeld}
              right={
                typeof sec === "number"
                  ? t("episode:units.sec", { n: formatSeconds(sec) })
                  : undefined
              }
              onSelect={() => {
                // The menu closes for any pick, but picking the held take again reports nothing.
                close();
                if (!isHeld) onPick(take);
              }}
            >
              {t("episode:takes.name", { n: takes.length - place })}
            </MenuItem>
          );
        })
      }
    >
      {label}
    </MenuPress>
  );
}

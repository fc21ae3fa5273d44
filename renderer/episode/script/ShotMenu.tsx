import type { WindowIntent } from "../../../shared/intents.ts";
import { cannotJoin, cannotSplit, placeInScenes } from "../../../shared/show/scenes.ts";
import { useWords } from "../../app/words.ts";
import { ActionsIcon } from "../../ui/icons.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import { MenuSeparator } from "../../ui/MenuSeparator.tsx";
import type { EpisodeEdits } from "../state/changes.ts";
import type { EpisodeData } from "../state/data.ts";
import type { ShotEdits } from "./shotEdits.ts";
import "./ShotMenu.css";

/** What else can be done with a shot. */
export function ShotMenu({
  data: { production, shots },
  shotId,
  index,
  act,
  edits,
  onAdd,
  onRemove,
  onRewrite,
}: {
  data: Pick<EpisodeData, "production" | "shots">;
  shotId: string;
  index: number;
  act: EpisodeEdits["act"];
  edits: ShotEdits;
  /** Puts a shot after this one. */
  onAdd(): void;
  onRemove(): void;
  onRewrite(): void;
}) {
  const t = useWords();
  const label = t("episode:script.more", { n: index + 1 });
  const shot = { productionId: production.id, shotId };
  return (
    <MenuPress
      look="quiet"
      small
      className="shotMenu"
      aria-label={label}
      title={label}
      menu={label}
      mark={<ActionsIcon />}
      items={(close) => {
        const choose = (action: () => void) => () => {
          close();
          action();
        };
        const change = (intent: WindowIntent) => choose(() => void act(() => intent));
        return (
          <>
            <MenuItem onSelect={choose(onRewrite)}>{t("episode:script.rewriteShot")}</MenuItem>
            <MenuItem onSelect={choose(onAdd)}>{t("episode:script.addAfter")}</MenuItem>
            {!cannotSplit(production, shotId) && (
              <MenuItem onSelect={change({ type: "splitShowScene", ...shot })}>
                {t("episode:script.newScene")}
              </MenuItem>
            )}
            {!cannotJoin(production, shotId) && startsScene(production, shotId) && (
              <MenuItem onSelect={change({ type: "joinShowScene", ...shot })}>
                {t("episode:script.joinScene")}
              </MenuItem>
            )}
            <MenuItem disabled={index === 0} onSelect={choose(() => void edits.move(-1))}>
              {t("episode:script.moveUp")}
            </MenuItem>
            <MenuItem
              disabled={index === shots.length - 1}
              onSelect={choose(() => void edits.move(1))}
            >
              {t("episode:script.moveDown")}
            </MenuItem>
            <MenuSeparator />
            <MenuItem onSelect={choose(onRemove)}>{t("episode:script.remove")}</MenuItem>
          </>
        );
      }}
    />
  );
}

function startsScene(production: EpisodeData["production"], shotId: string): boolean {
  const place = placeInScenes(production, shotId);
  return typeof place === "object" && place.index === 0;
}

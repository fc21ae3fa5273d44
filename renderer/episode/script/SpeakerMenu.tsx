import type { Character, SpokenLine } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import { MenuSeparator } from "../../ui/MenuSeparator.tsx";
import { narratorIn, spokenBy } from "../rules/speakers.ts";
import type { ShotEdits } from "./shotEdits.ts";
import "./ShotChip.css";
import "./SpeakerMenu.css";

const THROUGH = ["radio", "phone"] as const;

/** Who says a line, and how it reaches us. */
export function SpeakerMenu({
  line,
  n,
  who,
  characters,
  edits,
}: {
  line: SpokenLine;
  n: number;
  /** The speaker's name. */
  who: string;
  characters: readonly Character[];
  edits: ShotEdits;
}) {
  const t = useWords();
  return (
    <MenuPress
      look="quiet"
      small
      className="shotChip speakerMenu"
      aria-label={t("episode:script.speakerLabel", { n, who })}
      menu={t("episode:script.speakerMenu", { n })}
      items={(close) => {
        const choose = (made: Parameters<ShotEdits["changeLine"]>[0]) => () => {
          close();
          void edits.changeLine(made);
        };
        const give = (id?: string) => choose((_, shot) => spokenBy(id, shot));
        return (
          <>
            {characters.map(({ id, name }) => (
              <MenuItem key={id} checked={line.characterId === id} onSelect={give(id)}>
                {name}
              </MenuItem>
            ))}
            <MenuItem checked={line.characterId === undefined} onSelect={give()}>
              {t(narratorIn(characters) ? "episode:script.unsaid" : "episode:script.narrator")}
            </MenuItem>
            <MenuSeparator />
            <MenuItem
              many
              checked={line.offScreen === true}
              onSelect={choose(({ offScreen }) => ({ offScreen: offScreen ? undefined : true }))}
            >
              {t("episode:script.offScreenToggle")}
            </MenuItem>
            {THROUGH.map((through) => (
              <MenuItem
                key={through}
                many
                checked={line.through === through}
                onSelect={choose((now) => ({
                  through: now.through === through ? undefined : through,
                }))}
              >
                {t(`episode:script.throughToggle.${through}`)}
              </MenuItem>
            ))}
            <MenuItem
              onSelect={() => {
                close();
                void edits.change(() => ({ line: undefined }));
              }}
            >
              {t("episode:script.removeLine")}
            </MenuItem>
          </>
        );
      }}
    >
      {who}
    </MenuPress>
  );
}

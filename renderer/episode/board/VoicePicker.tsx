import { Fragment, useMemo, useState } from "react";
import { makerName } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { Character, CharacterVoice } from "../../../shared/records.ts";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { focusNow } from "../../ui/focus.ts";
import { MenuHeading } from "../../ui/MenuHeading.tsx";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import { MenuSeparator } from "../../ui/MenuSeparator.tsx";
import {
  modelWithout,
  sameVoice,
  type VoiceOption,
  voiceCatalogue,
  voiceChoice,
  voiceDescription,
  voiceLabel,
} from "./voices.ts";
import "./VoicePicker.css";

/** A character's voice, and the menu of those that it can have. */
export function VoicePicker({
  character: { id, name, voice },
  catalog,
  writable,
  onPick,
}: {
  character: Character;
  catalog: Catalog | undefined;
  writable: boolean;
  onPick(voice: CharacterVoice): void;
}) {
  const t = useWords();
  const groups = useMemo(() => voiceCatalogue(catalog), [catalog]);
  const [showsAll, setShowsAll] = useState(false);
  const label = voice ? voiceLabel(voice) : t("episode:voices.none");
  if (!writable) return <p className="voicePicker-only">{label}</p>;

  const none = groups.length === 0 ? t("episode:voices.noModels") : undefined;
  const description = (voice && voiceDescription(voice)) ?? none;
  const without = voice && modelWithout(voice, catalog);
  const gone = without && t("episode:voices.gone", { model: without.label });
  const spoken = gone
    ? t("episode:voices.described", { name: voice.name, description: gone })
    : label;
  const others = groups.length - 1;
  const choose = (option: VoiceOption, close: () => void) => () => {
    close();
    if (!sameVoice(voice, option)) onPick(voiceChoice(option));
  };
  return (
    <MenuPress
      {...marked("voice", id)}
      look="quiet"
      className="voicePicker"
      aria-label={t("episode:voices.pickerLabel", { name, voice: spoken })}
      disabled={none !== undefined}
      title={none}
      menu={t("episode:voices.menu", { name })}
      items={(close) => (
        <div className="voicePicker-menu">
          {/* The menu may lie over the name beside its press. */}
          <MenuHeading words={t("episode:voices.menu", { name })} />
          {groups.slice(0, showsAll ? undefined : 1).map(({ model, voices }, place) => (
            <Fragment key={model.key}>
              {place > 0 && <MenuSeparator />}
              <fieldset aria-label={makerName(model.label, model)}>
                <MenuHeading words={makerName(model.label, model)} />
                {voices.map((option, row) => (
                  <MenuItem
                    key={option.voiceId}
                    ref={place === 1 && row === 0 ? focusNow : undefined}
                    checked={sameVoice(voice, option)}
                    onSelect={choose(option, close)}
                  >
                    {voiceLabel(option)}
                  </MenuItem>
                ))}
              </fieldset>
            </Fragment>
          ))}
          {!showsAll && others > 0 && (
            <>
              <MenuSeparator />
              <MenuItem onSelect={() => setShowsAll(true)}>
                {t("episode:voices.more", { count: others })}
              </MenuItem>
            </>
          )}
        </div>
      )}
    >
      <span>
        {voice ? voice.name : <span className="voicePicker-none">{label}</span>}
        {gone ? (
          <small className="voicePicker-gone">{gone}</small>
        ) : (
          description && <small>{description}</small>
        )}
      </span>
    </MenuPress>
  );
}

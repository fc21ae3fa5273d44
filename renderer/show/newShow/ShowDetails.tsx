/*
 * Draws the settings beside the new show's text: style, note, language, length and, where the
 * format has season sizes, the number of episodes. The form's values come from the caller, and a
 * control reports just the members that it changes. Choosing a style or a length also sets
 * `isStyleChosen` or `isLengthChosen`, which tells a value picked here from one that was merely
 * filled in. Length and season share the `Amount` row, whose `Steps` give the range and the
 * stride.
 */
import { useId } from "react";
import { STYLE_NOTE_MAX } from "../../../shared/crews/ownFile.ts";
import { STYLE_IDS } from "../../../shared/show/looks.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { Choice } from "../../ui/Choice.tsx";
import { Field } from "../../ui/Field.tsx";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import { Stepper } from "../../ui/Stepper.tsx";
import { lengthWords } from "../../ui/wording/shows.ts";
import {
  languagesFirst,
  lengthRange,
  type NewShowForm,
  SEASON_SIZES,
  type ShowLanguage,
  type Steps,
  within,
} from "../rules/newShow.ts";
import { StyleSwatch } from "../StyleSwatch.tsx";
import "./ShowDetails.css";

interface ShowDetailsProps {
  form: NewShowForm;
  /**
   * Takes only the changed members, so the receiver must merge them into its form; replacing the
   * form would lose the rest.
   */
  onChange(members: Partial<NewShowForm>): void;
}

/** How the show looks, in which language it speaks, and how long it is. */
export function ShowDetails({ form, onChange }: ShowDetailsProps) {
  const { format, style, note, targetSec, season } = form;
  const t = useWords();
  const id = useId();
  // Without sizes for the format the season row is left out, and `season` in the form is not
  // touched.
  const sizes = SEASON_SIZES[format];
  return (
    <aside className="showDetails">
      <h3 id={`${id}style`}>{t("show:new.styleTitle")}</h3>
      <Choice
        look="chips"
        className="showDetails-styles"
        labelledBy={`${id}style`}
        value={style}
        onChange={(chosen) => onChange({ style: chosen, isStyleChosen: true })}
        options={STYLE_IDS.map((one) => ({
          value: one,
          words: (
            <>
              <StyleSwatch style={one} size={26} />
              {t(`show:style.${one}`)}
            </>
          ),
        }))}
      />
      <label htmlFor={`${id}note`}>
        {t("show:new.note")} <small>· {t("show:new.optional")}</small>
      </label>
      <Field
        id={`${id}note`}
        value={note}
        maxLength={STYLE_NOTE_MAX}
        placeholder={t("show:new.notePlaceholder")}
        onChange={(event) => onChange({ note: event.currentTarget.value })}
      />
      <Languages language={form.language} onChange={(language) => onChange({ language })} />
      <Amount
        title={t(format === "film" ? "show:new.lengthTitleFilm" : "show:new.lengthTitle")}
        less={t("show:new.shorter")}
        more={t("show:new.longer")}
        value={targetSec}
        steps={lengthRange(format)}
        words={lengthWords}
        onChange={(seconds) => onChange({ targetSec: seconds, isLengthChosen: true })}
      />
      {sizes && (
        <Amount
          title={t("show:new.seasonTitle")}
          less={t("show:new.fewer")}
          more={t("show:new.more")}
          value={season}
          steps={sizes}
          words={String}
          onChange={(episodes) => onChange({ season: episodes })}
        />
      )}
    </aside>
  );
}

/**
 * The press is labelled by the title and by itself, so a screen reader speaks the setting along
 * with its present language. The list is ordered by the language in the store's `info`, not by the
 * chosen one, so choosing doesn't reorder it.
 */
function Languages({
  language,
  onChange,
}: {
  language: ShowLanguage;
  onChange(language: ShowLanguage): void;
}) {
  const t = useWords();
  const id = useId();
  const { info } = useStore();
  const title = t("show:new.languageTitle");
  return (
    <div className="showDetails-setting">
      <span id={id}>{title}</span>
      <MenuPress
        small
        id={`${id}press`}
        aria-labelledby={`${id} ${id}press`}
        menu={title}
        items={(close) =>
          languagesFirst(info.language).map((code) => (
            <MenuItem
              key={code}
              checked={code === language}
              onSelect={() => {
                onChange(code);
                close();
              }}
            >
              {t(`show:language.${code}`)}
            </MenuItem>
          ))
        }
      >
        {t(`show:language.${language}`)}
      </MenuPress>
    </div>
  );
}

interface AmountProps {
  title: string;
  less: string;
  more: string;
  value: number;
  /**
   * `max` should lie a whole number of steps above `min`; otherwise `longestWords` never measures
   * the words of `max`.
   */
  steps: Steps;
  words(value: number): string;
  onChange(value: number): void;
}

/** The presses stay under the pointer: the value keeps the room of its longest words. */
function longestWords({ min, max, step }: Steps, words: AmountProps["words"]): string {
  // Walks the whole range: min 4, max 12 and step 4 make (12 - 4) / 4 + 1 = 3 places, hence 4, 8
  // and 12. The `reduce` below has no starting value and would throw on an empty list, so `max`
  // must not be less than `min`. Length is counted in characters, not in drawn width, and the
  // earlier one wins a tie.
  const values = Array.from({ length: (max - min) / step + 1 }, (_, place) => min + place * step);
  return values.map(words).reduce((longest, one) => (one.length > longest.length ? one : longest));
}

/**
 * The visible title is hidden from screen readers because the stepper carries the same label. A
 * direction of -1 with value 60 and step 15 asks for 45, which goes through `within` before it is
 * reported. The ends are compared with `<=` and `>=`, so a value beyond the range also counts as
 * being at its end.
 */
function Amount({ title, less, more, value, steps, words, onChange }: AmountProps) {
  return (
    <div className="showDetails-setting">
      <span aria-hidden>{title}</span>
      <Stepper
        label={title}
        less={less}
        more={more}
        atLeast={value <= steps.min}
        atMost={value >= steps.max}
        onStep={(direction) => onChange(within(value + direction * steps.step, steps))}
      >
        <span className="showDetails-value" data-longest={longestWords(steps, words)}>
          {words(value)}
        </span>
      </Stepper>
    </div>
  );
}

/*
 * Draws a card for each id in `FORMAT_IDS`, in that order, and passes the chosen one to the
 * caller, who holds the value. Name, ratio and blurb are looked up under keys built from the id,
 * so a further format needs those three entries too. The vertical glyph is drawn at 36, the others
 * at 20.
 */
import type { FormatId } from "../../../shared/records.ts";
import { FORMAT_IDS } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { Choice } from "../../ui/Choice.tsx";
import { FormatGlyph } from "../../ui/FormatGlyph.tsx";
import { CHOICE_CARDS, ChoiceCard } from "../ChoiceCard.tsx";
import "./FormatPicker.css";

export function FormatPicker({
  value,
  onChange,
  labelledBy,
}: {
  value: FormatId;
  onChange(format: FormatId): void;
  labelledBy: string;
}) {
  const t = useWords();
  return (
    <Choice
      look="cards"
      className={`${CHOICE_CARDS} formatPicker`}
      labelledBy={labelledBy}
      value={value}
      onChange={onChange}
      options={FORMAT_IDS.map((format) => ({
        value: format,
        words: (
          <ChoiceCard
            name={t(`show:format.${format}.name`)}
            aside={t(`show:format.${format}.ratio`)}
            right={<FormatGlyph format={format} size={format === "vertical" ? 36 : 20} />}
            blurb={t(`show:format.${format}.blurb`)}
          />
        ),
      }))}
    />
  );
}

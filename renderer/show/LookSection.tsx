/*
 * Shows the style of the show, the frame of a film and a note on the look, as choices where
 * `edits` is set and as plain words where it isn't. A choice goes through `useSaved`, which shows
 * it at once, sends it as an `editShow` change and then goes back to what the show says.
 */
import { memo, useId, useState } from "react";
import type { Show } from "../../shared/records.ts";
import { STYLE_IDS } from "../../shared/show/looks.ts";
import { change } from "../app/changeLine.ts";
import { useToast } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Choice } from "../ui/Choice.tsx";
import { FormatGlyph } from "../ui/FormatGlyph.tsx";
import { SectionHeading } from "../ui/SectionHeading.tsx";
import { bridgeErrorText } from "../ui/wording/refusals.ts";
import { InlineField } from "./InlineField.tsx";
import { showText } from "./rules/texts.ts";
import { StyleSwatch } from "./StyleSwatch.tsx";
import "./LookSection.css";

/**
 * The order here is the order of the chips. A show without a frame counts as "scope".
 */
const FRAMES = ["scope", "full"] as const;

/** How the whole show is drawn. */
export const LookSection = memo(function LookSection({
  show: { format, style, frame = "scope" },
  edits,
}: {
  show: Show;
  edits: boolean;
}) {
  const t = useWords();
  const titleId = useId();
  // The swatch and the chips follow the chosen value, which may be ahead of the show. The plain
  // words for a reader use the show's own `style`.
  const [chosenStyle, chooseStyle] = useSaved("style", style);
  const [chosenFrame, chooseFrame] = useSaved("frame", frame);
  return (
    <section aria-labelledby={titleId} className="lookSection">
      <SectionHeading id={titleId} title={t("show:look.title")} intro={t("show:look.intro")} />
      <div>
        <p>
          <StyleSwatch style={chosenStyle} />
          {t("show:look.style")}
          {!edits && <b>{t(`show:style.${style}`)}</b>}
        </p>
        {edits && (
          <Choice
            look="chips"
            label={t("show:look.style")}
            value={chosenStyle}
            options={STYLE_IDS.map((value) => ({ value, words: t(`show:style.${value}`) }))}
            onChange={chooseStyle}
          />
        )}
      </div>
      {format === "film" && (
        <div>
          <p>
            <FormatGlyph format={format} frame={chosenFrame} size={14} />
            {t("show:look.frame")}
            {!edits && <b>{t(`show:look.frames.${frame}`)}</b>}
          </p>
          {edits && (
            <Choice
              look="chips"
              label={t("show:look.frame")}
              value={chosenFrame}
              options={FRAMES.map((value) => ({ value, words: t(`show:look.frames.${value}`) }))}
              onChange={chooseFrame}
            />
          )}
        </div>
      )}
      <InlineField
        text={showText("styleNote")}
        label={t("show:look.noteLabel")}
        placeholder={t("show:look.noteLabel")}
        edits={edits}
        inPlace={false}
        multiline
      />
    </section>
  );
});

/** The choice stands at once, for the arrow keys go on from it. The show has it a moment later. */
function useSaved<Key extends "style" | "frame">(key: Key, now: NonNullable<Show[Key]>) {
  const toast = useToast();
  // Holds a choice just while it is being saved. Undefined means that the show's own value counts,
  // so a change that comes from elsewhere is seen too.
  const [chosen, setChosen] = useState<typeof now>();
  async function choose(next: typeof now): Promise<void> {
    setChosen(next);
    try {
      await change({ type: "editShow", patch: { [key]: next } });
    } catch (error) {
      // The error ends here, so the line below also runs after a failure and the choice falls back
      // to what the show has.
      toast(bridgeErrorText(error), "error");
    }
    // Clears the choice unless a later one has taken its place. If "noir" is still being saved
    // when "painted" is picked, the end of "noir" finds "painted" and leaves it. Clearing without
    // the check would make the chips jump back.
    setChosen((last) => (last === next ? undefined : last));
  }
  return [chosen ?? now, choose] as const;
}

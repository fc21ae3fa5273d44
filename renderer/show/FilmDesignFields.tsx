/*
 * Lays out a film's pitch, its opening and final image, and below them its plants with their
 * payoffs. The texts themselves are not read from `design`: each field gets a reference from
 * `filmText` or `plantText`, and `edits` is handed down to say whether it can be written in. Of
 * the design, just the number of plants is used here.
 */
import { useId } from "react";
import type { FilmDesign } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { LeadsToIcon } from "../ui/icons.ts";
import { InlineField } from "./InlineField.tsx";
import { PlanTermField } from "./PlanTermField.tsx";
import { filmText, plantText } from "./rules/texts.ts";
import "./FilmDesignFields.css";

/** What holds a film together, above its scenes. */
export function FilmDesignFields({
  design: { plants = [] },
  edits,
}: {
  /**
   * `plants` may be missing and then counts as empty, which leaves out the heading and the list
   * together. A plant is addressed by its place from 0 but labelled from 1: the first is
   * `plantText(0, "plant")` with the label number 1.
   */
  design: FilmDesign;
  edits: boolean;
}) {
  const t = useWords();
  // Ties the list to its heading for screen readers, and differs for each copy of the component on
  // a page.
  const plantsId = useId();
  return (
    <div className="filmDesign">
      <dl>
        {(["pitch", "openingImage", "finalImage"] as const).map((key) => (
          <PlanTermField
            key={key}
            term={t(`show:plan.${key}`)}
            label={t(`show:plan.${key}Label`)}
            text={filmText(key)}
            edits={edits}
          />
        ))}
      </dl>
      {plants.length > 0 && (
        <>
          <h3 id={plantsId}>{t("show:plan.plants")}</h3>
          <ol aria-labelledby={plantsId}>
            {plants.map((_, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a plant has no other name than its place.
              <li key={place}>
                <InlineField
                  text={plantText(place, "plant")}
                  label={t("show:plan.plantLabel", { n: place + 1 })}
                  edits={edits}
                  multiline
                />
                <LeadsToIcon />
                <InlineField
                  text={plantText(place, "payoff")}
                  label={t("show:plan.payoffLabel", { n: place + 1 })}
                  edits={edits}
                  multiline
                />
              </li>
            ))}
          </ol>
        </>
      )}
    </div>
  );
}

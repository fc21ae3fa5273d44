/*
 * Draws one beat of a plan as a list item: its number, a title and a summary that can be edited in
 * place and, for some kinds, a line of facts and a list of terms. The kind picks the words and the
 * terms from two tables. The texts aren't passed in as strings: `beatText` addresses each by the
 * number of its beat and the name of its field.
 */
import { memo } from "react";
import type { PlanBeat } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { joinWithDots } from "../ui/dots.ts";
import { lengthWords } from "../ui/wording/shows.ts";
import { InlineField } from "./InlineField.tsx";
import { PlanTermField } from "./PlanTermField.tsx";
import { beatText } from "./rules/texts.ts";

export type PlanKind = "vertical" | "series" | "scenes" | "acts";

/**
 * In each pair the first key words the number beside the entry, and the second names the beat
 * inside the labels of its fields.
 */
const NAMES = {
  vertical: ["show:plan.beat", "show:plan.episode"],
  series: ["show:plan.beat", "show:plan.episode"],
  scenes: ["show:plan.scene", "show:plan.sceneName"],
  acts: ["show:plan.act", "show:plan.actName"],
} as const;

/** What an entry tells beside its summary. */
const TERMS = {
  vertical: ["hook", "cliffhanger"],
  series: [],
  scenes: ["want", "obstacle", "turn", "light", "ambience", "music"],
  acts: [],
} as const;

export const PlanEntry = memo(function PlanEntry({
  beat: { n, place, time, seconds },
  kind,
  edits,
}: {
  beat: PlanBeat;
  kind: PlanKind;
  edits: boolean;
}) {
  const t = useWords();
  const [numbered, named] = NAMES[kind];
  // This name carries the number into each label below, so that the title of beat 3 can be told
  // from that of beat 4.
  const what = t(named, { n });
  // False for the other kinds, so no paragraph is drawn. Seconds that are missing or 0 are passed
  // on as undefined, and no length is worded for them.
  const facts =
    kind === "scenes" && joinWithDots([place, time, seconds ? lengthWords(seconds) : undefined]);
  return (
    <li>
      <span className="planSection-number">{t(numbered, { n })}</span>
      <div>
        <h3>
          <InlineField
            text={beatText(n, "title")}
            label={t("show:plan.titleLabel", { what })}
            edits={edits}
            required
            wrap
          />
        </h3>
        {facts && <p className="planSection-facts">{facts}</p>}
        <InlineField
          text={beatText(n, "summary")}
          label={t("show:plan.summaryLabel", { what })}
          edits={edits}
          multiline
        />
        {TERMS[kind].length > 0 && (
          <dl>
            {TERMS[kind].map((key) => (
              <PlanTermField
                key={key}
                term={t(`show:plan.${key}`)}
                label={t(`show:plan.${key}Label`, { what })}
                text={beatText(n, key)}
                edits={edits}
              />
            ))}
          </dl>
        )}
      </div>
    </li>
  );
});

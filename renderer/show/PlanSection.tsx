/*
 * Draws the plan of a show as a section: a heading with an intro, the list of beats, and a press
 * that opens a long list. The kind is worked out once from the show and then chooses the intro,
 * the design fields of a film and the look of each entry. Beside the heading stands either the
 * date on which the plan was accepted or the press that accepts it.
 */
import { memo, useId, useState } from "react";
import type { PlanBeat, Show } from "../../shared/records.ts";
import { useAttempt } from "../app/attempt.ts";
import { change, finishChanges } from "../app/changeLine.ts";
import { useWords } from "../app/words.ts";
import { CHECK_MARK } from "../ui/checkMark.tsx";
import { formatLongDate } from "../ui/dates.ts";
import { Press } from "../ui/Press.tsx";
import { SectionHeading } from "../ui/SectionHeading.tsx";
import { FilmDesignFields } from "./FilmDesignFields.tsx";
import { PlanEntry, type PlanKind } from "./PlanEntry.tsx";
import "./PlanSection.css";

/**
 * A plan of 6 beats is shown whole and gets no press. One of 7 is cut to its first 6 until it is
 * opened.
 */
const ROWS_SHOWN = 6;

/** A film whose plan has no seconds is told in acts. */
const kindOf = ({ format, plan }: Show): PlanKind => {
  // A format other than film is a kind by the same name.
  if (format !== "film") return format;
  // One beat with seconds is enough: 0, 0 and 40 give "scenes". With only zeros, or with no beats,
  // it is "acts".
  return plan.some(({ seconds }) => seconds) ? "scenes" : "acts";
};

const INTROS = {
  vertical: "show:plan.intro",
  series: "show:plan.intro",
  scenes: "show:plan.introFilm",
  acts: "show:plan.introActs",
} as const;

/** Where it can't be changed. */
const BARE_INTROS = {
  vertical: "show:plan.what",
  series: "show:plan.what",
  scenes: "show:plan.whatFilm",
  acts: "show:plan.whatActs",
} as const;

/** What happens in each episode of a season, or in each scene of a film. */
export const PlanSection = memo(function PlanSection({
  show,
  edits,
}: {
  show: Show;
  edits: boolean;
}) {
  const t = useWords();
  const titleId = useId();
  const [isOpen, setOpen] = useState(false);
  const { plan, planAcceptedAt, film } = show;
  const kind = kindOf(show);
  const shown: readonly PlanBeat[] = isOpen ? plan : plan.slice(0, ROWS_SHOWN);
  return (
    <section aria-labelledby={titleId}>
      <SectionHeading
        id={titleId}
        title={t("show:plan.title")}
        intro={t((edits ? INTROS : BARE_INTROS)[kind])}
        right={<Accepted at={planAcceptedAt} edits={edits} />}
      />
      <div className="planSection-paper paper">
        {kind === "scenes" && film && <FilmDesignFields design={film} edits={edits} />}
        <ol>
          {shown.map((beat) => (
            <PlanEntry key={beat.n} beat={beat} kind={kind} edits={edits} />
          ))}
        </ol>
        {plan.length > ROWS_SHOWN && (
          <Press aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
            {isOpen ? t("show:plan.less") : t("show:plan.more", { count: plan.length })}
          </Press>
        )}
      </div>
    </section>
  );
});

/**
 * An accepted plan shows its date to everyone, and one not yet accepted offers the press only
 * where the show can be edited.
 */
function Accepted({ at, edits }: { at: string | undefined; edits: boolean }) {
  const t = useWords();
  const { attempt, busy } = useAttempt();
  if (at) {
    return (
      <p className="planSection-accepted">
        {CHECK_MARK} {t("show:plan.accepted", { date: formatLongDate(at) })}
      </p>
    );
  }
  // The order matters: acceptance is sent only after the waiting changes went through. If they
  // didn't, nothing is accepted and the press stays.
  const accept = () =>
    attempt(async () => {
      // The text that was left for this press belongs to the plan.
      if (await finishChanges()) await change({ type: "acceptPlan" });
    });
  return (
    edits && (
      <Press busy={busy} onClick={accept}>
        {t("show:plan.accept")}
      </Press>
    )
  );
}

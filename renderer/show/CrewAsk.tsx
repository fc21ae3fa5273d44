/*
 * Puts one group that both sides changed to the creator as a pair of chips. It holds no answer of
 * its own: the chosen chip is read from the list `theirs`, and a click hands a whole new list to
 * `onChange`.
 */
import { useId } from "react";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { CrewUpdateResult } from "../../shared/crews/merge.ts";
import type { CrewGroup } from "../../shared/intents.ts";
import { useWords } from "../app/words.ts";
import { Choice } from "../ui/Choice.tsx";
import { crewChoiceWords } from "./rules/crewWords.ts";
import "./CrewAsk.css";

/**
 * The order of the chips, and the two values `onChange` tells apart.
 */
const SIDES = ["yours", "theirs"] as const;

/** What both the creator and a newer release changed in a crew: one of them stays. */
export function CrewAsk({
  ask,
  name,
  version,
  catalog,
  theirs,
  disabled = false,
  onChange,
}: {
  ask: CrewUpdateResult["asks"][number];
  /** The release's. */
  name: string;
  version: number;
  catalog: Catalog | undefined;
  /** The groups in which the creator gives up their own value. */
  theirs: readonly CrewGroup[];
  disabled?: boolean;
  onChange(theirs: readonly CrewGroup[]): void;
}) {
  const t = useWords();
  const id = useId();
  const group = t(`show:page.crewUpdate.group.${ask.group}`);
  // Taking this group out first keeps it from being listed twice. With ["writing"] passed in and
  // another group asked about, "theirs" adds that group after "writing", and "yours" gives
  // ["writing"] back.
  const others = theirs.filter((one) => one !== ask.group);
  return (
    <div className="crewAsk">
      <p id={id}>{t("show:page.crewUpdate.ask", { group, name, version })}</p>
      <Choice
        look="chips"
        labelledBy={id}
        options={SIDES.map((side) => ({
          value: side,
          words: crewChoiceWords(t, catalog, ask, side, name),
        }))}
        value={theirs.includes(ask.group) ? "theirs" : "yours"}
        disabled={disabled}
        onChange={(side) => onChange(side === "theirs" ? [...others, ask.group] : others)}
      />
    </div>
  );
}

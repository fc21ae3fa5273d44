import { useId } from "react";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { CrewUpdateResult } from "../../shared/crews/merge.ts";
import { useWords } from "../app/words.ts";
import { Choice } from "../ui/Choice.tsx";
import { crewChoiceWords } from "./rules/crewWords.ts";
import "./CrewAsk.css";

const SIDES = ["yours", "theirs"] as const;
type Side = (typeof SIDES)[number];

/** What both the creator and a newer release changed in a crew: one of them stays. */
export function CrewAsk({
  ask,
  name,
  version,
  catalog,
  value,
  disabled = false,
  onChange,
}: {
  ask: CrewUpdateResult["asks"][number];
  /** The release's. */
  name: string;
  version: number;
  catalog: Catalog | undefined;
  value: Side;
  disabled?: boolean;
  onChange(side: Side): void;
}) {
  const t = useWords();
  const id = useId();
  const group = t(`show:page.crewUpdate.group.${ask.group}`);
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
        value={value}
        disabled={disabled}
        onChange={onChange}
      />
    </div>
  );
}

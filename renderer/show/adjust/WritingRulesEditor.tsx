/*
 * Edits a list of writing rules inside a sheet that folds open, and shows how much of the caps is
 * used. The parent holds the list: typing, removing and adding each send a whole new array through
 * `onChange` and leave the one passed in untouched. Totals are taken from the cleaned rules, while
 * the rows show the raw ones, so a rule that is still blank keeps its row.
 */
import { useId, useRef } from "react";
import { cleanRules, RULES_CAP } from "../../../shared/crews/writerRules.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { TextArea } from "../../ui/Field.tsx";
import { keepFocus } from "../../ui/focus.ts";
import { OpensIcon } from "../../ui/icons.ts";
import { formatNumber } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { YoursMark } from "./YoursMark.tsx";
import "./WritingRulesEditor.css";

/** The crew's rules for the writer, which the creator may change, take out and add to. */
export function WritingRulesEditor({
  open,
  onToggle,
  rules,
  base,
  crewName,
  yours,
  onChange,
}: {
  open: boolean;
  onToggle(): void;
  /** As they are edited: a new one is still empty. */
  rules: readonly string[];
  /** The rules of the crew that they come from. */
  base: readonly string[];
  crewName: string;
  yours: boolean;
  onChange(rules: string[]): void;
}) {
  const t = useWords();
  const sheetId = useId();
  const list = useRef<HTMLOListElement>(null);
  const clean = cleanRules(rules);
  const count = clean.length;
  // A rule is the creator's when its exact text is not in `base`, so one changed letter is enough,
  // while a removed rule adds nothing. With base A and B and rules A, "B too" and a blank one,
  // this is 1.
  const mine = rules.filter((rule) => rule.trim() !== "" && !base.includes(rule)).length;
  // The rules are joined without a separator, so only their own characters count: "ab" and "c"
  // make 3.
  const chars = clean.join("").length;
  // Exceeding a cap here only changes the look of the totals; edits still reach `onChange`.
  // Reaching the count exactly is not over, though it already disables the add button.
  const isOver = count > RULES_CAP.count || chars > RULES_CAP.total;
  const counts =
    mine > 0
      ? t("show:crewAdjust.writing.countMine", { count, mine })
      : t("show:crewAdjust.writing.count", { count });

  // The new row exists only after the parent has rendered the longer list, so the focus waits for
  // the next animation frame. Focusing at once would find the previous last rule. The optional
  // chaining covers a list that is no longer on screen by then.
  function add(): void {
    onChange([...rules, ""]);
    requestAnimationFrame(() =>
      list.current?.querySelector<HTMLElement>("li:last-child textarea")?.focus(),
    );
  }

  // `tabIndex` -1 lets code focus this box without making it a tab stop.
  return (
    <div className="rulesEditor" ref={keepFocus} tabIndex={-1}>
      <div className="rulesEditor-head">
        <Press
          look="quiet"
          className="rulesEditor-toggle"
          aria-expanded={open}
          aria-controls={open ? sheetId : undefined}
          onClick={onToggle}
        >
          <OpensIcon />
          {t("show:crewAdjust.writing.toggle", { name: crewName })}
          {DOT_SEPARATOR}
          {counts}
        </Press>
        {yours && <YoursMark />}
      </div>
      {open && (
        <div id={sheetId}>
          <p>{t("show:crewAdjust.writing.english")}</p>
          <div className="paper rulesEditor-sheet">
            <h4>{t("show:crewAdjust.writing.sheet")}</h4>
            <ol ref={list}>
              {rules.map((rule, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a rule has nothing but its place to go by.
                <li key={place}>
                  <span className={joinClasses(!base.includes(rule) && "rulesEditor-mine")}>
                    {place + 1}
                  </span>
                  <TextArea
                    inPlace
                    spellCheck
                    lang="en"
                    maxLength={RULES_CAP.each}
                    aria-label={t("show:crewAdjust.writing.ruleLabel", { n: place + 1 })}
                    value={rule}
                    onChange={(event) => onChange(rules.with(place, event.currentTarget.value))}
                  />
                  <Press look="quiet" small onClick={() => onChange(rules.toSpliced(place, 1))}>
                    {t("show:crewAdjust.writing.remove")}
                  </Press>
                </li>
              ))}
            </ol>
            <footer>
              <Press small disabled={count >= RULES_CAP.count} onClick={add}>
                {t("show:crewAdjust.writing.add")}
              </Press>
              <span className={joinClasses(isOver && "rulesEditor-over")}>
                {t("show:crewAdjust.writing.caps", { count, chars: formatNumber(chars) })}
              </span>
            </footer>
          </div>
          <p>{t("show:crewAdjust.writing.law")}</p>
        </div>
      )}
    </div>
  );
}

/*
 * Draws the step that takes the show's text, either as an idea with examples to press or as a
 * whole script, depending on `form.pasted`. The form belongs to the caller: typing, examples,
 * bringing words back and switching modes each hand a new form to `onChange`. Pasted text is
 * tidied before it gets into the field. The caller also owns the field's ref, which is used here
 * to return the focus after a switch.
 */
import { type ClipboardEvent, type RefObject, useId } from "react";
import { flushSync } from "react-dom";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Leaf } from "../../ui/Leaf.tsx";
import { Press } from "../../ui/Press.tsx";
import { type NewShowForm, withExample, withOtherText, withWordsBack } from "../rules/newShow.ts";
import { NumberedSection } from "./NumberedSection.tsx";
import "./IdeaSection.css";

/**
 * Each key needs an idea and a label among the words of every format. The idea of "a" also serves
 * as the placeholder.
 */
const EXAMPLES = ["a", "b", "c"] as const;

/** Where word processors end lines, a text field draws boxes, or nothing. */
const OTHER_LINE_ENDS = /[\v\f\u0085\u2028\u2029]/g;

function pasteInLines(event: ClipboardEvent<HTMLTextAreaElement>): void {
  const pasted = event.clipboardData.getData("text/plain");
  const lines = pasted.replace(OTHER_LINE_ENDS, "\n");
  if (lines === pasted) return;
  event.preventDefault();
  // Undo takes this back. As "insertText", sixty pages would stop the window for half a minute.
  const markup = lines.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
  // Ampersands had to be escaped before the less-than signs; the other way round, the ampersand of
  // each new entity would be escaped again and show up in the text. The insertion counts as input,
  // so the field's `onChange` still brings the text into the form.
  document.execCommand("insertHTML", false, markup);
}

/** What the show is about: an idea, an example of one, or a whole script. */
export function IdeaSection({
  form,
  words: count,
  onChange,
  field,
}: {
  form: NewShowForm;
  /** How many its text has. */
  words: number;
  onChange(form: NewShowForm): void;
  field: RefObject<HTMLTextAreaElement | null>;
}) {
  // `pasted` is the mode of the field. A paste alone doesn't change it, because typing and pasting
  // both replace only `text`.
  const { format, text, aside, pasted } = form;
  const t = useWords();
  const id = useId();
  const placeholder = t("show:new.placeholder", { idea: t(`show:new.example.${format}.a.idea`) });

  return (
    <NumberedSection n={2} title={t(pasted ? "show:new.script" : "show:new.about")} htmlFor={id}>
      {() => (
        <>
          <Leaf
            id={id}
            ref={field}
            className={joinClasses("ideaSection-leaf", pasted && "ideaSection-script")}
            label={t(pasted ? "show:new.scriptKicker" : "show:new.ideaKicker")}
            aside={count > 0 && t("show:new.words", { count })}
            placeholder={pasted ? t("show:new.scriptPlaceholder") : placeholder}
            spellCheck
            value={text}
            onPaste={pasteInLines}
            onChange={(event) => onChange({ ...form, text: event.currentTarget.value })}
          />
          <div className="ideaSection-under">
            {pasted ? (
              <span>{t("show:new.scriptLine")}</span>
            ) : (
              <>
                <span>{t("show:new.examples")}</span>
                {EXAMPLES.map((key) => {
                  const idea = t(`show:new.example.${format}.${key}.idea`);
                  return (
                    <Press
                      key={key}
                      small
                      title={idea}
                      onClick={() => onChange(withExample(form, idea))}
                    >
                      {t(`show:new.example.${format}.${key}.label`)}
                    </Press>
                  );
                })}
                {aside && (
                  <Press look="quiet" small onClick={() => onChange(withWordsBack(form))}>
                    {t("show:new.bringBack")}
                  </Press>
                )}
              </>
            )}
            <Press
              look="quiet"
              small
              aria-pressed={pasted}
              onClick={() => {
                // React has to render the other mode before the next lines run, or the focus and
                // the scrolling would work on the field as it was laid out before the switch.
                flushSync(() => onChange(withOtherText(form)));
                field.current?.focus({ preventScroll: true });
                // The focus alone brings no more than its first line into view.
                field.current?.scrollIntoView({ block: "nearest" });
              }}
            >
              {t(pasted ? "show:new.ideaInstead" : "show:new.pasteInstead")}
            </Press>
          </div>
        </>
      )}
    </NumberedSection>
  );
}

import { type RefObject, useId, useState } from "react";
import { wordsOf } from "../../../shared/words.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Leaf } from "../../ui/Leaf.tsx";
import { Press } from "../../ui/Press.tsx";
import type { NewShowForm } from "../rules/newShow.ts";
import { NumberedSection } from "./NumberedSection.tsx";
import "./IdeaSection.css";

const EXAMPLES = ["a", "b", "c"] as const;

/** What the show is about: an idea, an example of one, or a whole script. */
export function IdeaSection({
  form: { format, text, pasted },
  onChange,
  field,
}: {
  form: NewShowForm;
  onChange(members: Pick<NewShowForm, "text"> | Pick<NewShowForm, "pasted">): void;
  field: RefObject<HTMLTextAreaElement | null>;
}) {
  const t = useWords();
  const id = useId();
  /** While an example stands in the field: the creator's own words, which stood there before. */
  const [example, setExample] = useState<{ aside: string } | null>(null);
  const count = wordsOf(text).length;
  const placeholder = t("show:new.placeholder", { idea: t(`show:new.example.${format}.a.idea`) });

  function write(words: string): void {
    setExample(null);
    onChange({ text: words });
  }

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
            onChange={(event) => write(event.currentTarget.value)}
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
                      onClick={() => {
                        setExample(example ?? { aside: text });
                        onChange({ text: idea });
                      }}
                    >
                      {t(`show:new.example.${format}.${key}.label`)}
                    </Press>
                  );
                })}
                {example?.aside.trim() && (
                  <Press look="quiet" small onClick={() => write(example.aside)}>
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
                setExample(null);
                onChange({ pasted: !pasted });
                field.current?.focus();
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

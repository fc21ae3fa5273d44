/*
 * Puts together the form for a new show: format and crew, idea or script, details, and the foot
 * that starts the writing. The form is kept in the `newShowForm` store, so it outlives the screen.
 * On each render it is completed with defaults and matched with the creator's own crews, and the
 * sections get that result and write changes back to the store.
 */
import { useMemo, useRef } from "react";
import { countWords } from "../../shared/words.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { BackIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import { CrewSection } from "./newShow/CrewSection.tsx";
import { FormatPicker } from "./newShow/FormatPicker.tsx";
import { IdeaSection } from "./newShow/IdeaSection.tsx";
import { NumberedSection } from "./newShow/NumberedSection.tsx";
import { ShowDetails } from "./newShow/ShowDetails.tsx";
import { WriteShow } from "./newShow/WriteShow.tsx";
import {
  emptyForm,
  type NewShowForm,
  withCrew,
  withFormat,
  withListedCrew,
} from "./rules/newShow.ts";
import { newShowForm } from "./state/newShowForm.ts";
import { readableOwnCrewsOf, useOwnCrews } from "./state/ownCrews.ts";
import "./NewShowScreen.css";

/** Two questions and a few choices, from which the writer writes a show. */
export function NewShowScreen({ onBack }: { onBack: () => void }) {
  const { info } = useStore();
  const t = useWords();
  // Shared by two sections: the idea section attaches it to its field, and the foot moves the
  // focus there when the text is too short.
  const field = useRef<HTMLTextAreaElement>(null);
  const listed = useOwnCrews();
  // The store may hold just some members, so the empty form fills in the rest, in the language of
  // the app.
  const kept = { ...emptyForm(info.language), ...newShowForm.use() };
  const own = useMemo(() => readableOwnCrewsOf(listed ?? [], kept.format), [listed, kept.format]);
  // Hands over nothing until the list has been read, which keeps "not known yet" apart from "no
  // crews". An empty list in its place could make a chosen crew look deleted.
  const form = withListedCrew(kept, listed && own);
  // A pasted script can be long, so it is counted again when the text changes and not on every
  // other choice.
  const words = useMemo(() => countWords(form.text), [form.text]);
  // Starts from `form`, not from the stored members, so the defaults and the matched crew are
  // stored along with the change.
  const change = (members: Partial<NewShowForm>) => newShowForm.set({ ...form, ...members });

  return (
    <div className="newShow">
      <header>
        <Press look="quiet" onClick={onBack}>
          <BackIcon />
          {t("show:new.back")}
        </Press>
        <i aria-hidden>/</i>
        <span>{t("show:new.kicker")}</span>
      </header>
      <main>
        <div>
          <div className="newShow-title">
            <h1>{t("show:new.title")}</h1>
            <p>{t("show:new.intro")}</p>
          </div>
          <div>
            <NumberedSection n={1} title={t("show:new.what")}>
              {(titleId) => (
                <>
                  <FormatPicker
                    value={form.format}
                    labelledBy={titleId}
                    onChange={(format) => newShowForm.set(withFormat(form, format))}
                  />
                  <CrewSection
                    form={form}
                    own={own}
                    onChange={(crew) => newShowForm.set(withCrew(form, crew, own))}
                  />
                </>
              )}
            </NumberedSection>
            <IdeaSection form={form} words={words} onChange={newShowForm.set} field={field} />
          </div>
          <ShowDetails form={form} onChange={change} />
        </div>
      </main>
      <WriteShow form={form} words={words} own={own} onTooShort={() => field.current?.focus()} />
    </div>
  );
}

import type { Language } from "../../../shared/bridge.ts";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREWS } from "../../../shared/crews/crews.ts";
import { crewHash } from "../../../shared/crews/hashes.ts";
import { isOwnCrew, type OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import type { CrewStarts, FormatId, StyleId } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import type { CreateShowInput } from "../../../shared/show/startShow.ts";

/** What the creator chooses for a new show, and how one choice leads to others. */

const SHOW_LANGUAGES = ["en", "fr", "es", "de", "pt", "it", "ja", "ko", "zh"] as const;
export type ShowLanguage = (typeof SHOW_LANGUAGES)[number];

export interface NewShowForm {
  format: FormatId;
  /** The idea, or the script that was pasted. */
  text: string;
  /** What an example put there. */
  example: string;
  /** The creator's own words, which stood there before an example did. */
  aside: string | null;
  pasted: boolean;
  style: StyleId;
  /** About the look. */
  note: string;
  /** What the chosen crew put there. */
  crewNote: string;
  /** In which the lines are spoken. */
  language: ShowLanguage;
  targetSec: number;
  /** How many episodes; a film has none. */
  season: number;
  /** One of Mivo's crews, or of the creator's own. */
  crew: string;
  /** No crew takes the place of a style or a length that the creator chose themselves. */
  isStyleChosen: boolean;
  isLengthChosen: boolean;
}

/* What is offered */

/** With the window's own in front. */
export const languagesFirst = (language: Language): ShowLanguage[] => [
  language,
  ...SHOW_LANGUAGES.filter((other) => other !== language),
];

/** The values of a stepper. */
export interface Steps {
  min: number;
  max: number;
  step: number;
}

const LENGTH_STEPS: Readonly<Record<FormatId, number>> = { vertical: 15, series: 30, film: 30 };

/** In seconds. */
export function lengthRange(format: FormatId): Steps {
  const { minSec, maxSec } = FORMATS[format];
  return { min: minSec, max: maxSec, step: LENGTH_STEPS[format] };
}

/** In episodes. */
export const SEASON_SIZES: Readonly<Record<FormatId, Steps | undefined>> = {
  vertical: { min: 20, max: 60, step: 5 },
  series: { min: 2, max: 24, step: 1 },
  film: undefined,
};

export const within = (value: number, { min, max }: Steps): number =>
  Math.min(max, Math.max(min, value));

const snapToStep = (value: number, steps: Steps): number =>
  within(steps.min + Math.round((value - steps.min) / steps.step) * steps.step, steps);

/* The choices */

const formatDefaults = (format: FormatId): Pick<NewShowForm, "targetSec" | "season"> => ({
  targetSec: FORMATS[format].targetSec,
  season: FORMATS[format].seasonSize ?? 1,
});

export const emptyForm = (language: Language): NewShowForm => ({
  format: "vertical",
  text: "",
  example: "",
  aside: null,
  pasted: false,
  style: "photoreal",
  note: "",
  crewNote: "",
  language,
  ...formatDefaults("vertical"),
  crew: newShowCrew("vertical").id,
  isStyleChosen: false,
  isLengthChosen: false,
});

/** What a show starts with that is made by a crew. */
const crewStarts = (id: string, own: readonly OwnCrewFile[]): CrewStarts =>
  own.find(({ crew }) => crew.id === id)?.crew.starts ??
  CREWS.find((crew) => crew.id === id)?.starts ??
  {};

/** A crew's note fills the place of none, or of an earlier crew's: it goes with its crew, and what the creator wrote stays. */
const noteBy = (
  { note, crewNote }: NewShowForm,
  { styleNote = "" }: CrewStarts = {},
): Partial<NewShowForm> =>
  note.trim() === "" || note === crewNote ? { note: styleNote, crewNote: styleNote } : {};

export function withFormat(form: NewShowForm, format: FormatId): NewShowForm {
  if (format === form.format) return form;
  const { id: crew, starts } = newShowCrew(format, form.crew);
  const { targetSec, season } = formatDefaults(format);
  return {
    ...form,
    ...noteBy(form, starts),
    format,
    crew,
    targetSec: starts?.targetSec ?? targetSec,
    season,
    isLengthChosen: false,
  };
}

export function withCrew(
  form: NewShowForm,
  crew: string,
  own: readonly OwnCrewFile[],
): NewShowForm {
  const starts = crewStarts(crew, own);
  const { targetSec = form.targetSec, style = form.style } = starts;
  return {
    ...form,
    crew,
    ...(!form.isLengthChosen && { targetSec }),
    ...(!form.isStyleChosen && { style }),
    ...noteBy(form, starts),
  };
}

/** A crew of the creator's own may be gone by now. `own` are those of the form's format, once they are listed. */
export function withListedCrew(
  form: NewShowForm,
  own: readonly OwnCrewFile[] | undefined,
): NewShowForm {
  const isGone = own && isOwnCrew(form.crew) && !own.some(({ crew }) => crew.id === form.crew);
  return isGone ? { ...form, crew: newShowCrew(form.format).id, ...noteBy(form) } : form;
}

const ownWords = ({ text, example }: NewShowForm): string | null =>
  text.trim() && text !== example ? text : null;

const inParagraphs = (...texts: (string | null)[]): string | null =>
  texts.filter(Boolean).join("\n\n") || null;

/** An example in place of the text. What the creator made of an earlier one is put aside with their other words. */
export const withExample = (form: NewShowForm, idea: string): NewShowForm => ({
  ...form,
  text: idea,
  example: idea,
  aside: inParagraphs(form.aside, ownWords(form)),
});

/** The words that were put aside, in exchange for what the creator made of the example. */
export const withWordsBack = (form: NewShowForm): NewShowForm => ({
  ...form,
  text: form.aside ?? "",
  aside: ownWords(form),
});

/** A script in place of an idea, or the other way round: an example is neither. */
export const withOtherText = (form: NewShowForm): NewShowForm => ({
  ...(ownWords(form) ? form : withWordsBack(form)),
  pasted: !form.pasted,
});

/**
 * What the next New show begins with once a show was made from a text: the words that an example had put aside, and those
 * that were written meanwhile.
 */
export function formAfter(made: string, form: NewShowForm, language: Language): NewShowForm | null {
  const text = inParagraphs(form.aside, form.text === made ? null : ownWords(form));
  return text === null ? null : { ...emptyForm(language), text };
}

/* What is sent */

const LEAST_WORDS = { idea: 3, script: 20 };

/** What there is too little of to write a show from. */
export function tooShort(pasted: boolean, words: number): keyof typeof LEAST_WORDS | undefined {
  const kind = pasted ? "script" : "idea";
  return words < LEAST_WORDS[kind] ? kind : undefined;
}

export function newShowRequest(form: NewShowForm, own: readonly OwnCrewFile[]): CreateShowInput {
  const { format, pasted, style, language, targetSec, season, crew } = form;
  const text = form.text.trim();
  const styleNote = form.note.trim();
  const sizes = SEASON_SIZES[format];
  const file = own.find((one) => one.crew.id === crew);
  return {
    format,
    idea: pasted ? "" : text,
    style,
    ...(styleNote && { styleNote }),
    language,
    targetSec: snapToStep(targetSec, lengthRange(format)),
    ...(sizes && { seasonSize: snapToStep(season, sizes) }),
    ...(pasted && { script: text }),
    crew,
    ...(file && { ownHash: crewHash(file.crew, format) }),
  };
}

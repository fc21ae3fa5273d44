import type { ProjectView } from "../../../shared/folder.ts";
import { cueText, shotText, spokenText } from "../../episode/script/texts.ts";
import { undoableLine } from "../../episode/state/changes.ts";
import { episodeKey } from "../../episode/state/episodeStore.ts";
import {
  beatText,
  castText,
  filmText,
  placeText,
  plantText,
  showText,
} from "../../show/rules/texts.ts";
import { createDraft, type ShowText, textNow } from "../../ui/draftField.ts";
import { begunTextsIn, type TextPlace } from "../begunTexts.ts";

/** By the kind that their places name. */
type Texts = Readonly<Record<string, (...where: never[]) => ShowText>>;
const OF_SHOW: Texts = {
  show: showText,
  beat: beatText,
  film: filmText,
  plant: plantText,
  cast: castText,
  place: placeText,
};
const OF_EPISODE: Texts = { shot: shotText, line: spokenText, cue: cueText };

/** None for a note, which stands in no record, or where another version of the window named it. */
export function textAt([kind, ...where]: TextPlace): ShowText | undefined {
  const made = [OF_SHOW, OF_EPISODE].find((some) => Object.hasOwn(some, kind))?.[kind];
  return made && Reflect.apply(made, undefined, where);
}

/**
 * Saves what was begun in the fields of a show before its desk or its page ended, also where no such field is on the
 * page: whatever is drawn, filmed or exported next rests on it.
 */
export function takeUpTexts(view: ProjectView, failed: (words: string) => void): void {
  for (const { at } of begunTextsIn(view)) {
    const text = textAt(at);
    if (!text) continue;
    const draft = createDraft({
      tidy: (words) => words,
      show() {},
      failed(words) {
        // Otherwise its field tells it.
        if (textNow(text) === undefined) failed(words);
      },
    });
    draft.go();
    const [kind, productionId] = at;
    const isOfEpisode = Object.hasOwn(OF_EPISODE, kind);
    draft.takeUp(
      text,
      isOfEpisode ? undoableLine(episodeKey(view, String(productionId))) : undefined,
    );
  }
}

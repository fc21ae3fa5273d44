/*
 * Lets the user tick which parts of an episode to export, then asks the main process to write
 * them. The ticks live in one object that is drawn as check boxes and also spread into the
 * request, so its keys double as the request's field names. Pending changes are finished before
 * the request goes out. The sheet closes with true after an export that returned a result, and
 * with false on cancel or when the changes could not be finished; when the request fails or
 * returns nothing, it stays open.
 */
import { useState } from "react";
import { carriesPost, type ExportChoices } from "../../../shared/cut/exportFiles.ts";
import { frameSize } from "../../../shared/cut/frame.ts";
import { useAttempt } from "../../app/attempt.ts";
import { finishChanges } from "../../app/changeLine.ts";
import { useToast } from "../../app/store.tsx";
import { type Translate, useLanguage, useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { Dialog } from "../../ui/Dialog.tsx";
import { withoutEndPunctuation } from "../../ui/dots.ts";
import { Press } from "../../ui/Press.tsx";
import { isRefusedAs } from "../../ui/wording/refusals.ts";
import { downscaledTakes } from "../rules/downscaled.ts";
import { heardOtherwise } from "../rules/heardOtherwise.ts";
import type { EpisodeData } from "../state/data.ts";
import "./ExportSheet.css";

/**
 * The order of the check boxes. An entry is at once a key of the choices, a key of the hints and
 * the end of a wording key, so a new part needs all three.
 */
const PARTS = ["mp4", "srt", "thumbnail", "post", "editor"] as const;
/**
 * Read when the sheet is mounted, so a sheet opened anew starts from these ticks and not from
 * those of the last export.
 */
const AT_FIRST: ExportChoices = {
  mp4: true,
  srt: true,
  thumbnail: true,
  post: true,
  editor: false,
};
const LABEL_HINTS = ["labelTiktok", "labelYoutube", "labelInstagram"] as const;

/** What of an episode goes into a folder of the creator's choice. */
export function ExportSheet({
  data,
  onClose,
}: {
  data: EpisodeData;
  onClose(exported: boolean): void;
}) {
  const { show, production, shots, state, lengths, n } = data;
  const t = useWords();
  const language = useLanguage();
  const toast = useToast();
  const { attempt, busy } = useAttempt();
  const [choices, choose] = useState(AT_FIRST);
  // While this holds, the post box is drawn ticked and locked, but choices.post keeps what the
  // user left there. Once it no longer holds, the box shows that earlier choice again.
  const isPostFixed = carriesPost(choices);
  const scaled = downscaledTakes(show, shots, state.generations, lengths);
  const lines = heardOtherwise(data).length;
  // Joins words the way the language does: in English, three of them become "a, b, and c".
  const listed = (words: readonly string[]): string => new Intl.ListFormat(language).format(words);

  // Typed over the keys of ExportChoices, so that a part added there without a hint fails to
  // compile.
  const hints: Record<keyof ExportChoices, string> = {
    mp4:
      scaled.count > 0
        ? t("episode:export.mp4HintScaled", { count: scaled.count, sizes: listed(scaled.sizes) })
        : t("episode:export.mp4Hint"),
    srt: t("episode:export.srtHint"),
    thumbnail: t("episode:export.thumbnailHint"),
    post: t(isPostFixed ? "episode:export.postWithMedia" : "episode:export.postHint"),
    editor: t("episode:export.editorHint"),
  };

  const exportEpisode = () =>
    attempt(async () => {
      // Has to come before the request, so that the export doesn't run ahead of edits still being
      // saved. If they can't be finished, nothing is requested and the sheet closes as not
      // exported.
      if (!(await finishChanges())) return onClose(false);
      const done = await mivo
        .exportEpisode({ productionId: production.id, ...choices })
        .catch((error: unknown) => {
          // Main takes any folder but one in the show's own, and has no words for that.
          throw isRefusedAs("invalid_payload", error)
            ? new Error(t("episode:export.insideShow"))
            : error;
        });
      // No result means nothing to announce: no toast appears, and the sheet stays open with its
      // ticks as they were.
      if (!done) return;
      const folder = withoutEndPunctuation(done.folder);
      // Built from the parts in the result, not from the ticks, so the toast names what the export
      // reports.
      const parts = listed(done.parts.map((part) => partWords(t, part, done.media)));
      toast(t("episode:export.doneParts", { folder, parts }), "ok");
      onClose(true);
    });
  // Shared by the dialog's own cancel and the Cancel button. It does nothing while an export runs,
  // so the sheet can't go away before the outcome is known.
  const close = () => !busy && onClose(false);

  return (
    <Dialog className="exportSheet" labelledBy="exportSheet-title" onCancel={close}>
      <header>
        <div>
          <h2 id="exportSheet-title">{t("episode:export.title", { n })}</h2>
          <p>{t("episode:export.sentence")}</p>
          {lines > 0 && (
            <p className="exportSheet-caution">
              {t("episode:cut.heardOtherwise", { count: lines })}
            </p>
          )}
        </div>
      </header>
      <div>
        <fieldset aria-label={t("episode:export.what")} disabled={busy}>
          {PARTS.map((part) => (
            <CheckBox
              key={part}
              checked={choices[part] || (part === "post" && isPostFixed)}
              disabled={part === "post" && isPostFixed}
              hint={hints[part]}
              onChange={(on) => choose({ ...choices, [part]: on })}
            >
              {t(`episode:export.${part}`, frameSize(show))}
            </CheckBox>
          ))}
        </fieldset>
        <p>{t("episode:export.labelTitle")}</p>
        <ul>
          {LABEL_HINTS.map((hint) => (
            <li key={hint}>{t(`episode:export.${hint}`)}</li>
          ))}
        </ul>
      </div>
      <footer>
        <Press look="quiet" disabled={busy} onClick={close}>
          {t("episode:export.cancel")}
        </Press>
        <Press
          look="go"
          busy={busy}
          disabled={!Object.values(choices).includes(true)}
          onClick={exportEpisode}
        >
          {t(busy ? "episode:export.busy" : "episode:export.press")}
        </Press>
      </footer>
    </Dialog>
  );
}

/**
 * The editor part alone is worded with a count, the number of media that came back with the
 * result.
 */
const partWords = (t: Translate, part: keyof ExportChoices, media: number): string =>
  part === "editor"
    ? t("episode:export.wrote.editor", { count: media })
    : t(`episode:export.wrote.${part}`);

/*
 * Lists what goes out with a feedback note: its kind, the version and language, and, once
 * `details` is set and `state` has arrived, facts about the Mac together with the room. A line on
 * privacy closes the section.
 */
import { useId } from "react";
import type { FeedbackDraft, FeedbackState } from "../../../shared/feedback.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";

/** Everything that leaves this Mac with a note, and where it goes. */
export function WhatIsSent({
  kind,
  room,
  details,
  state,
}: Pick<FeedbackDraft, "kind" | "room" | "details"> & { state: FeedbackState | null }) {
  const { info } = useStore();
  const t = useWords();
  const id = useId();
  // While `state` is null the store's `info` supplies the same two members, so the version line
  // can be drawn at once. The Mac line has no such fallback and waits for `state`.
  const { version, language } = state ?? info;
  const privacyUrl = t("show:feedback.privacyUrl");
  return (
    <section className="feedbackSheet-sent" aria-labelledby={id}>
      <h3 id={id}>{t("show:feedback.whatSent")}</h3>
      <ul>
        <li>{t("show:feedback.sentWords", { kind: t(`show:feedback.kind.${kind}`) })}</li>
        <li>
          {t("show:feedback.sentMivo", {
            version,
            language: t(`show:feedback.language.${language}`),
          })}
        </li>
        {details && state && (
          <li>
            {t("show:feedback.sentMac", { ...state.mac, room: t(`show:feedback.room.${room}`) })}
          </li>
        )}
      </ul>
      <p>
        {t("show:feedback.notice")}{" "}
        {privacyUrl && (
          <a href={privacyUrl} target="_blank" rel="noreferrer">
            {t("show:feedback.privacy")}
          </a>
        )}
      </p>
    </section>
  );
}

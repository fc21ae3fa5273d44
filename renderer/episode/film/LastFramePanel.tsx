/*
 * Lets the creator bring, change or remove the picture that a shot's clip is to end on. Whether a
 * picture is set and whether the shot's model takes a last frame decide between nothing, an
 * invitation to bring one, and both frames side by side. Bringing goes through bringOwnPicture and
 * removing through an edit; the panel then follows from the shot and the takes it is given, and
 * keeps only the waiting mark itself.
 */
import { useState } from "react";
import { modelWords } from "../../../shared/catalog/names.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { landedPath } from "../../../shared/takes/landed.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { catalogEntryOf } from "../../takes/requests/models.ts";
import { keepFocus } from "../../ui/focus.ts";
import { NoWrap } from "../../ui/NoWrap.tsx";
import { Poster } from "../../ui/Poster.tsx";
import { Press } from "../../ui/Press.tsx";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { bringOwnPicture } from "../state/ownPicture.ts";
import type { StepProps } from "../stepProps.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import "./LastFramePanel.css";

/** A picture of the creator's own on which the shot's clip ends. */
export function LastFramePanel({
  data: { state, show, production, catalog, writable },
  facts: { shot, item, picture },
  edits,
}: StepProps & { facts: FilmShotFacts }) {
  const t = useWords();
  const toast = useToast();
  const [isBringing, setBringing] = useState(false);
  // Without an item the key is empty, and the model's name and abilities are both looked up by
  // this key.
  const key = item?.request.modelKey ?? "";
  const model = catalog && catalogEntryOf({ catalog }, "video", key);
  // A missing catalog, entry or list of frames counts as not taking one.
  const isTaken = model?.frames?.includes("last_frame") === true;
  const last = landedPath(state.generations, shot.lastPicture);
  // A picture that is set stays visible even when the model can't use it, so that it can still be
  // removed. The hooks stand above this return because React needs them in the same order on every
  // render.
  if (!last && !(isTaken && writable)) return null;

  const place = { productionId: production.id, shotId: shot.id };
  async function bring(): Promise<void> {
    setBringing(true);
    await bringOwnPicture({ ...place, use: "last" }, toast, state);
    setBringing(false);
  }
  // Shared by the first bringing and a later change, so both wait while a picture is on its way.
  const bringPress = { waiting: isBringing, title: t("episode:film.lastHint"), onClick: bring };

  if (!last) {
    return (
      <InspectorSection
        ref={keepFocus}
        title={t("episode:film.lastTitle")}
        sentence={t("episode:film.lastSentence")}
      >
        <Press small {...bringPress}>
          {t("episode:film.lastBring")}
        </Press>
      </InspectorSection>
    );
  }
  // Clears the shot's slot by a null id. It is offered with either kind of model, whereas changing
  // the picture needs one that takes it.
  const remove = (
    <Press
      look="text"
      onClick={() => edits.act({ type: "pickForShot", ...place, slot: "last", takeId: null })}
    >
      {t("episode:film.lastRemove")}
    </Press>
  );
  // The first path can be undefined when the shot has no picture yet. The captions serve as keys,
  // so they must differ.
  const frames = [
    [picture?.output.path, t("episode:film.firstFrame")],
    [last, t("episode:film.lastFrame")],
  ] as const;
  // An upright frame is drawn narrower, 54 against 112, since its height grows from its width.
  const width = isUpright(show.format) ? 54 : 112;
  return (
    <InspectorSection ref={keepFocus} title={t("episode:film.lastTitle")}>
      <div className="lastFramePanel">
        {frames.map(([path, caption]) => (
          <figure key={caption}>
            <FrameBox format={show.format} style={{ width }}>
              <Poster path={path} />
            </FrameBox>
            <figcaption>{caption}</figcaption>
          </figure>
        ))}
      </div>
      {!isTaken && (
        <p className="lastFramePanel-caution">
          {t("episode:film.lastNotSent", { model: modelWords(key, catalog) })}
        </p>
      )}
      {writable && (
        <p className="lastFramePanel-presses">
          {isTaken ? (
            <>
              <Press look="text" {...bringPress}>
                {t("episode:film.lastChange")}
              </Press>
              <NoWrap>{remove}</NoWrap>
            </>
          ) : (
            remove
          )}
        </p>
      )}
    </InspectorSection>
  );
}

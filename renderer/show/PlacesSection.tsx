/*
 * Lists the places of a show as cards with a picture, a name and a look. The format decides
 * whether the list is laid out for upright or wide pictures. The cards hand their fields
 * references made from the place's id, so a text is found by its id and not by its position in the
 * list.
 */
import { memo, useId } from "react";
import type { FormatId, ShowPlace } from "../../shared/records.ts";
import { isUpright } from "../../shared/show/formats.ts";
import { useWords } from "../app/words.ts";
import { SectionHeading } from "../ui/SectionHeading.tsx";
import { Thumbnail } from "../ui/Thumbnail.tsx";
import { InlineField } from "./InlineField.tsx";
import { placeText } from "./rules/texts.ts";
import "./designList.css";

/** Where the show happens. */
export const PlacesSection = memo(function PlacesSection({
  places,
  format,
  edits,
}: {
  /**
   * When empty, a line says so above the list, which is still drawn without cards.
   */
  places: readonly ShowPlace[];
  format: FormatId;
  edits: boolean;
}) {
  const t = useWords();
  const titleId = useId();
  return (
    <section aria-labelledby={titleId}>
      <SectionHeading id={titleId} title={t("show:places.title")} intro={t("show:places.intro")} />
      {places.length === 0 && <p className="designList-none">{t("show:places.none")}</p>}
      <ul className={`designList designList-${isUpright(format) ? "upright" : "wide"}`}>
        {places.map((place) => (
          <PlaceCard key={place.id} place={place} edits={edits} />
        ))}
      </ul>
    </section>
  );
});

/**
 * Memoised on its own, so a change to one place leaves the other cards alone as long as their
 * `place` objects stay the same. `name` is read here just to label the field for the look. A place
 * without a picture keeps its empty frame and gets a line that says so.
 */
const PlaceCard = memo(function PlaceCard({
  place: { id, name, picture },
  edits,
}: {
  place: ShowPlace;
  edits: boolean;
}) {
  const t = useWords();
  return (
    <li>
      <span>{picture && <Thumbnail path={picture} />}</span>
      <div>
        <h3>
          <InlineField
            text={placeText(id, "name")}
            label={t("show:places.nameLabel")}
            edits={edits}
            required
            wrap
          />
        </h3>
        <InlineField
          text={placeText(id, "look")}
          label={t("show:places.lookLabel", { name })}
          edits={edits}
          multiline
        />
        {!picture && <small>{t("show:places.noPicture")}</small>}
      </div>
    </li>
  );
});

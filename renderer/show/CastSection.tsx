/*
 * Draws a show's characters as a list of cards whose name, role and look are fields edited in
 * place. Every card gets the same `edits` flag from the section. A card passes its fields no text,
 * but what `castText` makes of the character's id and the member's name.
 */
import { memo, useId } from "react";
import type { Character } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { SectionHeading } from "../ui/SectionHeading.tsx";
import { Thumbnail } from "../ui/Thumbnail.tsx";
import { InlineField } from "./InlineField.tsx";
import { castText } from "./rules/texts.ts";
import "./designList.css";

/** Who is in the show. */
export const CastSection = memo(function CastSection({
  cast,
  edits,
}: {
  cast: readonly Character[];
  edits: boolean;
}) {
  const t = useWords();
  const titleId = useId();
  return (
    <section aria-labelledby={titleId}>
      <SectionHeading id={titleId} title={t("show:cast.title")} intro={t("show:cast.intro")} />
      {cast.length === 0 && <p className="designList-none">{t("show:cast.none")}</p>}
      <ul className="designList">
        {cast.map((character) => (
          <CastCard key={character.id} character={character} edits={edits} />
        ))}
      </ul>
    </section>
  );
});

/**
 * `memo` compares props by identity, so a card is redrawn for a changed character only if that is
 * a new object, not the old one altered.
 */
const CastCard = memo(function CastCard({
  character: { id, name, look, images, voice },
  edits,
}: {
  character: Character;
  edits: boolean;
}) {
  const t = useWords();
  // The first image is the portrait. Without images this is undefined, and the initial is drawn.
  const [portrait] = images;
  // Takes the first whole character, even one of two code units, such as an emoji. " mara" gives
  // "m", drawn as "M"; a blank name gives an empty initial.
  const [initial = ""] = name.trim();
  return (
    <li>
      <span className="designList-portrait">
        {portrait ? <Thumbnail path={portrait} /> : initial.toUpperCase()}
      </span>
      <div>
        <h3>
          <InlineField
            text={castText(id, "name")}
            label={t("show:cast.nameLabel")}
            edits={edits}
            required
            wrap
          />
        </h3>
        <InlineField
          text={castText(id, "role")}
          label={t("show:cast.roleLabel", { name })}
          edits={edits}
          multiline
        />
        {look.trim() && (
          <InlineField
            text={castText(id, "look")}
            label={t("show:cast.lookLabel", { name })}
            edits={edits}
            required
            multiline
          />
        )}
        <small>{voice ? t("show:cast.voice", { name: voice.name }) : t("show:cast.noVoice")}</small>
      </div>
    </li>
  );
});

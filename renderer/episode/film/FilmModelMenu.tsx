/*
 * Offers the video models that suit the show and writes the choice to the show's own settings.
 * Having no own model means following the crew, so the crew's row carries undefined and choosing
 * it removes the setting. crewMix tells whether the crew films lines or wide shots with other
 * models; if so, the whole mix becomes one row at the top, and mixWords words it for both the
 * press and the menu. A held row stays in the list but leads to the settings instead.
 */
import { modelWords } from "../../../shared/catalog/names.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import { ratioFits } from "../../../shared/crews/roles.ts";
import type { Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import type { HeldTake } from "../../app/connection.ts";
import { openSettings } from "../../app/sheets.ts";
import { type Translate, useWords } from "../../app/words.ts";
import { showModel } from "../../takes/requests/models.ts";
import { MenuItem } from "../../ui/MenuItem.tsx";
import { MenuPress } from "../../ui/MenuPress.tsx";
import type { StepProps } from "../stepProps.ts";
import "./FilmModelMenu.css";

/** What the show's next clips are filmed with: the crew's models, or one that the show has for itself. */
export function FilmModelMenu({
  data: { show, catalog, writable },
  edits,
  heldReason,
}: StepProps & { heldReason(modelKey: string): HeldTake | undefined }) {
  const t = useWords();
  const named = (key: string): string => modelWords(key, catalog);
  const own = show.models?.video;
  const current = showModel(show, "video");
  const crew = crewOf(show);
  const mix = crewMix(show);
  // An own model overrides the crew's mix, so the mix is current only while the show has none.
  const isMixed = mix !== undefined && !own;
  const { ratio } = FORMATS[show.format];
  // Clips start from a picture, so a model must accept a first frame as well as fit the format's
  // ratio.
  const candidates = (catalog?.video ?? []).filter(
    (model) => model.frames?.includes("first_frame") && ratioFits(model, ratio),
  );

  const words = isMixed
    ? mixWords(t, "", mix, named)
    : t("episode:film.model", { model: named(current) });
  // With fewer than two candidates there is nothing to choose, and the current model is shown as
  // plain text.
  if (!writable || candidates.length < 2) return <p className="filmModelMenu">{words}</p>;

  // Marks the crew's single model so that its row means following the crew. With a mix no row
  // matches, because the mix has its own row.
  const isCrews = (key: string): boolean => !mix && crew.saved && key === crew.models.video;
  const offered: Offered[] = candidates.map(({ key }) => ({
    model: isCrews(key) ? undefined : key,
    held: heldReason(key),
    text: isCrews(key) ? t("episode:film.modelCrew", { model: named(key) }) : named(key),
    isChosen: !isMixed && key === current,
  }));
  if (mix) {
    const keys = [mix.video, mix.lines, mix.wides].filter((key) => key !== undefined);
    // One held model holds the entire mix. The first found in the order video, lines, wides gives
    // the reason and the provider to open.
    const [held] = keys.flatMap((key) => heldReason(key) ?? []);
    const text = mixWords(t, "Mix", mix, named);
    offered.unshift({ model: undefined, held, text, isChosen: isMixed });
  }

  function choose({ model, held }: Offered): void {
    // A held model is not written to the show, and picking the model that is already set makes no
    // edit.
    if (held) openSettings(held.provider);
    else if (model !== own) {
      void edits.act(({ file }) => {
        // Built from the file handed to the edit, not from the rendered show, so the other model
        // settings are carried over as they stand there. Leaving video out altogether is what
        // returns the show to its crew.
        const { video: _, ...others } = file.show?.models ?? {};
        return {
          type: "editShow",
          patch: { models: { ...others, ...(model && { video: model }) } },
        };
      });
    }
  }
  return (
    <MenuPress
      look="quiet"
      className="filmModelMenu"
      menu={t("episode:film.modelMenu")}
      items={(close) => (
        <fieldset
          aria-label={t("episode:film.modelScope")}
          className="filmModelMenu-items"
          style={{ width: mix ? (mix.lines && mix.wides ? 480 : 400) : 320 }}
        >
          <p aria-hidden>{t("episode:film.modelScope")}</p>
          {offered.map((one) => (
            <MenuItem
              key={one.model ?? "crew"}
              checked={one.isChosen}
              onSelect={() => {
                close();
                choose(one);
              }}
            >
              {one.held ? t(HELD_WORDS[one.held.code], { model: one.text }) : one.text}
            </MenuItem>
          ))}
        </fieldset>
      )}
    >
      {words}
    </MenuPress>
  );
}

interface Offered {
  /** None for the crew's own choice. */
  model: string | undefined;
  held: HeldTake | undefined;
  text: string;
  isChosen: boolean;
}

const HELD_WORDS = {
  preview: "episode:film.modelPreview",
  connect: "episode:film.modelConnect",
} as const;

interface Mix {
  video: string;
  lines: string | undefined;
  wides: string | undefined;
}

/** The crew's models, where it films the lines in sync or the wide shots with another. */
function crewMix(show: Show): Mix | undefined {
  const { saved, models } = crewOf(show);
  const { video } = models;
  // A model equal to the main one is no difference: with video A, lines A and wides B, only wides
  // is kept.
  const other = (key: string | undefined) => (key && key !== video ? key : undefined);
  const [lines, wides] = [other(models.lines), other(models.wides)];
  // At least one of lines and wides is set in a mix, which mixWords relies on.
  return saved && (lines || wides) ? { video, lines, wides } : undefined;
}

/** On the press, or in its menu. */
function mixWords(
  t: Translate,
  place: "" | "Mix",
  mix: Mix,
  named: (key: string) => string,
): string {
  const model = named(mix.video);
  // No lines model means that wides is set, so the empty name is only there for the type.
  if (!mix.lines) {
    const wides = named(mix.wides ?? "");
    return t(place ? "episode:film.modelMix" : "episode:film.modelWides", { model, wides });
  }
  const lines = named(mix.lines);
  // The place is spliced into the key: "Mix" with both models gives modelMixLinesWides, and an
  // empty place gives modelLinesWides.
  return mix.wides
    ? t(`episode:film.model${place}LinesWides`, { model, lines, wides: named(mix.wides) })
    : t(`episode:film.model${place}Lines`, { model, lines });
}

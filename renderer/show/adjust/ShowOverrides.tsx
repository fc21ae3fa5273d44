/*
 * Lists the models a show picked for itself by kind, with a single checkbox that lets go of them
 * together. The ticked state is derived from `clear`, which the parent holds and replaces with
 * what `onClear` reports.
 */
import { modelWords } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { ShowModels } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import type { Cleared } from "./adjusting.ts";
import "./ShowOverrides.css";

/** The models that the show chose for itself, which stand in for its crew's until they are let go. */
export function ShowOverrides({
  models,
  clear,
  catalog,
  onClear,
}: {
  models: ShowModels | undefined;
  clear: Cleared;
  catalog: Catalog | undefined;
  onClear(clear: Cleared): void;
}) {
  const t = useWords();
  const chosen = (["video", "image", "text"] as const).flatMap((kind) => {
    const model = models?.[kind];
    return model ? [{ kind, model: modelWords(model, catalog) }] : [];
  });
  // Beyond hiding an empty box, this keeps `every` below from running on an empty list, where it
  // would be true.
  if (chosen.length === 0) return null;
  // The box covers exactly the kinds listed. With video and text chosen and only video in `clear`,
  // it is unticked; ticking it reports both, and unticking reports an empty list.
  const kinds = chosen.map(({ kind }) => kind);
  return (
    <div className="showOverrides">
      {chosen.map(({ kind, model }) => (
        <p key={kind}>{t(`show:crewAdjust.roles.override.${kind}`, { model })}</p>
      ))}
      <CheckBox
        checked={kinds.every((kind) => clear.includes(kind))}
        hint={t("show:crewAdjust.scope.clear")}
        onChange={(on) => onClear(on ? kinds : [])}
      >
        {t("show:crewAdjust.roles.useCrew")}
      </CheckBox>
    </div>
  );
}

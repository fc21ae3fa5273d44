/*
 * Puts a refused crew change into a sentence in the reader's language. Five codes have their own
 * wording here, and any other refusal falls through to the store's wording.
 */
import { refusalWords } from "../store/refusalWords.ts";
import type { Translate } from "../strings/lookup.ts";
import type { OwnCrewRefusal } from "./library.ts";

/** What the creator reads when a change of their own crews was refused. */
export function ownCrewWords(refusal: OwnCrewRefusal, translate: Translate): string {
  switch (refusal.code) {
    case "crew_moved":
      return translate("errors.crewStale");
    case "not_a_crew":
      return translate("errors.crewNotACrew");
    case "crew_unknown_base":
      return translate("errors.crewUnknownBase");
    case "crew_newer":
      return translate("errors.crewNewer");
    case "import_model_unfit":
      // The role's name is looked up first, because the sentence takes it as a finished word.
      return translate("errors.crewImportModel", { role: translate(`crewRoles.${refusal.role}`) });
    default:
      return refusalWords(refusal, translate);
  }
}

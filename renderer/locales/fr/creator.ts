/*
 * Holds the French answers to a creator's requests: the press that shows a file in the Finder, the
 * reasons why a request was refused, and the report of a finished export. It is data checked at
 * compile time against the type of the English table.
 */
import type { Translation } from "../../../shared/lookup.ts";
import type { creator as english } from "../en/creator.ts";

/**
 * The endings _one and _other are two forms of one sentence, picked by count: 1 reads "1 prise
 * choisie n’a plus son fichier", 3 reads "3 prises choisies n’ont plus leur fichier". Verb,
 * possessive and last word all change with the number, so edit both forms together.
 */
export const creator = {
  read: {
    finder: "Afficher dans le Finder",
  },
  refused: {
    sample_read_only: "C’est un exemple\u00a0: il se lit, il ne s’écrit pas. Rien n’a été modifié.",
    invalid_payload:
      "Mivo a refusé cette demande\u00a0: elle n’avait pas la forme qu’envoie le bureau. Rien n’a été écrit.",
    dev_only: "Seul un bureau de développement peut l’ouvrir.",
    folder_in_use:
      "Un autre Mivo écrit dans cette chaîne, donc celui-ci la lit seulement\u00a0: rien n’a été enregistré.",
  },
  exports: {
    done: "Exporté\u00a0: «\u00a0{{name}}\u00a0».",
    doneMissing_one:
      "Exporté\u00a0: «\u00a0{{name}}\u00a0». {{count}} prise choisie n’a plus son fichier\u202f; summary.md dit laquelle.",
    doneMissing_other:
      "Exporté\u00a0: «\u00a0{{name}}\u00a0». {{count}} prises choisies n’ont plus leur fichier\u202f; summary.md dit lesquelles.",
  },
} satisfies Translation<typeof english>;

import type { Translation } from "../../../shared/lookup.ts";
import type { creator as english } from "../en/creator.ts";

export const creator = {
  read: {
    finder: "Afficher dans le Finder",
  },
  sample: {
    copy: "Faire une copie pour y travailler",
    copying: "Copie…",
  },
  refused: {
    sample_read_only: "C’est un exemple\u00a0: il se lit, il ne s’écrit pas. Rien n’a été modifié.",
    invalid_payload:
      "Mivo a refusé cette demande\u00a0: elle n’avait pas la forme qu’envoie le bureau. Rien n’a été écrit.",
    dev_only: "Seul un bureau de développement peut l’ouvrir.",
    folder_in_use:
      "Un autre Mivo écrit dans cette chaîne, donc celui-ci la lit seulement\u00a0: rien n’a été enregistré.",
  },
  reading: {
    head: {
      sample: "Lecture seule. C’est un exemple\u00a0: ses coûts sont les siens, pas les vôtres.",
      lockedByAnotherDesk: "Lecture seule. Un autre Mivo écrit dans cette chaîne.",
      lockedFolder: "Lecture seule. Un autre Mivo écrit dans ce dossier.",
      letGo: "Lecture seule. L’autre Mivo a libéré cette chaîne.",
      letGoFolder: "Lecture seule. L’autre Mivo a libéré ce dossier.",
    },
    body: {
      sample: "Lisez-le, regardez-le, exportez-le.",
      lockedByAnotherDesk:
        "Cette chaîne reste lisible ici\u00a0: lisez-la, regardez-la, exportez-la. Dès que l’autre Mivo l’aura libérée, vous pourrez y écrire à nouveau.",
      lockedFolder:
        "Ce dossier reste lisible ici\u00a0: lisez-le, regardez-le, exportez-le. Dès que l’autre Mivo l’aura libéré, vous pourrez y écrire à nouveau.",
      letGo:
        "Rien n’est écrit ici tant que vous n’avez pas choisi «\u00a0Modifier ici\u00a0»\u00a0: ce Mivo y écrit alors.",
    },
    dropped_one:
      "Ce dossier est ouvert ici en lecture seule\u00a0: le fichier déposé n’a pas été importé.",
    dropped_other:
      "Ce dossier est ouvert ici en lecture seule\u00a0: les {{count}} fichiers déposés n’ont pas été importés.",
  },
  exports: {
    production: "Exporter cette production…",
    productionNamed: "Exporter «\u00a0{{title}}\u00a0»…",
    bible: "Exporter la bible…",
    cast: "Exporter la distribution…",
    spending: "Exporter les dépenses en CSV…",
    done: "Exporté\u00a0: «\u00a0{{name}}\u00a0».",
    doneMissing_one:
      "Exporté\u00a0: «\u00a0{{name}}\u00a0». {{count}} prise choisie n’a plus son fichier\u202f; summary.md dit laquelle.",
    doneMissing_other:
      "Exporté\u00a0: «\u00a0{{name}}\u00a0». {{count}} prises choisies n’ont plus leur fichier\u202f; summary.md dit lesquelles.",
    kept: "Exporter les prises gardées…",
  },
} satisfies Translation<typeof english>;

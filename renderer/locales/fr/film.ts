/*
 * Holds the French sentences that read differently when the work is a single film and not a show
 * of episodes. Its branches, show and episode, keep the key names of the episode wording, so a key
 * such as writeEpisode carries "Écrire le film". The table covers chosen sentences and not whole
 * screens, and it is checked against the English film table by type, with nothing loaded from
 * there at run time. A sentence added here needs its English partner under the same path.
 */
import type { Translation } from "../../../shared/lookup.ts";
import type { film as english } from "../en/film.ts";

/**
 * Several entries are parts of a larger line and must keep their grammar. In
 * crewUpdate.writingHint, "celle" points to a feminine noun outside the sentence, and
 * script.inNoShot starts in lower case because it is a fragment. Both texts in menu.foot quote
 * "Pour le film", the opening of menu.episode, so the three change together. The roles.also line
 * needs all of voices, retakes and prep. In foot.priceMoved the order carries the meaning: now is
 * the price before the adjustment and after is the price with it, so swapping them would turn a
 * rise into a saving.
 */
export const film = {
  show: {
    page: {
      crewUpdate: {
        writingHint:
          "Votre film a été écrit avec celle que proposait {{name}} {{version}}\u00a0: ses règles, son rythme et sa musique.",
        overrideText:
          "Le film est écrit avec {{model}}\u00a0: le scénariste de l’équipe s’applique quand ce choix est retiré.",
        moved: "Le film a été écrit entre-temps\u00a0: les changements ne sont plus les mêmes.",
      },
    },
    next: {
      writeEpisode: "Écrire le film",
      writeLine: "Mivo écrit le film plan par plan, à partir de la trame.",
    },
    episodes: {
      title: "Le film",
      none: "Le film n’est pas encore écrit.",
    },
    crewAdjust: {
      scope: {
        references:
          "La distribution et les lieux appartiennent à l’histoire\u00a0: leur prochain dessin prend le nouveau modèle.",
        clear:
          "Pour les prochains clips et les prochaines images du film, prises refaites comprises.",
      },
      roles: {
        cost: "Pour le film, environ",
        text: "Écrit le film",
        linesHint: "Quelques-unes dans le film, dites à l’image",
        also: "Aussi dans le film\u00a0: les voix et la musique choisies pour l’histoire ({{voices}}), et les reprises ({{retakes}}). La distribution et les lieux sont dessinés une seule fois ({{prep}}).",
      },
      menu: {
        episode: "Pour le film, environ",
        foot: {
          image:
            "Seulement les modèles qui dessinent d’après des références en {{ratio}}, avec un prix que Mivo sait lire. «\u00a0Pour le film\u00a0» est la part de ce rôle dans le film, à sa durée.",
          video:
            "Seulement les modèles qui tournent d’après une image en {{ratio}}, avec un prix que Mivo sait lire. «\u00a0Pour le film\u00a0» est la part de ce rôle dans le film, à sa durée.",
        },
      },
      foot: {
        price: "Un film de {{length}}\u00a0: environ {{now}}",
        priceMoved: "Le film\u00a0: environ {{now}} maintenant → {{after}} ajusté",
      },
    },
  },
  episode: {
    steps: { label: "Les étapes du film" },
    gone: { title: "Ce film n’est plus dans le dossier" },
    meter: {
      episode: "Ce film",
      episodeShort: "Film",
      setCeiling: "Fixer un plafond pour ce film",
      changeCeiling: "Changer le plafond de ce film, actuellement {{usd}}",
      ceilingField: "Le plafond de ce film, en dollars",
    },
    money: { overCeiling: "Cela ferait dépasser au film son plafond de {{usd}}." },
    script: {
      sentence:
        "Votre film, plan par plan. Changez ce que vous voulez\u202f; rien n’est payant avant le dessin.",
      noShots: "Aucun plan pour l’instant. Ajoutez-en un, ou réécrivez le film avec une note.",
      inNoShot: "pas dans ce film",
      letGo: "Retour au film",
    },
    rewrite: {
      note: "Que faut-il changer dans le film\u202f?",
      press: "Réécrire le film",
      done: "Le film est réécrit.",
    },
    board: {
      sentence:
        "Dessinez le look, la distribution et les lieux, puis une image par plan, puis écoutez chaque réplique. Regardez le storyboard pour voir votre film avant de tourner.",
      noLines: "Personne ne parle dans ce film.",
      animaticOf: "Le storyboard du film, à regarder",
    },
    film: {
      modelScope: "Pour les prochains clips de ce film. Les clips déjà tournés gardent le leur.",
      backToEpisodeModel: "Utiliser le modèle du film",
    },
    cut: {
      sentence:
        "Votre film assemblé\u00a0: clips, répliques, musique et sous-titres. Ajustez, puis exportez.",
      renderingWords: "Assemblage du film sur ce Mac…",
      playerOf: "Le film, monté",
      musicComposed: "Composée pour ce film par {{model}}.",
      musicComposing:
        "Composition d’un morceau avec {{model}}\u00a0: une minute ou deux. Il devient la musique du film à son arrivée.",
      listenLabel: "Écouter la musique du film",
    },
    export: {
      title: "Exporter le film",
      thumbnailHint: "Une image du film, pour la publication.",
    },
    reel: { label: "Les plans du film" },
  },
} satisfies Translation<typeof english>;

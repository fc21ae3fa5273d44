/*
 * Holds the French words that the main process shows or writes: dialogs, menus, notifications, the
 * quit and crash messages, the pages of an export. It is one nested table of plain texts and runs
 * no logic. lookup.ts registers it as `fr` beside the English table, and `tm` reaches a text by
 * its dotted path, such as "menu.file" for "Fichier", then fills the names between double braces
 * with the values its caller gave. Two parts come from elsewhere: the errors from fr-errors.ts and
 * the address of the questions page from `QUESTIONS`. The closing `satisfies` checks the table
 * against the English one when it compiles.
 */
import type { Translation } from "../../shared/lookup.ts";
import { QUESTIONS } from "../maker.ts";
import type { enMain } from "./en.ts";
import { frErrors } from "./fr-errors.ts";

/**
 * Keys ending in `_one` and `_other` are two forms of one text: callers pass the base key and a
 * `count`. French takes `_one` for 0 as well as 1, so `export.kept.count` gives "0 prise gardée"
 * and "1 prise gardée", but "2 prises gardées". Words around a placeholder may change, but its
 * name must stay, since callers fill it by name. Signs belong to the text where they are written:
 * `show.priceRose` puts the dollar sign after {{price}} itself, while `notify.takeBodyPastPrice`
 * has no sign beside its own {{price}}.
 */
export const frMain = {
  dialog: {
    openProject: "Ouvrir un dossier Mivo",
    openProjectMessage: "Choisissez le dossier d’une histoire.",
    exportHere: "Exporter ici",
    exportWork: {
      kept: "Exporter les prises gardées",
    },
    exportWorkMessage:
      "Mivo crée un nouveau dossier de fichiers dans celui que vous choisissez. Rien ne change dans le dossier d’origine.",
  },
  errors: frErrors,
  callback: {
    done: "Connexion établie. Vous pouvez revenir dans Mivo.",
    already: "C’est déjà fait. Vous pouvez revenir dans Mivo.",
    noAuth: "OpenRouter n’a pas autorisé la connexion. Vous pouvez fermer cet onglet.",
    unknown: "Ce lien de connexion n’appartient pas à la tentative en cours.",
    localOnly: "Mivo est réglé sur les modèles locaux uniquement ; rien n’a été échangé.",
  },
  quit: {
    title: "Un travail payant est en cours.",
    titleFree: "Un travail est en cours.",
    developing_one:
      "{{count}} prise vidéo continue de se développer chez {{providers}}. Mivo la reprend à sa prochaine ouverture ; rien n’est envoyé deux fois.",
    developing_other:
      "{{count}} prises vidéo continuent de se développer chez {{providers}}. Mivo les reprend à sa prochaine ouverture ; rien n’est envoyé deux fois.",
    withinADay:
      "Rouvrez-le d’ici 24 heures : {{providers}} ne garde pas un clip terminé plus longtemps.",
    unsaved_one:
      "{{count}} prise a été faite (et facturée), mais n’a pas encore pu être enregistrée sur ce Mac. Si Mivo quitte maintenant, elle est perdue : libérez de la place sur le disque, et Mivo l’enregistre de lui-même.",
    unsaved_other:
      "{{count}} prises ont été faites (et facturées), mais n’ont pas encore pu être enregistrées sur ce Mac. Si Mivo quitte maintenant, elles sont perdues : libérez de la place sur le disque, et Mivo les enregistre de lui-même.",
    answers_one:
      "{{count}} réponse du scénariste est arrivée, mais n’a pas encore pu être enregistrée sur ce Mac. Si Mivo quitte maintenant, elle est perdue : libérez de la place sur le disque, et Mivo l’enregistre de lui-même.",
    answers_other:
      "{{count}} réponses du scénariste sont arrivées, mais n’ont pas encore pu être enregistrées sur ce Mac. Si Mivo quitte maintenant, elles sont perdues : libérez de la place sur le disque, et Mivo les enregistre de lui-même.",
    sending_one:
      "{{count}} prise est en cours d’envoi. Si Mivo quitte avant la réponse, la prise est gardée comme incertaine (elle peut être facturée) et n’est jamais renvoyée.",
    sending_other:
      "{{count}} prises sont en cours d’envoi. Si Mivo quitte avant les réponses, elles sont gardées comme incertaines (elles peuvent être facturées) et ne sont jamais renvoyées.",
    agents_one:
      "L’écriture de Mivo, ou sa vérification, s’arrête là : ce qu’elle a écrit est gardé dans le dossier en brouillon, à quelques secondes près, et elle reste comptée au plus cher.",
    agents_other:
      "{{count}} textes ou vérifications de Mivo s’arrêtent là : ce qui en est écrit est gardé dans le dossier en brouillons, à quelques secondes près, et ils restent comptés au plus cher.",
    drafts_one:
      "L’écriture de Mivo, ou sa vérification, s’arrête là : ce qu’elle a écrit est gardé dans le dossier en brouillon, à quelques secondes près. Elle ne coûte rien.",
    drafts_other:
      "{{count}} textes ou vérifications de Mivo s’arrêtent là : ce qui en est écrit est gardé dans le dossier en brouillons, à quelques secondes près. Ils ne coûtent rien.",
    keep: "Continuer à travailler",
    quit: "Quitter quand même",
  },
  crash: {
    title: "La fenêtre s’est arrêtée deux fois en une minute.",
    loop: "Mivo l’a déjà rechargée une fois. Votre histoire est intacte dans son dossier, et les prises en cours de développement restent suivies. Rechargez la fenêtre encore une fois, ou quittez Mivo et rouvrez-le.",
    reload: "Recharger la fenêtre",
    quit: "Quitter Mivo",
  },
  move: {
    title: "Déplacer Mivo dans votre dossier Applications ?",
    detail:
      "Mivo est ouvert depuis son image disque ou depuis un téléchargement. D’ici, il ne peut pas se mettre à jour. Le déplacement prend un instant, puis Mivo se rouvre depuis Applications.",
    move: "Déplacer dans Applications",
    notNow: "Pas maintenant",
  },
  menu: {
    view: "Présentation",
    actualSize: "Taille réelle",
    zoomIn: "Zoom avant",
    zoomOut: "Zoom arrière",
    fullScreen: "Activer ou quitter le plein écran",
    file: "Fichier",
    openFolder: "Ouvrir un dossier…",
    openRecent: "Ouvrir un élément récent",
    noRecent: "Aucune histoire récente",
    close: "Fermer la fenêtre",
    about: "À propos de {{name}}",
    services: "Services",
    hide: "Masquer {{name}}",
    hideOthers: "Masquer les autres",
    showAll: "Tout afficher",
    quit: "Quitter {{name}}",
    edit: "Édition",
    undo: "Défaire",
    redo: "Rétablir",
    cut: "Couper",
    copy: "Copier",
    paste: "Coller",
    pasteAndMatchStyle: "Coller et adapter le style",
    delete: "Supprimer",
    selectAll: "Tout sélectionner",
    window: "Fenêtre",
    minimize: "Placer dans le Dock",
    zoom: "Réduire/agrandir",
    front: "Tout ramener au premier plan",
    settings: "Réglages…",
    help: "Aide",
    feedback: "Envoyer un commentaire…",
    questions: "Questions sur Mivo",
    questionsUrl: QUESTIONS.fr,
  },
  held: {
    title: "Cette histoire est ouverte dans un autre Mivo.",
    titleFolder: "Ce dossier est ouvert dans un autre Mivo.",
    detail:
      "Depuis {{time}}. Un seul Mivo écrit dans un dossier à la fois, pour que rien ne se perde. Vous pouvez l’ouvrir ici en lecture seule ; rien n’y est écrit.",
    openReadOnly: "Ouvrir en lecture seule",
    cancel: "Annuler",
  },
  export: {
    kept: {
      heading: "Prises gardées · {{channel}}",
      count_one: "{{count}} prise gardée",
      count_other: "{{count}} prises gardées",
      spent: "Compté dans les dépenses de ce dossier : {{amount}}",
      viaOpenRouter: "via OpenRouter",
      direct: "{{provider}} · clé directe",
      cost: {
        billed: "facturée",
        estimated: "estimation",
        billedByYou: "facturée, comme vous l’avez indiqué",
        mayBeBilled: "peut-être facturée",
        notBilled: "non facturée",
        copy: "comptée dans le dossier d’où elle vient",
      },
      model: "Modèle",
      kept: "Gardée",
      madeFor: "Faite pour",
      looseShot: "Plan",
      broughtIn:
        "Importée d’un autre dossier : ce qu’elle a coûté appartient à l’historique de ce dossier-là.",
      prompt: "Prompt",
      provenance: "Provenance",
      missing:
        "Son fichier n’est plus dans le dossier : sa provenance est écrite, son fichier ne l’est pas.",
      realPeople:
        "Certaines de ces prises ont utilisé une image que vous avez déclarée comme celle d’une personne réelle : chaque fichier de provenance dit laquelle, telle que vous l’avez déclarée.",
      note: "Le fichier de provenance de chaque prise indique quel modèle l’a faite et par quelle voie, ce qui lui a été demandé, les images qui lui ont été données (par leur contenu), les personnes réelles que vous avez déclarées, de quelles dépenses elle relève et ce qu’elle a coûté. Il documente vos déclarations ; il ne les authentifie pas.",
      noteStudio:
        "Le fichier de provenance de chaque prise indique quel modèle l’a faite et par quelle voie, ce qui lui a été demandé, les images qui lui ont été données (par leur contenu), les personnes réelles que le studio a déclarées, de quelles dépenses elle relève et ce qu’elle a coûté. Il documente les déclarations du studio ; il ne les authentifie pas.",
      madeWithAi: "Chaque prise réunie ici a été réalisée avec l’IA : sa section nomme le modèle.",
      labelTitle: "Avant d’en publier une, signalez qu’elle est réalisée avec l’IA :",
      labelTiktok: "TikTok — dans Plus d’options, activez « Contenu généré par l’IA ».",
      labelYoutube:
        "YouTube — dans les détails de la vidéo, répondez Oui à « Contenu modifié ou synthétique » si elle paraît réelle.",
      labelInstagram: "Instagram — dans Paramètres avancés, activez le label IA.",
      name: "{{channel}} — prises gardées",
    },
  },
  notify: {
    takeTitle: "{{model}} · prise arrivée",
    takeBody: "{{channel}} : une prise est prête.",
    takeBodyPastPrice: "{{channel}} : {{billed}} facturés — au-delà du prix de {{price}}.",
    runTitle: "{{task}} · réponse arrivée",
    runBody: "{{channel}} : l’écriture est prête.",
    feedbackTitle: "Votre message a une réponse",
    feedbackBody: "Lisez-la dans Mivo, sous votre message.",
    task: {
      show: "Histoire",
      episode: "Épisode",
      rewrite: "Réécriture",
      recap: "Résumé",
    },
  },
  show: {
    untitledFolder: "Histoire sans titre",
    untitled: "Sans titre",
    connect: "Connectez OpenRouter pour écrire votre histoire.",
    unreadable: "La réponse n’a pas pu être lue. Elle est gardée en brouillon.",
    exportTitle: "Exporter l’épisode",
    exportTitleFilm: "Exporter le film",
    exportMessage: "Un nouveau dossier nommé « {{name}} » sera créé ici.",
    exportHere: "Exporter ici",
    exportNone: "Rien n’a été exporté. {{why}}",
    exportPart: "Seule une partie de l’export est dans {{folder}}. {{why}}",
    exportFull: "Le disque est plein : libérez de la place, puis exportez à nouveau.",
    exportMoved:
      "Le dossier de cette histoire a été déplacé, renommé ou supprimé entre-temps : ouvrez-le là où il est maintenant, puis exportez à nouveau.",
    exportUnwritten:
      "Mivo n’a pas pu écrire à cet endroit ({{code}}). Vérifiez que le disque est connecté et n’est pas protégé en écriture, ou choisissez un autre endroit.",
    shotFileGone:
      "Rien n’a été produit : le plan {{n}} utilise {{file}}, qui manque ou ne peut pas être lu. Remettez ce fichier dans le dossier de l’histoire, ou choisissez une autre prise.",
    musicFileGone:
      "Rien n’a été produit : la musique, {{file}}, manque ou ne peut pas être lue. Remettez ce fichier dans le dossier de l’histoire, ou choisissez une autre musique.",
    importMusic: "Choisir une musique",
    mediaElsewhere:
      "Le dossier media de cette histoire mène dans une autre histoire, ou à un endroit qui n’existe pas : rien n’a été écrit. Branchez son disque, ou donnez à cette histoire un dossier media à elle.",
    ownMusicDamaged: "Cette musique est endommagée ou illisible : rien n’a changé.",
    audioFiles: "Fichiers audio",
    ownPictureTitle: "Utiliser votre propre image",
    ownLastTitle: "Finir sur votre propre image",
    ownPictureMessage:
      "Mivo filme l’image telle quelle : prenez-en une que vous avez faite ou que vous avez le droit d’utiliser.",
    ownPictureChoose: "Utiliser cette image",
    pictureFiles: "Images (PNG, JPEG, WebP)",
    ownPictureType: "Mivo accepte les images PNG, JPEG ou WebP : rien n’a été copié.",
    ownPictureShape:
      "Cette image est en {{shape}} ; cette histoire se tourne en {{frame}} : recadrez d’abord l’image. Rien n’a été copié.",
    ownPictureWide:
      "Cette image est en {{shape}} ; cette histoire se tourne en {{frame}} : ajoutez d’abord des bandes au-dessus et au-dessous de l’image. Rien n’a été copié.",
    ownPictureUnreadable: "Cette image est illisible là où elle se trouve : rien n’a été copié.",
    ownPictureDamaged: "Cette image est incomplète ou endommagée : rien n’a été copié.",
    ownPictureTooLarge:
      "Cette image dépasse 64 Mo : enregistrez-en une copie plus légère. Rien n’a été copié.",
    ownPictureFolder:
      "Mivo range vos images dans media/own, qui mène ici hors du dossier : rien n’a été copié.",
    ownPictureShotGone: "Ce plan n’est plus dans l’épisode : rien n’a été copié.",
    crewExportTitle: "Exporter l’équipe",
    crewImportTitle: "Importer des équipes",
    crewFiles: "Équipes Mivo",
    crewExportName: "Équipe Mivo",
    crewImported: "Équipe importée",
    crewImportTooMany: "Mivo importe {{count}} équipes à la fois : importez celle-ci de nouveau.",
    crewExportFailed: "Mivo n’a pas pu écrire le fichier à cet endroit : rien n’a été exporté.",
    textModel: "Choisissez un modèle de texte OpenRouter pour cette histoire.",
    priceUnread:
      "Mivo n’a pas pu lire le prix du scénariste à l’instant : rien n’a été envoyé. Réessayez dans un moment.",
    priceRose:
      "Cette étape coûte maintenant jusqu’à {{price}} $, plus que ce que le bouton comptait pour elle : elle n’a pas été envoyée. Appuyez de nouveau pour continuer au nouveau prix.",
    writerGoneLater: "{{model}} n’est pas proposé pour le moment : réessayez plus tard.",
    watcherGone:
      "{{model}} n’est pas proposé pour le moment, et aucun autre modèle ne regarde ici les images : réessayez plus tard.",
    writerGoneNew:
      "{{model}} n’est pas proposé pour le moment : ajustez l’équipe ci-dessus pour choisir un autre modèle d’écriture.",
    writerGone:
      "{{model}} n’est pas proposé pour le moment : choisissez un autre modèle d’écriture sur la page de l’histoire, dans Équipe › Ajuster cette équipe.",
    writerGoneEpisode:
      "{{model}} n’est pas proposé pour le moment : choisissez un autre modèle d’écriture sur la page de l’histoire, dans Équipe › Ajuster cette équipe, puis utilisez l’équipe de l’histoire pour cet épisode.",
    watchMissing:
      "Dessinez l’image de chaque plan et choisissez des clips et des voix lisibles avant le visionnage.",
    originalityMissing:
      "Dessinez le look et la distribution avant de vérifier qu’ils sont bien à vous.",
    designMissing:
      "L’image « {{design}} » n’est plus dans le dossier de l’histoire : redessinez-la, ou remettez {{file}} à sa place.",
    design: {
      look: "Le look",
      portrait: "{{name}} · portrait",
      body: "{{name}} · en pied",
      place: "{{name}}",
    },
    keptGone: "Cette réponse gardée n’est plus en attente.",
    keptMoved:
      "L’histoire a avancé depuis : cette réponse gardée remplacerait un travail plus récent, donc elle reste gardée.",
    keptWait: "Une écriture est en cours : attendez sa fin pour réessayer la réponse gardée.",
    keptUnreadable:
      "Mivo ne peut toujours pas lire cette réponse : elle reste gardée, et rien n’a été payé.",
    planWritten: "L’histoire a déjà sa trame : rien n’a été envoyé.",
    episodeWritten: "L’épisode {{n}} est déjà écrit : rien n’a été envoyé.",
  },
  card: {
    madeWith: "Réalisé avec l’IA",
    written: "Écrit avec {{names}}",
    drawn: "Images créées avec {{names}}",
    filmed: "Filmé avec {{names}}",
    voiced: "Voix créées avec {{names}}",
    music: "Musique créée avec {{names}}",
    and: "{{first}} et {{last}}",
  },
  crewRoles: {
    text: "Écrit les épisodes",
    image: "Dessine les plans",
    references: "Dessine la distribution et les lieux",
    video: "Tourne les plans",
    lines: "Tourne les répliques clés, en synchro",
    wides: "Tourne les plans larges",
  },
} satisfies Translation<typeof enMain>;

/*
 * Holds the French wording of the error and refusal messages a user can meet, as one constant
 * object of strings keyed by message name. Some messages sit one level down in groups such as
 * here, apple, likeness and export, so they are reached through the group and then the key. Text
 * in double braces marks a slot to be filled with a value before display; nothing here fills it.
 * Both imports are types only and vanish at run time, so the English table serves just as the
 * shape this one is checked against when compiling.
 */
import type { Translation } from "../../shared/lookup.ts";
import type { enErrors } from "./en-errors.ts";

/**
 * Slot names are part of the contract: translate around {{model}} or {{price}}, never inside the
 * braces, or the value no longer finds its place. Keys ending in _one and _other are two forms of
 * one message and must change together; French grammar puts 0 with the singular, so _one wording
 * should not depend on exactly 1. Some texts carry the currency sign themselves: with budget 20,
 * overBudget reads "20 $", while batchOverBudget prints the value as given, so amounts need
 * different formatting. Using satisfies checks the table against Translation yet keeps its own
 * inferred type.
 */
export const frErrors = {
  notAProject: "Ce dossier n’est pas un dossier Mivo.",
  notMivo:
    "« {{name}} » ne contient aucune histoire Mivo. Ouvrez le dossier d’une histoire, ou faites-en une nouvelle.",
  standInOnly:
    "Avec les services simulés, Mivo n’ouvre que les histoires de {{folder}}, et celle-ci est restée telle quelle : lancez Mivo par « npm run live » pour l’ouvrir.",
  here: {
    not_a_folder: "Ce n’est pas un dossier que Mivo peut utiliser.",
    already_mivo: "Ce dossier est déjà un dossier Mivo : ouvrez-le.",
    inside_mivo:
      "Ce dossier se trouve dans un dossier Mivo. Ouvrez plutôt celui qui le contient, ou choisissez un dossier à part.",
    too_wide:
      "Mivo ne transforme pas en histoire un disque entier, ni tout votre dossier de départ. Choisissez un dossier à part.",
  },
  unreadableRecord:
    "{{file}} est illisible : Mivo l’a laissé tel quel et n’a rien enregistré. Réparez le fichier à la main, puis réessayez.",
  unreadableLedger_one:
    "{{files}} est illisible. Ce fichier contient peut-être des dépenses, donc le budget ne peut pas être vérifié : rien n’a été envoyé.",
  unreadableLedger_other:
    "{{count}} fichiers du suivi des dépenses sont illisibles ({{files}}). Ils contiennent peut-être des dépenses, donc le budget ne peut pas être vérifié : rien n’a été envoyé.",
  folderMoved:
    "Le dossier de cette histoire n’est plus à sa place (déplacé, renommé ou supprimé) : rien n’a été envoyé ni enregistré. Ouvrez-le là où il est maintenant.",
  openedUnlisted:
    "L’histoire est ouverte, mais le disque où Mivo garde ses réglages est plein : la liste de vos histoires n’a pas été mise à jour. Faites-y de la place.",
  openFirst: "Ouvrez d’abord un dossier Mivo.",
  unknownProduction: "Production inconnue.",
  unknownTake: "Prise inconnue.",
  connectFirst: "Connectez d’abord {{provider}} : rien n’a été envoyé.",
  writerConnect:
    "{{model}} passe par {{provider}}, qui n’est pas connecté : rien n’a été envoyé. Connectez-le dans les Réglages, ou choisissez un modèle d’écriture que ce Mac peut utiliser.",
  writerWindow:
    "Cette tâche est trop longue pour {{model}} : elle demande environ {{need}} tokens, et il n’en accepte que {{window}}. Rien n’a été envoyé. Choisissez un modèle d’écriture plus grand dans Équipe › Ajuster cette équipe.",
  writerWindowUnread:
    "Mivo ne peut pas lire combien de tokens accepte {{model}}, et cette tâche en demande environ {{need}}. Rien n’a été envoyé. Choisissez-le comme modèle d’écriture dans Équipe › Ajuster cette équipe pour la lui envoyer quand même, ou choisissez-en un plus grand.",
  writerChanged:
    "Cette tâche serait maintenant écrite par {{model}}, et non par le scénariste qu’affichait son bouton. Rien n’a été envoyé. Regardez de nouveau le bouton, puis relancez-la.",
  noPrice:
    "{{model}} ne publie aucun prix lisible. Choisissez un autre modèle d’écriture dans Équipe › Ajuster cette équipe.",
  priceUnread:
    "Mivo n’a pas pu lire à l’instant ce que facturent les fournisseurs du modèle {{model}} : rien n’a été envoyé. Réessayez dans un moment.",
  overBudget:
    "Budget dépassé : {{spent}} utilisés sur {{budget}} $. Augmentez-le depuis le montant des dépenses, en haut de la fenêtre.",
  wouldPassBudget:
    "Cette tâche (jusqu’à {{run}} $) ferait dépasser votre budget de {{budget}} $ : {{spent}} dépensés jusqu’ici. Augmentez le budget depuis le montant des dépenses, en haut de la fenêtre.",
  priceChanged:
    "Cette tâche coûte jusqu’à {{price}} $, plus que ce qu’affichait son bouton. Regardez le prix, puis relancez-la.",
  balanceShort:
    "Il reste {{left}} sur votre compte {{provider}} (lu à {{time}}) : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, puis réessayez.",
  balanceShortHeld:
    "Il restait {{left}} sur votre compte {{provider}} à {{time}}, et ce Mac en a utilisé ou réservé {{held}} depuis : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, ou laissez finir ce qui est en cours, puis réessayez.",
  balanceShortUpTo:
    "Il reste au plus {{left}} sur votre compte {{provider}} (lu à {{time}} ; Mivo n’a pas pu lire la limite de votre clé) : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé.",
  balanceShortUpToHeld:
    "Il restait au plus {{left}} sur votre compte {{provider}} à {{time}} (Mivo n’a pas pu lire la limite de votre clé), et ce Mac en a utilisé ou réservé {{held}} depuis : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé.",
  balanceShortKeyCap:
    "Votre clé {{provider}} peut encore dépenser au plus {{left}} (lu à {{time}} ; Mivo n’a pas pu lire votre solde) : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé.",
  balanceShortKeyCapHeld:
    "Votre clé {{provider}} pouvait encore dépenser au plus {{left}} à {{time}} (Mivo n’a pas pu lire votre solde), et ce Mac en a utilisé ou réservé {{held}} depuis : ce n’est pas assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé.",
  balanceShortHidden:
    "Ce qu’il reste sur votre compte {{provider}} ne suffit pas pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, puis réessayez.",
  balanceShortKeyCapHidden:
    "Votre clé {{provider}} ne peut plus dépenser assez pour cette demande (jusqu’à {{price}}). Rien n’a été envoyé.",
  spendingFirst:
    "{{provider}} facture après usage. Fixez un budget pour ce dossier, ou choisissez de ne pas en fixer, avant toute dépense : rien n’a été envoyé.",
  spendingFirstIncomplete:
    "Mivo n’a pu lire qu’une partie de votre compte {{provider}}. Fixez un budget pour ce dossier, ou choisissez de ne pas en fixer, avant toute dépense : rien n’a été envoyé.",
  budgetAmount: "Un budget est un montant en dollars, supérieur à zéro.",
  takeExists:
    "Une prise du même identifiant est déjà dans ce dossier : rien n’a été importé, et rien n’a été remplacé.",
  sample: {
    missing: "Cet exemple n’est pas dans cette copie de Mivo. Réinstallez Mivo pour le retrouver.",
  },
  budgetBelowSpent:
    "Ce dossier a déjà dépensé {{spent}} : son budget doit dépasser ce montant. Rien n’a été écrit.",
  diskFull: "Le disque est plein : rien n’a été envoyé. Faites-y de la place, puis réessayez.",
  reservation:
    "La réservation de la dépense n’a pas pu être enregistrée ({{reason}}) ; rien n’a été envoyé.",
  cappedAtMax:
    "La réponse a atteint sa longueur maximale avant d’être complète, donc elle n’a pas pu être lue. Cet essai a coûté {{cost}} ; il figure dans les dépenses.",
  thoughtOnly:
    "{{model}} a épuisé sa longueur maximale à réfléchir et n’a rien écrit. Cet essai a coûté {{cost}} ; il figure dans les dépenses. Essayez un autre modèle d’écriture : un qui réfléchit moins, ou un plus grand.",
  thoughtOnlyFree:
    "{{model}} a épuisé sa longueur maximale à réfléchir et n’a rien écrit. Cet essai n’a rien coûté. Essayez un autre modèle d’écriture : un qui réfléchit moins, ou un plus grand.",
  refusedToAnswer:
    "{{model}} a refusé de répondre et n’a rien écrit. Cet essai a coûté {{cost}} ; il figure dans les dépenses. Changez les mots qui ont pu l’arrêter, ou essayez un autre modèle d’écriture.",
  refusedToAnswerFree:
    "{{model}} a refusé de répondre et n’a rien écrit. Cet essai n’a rien coûté. Changez les mots qui ont pu l’arrêter, ou essayez un autre modèle d’écriture.",
  lessThan: "moins de {{amount}}",
  unreadable:
    "La réponse n’est pas revenue sous une forme que Mivo sait lire. Cet essai a coûté {{cost}} ; il figure dans les dépenses.",
  stopped: "Arrêté.",
  updateInstalling:
    "Mivo redémarre pour installer la version {{version}} : rien ne démarre avant son retour, et rien n’a été envoyé.",
  apple: {
    unavailable:
      "Apple Intelligence ne peut pas répondre à cette demande sur ce Mac pour l’instant : choisissez un autre modèle d’écriture.",
    context:
      "Cette tâche est trop longue pour {{model}} : son prompt prend {{prompt}} des {{window}} tokens que le modèle lit et écrit en une fois, et laisse trop peu de place à la réponse. Rien n’a été dépensé. Choisissez pour elle un modèle d’écriture plus grand.",
    guardrail:
      "Les garde-fous d’Apple ont arrêté cette demande. Rien n’a été dépensé ; un autre modèle d’écriture l’acceptera peut-être.",
    refusal:
      "Apple Intelligence a refusé de répondre. Rien n’a été dépensé ; un autre modèle d’écriture acceptera peut-être.",
    language: "Apple Intelligence ne parle pas la langue de ce prompt.",
    busy: "Apple Intelligence répond à une autre demande. Réessayez quand ce sera terminé.",
    rateLimited: "macOS freine Apple Intelligence pour l’instant. Réessayez dans un moment.",
    helper:
      "La réponse d’Apple Intelligence s’est interrompue avant la fin. Rien n’a été dépensé ; réessayez.",
    network:
      "Private Cloud Compute est injoignable. Vérifiez la connexion, ou utilisez le modèle d’Apple sur ce Mac.",
    service:
      "Private Cloud Compute ne répond pas pour l’instant. Réessayez plus tard, ou utilisez le modèle d’Apple sur ce Mac.",
    quota:
      "Les demandes du jour à Private Cloud Compute sont épuisées. Un forfait iCloud+ supérieur relève la limite.",
    quotaUntil:
      "Les demandes du jour à Private Cloud Compute sont épuisées jusqu’au {{time}}. Un forfait iCloud+ supérieur relève la limite.",
    failed: "Apple Intelligence n’a pas pu répondre : {{detail}}. Rien n’a été dépensé.",
  },
  notLanded: "Seule une prise arrivée peut être gardée ou écartée.",
  draft:
    "Le brouillon de la réponse n’a pas pu être écrit dans le dossier ({{reason}}) : faute d’endroit où la garder, rien n’a été envoyé.",
  keptUnreadable:
    "Mivo n’a pas pu lire cette réponse. Elle est gardée dans le dossier de l’histoire, telle qu’elle est arrivée. Cet essai a coûté {{cost}} ; il figure dans les dépenses.",
  keptCapped:
    "La réponse a atteint sa longueur maximale avant d’être complète, donc Mivo n’a pas pu la lire. Ce qui est arrivé est gardé dans le dossier de l’histoire. Cet essai a coûté {{cost}} ; il figure dans les dépenses.",
  answerWaits:
    "La réponse est arrivée, mais le dossier de l’histoire n’a pas pu la prendre : il a été déplacé, ou son disque est plein. Rien n’a été ajouté à l’histoire. Mivo garde la réponse, et la propose ici, gratuitement, dès que le dossier peut la prendre.",
  unreadableAt: "La lecture s’est arrêtée à « {{field}} ».",
  unknownDraft: "Cette réponse n’est plus dans le dossier.",
  draftArriving:
    "Cette réponse est encore en train d’arriver : arrêtez-la d’abord, puis gardez ou écartez ce qui est arrivé.",
  alreadySettled: "Cette réponse a déjà été gardée ou écartée : rien de plus n’a été écrit.",
  notUncertain: "Cette prise a maintenant un résultat : il n’y a plus rien à trancher.",
  declaredPerson_one:
    "Vous avez déclaré cette référence comme la photo d’une personne réelle : elle reste sur ce Mac, quel que soit le modèle. Rien n’a été envoyé.",
  declaredPerson_other:
    "Vous avez déclaré {{count}} de ces références comme des photos de personnes réelles : elles restent sur ce Mac, quel que soit le modèle. Rien n’a été envoyé.",
  likenessUnanswered_one:
    "Répondez d’abord à « Est-ce une personne réelle ? » pour cette référence : rien n’a été envoyé.",
  likenessUnanswered_other:
    "Répondez d’abord à « Est-ce une personne réelle ? » pour ces {{count}} références : rien n’a été envoyé.",
  missingReference_one:
    "Une référence n’est plus dans le dossier (déplacée, renommée ou supprimée) : rien n’a été envoyé, et aucune prise n’a été faite. Retirez-la des références, ou retrouvez-la.",
  missingReference_other:
    "{{count}} références ne sont plus dans le dossier (déplacées, renommées ou supprimées) : rien n’a été envoyé, et aucune prise n’a été faite. Retirez-les des références, ou retrouvez-les.",
  realPerson:
    "{{names}} : les photos d’une personne réelle restent sur ce Mac. Rien n’a été envoyé ; avec une clé directe, Seedance 2.5 filme ces personnes à partir de leurs portraits vérifiés.",
  unreadableLikeness_one:
    "{{files}} est illisible. Ce fichier protège peut-être le visage d’une personne réelle, donc aucune image de référence ne part tant qu’il n’est pas réparé. Rien n’a été envoyé.",
  unreadableLikeness_other:
    "{{count}} fichiers qui protègent des personnes réelles sont illisibles ({{files}}) : aucune image de référence ne part tant qu’ils ne sont pas réparés. Rien n’a été envoyé.",
  likeness: {
    not_a_picture:
      "{{file}} n’est pas une image de ce dossier : la question « Est-ce une personne réelle ? » ne se pose que pour ses images PNG, JPEG ou WebP.",
    kept_real:
      "Vous avez déclaré {{file}} comme l’image d’une personne réelle : elle reste protégée. Mivo ne revient jamais là-dessus ; la réponse est dans likeness.json.",
    not_real:
      "Un consentement s’enregistre sur une image déclarée comme celle d’une personne réelle, et {{file}} n’en est pas une.",
    no_evidence:
      "{{file}} n’est pas un fichier de ce dossier : rangez d’abord la preuve dans le dossier.",
  },
  stale: "Le texte d’origine a changé pendant que vous écriviez : le vôtre n’a pas été enregistré.",
  wrongFolder:
    "Cette modification a été demandée pour un autre dossier que celui qui est ouvert : rien n’a été enregistré.",
  folderInUse:
    "Un autre Mivo écrit dans ce dossier, donc celui-ci ne peut que le lire : rien n’a été enregistré.",
  movedSince: "Ce que vous vouliez défaire a changé depuis : rien n’a été modifié.",
  notLatestCut: "Seule la dernière version du montage peut être approuvée.",
  cutChanged:
    "Le fichier du montage a changé depuis son arrivée : importez-le de nouveau avant de l’approuver.",
  reasonRequired: "Dites d’abord pourquoi, en une ligne.",
  notEarlier: "Rouvrir ramène à une étape antérieure.",
  wrongTask: "Cette réponse ne peut pas être gardée ici.",
  unknownRecord: "{{file}} n’est plus dans le dossier : rien n’a été enregistré.",
  unknownShot: "Aucune prise de ce plan n’est dans le dossier : rien n’a été modifié.",
  rewriteShotGone: "Ce plan n’est plus dans le scénario : rien n’a été envoyé.",
  productionPublished:
    "Cette production est publiée : sa liste de plans reste telle qu’elle a été publiée. Rien n’a été modifié.",
  heldElsewhere:
    "Ce dossier est ouvert dans un autre Mivo depuis {{time}} : un seul Mivo écrit dans un dossier à la fois. Pour le lire, ouvrez-le depuis {{menu}}",
  exceptionsChanged:
    "Les points ouverts de la fiche ont changé entre-temps : regardez-la de nouveau, puis approuvez.",
  notApproved: "Approuvez le montage avant de le marquer comme publié.",
  noDestination: "Dites d’abord où il est publié.",
  notFinished: "L’épisode suivant part d’un épisode approuvé ou publié : rien n’a été créé.",
  episodeStarted: "L’épisode suivant de cette histoire a déjà été commencé : rien n’a été créé.",
  export: {
    insideRead:
      "Ce dossier est ouvert ici en lecture seule : choisissez un endroit en dehors. Rien n’a été exporté.",
    noKept: "Aucune prise n’est encore gardée dans ce dossier : rien n’a été exporté.",
  },
  batchTake:
    "Rien n’a été envoyé : {{model}} ne peut pas recevoir cette demande telle quelle. {{why}}",
  batchPrice:
    "Rien n’a été envoyé : {{model}} coûte maintenant jusqu’à {{price}}, plus que ce qu’affichait sa ligne. Regardez les prix, puis appuyez de nouveau.",
  batchOverBudget:
    "Budget dépassé : {{spent}} utilisés sur {{budget}}. Rien n’a été envoyé. Augmentez le budget depuis le montant des dépenses, en haut de la fenêtre.",
  batchWouldPassBudget_one:
    "Cette prise (jusqu’à {{price}}) ferait dépasser votre budget de {{budget}} : {{spent}} dépensés jusqu’ici. Rien n’a été envoyé : augmentez le budget depuis le montant des dépenses, en haut de la fenêtre.",
  batchWouldPassBudget_other:
    "Ces {{count}} prises (jusqu’à {{price}}) feraient dépasser votre budget de {{budget}} : {{spent}} dépensés jusqu’ici. Rien n’a été envoyé : augmentez le budget depuis le montant des dépenses, en haut de la fenêtre, ou faites moins de prises.",
  batchBalance:
    "Il reste {{left}} sur votre compte {{provider}} (lu à {{time}}) : ce n’est pas assez pour ces {{count}} prises (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, ou faites-en moins à la fois.",
  batchBalanceHeld:
    "Il restait {{left}} sur votre compte {{provider}} à {{time}}, et ce Mac en a utilisé ou réservé {{held}} depuis : ce n’est pas assez pour ces {{count}} prises (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, ou faites-en moins à la fois.",
  batchBalanceUpTo:
    "Votre compte {{provider}} peut payer au plus {{left}} (lu à {{time}} ; Mivo n’a pas pu le lire en entier) : ce n’est pas assez pour ces {{count}} prises (jusqu’à {{price}}). Rien n’a été envoyé.",
  batchBalanceUpToHeld:
    "Votre compte {{provider}} pouvait payer au plus {{left}} à {{time}} (Mivo n’a pas pu le lire en entier), et ce Mac en a utilisé ou réservé {{held}} depuis : ce n’est pas assez pour ces {{count}} prises (jusqu’à {{price}}). Rien n’a été envoyé.",
  batchBalanceHidden:
    "Ce qu’il reste sur votre compte {{provider}} ne suffit pas pour ces {{count}} prises (jusqu’à {{price}}). Rien n’a été envoyé : ajoutez du crédit, ou faites-en moins à la fois.",
  episodeCeiling:
    "Cette demande ferait dépasser à l’épisode {{n}} son plafond de {{ceiling}} : rien n’a été envoyé. Changez le plafond de l’épisode pour continuer.",
  filmCeiling:
    "Cette demande ferait dépasser au film son plafond de {{ceiling}} : rien n’a été envoyé. Changez le plafond du film pour continuer.",
  crewOfAnotherFormat:
    "Cette équipe fait un autre genre d’histoire : choisissez-en une faite pour celle-ci.",
  checkFirst:
    "Vérifiez que le look, la distribution et les lieux sont bien à vous avant le storyboard : rien n’a été envoyé.",
  checkFirstPick:
    "Vérifiez que le look, la distribution et les lieux sont bien à vous avant de poser une image sur un plan.",
  tooManyPlaces:
    "Une histoire compte au plus {{most}} lieux : retirez-en un d’abord. Rien n’a été modifié.",
  scenesPastLength:
    "La trame compte {{count}} scènes : plus que n’en contient la durée de ce film, à deux secondes par scène au moins. Rien n’a été ajouté ; la réponse est gardée en brouillon.",
  noScenes: "Cet épisode n’est pas écrit en scènes : rien n’a été modifié.",
  sceneStartsHere: "Ce plan commence déjà sa scène : rien n’a été modifié.",
  scenePlanned:
    "Seule une scène que vous avez fait commencer à un plan peut rejoindre la précédente ; les scènes de la trame restent telles qu’elles sont écrites. Rien n’a été modifié.",
  unknownScene: "Cette scène n’est plus dans le scénario : rien n’a été modifié.",
  showBeforeCrews:
    "Cette histoire date d’avant les équipes : ses épisodes restent tels qu’ils ont été faits.",
  noCrewUpdate: "Cette mise à jour n’est plus celle qui est proposée : regardez-la de nouveau.",
  crewMoved:
    "L’équipe de cet épisode a changé pendant son écriture : la réponse est gardée en brouillon, sans être ajoutée à l’épisode.",
  crewChanged:
    "Le scénariste ou l’équipe qui écrirait ce texte a changé depuis la lecture du prix : rien n’a été envoyé. Regardez de nouveau le prix, puis appuyez encore une fois.",
  modelUnfit:
    "Ce modèle ne convient pas pour « {{role}} » dans cette histoire : choisissez-en un que propose son menu.",
  rulesTooLong:
    "Les règles du scénariste dépassent leur limite : 8 règles, 2 000 caractères chacune, 4 000 en tout.",
  writingRunning:
    "Mivo écrit pour cette histoire : son équipe pourra changer une fois la réponse arrivée.",
  notAdjustable:
    "L’équipe de cette histoire vient d’une version antérieure de Mivo : mettez-la d’abord à jour, puis ajustez-la.",
  ownCrewGone: "Cette équipe n’est plus parmi vos équipes, ou elle fait un autre format.",
  crewStale: "Cette équipe a changé depuis que vous l’avez ouverte : regardez-la de nouveau.",
  crewUnwritable: "Mivo n’a pas pu enregistrer cette équipe sur ce Mac : rien n’a été modifié.",
  crewNotACrew: "Ce fichier n’est pas une équipe Mivo, ou il est endommagé : rien n’a été importé.",
  crewUnknownBase: "Cette équipe part d’une équipe que ce Mivo n’a pas : rien n’a été importé.",
  crewNewer:
    "Un Mivo plus récent a enregistré cette équipe : mettez Mivo à jour, puis importez-la de nouveau.",
  crewImportModel:
    "Elle utilise un modèle dont Mivo ne peut pas se servir pour « {{role}} » sur ce Mac : rien n’a été importé.",
} satisfies Translation<typeof enErrors>;

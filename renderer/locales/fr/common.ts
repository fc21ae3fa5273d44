/*
 * Supplies the French wording shared across the app: actions, money, the news of a take, the
 * writer’s errors, refusals and read-only opening. The English tree is imported as a type alone,
 * so it serves the compile-time check at the end and adds no English text at run time. Callers
 * reach a text by its path and fill the names in double braces, which therefore stay in English
 * and unchanged while the words around them may move. Keys ending in _one and _other are two forms
 * of one text, chosen by count. Keys in snake_case, as under refused, are codes and are not
 * translated either.
 */
import type { Translation } from "../../../shared/lookup.ts";
import type { common as english } from "../en/common.ts";

export const common = {
  kind: {
    video: "Vidéo",
    image: "Image",
    voice: "Voix",
    text: "Texte",
    music: "Musique",
  },
  actions: {
    cancel: "Annuler",
    tryAgain: "Réessayer",
  },
  boundary: {
    title: "Cette salle a trébuché",
    unfetched:
      "Une partie de la fenêtre de Mivo n’a pas pu être chargée. Réessayez\u00a0: vos textes sont enregistrés, et la fenêtre est rechargée.",
  },
  units: {
    usdUpTo: "jusqu’à",
  },
  money: {
    notBilled: "Non facturée",
    mayBeBilled: "{{amount}} · peut-être facturée",
    held: "jusqu’à {{amount}} réservés",
    estimated: "env. {{amount}}",
    notBilledByYou: "Hors des dépenses · indiqué par vous",
    billedByYou: "{{amount}} · facturée · indiqué par vous",
    overtaken: "{{amount}} · finalement facturée",
  },
  shell: {
    windowTitle: "{{place}} · {{channel}} — Mivo",
    windowTitlePlace: "{{place}} — Mivo",
  },
  standIn: {
    title: "Mivo · Services simulés",
    line: "Services simulés : rien ici n’est fait par un vrai modèle, et rien n’est payé.",
  },
  stale: {
    now: "Maintenant\u00a0: «\u00a0{{text}}\u00a0»",
    useTheirs: "Prendre celui-ci",
    keepMine: "Ou quittez le champ pour garder le vôtre.",
    lost: "{{why}} Vous aviez écrit\u00a0: «\u00a0{{text}}\u00a0»",
  },
  generation: {
    landed: "{{model}} · {{kind}} arrivée",
    failed: "{{model}}\u00a0: {{error}}",
    failedUnknown: "{{model}}\u00a0: échec",
    uncertain: "{{model}}\u00a0: résultat incertain — vérifiez votre compte",
    unsaved_one:
      "{{provider}} a réalisé cette prise et l’a facturée, mais ce Mac n’a pas pu l’enregistrer. Libérez de la place sur son disque\u00a0: la prise arrive alors d’elle-même, sauf si Mivo a été fermé entre-temps.",
    unsaved_other:
      "{{provider}} a réalisé ces prises et les a facturées, mais ce Mac n’a pas pu les enregistrer. Libérez de la place sur son disque\u00a0: les prises arrivent alors d’elles-mêmes, sauf si Mivo a été fermé entre-temps.",
    unsavedThere_one:
      "{{provider}} a réalisé cette prise et l’a facturée, mais ce Mac n’a pas pu l’enregistrer. Libérez de la place sur son disque\u00a0: la prise arrive alors d’elle-même.",
    unsavedThere_other:
      "{{provider}} a réalisé ces prises et les a facturées, mais ce Mac n’a pas pu les enregistrer. Libérez de la place sur son disque\u00a0: les prises arrivent alors d’elles-mêmes.",
    notKept_one:
      "{{provider}} a réalisé ce clip et l’a facturé, mais Mivo est venu le chercher plus d’un jour après, quand {{provider}} ne l’avait plus.",
    notKept_other:
      "{{provider}} a réalisé ces clips et les a facturés, mais Mivo est venu les chercher plus d’un jour après, quand {{provider}} ne les avait plus.",
    nameTaken_one:
      "{{provider}} a réalisé cette prise et l’a facturée, mais un fichier étranger à cette histoire porte son nom, {{id}}, et reste tel quel. Déplacez ce fichier, puis retournez à vos histoires et rouvrez celle-ci.",
    nameTaken_other:
      "{{provider}} a réalisé ces prises et les a facturées, mais des fichiers étrangers à cette histoire portent leurs noms, et restent tels quels. Déplacez ces fichiers, puis retournez à vos histoires et rouvrez celle-ci.",
    misfit:
      "{{provider}} a renvoyé un fichier qui ne peut pas servir pour cette prise. Il a peut-être été facturé\u00a0: vérifiez votre compte avant de réessayer. Le fichier est conservé dans le dossier de l’histoire\u00a0: {{path}}.",
    misfitClip: "Pour le récupérer encore une fois, retournez à vos histoires et rouvrez celle-ci.",
    answered: "{{provider}} a répondu\u00a0: {{why}}",
    landedShot: "Plan {{n}} · {{model}} · {{kind}} arrivée",
    failedShot: "Plan {{n}} · {{model}}\u00a0: {{error}}",
    failedUnknownShot: "Plan {{n}} · {{model}}\u00a0: échec",
    uncertainShot: "Plan {{n}} · {{model}}\u00a0: résultat incertain — vérifiez votre compte",
    landedMany: "{{count}} prises arrivées",
    pastPrice: "{{landed}}\u00a0: {{billed}} facturés, au-delà du prix de {{price}}",
    pastPriceMany: "{{count}} prises arrivées, facturées au-delà de leur prix",
    sameOfMany: "{{count}} prises · {{news}}",
  },
  agent: {
    beyondReservation:
      "{{provider}} a facturé cette réponse {{times}} fois ce que Mivo avait réservé. Vos dépenses comptent ce qu’a facturé {{provider}}\u00a0: {{cost}}.",
    beyondBy:
      "{{provider}} a facturé cette réponse {{more}} de plus que ce que Mivo avait réservé. Vos dépenses comptent ce qu’a facturé {{provider}}\u00a0: {{cost}}.",
    beyondFree:
      "{{provider}} a facturé {{cost}} une réponse que Mivo comptait gratuite. Vos dépenses comptent ce qu’a facturé {{provider}}.",
    lost: "La dernière réponse du scénariste n’est pas revenue entière. {{provider}} l’a peut-être facturée\u00a0: le maximum qu’elle a pu coûter, {{usd}}, est donc compté. Vérifiez votre compte avant de réessayer.",
    lostInSum:
      "Jusqu’à {{usd}} de ce montant correspondent à des réponses qui ne sont pas revenues entières. Elles ont peut-être été facturées\u00a0: le maximum qu’elles ont pu coûter est donc compté.",
  },
  phase: {
    sending: "Envoi",
    queued: "En file d’attente",
    developing: "En développement",
    paused: "Plus suivie",
    providerWord: "Le mot du fournisseur, tel quel",
  },
  takeError: {
    providerRefused_one: "{{provider}} n’a pas réalisé cette prise.",
    providerRefused_other: "{{provider}} n’a pas réalisé ces prises.",
    keyRefused_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: la clé a été refusée. Vérifiez-la dans les Réglages.",
    keyRefused_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: la clé a été refusée. Vérifiez-la dans les Réglages.",
    noCredit_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: le compte n’a plus assez de crédit pour elle.",
    noCredit_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: le compte n’a plus assez de crédit pour elles.",
    creditHeld_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: des demandes encore en cours retiennent votre crédit. Refaites-la quand elles seront terminées, ou ajoutez du crédit.",
    creditHeld_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: des demandes encore en cours retiennent votre crédit. Refaites-les quand elles seront terminées, ou ajoutez du crédit.",
    limitSet_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: une limite fixée sur le compte ou sur sa clé est atteinte. Relevez-la chez {{provider}}, puis refaites la prise.",
    limitSet_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: une limite fixée sur le compte ou sur sa clé est atteinte. Relevez-la chez {{provider}}, puis refaites les prises.",
    modelOff_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: le modèle n’est pas encore activé sur votre compte. Activez-le chez {{provider}}, puis refaites la prise.",
    modelOff_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: le modèle n’est pas encore activé sur votre compte. Activez-le chez {{provider}}, puis refaites les prises.",
    paidPlan_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: cette voix demande une de ses formules payantes.",
    paidPlan_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: cette voix demande une de ses formules payantes.",
    noVoice_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: votre compte n’a pas cette voix. Choisissez-en une autre au storyboard.",
    noVoice_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: votre compte n’a pas cette voix. Choisissez-en une autre au storyboard.",
    noPermission_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: la clé n’en a pas l’autorisation. Donnez-la à cette clé chez {{provider}}, ou connectez-en une autre dans les Réglages.",
    noPermission_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: la clé n’en a pas l’autorisation. Donnez-la à cette clé chez {{provider}}, ou connectez-en une autre dans les Réglages.",
    busy_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: trop de demandes à la fois. Réessayez dans un instant.",
    busy_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: trop de demandes à la fois. Réessayez dans un instant.",
    quota_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: le modèle a épuisé son quota pour l’instant. Rien n’a été facturé. Faites-la avec un autre modèle — Équipe › Ajuster cette équipe — ou réessayez plus tard.",
    quota_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: le modèle a épuisé son quota pour l’instant. Rien n’a été facturé. Faites-les avec un autre modèle — Équipe › Ajuster cette équipe — ou réessayez plus tard.",
    ipRefused_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: il a vu dans l’image l’œuvre de quelqu’un d’autre. Rien n’a été facturé. Changez le dessin — le look, le personnage — ou faites-la avec un autre modèle.",
    ipRefused_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: il a vu dans les images l’œuvre de quelqu’un d’autre. Rien n’a été facturé. Changez le dessin — le look, le personnage — ou faites-les avec un autre modèle.",
    faceRefused_one:
      "{{provider}} n’a pas réalisé cette prise\u00a0: il a pris un visage pour celui d’une personne réelle. Rien n’a été facturé. Rendez le visage moins ressemblant, ou faites-la avec un autre modèle.",
    faceRefused_other:
      "{{provider}} n’a pas réalisé ces prises\u00a0: il a pris un visage pour celui d’une personne réelle. Rien n’a été facturé. Rendez le visage moins ressemblant, ou faites-les avec un autre modèle.",
    recorded: "Détails, tels qu’enregistrés",
    not_reached:
      "Mivo n’a pas pu joindre {{provider}}\u00a0: rien n’a été envoyé. Vérifiez votre connexion, puis réessayez.",
    unusable_key:
      "Votre clé {{provider}} contient des caractères qu’aucune demande ne peut transmettre\u00a0: rien n’a été envoyé. Collez-la de nouveau dans les Réglages.",
    not_connected:
      "{{provider}} n’est pas connecté\u00a0: rien n’a été envoyé. Connectez-le dans les Réglages.",
    unreadable_cast:
      "Une fiche de la distribution ou le registre des personnes réelles est illisible\u00a0: aucune image de référence ne part tant qu’il n’est pas réparé, donc rien n’a été envoyé.",
    unreadable_reference:
      "Une image de référence est illisible sur ce Mac\u00a0: rien n’a été envoyé.",
    disk_full_one:
      "Le disque de cette histoire est plein\u00a0: rien n’a été envoyé. Faites-y de la place, puis refaites la prise.",
    disk_full_other:
      "Le disque de cette histoire est plein\u00a0: rien n’a été envoyé. Faites-y de la place, puis refaites les prises.",
    real_person:
      "Une référence est la photo d’une personne réelle\u00a0: elle reste sur ce Mac, donc rien n’a été envoyé.",
    likeness_unanswered_one:
      "Une référence attend la réponse à «\u00a0Est-ce une personne réelle\u202f?\u00a0»\u00a0: rien n’a été envoyé. Répondez, puis refaites la prise.",
    likeness_unanswered_other:
      "Une référence attend la réponse à «\u00a0Est-ce une personne réelle\u202f?\u00a0»\u00a0: rien n’a été envoyé. Répondez, puis refaites les prises.",
    not_media_one:
      "{{provider}} a renvoyé un fichier qui n’est ni une image, ni une vidéo, ni un son. Il a peut-être été facturé\u00a0: vérifiez votre compte.",
    not_media_other:
      "{{provider}} a renvoyé des fichiers qui ne sont ni des images, ni des vidéos, ni des sons. Ils ont peut-être été facturés\u00a0: vérifiez votre compte.",
    not_saved_one:
      "{{provider}} a réalisé cette prise et l’a facturée, mais ce Mac n’a pas pu l’enregistrer.",
    not_saved_other:
      "{{provider}} a réalisé ces prises et les a facturées, mais ce Mac n’a pas pu les enregistrer.",
    record_not_written_one:
      "Cette prise a été réalisée et enregistrée dans le dossier, mais Mivo n’a pas pu écrire sa fiche de suivi. Elle a peut-être été facturée\u00a0: vérifiez votre compte.",
    record_not_written_other:
      "Ces prises ont été réalisées et enregistrées dans le dossier, mais Mivo n’a pas pu écrire leurs fiches de suivi. Elles ont peut-être été facturées\u00a0: vérifiez votre compte.",
    stopped_while_sending_one:
      "Mivo s’est arrêté pendant l’envoi de cette prise\u00a0: elle a peut-être atteint {{provider}} et été facturée. Vérifiez votre compte avant de la refaire.",
    stopped_while_sending_other:
      "Mivo s’est arrêté pendant l’envoi de ces prises\u00a0: elles ont peut-être atteint {{provider}} et été facturées. Vérifiez votre compte avant de les refaire.",
  },
  readOnly: {
    sheetTitle: "Cette histoire est ouverte dans un autre Mivo.",
    sheetTitleFolder: "Ce dossier est ouvert dans un autre Mivo.",
    sheetBody:
      "Depuis {{time}}. Un seul Mivo écrit dans un dossier à la fois, pour que rien ne se perde. Vous pouvez lire «\u00a0{{name}}\u00a0» ici\u202f; rien n’y est écrit.",
    openReadOnly: "Ouvrir en lecture seule",
  },
  writerError: {
    dropped: "La connexion avec {{provider}} a été coupée avant que la réponse soit là en entier.",
    cutOff: "{{provider}} s’est interrompu avant la fin de la réponse.",
    maybeProcessed: "{{why}} — la demande a peut-être été traitée.",
    keyRefused: "{{provider}} a refusé la clé, et n’a rien facturé. Vérifiez-la dans les Réglages.",
    noCredit:
      "Il ne reste pas assez de crédit chez {{provider}}, et rien n’a été facturé. Ajoutez du crédit, puis réessayez.",
    creditHeld:
      "Des demandes encore en cours retiennent votre crédit chez {{provider}}\u202f; rien n’a été facturé. Réessayez quand elles seront terminées, ou ajoutez du crédit.",
    limitSet:
      "Une limite fixée sur votre compte {{provider}} ou sur sa clé est atteinte\u202f; rien n’a été facturé. Relevez-la chez {{provider}}, puis réessayez.",
    busy: "{{provider}} reçoit trop de demandes à la fois, et n’a rien facturé. Réessayez dans un instant.",
  },
  refused: {
    invalid_id:
      "L’identifiant de cette fiche n’est pas de ceux qu’écrit Mivo\u00a0: rien n’a été enregistré.",
    duplicate_id:
      "Deux fiches de ce dossier portent le même identifiant, donc son univers ne peut pas être copié en entier\u00a0: rien n’a été créé.",
    unreadable_world:
      "Un fichier de la distribution, de la bible ou du registre des personnes réelles de ce dossier est illisible, donc son univers ne peut pas être copié en entier\u00a0: rien n’a été créé.",
    not_a_project: "Ce n’est pas un dossier Mivo\u00a0: rien n’a été ouvert.",
    already_a_project: "Ce dossier est déjà un dossier Mivo\u00a0: ouvrez-le plutôt.",
    missing_key:
      "Le fournisseur de ce modèle n’est pas connecté\u00a0: connectez-le dans les Réglages, puis réessayez.",
    missing_helper:
      "Le module d’Apple Intelligence n’est pas dans cette version de Mivo\u00a0: choisissez un autre modèle d’écriture.",
    unknown_production: "Cette production n’est plus dans le dossier\u00a0: rien n’a été écrit.",
    no_studio: "Aucun studio trouvé sur ce Mac pour construire la démonstration.",
    sample_missing: "Cette version de Mivo n’embarque pas d’exemple.",
    empty_key: "La clé est vide\u00a0: collez-la en entier, puis enregistrez-la.",
    keychain_unavailable:
      "Le trousseau macOS est indisponible\u00a0: les clés ne peuvent pas être enregistrées.",
    not_landed: "Seule une prise arrivée peut être gardée ou écartée.",
    take_exists:
      "Une prise du même identifiant est déjà dans ce dossier\u00a0: rien n’a été importé, et rien n’a été remplacé.",
    media_exists:
      "Un fichier qu’elle apporte est déjà dans ce dossier, avec un autre contenu\u00a0: rien n’a été importé, et rien n’a été remplacé.",
    unreadable_source:
      "Le dossier d’où viennent les prises ne se lit pas en entier\u00a0: rien n’a été importé.",
    not_a_picture:
      "Ce n’est pas une image de ce dossier\u00a0: seule une image PNG, JPEG ou WebP du dossier peut recevoir une réponse.",
    kept_real:
      "Vous avez déclaré cette image comme celle d’une personne réelle\u00a0: elle reste protégée. Mivo ne revient jamais là-dessus.",
    not_real:
      "Un consentement s’enregistre sur une image déclarée comme celle d’une personne réelle, et celle-ci n’en est pas une.",
    no_evidence:
      "Ce n’est pas un fichier de ce dossier\u00a0: rangez d’abord la preuve dans le dossier.",
    stats_not_ready:
      "Cette version de Mivo n’envoie aucun chiffre\u00a0: ils ne peuvent pas encore être activés.",
    stats_not_saved:
      "Mivo n’a pas pu écrire votre réponse (disque plein\u202f?)\u00a0: rien n’a changé, et aucun chiffre ne part tant qu’il ne le peut pas. Faites de la place, puis réessayez.",
    disk_full:
      "Le disque est plein\u00a0: rien n’a été enregistré. Faites-y de la place, puis réessayez.",
    write_protected:
      "Mivo n’a pas le droit d’écrire à cet endroit (disque ou dossier protégé)\u00a0: rien n’a été enregistré. Autorisez-le, puis réessayez.",
    unknown: "Mivo n’a pas pu le faire ({{code}}).",
  },
  account: {
    answerHidden: "La réponse du fournisseur {{provider}} est masquée avec les détails du compte.",
    balanceHidden:
      "Il ne reste pas assez sur votre compte ou votre clé pour cette demande (détails masqués). Rien n’a été envoyé.",
  },
  toast: {
    tellUs: "Le signaler",
  },
} satisfies Translation<typeof english>;

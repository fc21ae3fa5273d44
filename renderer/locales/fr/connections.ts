/*
 * Holds the French sentences for app updates, for the monthly figures that may be sent, for
 * provider keys that could not be read, and for browser sign-ins that ended without a key. It is
 * plain data: no code runs here, and the names in double braces are places for values that come
 * with each lookup. The English table is imported as a type alone, so it is the pattern that the
 * compiler checks this one against and adds no import at run time. Most groups are sets of
 * alternatives, such as counts.state or counts.outcome, where one sentence stands for one state.
 * No-break spaces are written as escapes, so that they can be seen in an editor and a colon can't
 * wrap to a new line alone.
 */
import type { Translation } from "../../../shared/lookup.ts";
import type { connections as english } from "../en/connections.ts";

/**
 * Some sentences quote labels from elsewhere in the table, so they have to change together:
 * updates.off names checkNow, sheet.askHint names counts.title and sheet.send, sheet.waitingSkip
 * names sheet.skip, and sheet.autoHint ends on receipts. Names in double braces must stay as they
 * are: with provider ElevenLabs and status 401, error.refused begins "ElevenLabs a refusé cette
 * clé (HTTP 401)". Keep {{error}} out of error.otherHidden, which is the wording for hidden
 * account details. In signInEnd, exchange_refused says that no key was made while
 * exchange_uncertain says that one may exist, so these two can't share a text.
 */
export const connections = {
  updates: {
    label: "Mises à jour",
    version: "Version {{version}}",
    ringLatest: "canal stable",
    ringBeta: "canal bêta",
    auto: "Rechercher les mises à jour automatiquement",
    checkNow: "Vérifier maintenant",
    checking: "Vérification…",
    notChecked: "Pas encore vérifié.",
    upToDate: "À jour · dernière vérification\u00a0: {{ago}}.",
    downloading: "Téléchargement de la version {{version}} en arrière-plan…",
    ready:
      "La version {{version}} est prête\u00a0: elle s’installera la prochaine fois que vous quitterez Mivo, jamais pendant qu’une prise se fait ou que Mivo écrit.",
    restart: "Redémarrer pour mettre à jour",
    installing: "Redémarrage pour la mise à jour…",
    error: "Mivo n’a pas pu joindre son serveur de mises à jour. Il réessaiera plus tard.",
    off: "La recherche automatique est désactivée\u00a0: Mivo ne vérifie que si vous appuyez sur Vérifier maintenant.",
    development: "Une version de développement ne recherche jamais de mises à jour.",
    local:
      "Cette version a été faite pour ce Mac seulement\u00a0: elle ne se met pas à jour. Un Mivo installé depuis mivo.example, si.",
    noFeed: "Cette version n’a pas encore de serveur de mises à jour.",
    misplaced:
      "Là où il est, Mivo ne peut pas se mettre à jour. Glissez-le dans votre dossier Applications et ouvrez-le de là, ou téléchargez la dernière version sur mivo.example.",
    refusedJobs:
      "Pas maintenant\u00a0: une prise est encore en cours, ou Mivo écrit encore. Redémarrez quand ce sera terminé — ou quittez Mivo quand plus rien n’est en cours, la mise à jour s’installera alors.",
    refusedDevelopment: "Une version de développement n’installe pas de mises à jour.",
    refusedNothing: "Aucune version n’attend d’être installée.",
    privacy:
      "Une vérification indique au serveur de mises à jour de Mivo cette version et la puce du Mac — jamais d’identifiant, jamais votre travail.",
  },
  counts: {
    title: "Chiffres mensuels",
    sheet: {
      offerTitle: "Ce que Mivo enverrait",
      offerLead:
        "Si vous l’activez, Mivo envoie un message comme celui-ci au début de chaque mois, sur le mois écoulé\u00a0: exactement ces octets, avec les chiffres de ce mois-là. Ici, {{month}} jusqu’à aujourd’hui.",
      onTitle: "Ce que Mivo enverra",
      onLead:
        "Au début du mois prochain, Mivo envoie un message comme celui-ci sur {{month}}\u00a0: exactement ces octets, avec les chiffres définitifs du mois. Ici, {{month}} jusqu’à aujourd’hui.",
      where:
        "Il part chez PostHog, dans l’UE, votre adresse IP effacée et sans localisation. L’identifiant est tiré au hasard\u00a0: ce n’est ni votre nom, ni votre Mac.",
      never:
        "Jamais envoyés\u00a0: vos prompts, vos images, vos vidéos et vos voix\u202f; les noms de vos chaînes, de vos personnages et de vos fichiers\u202f; les chemins de vos dossiers\u202f; vos clés et vos soldes.",
      deal: "Aucune remise et aucune fonction en échange\u00a0: Mivo fonctionne de la même façon, que vous disiez oui ou non.",
      published:
        "Chaque mois, les totaux de tous ceux qui partagent seront publiés sur {{page}}, chaque chiffre avec le nombre de personnes dont il vient.",
      modeLegend: "Quand les chiffres d’un mois sont prêts",
      ask: "Me montrer avant chaque envoi",
      askHint:
        "Les chiffres de chaque mois attendent sous «\u00a0Chiffres mensuels\u00a0», dans vos réglages\u00a0: rien ne part avant que vous appuyiez sur Envoyer.",
      auto: "Envoyer sans demander",
      autoHint: "Chaque envoi est gardé dans Réglages › Chiffres mensuels › Reçus.",
      turnOn: "Activer",
      no: "Non",
      waitingTitle: "Chiffres · {{month}}",
      waitingLead:
        "Prêts à partir. Voici les octets exacts\u00a0: rien ne part avant que vous appuyiez sur Envoyer.",
      waitingSkip:
        "«\u00a0Ne pas envoyer\u00a0» saute ce mois-ci\u202f; le mois prochain, la question revient.",
      send: "Envoyer",
      skip: "Ne pas envoyer",
      receiptTitle: "Envoyé · {{month}}",
      receiptLead: "Les octets exacts que Mivo a envoyés le {{date}}, sous l’identifiant {{id}}.",
      close: "Fermer",
      bytes: "Les octets exacts",
      reading: "Lecture…",
      none: "Rien à montrer\u00a0: cette version de Mivo n’envoie aucun chiffre.",
    },
    state: {
      notReady:
        "Cette version de Mivo n’envoie aucun chiffre\u00a0: ils ne peuvent pas encore être activés.",
      off: "Désactivés\u00a0: rien n’est envoyé.",
      ask: "Activés · montrés avant chaque envoi",
      auto: "Activés · envoyés sans demander",
    },
    leaves: {
      title: "Ce qui quitte ce Mac pour les chiffres",
      body: "Rien, sauf si vous activez les chiffres mensuels. Alors, une fois par mois\u00a0: les octets du reçu de ce mois, chez PostHog dans l’UE, avec votre adresse IP — que PostHog est réglé pour effacer — et sans localisation.",
    },
    show: "Voir ce qui serait envoyé…",
    turnOff: "Désactiver",
    turnOffHint:
      "Désactiver retire votre accord\u00a0: les chiffres en attente sont supprimés et plus rien ne part.",
    id: "Identifiant des chiffres",
    newId: "Nouvel identifiant",
    newIdHint:
      "Un nouvel identifiant repart de zéro\u00a0: ce qui a été envoyé reste sous l’ancien.",
    retired: "Identifiants retirés",
    erasure:
      "Pour faire effacer les chiffres envoyés sous un identifiant, écrivez à {{address}} en donnant cet identifiant.",
    receipts: "Reçus",
    noReceipts: "Rien n’a été envoyé pour l’instant.",
    outcome: {
      sending: "envoi en cours",
      accepted: "reçu",
      refused: "refusé par PostHog",
      unanswered: "pas encore de réponse, Mivo réessaie",
      dropped: "pas de réponse, pas de nouvel essai",
    },
    showBytes: "Voir les octets",
    turnedOn: "Chiffres mensuels activés. Vous pouvez changer cela dans les Réglages.",
    turnedOff: "Chiffres mensuels désactivés. Vous pouvez changer cela dans les Réglages.",
    sent: "Chiffres envoyés · {{month}}.",
    skipped: "Chiffres non envoyés · {{month}}.",
  },
  error: {
    refused:
      "{{provider}} a refusé cette clé (HTTP {{status}})\u00a0: vérifiez-la, ou collez-en une nouvelle.",
    refusedKey:
      "{{provider}} n’accepte pas cette clé\u00a0: vérifiez-la, ou collez-en une nouvelle.",
    noCredit:
      "{{provider}} accepte cette clé, mais il ne reste plus de crédit sur le compte\u00a0: ajoutez-en chez {{provider}}.",
    status: "{{provider}} a répondu HTTP {{status}}\u00a0: réessayez dans un moment.",
    timeout:
      "{{provider}} n’a pas répondu à temps\u00a0: vérifiez votre connexion, puis réessayez.",
    network:
      "Mivo n’a pas pu joindre {{provider}}\u00a0: vérifiez votre connexion, puis réessayez.",
    other: "{{provider}} n’a pas pu être lu. Ses propres mots, tels quels\u00a0: {{error}}",
    otherHidden:
      "{{provider}} n’a pas pu être lu. Ses propres mots sont masqués avec les détails du compte.",
  },
  signInEnd: {
    cancelled:
      "Aucun navigateur ne s’est ouvert ici\u00a0: rien n’a été enregistré. Connectez-vous à nouveau, ou collez une clé.",
    state_mismatch:
      "Le navigateur est revenu d’une autre connexion\u00a0: rien n’a été enregistré. Connectez-vous à nouveau depuis ici.",
    timeout:
      "Aucune réponse n’est revenue du navigateur à temps\u00a0: rien n’a été enregistré. Connectez-vous à nouveau.",
    no_code:
      "OpenRouter est revenu sans clé\u00a0: rien n’a été enregistré. Connectez-vous à nouveau.",
    exchange_refused:
      "OpenRouter a refusé de créer une clé\u00a0: rien n’a été créé. Connectez-vous à nouveau.",
    exchange_uncertain:
      "La réponse d’OpenRouter s’est perdue en chemin\u00a0: une clé a peut-être été créée. Regardez vos clés sur openrouter.ai, puis connectez-vous à nouveau.",
    local_only: "Mivo est réglé sur les modèles locaux uniquement\u00a0: rien n’a été échangé.",
  },
} satisfies Translation<typeof english>;

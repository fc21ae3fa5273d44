/**
 * English texts for what different parts of the window share: money, phases of a take, errors and
 * refusals. A name in double braces is a gap that the caller fills: `money.estimated` with the
 * amount $0.05 reads "$0.05 est.". Keys ending in `_one` and `_other` are a pair, for a single
 * take and for several, and have to keep the same meaning. Some keys are put together in code, as
 * `phaseWord` does with `common:phase.` and a phase's code, so a search for the full key may not
 * find its use before a renaming. `as const` keeps each text as a literal type.
 */
export const common = {
  kind: {
    video: "Video",
    image: "Image",
    voice: "Voice",
    text: "Text",
    music: "Music",
  },
  actions: {
    cancel: "Cancel",
    tryAgain: "Try again",
  },
  boundary: {
    title: "This room tripped",
    unfetched:
      "A part of Mivo’s window could not be loaded. Try again: your words are saved, and the window is loaded anew.",
  },
  units: {
    usdUpTo: "up to",
  },
  money: {
    notBilled: "Not billed",
    mayBeBilled: "{{amount}} · may be billed",
    held: "up to {{amount}} held",
    estimated: "{{amount}} est.",
    notBilledByYou: "Out of the spending · settled by you",
    billedByYou: "{{amount}} · billed · settled by you",
    overtaken: "{{amount}} · billed after all",
  },
  shell: {
    windowTitle: "{{place}} · {{channel}} — Mivo",
    windowTitlePlace: "{{place}} — Mivo",
  },
  standIn: {
    title: "Mivo · Stand-in services",
    line: "Stand-in services: nothing here is made by a real model, and nothing is paid.",
  },
  stale: {
    now: "Now: “{{text}}”",
    useTheirs: "Use this one",
    keepMine: "Or leave the field to keep yours.",
    lost: "{{why}} You wrote: “{{text}}”",
  },
  generation: {
    landed: "{{model}} · {{kind}} landed",
    failed: "{{model}}: {{error}}",
    failedUnknown: "{{model}}: failed",
    uncertain: "{{model}}: outcome uncertain — check your account",
    unsaved_one:
      "{{provider}} made this take and billed it, but this Mac could not save it. Make room on its disk: the take then comes by itself, unless Mivo was closed since.",
    unsaved_other:
      "{{provider}} made these takes and billed them, but this Mac could not save them. Make room on its disk: the takes then come by themselves, unless Mivo was closed since.",
    unsavedThere_one:
      "{{provider}} made this take and billed it, but this Mac could not save it. Make room on its disk: the take then comes by itself.",
    unsavedThere_other:
      "{{provider}} made these takes and billed them, but this Mac could not save them. Make room on its disk: the takes then come by themselves.",
    notKept_one:
      "{{provider}} made this clip and billed it, but Mivo came for it more than a day later, when {{provider}} no longer had it.",
    notKept_other:
      "{{provider}} made these clips and billed them, but Mivo came for them more than a day later, when {{provider}} no longer had them.",
    nameTaken_one:
      "{{provider}} made this take and billed it, but a file that is not this show’s has its name, {{id}}, and stays as it is. Move that file away, then go back to your shows and open this one again.",
    nameTaken_other:
      "{{provider}} made these takes and billed them, but files that are not this show’s have their names, and stay as they are. Move those files away, then go back to your shows and open this one again.",
    misfit:
      "{{provider}} sent back a file that can’t be used as this take. It may have been billed: check your account before trying again. The file is kept in the show’s folder as {{path}}.",
    misfitClip: "To have it fetched once more, go back to your shows and open this one again.",
    answered: "{{provider}} answered: {{why}}",
    landedShot: "Shot {{n}} · {{model}} · {{kind}} landed",
    failedShot: "Shot {{n}} · {{model}}: {{error}}",
    failedUnknownShot: "Shot {{n}} · {{model}}: failed",
    uncertainShot: "Shot {{n}} · {{model}}: outcome uncertain — check your account",
    landedMany: "{{count}} takes landed",
    pastPrice: "{{landed}}: billed {{billed}}, over its {{price}} price",
    pastPriceMany: "{{count}} takes landed, billed over their prices",
    sameOfMany: "{{count}} takes · {{news}}",
  },
  agent: {
    beyondReservation:
      "{{provider}} billed this answer {{times}} times what Mivo had reserved for it. Your spending counts what {{provider}} billed: {{cost}}.",
    beyondBy:
      "{{provider}} billed this answer {{more}} more than Mivo had reserved for it. Your spending counts what {{provider}} billed: {{cost}}.",
    beyondFree:
      "{{provider}} billed {{cost}} for an answer Mivo had priced at nothing. Your spending counts what {{provider}} billed.",
    lost: "The writer’s last answer did not come back whole. {{provider}} may have billed it, so the most it can have cost, {{usd}}, is counted: check your account before trying again.",
    lostInSum:
      "Up to {{usd}} of this is for answers that did not come back whole: they may have been billed, so the most they can have cost is counted.",
  },
  phase: {
    sending: "Sending",
    queued: "Queued",
    developing: "Developing",
    paused: "Not being checked",
    providerWord: "The provider’s own word",
  },
  takeError: {
    providerRefused_one: "{{provider}} did not make this take.",
    providerRefused_other: "{{provider}} did not make these takes.",
    keyRefused_one:
      "{{provider}} did not make this take: it refused the key. Check it in Settings.",
    keyRefused_other:
      "{{provider}} did not make these takes: it refused the key. Check it in Settings.",
    noCredit_one: "{{provider}} did not make this take: the account has no credit left for it.",
    noCredit_other:
      "{{provider}} did not make these takes: the account has no credit left for them.",
    creditHeld_one:
      "{{provider}} did not make this take: requests that are still running hold your credit. Make it again once they have ended, or add credit.",
    creditHeld_other:
      "{{provider}} did not make these takes: requests that are still running hold your credit. Make them again once those have ended, or add credit.",
    limitSet_one:
      "{{provider}} did not make this take: a limit that was set on the account or its key is reached. Raise it there, then make the take again.",
    limitSet_other:
      "{{provider}} did not make these takes: a limit that was set on the account or its key is reached. Raise it there, then make the takes again.",
    modelOff_one:
      "{{provider}} did not make this take: the model is not activated on your account yet. Activate it there, then make the take again.",
    modelOff_other:
      "{{provider}} did not make these takes: the model is not activated on your account yet. Activate it there, then make the takes again.",
    paidPlan_one: "{{provider}} did not make this take: the voice asks for one of its paid plans.",
    paidPlan_other:
      "{{provider}} did not make these takes: the voice asks for one of its paid plans.",
    noVoice_one:
      "{{provider}} did not make this take: your account has no such voice. Choose another one on the board.",
    noVoice_other:
      "{{provider}} did not make these takes: your account has no such voice. Choose another one on the board.",
    noPermission_one:
      "{{provider}} did not make this take: the key lacks the permission for it. Give it to the key at {{provider}}, or connect another key in Settings.",
    noPermission_other:
      "{{provider}} did not make these takes: the key lacks the permission for them. Give it to the key at {{provider}}, or connect another key in Settings.",
    busy_one:
      "{{provider}} did not make this take: too many requests at once. Try again in a moment.",
    busy_other:
      "{{provider}} did not make these takes: too many requests at once. Try again in a moment.",
    quota_one:
      "{{provider}} did not make this take: the model has used up its quota for now. Nothing was charged. Make it with another model — Crew › Adjust this crew — or try again later.",
    quota_other:
      "{{provider}} did not make these takes: the model has used up its quota for now. Nothing was charged. Make them with another model — Crew › Adjust this crew — or try again later.",
    ipRefused_one:
      "{{provider}} did not make this take: it read the picture as someone else’s work. Nothing was charged. Change the design — the look, the character — or make it with another model.",
    ipRefused_other:
      "{{provider}} did not make these takes: it read the pictures as someone else’s work. Nothing was charged. Change the design — the look, the character — or make them with another model.",
    faceRefused_one:
      "{{provider}} did not make this take: it read a face as a real person’s. Nothing was charged. Make the face less like anyone’s, or make it with another model.",
    faceRefused_other:
      "{{provider}} did not make these takes: it read a face as a real person’s. Nothing was charged. Make the face less like anyone’s, or make them with another model.",
    recorded: "Details, as recorded",
    not_reached:
      "Mivo could not reach {{provider}}: nothing was sent. Check your connection, then try again.",
    unusable_key:
      "Your {{provider}} key holds characters that no request can carry: nothing was sent. Paste it again in Settings.",
    not_connected: "{{provider}} is not connected: nothing was sent. Connect it in Settings.",
    unreadable_cast:
      "A cast file or the likeness record cannot be read: no reference image is sent until it is repaired, so nothing was sent.",
    unreadable_reference: "A reference image could not be read on this Mac: nothing was sent.",
    disk_full_one:
      "The disk with this show is full, so nothing was sent. Make room there, then make the take again.",
    disk_full_other:
      "The disk with this show is full, so nothing was sent. Make room there, then make the takes again.",
    real_person: "A reference is a real person’s photo: it stays on this Mac, so nothing was sent.",
    likeness_unanswered_one:
      "A reference waits for “Is this a real person?”: nothing was sent. Answer it, then make the take again.",
    likeness_unanswered_other:
      "A reference waits for “Is this a real person?”: nothing was sent. Answer it, then make the takes again.",
    not_media_one:
      "{{provider}} sent back a file that is not an image, a video or a sound. It may have been billed: check your account.",
    not_media_other:
      "{{provider}} sent back files that are not images, videos or sounds. They may have been billed: check your account.",
    not_saved_one: "{{provider}} made this take and billed it, but this Mac could not save it.",
    not_saved_other:
      "{{provider}} made these takes and billed them, but this Mac could not save them.",
    record_not_written_one:
      "This take was made and saved in the folder, but Mivo could not write its record. It may have been billed: check your account.",
    record_not_written_other:
      "These takes were made and saved in the folder, but Mivo could not write their records. They may have been billed: check your account.",
    stopped_while_sending_one:
      "Mivo stopped while this take was being sent: it may have reached {{provider}} and been billed. Check your account before making it again.",
    stopped_while_sending_other:
      "Mivo stopped while these takes were being sent: they may have reached {{provider}} and been billed. Check your account before making them again.",
  },
  readOnly: {
    sheetTitle: "This show is open in another Mivo.",
    sheetTitleFolder: "This folder is open in another Mivo.",
    sheetBody:
      "Since {{time}}. Only one Mivo writes to a folder at a time, so no work is lost. You can read “{{name}}” here; nothing is written.",
    openReadOnly: "Open read-only",
  },
  writerError: {
    dropped: "The connection to {{provider}} dropped before the answer was there whole.",
    cutOff: "{{provider}} broke off before the answer was whole.",
    maybeProcessed: "{{why}} — the request may have been processed.",
    keyRefused: "{{provider}} refused the key, and charged nothing. Check it in Settings.",
    noCredit:
      "{{provider}} has too little credit left for this, and charged nothing. Add credit, then try again.",
    creditHeld:
      "Requests that are still running hold your credit at {{provider}}; nothing was charged. Try again once they have ended, or add credit.",
    limitSet:
      "A limit that was set on your {{provider}} account or its key is reached; nothing was charged. Raise it there, then try again.",
    busy: "{{provider}} has too many requests at once, and charged nothing. Try again in a moment.",
  },
  refused: {
    invalid_id: "This record’s id is not one Mivo writes: nothing was saved.",
    duplicate_id:
      "Two records in that folder share one id, so its world cannot be copied whole: nothing was made.",
    unreadable_world:
      "A cast, bible or likeness file in that folder cannot be read, so its world cannot be copied whole: nothing was made.",
    not_a_project: "This is not a Mivo folder: nothing was opened.",
    already_a_project: "This folder is a Mivo folder already: open it instead.",
    missing_key:
      "The provider for this model is not connected: connect it in Settings, then try again.",
    missing_helper:
      "Apple Intelligence’s helper is not in this build of Mivo: choose another writers’ model.",
    unknown_production: "This production is no longer in the folder: nothing was written.",
    no_studio: "No studio checkout found on this Mac to build the demo from.",
    sample_missing: "This build of Mivo carries no sample.",
    empty_key: "The key is empty: paste it whole, then save it.",
    keychain_unavailable: "The macOS keychain is unavailable: keys cannot be saved.",
    not_landed: "Only a take that has landed can be kept or set aside.",
    take_exists:
      "A take with the same id is in this folder already: nothing was brought, and nothing was written over.",
    media_exists:
      "A file it brings is in this folder already, with other content: nothing was brought, and nothing was written over.",
    unreadable_source: "The folder the takes come from cannot be read whole: nothing was brought.",
    not_a_picture:
      "That is not a picture in this folder: only a PNG, JPEG or WebP image here can be answered for.",
    kept_real:
      "You declared that picture a real person’s: it stays protected. Mivo never takes that back.",
    not_real: "Consent is recorded on a picture you declared a real person’s, and this one is not.",
    no_evidence: "That is not a file in this folder: keep the evidence in the folder first.",
    stats_not_ready: "This version of Mivo sends no counts: they can’t be turned on yet.",
    stats_not_saved:
      "Mivo could not write your answer (a full disk?): nothing changed, and no counts leave until it can. Make room, then try again.",
    disk_full: "The disk is full, so this was not saved. Make room there, then try again.",
    write_protected:
      "Mivo may not write there (a protected disk or folder), so this was not saved. Allow it, then try again.",
    unknown: "Mivo could not do this ({{code}}).",
  },
  account: {
    answerHidden: "{{provider}}’s answer is hidden with your account details.",
    balanceHidden:
      "Your account or key has too little left for this (details hidden). Nothing was sent.",
  },
  toast: {
    tellUs: "Tell us",
  },
} as const;

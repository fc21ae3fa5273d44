// biome-ignore-all lint/suspicious/noTemplateCurlyInString: a dollar sign stands before a placeholder.
export const enErrors = {
  notAProject: "This folder is not a Mivo folder.",
  notMivo: "“{{name}}” holds no Mivo show. Open a show’s folder, or make a new show.",
  standInOnly:
    "On stand-in services Mivo opens only the shows in {{folder}}, so this one was left alone: start Mivo with “npm run live” to open it.",
  here: {
    not_a_folder: "This is not a folder Mivo can use.",
    already_mivo: "This folder is already a Mivo folder: open it.",
    inside_mivo:
      "This folder is inside a Mivo folder. Open that folder instead, or pick a folder of its own.",
    too_wide:
      "Mivo does not make a show of your whole home folder or disk. Pick a folder of its own.",
  },
  unreadableRecord:
    "{{file}} cannot be read, so Mivo left it as it is and saved nothing. Repair the file by hand, then try again.",
  unreadableLedger_one:
    "{{files}} cannot be read. It may hold spending, so the budget cannot be checked: nothing was sent.",
  unreadableLedger_other:
    "{{count}} files of the ledger cannot be read ({{files}}). They may hold spending, so the budget cannot be checked: nothing was sent.",
  folderMoved:
    "This show’s folder is no longer in its place (moved, renamed or deleted): nothing was sent or saved. Open it where it is now.",
  openedUnlisted:
    "The show is open, but the disk with Mivo’s settings is full, so your list of shows was not updated. Make room there.",
  openFirst: "Open a Mivo folder first.",
  unknownProduction: "Unknown production.",
  unknownTake: "Unknown take.",
  connectFirst: "Connect {{provider}} first: nothing was sent.",
  writerConnect:
    "{{model}} needs {{provider}}, which is not connected: nothing was sent. Connect it in Settings, or a writers’ model this Mac can run.",
  writerWindow:
    "This task does not fit {{model}}: it needs about {{need}} tokens, and its window holds {{window}}. Nothing was sent. Pick a larger writers’ model in Crew › Adjust this crew.",
  writerWindowUnread:
    "Mivo can’t read how much {{model}} holds, and this task needs about {{need}} tokens. Nothing was sent. Choose it as the writers’ model in Crew › Adjust this crew to send it anyway, or a larger one.",
  writerChanged:
    "This task would now be written by {{model}}, not the writer its button showed. Nothing was sent. Look at the button again, then start it again.",
  noPrice:
    "{{model}} publishes no readable price. Pick another writers' model in Crew › Adjust this crew.",
  priceUnread:
    "Mivo could not read what {{model}}'s providers charge just now: nothing was sent. Try again in a moment.",
  overBudget:
    "Over your budget: {{spent}} of ${{budget}} used. Raise it from the spending figure at the top of the window.",
  wouldPassBudget:
    "This run (up to ${{run}}) would pass your ${{budget}} budget: {{spent}} spent so far. Raise it from the spending figure at the top of the window.",
  priceChanged:
    "This run is up to ${{price}}, more than its button showed. Look at the price, then start it again.",
  balanceShort:
    "{{provider}} has {{left}} left (read at {{time}}): not enough for this (up to {{price}}). Nothing was sent: add credit, then try again.",
  balanceShortHeld:
    "{{provider}} had {{left}} at {{time}}, and this Mac has used or holds {{held}} of it since: not enough for this (up to {{price}}). Nothing was sent: add credit, or let what runs end, then try again.",
  balanceShortUpTo:
    "{{provider}} has at most {{left}} left (read at {{time}}; Mivo could not read your key’s limit): not enough for this (up to {{price}}). Nothing was sent.",
  balanceShortUpToHeld:
    "{{provider}} had at most {{left}} at {{time}} (Mivo could not read your key’s limit), and this Mac has used or holds {{held}} of it since: not enough for this (up to {{price}}). Nothing was sent.",
  balanceShortKeyCap:
    "Your {{provider}} key can spend at most {{left}} more (read at {{time}}; Mivo could not read your balance): not enough for this (up to {{price}}). Nothing was sent.",
  balanceShortKeyCapHeld:
    "Your {{provider}} key could spend at most {{left}} more at {{time}} (Mivo could not read your balance), and this Mac has used or holds {{held}} of it since: not enough for this (up to {{price}}). Nothing was sent.",
  balanceShortHidden:
    "What is left on {{provider}} is not enough for this (up to {{price}}). Nothing was sent: add credit, then try again.",
  balanceShortKeyCapHidden:
    "Your {{provider}} key cannot spend enough more for this (up to {{price}}). Nothing was sent.",
  spendingFirst:
    "{{provider}} bills after use. Choose a budget for this folder, or no budget, before it spends anything: nothing was sent.",
  spendingFirstIncomplete:
    "Mivo could read only part of your {{provider}} account. Choose a budget for this folder, or no budget, before it spends anything: nothing was sent.",
  budgetAmount: "A budget is an amount in dollars, more than zero.",
  takeExists:
    "A take with the same id is in this folder already: nothing was brought, and nothing was written over.",
  sample: {
    missing: "This sample is not in this copy of Mivo. Install Mivo again to get it back.",
  },
  budgetBelowSpent:
    "This folder has already spent {{spent}}: its budget has to be more than that. Nothing was written.",
  diskFull: "The disk is full, so nothing was sent. Make room there, then try again.",
  reservation: "The spending reservation could not be recorded ({{reason}}); nothing was sent.",
  cappedAtMax:
    "The answer reached its length limit before it was complete, so it could not be read. This attempt cost {{cost}}; it is in the ledger.",
  thoughtOnly:
    "{{model}} spent its whole length limit thinking and wrote nothing. This attempt cost {{cost}}; it is in the ledger. Try another writers’ model: one that thinks less, or a larger one.",
  thoughtOnlyFree:
    "{{model}} spent its whole length limit thinking and wrote nothing. It cost nothing. Try another writers’ model: one that thinks less, or a larger one.",
  refusedToAnswer:
    "{{model}} refused to answer and wrote nothing. This attempt cost {{cost}}; it is in the ledger. Change the words that it may have stumbled over, or try another writers’ model.",
  refusedToAnswerFree:
    "{{model}} refused to answer and wrote nothing. It cost nothing. Change the words that it may have stumbled over, or try another writers’ model.",
  lessThan: "less than {{amount}}",
  unreadable:
    "The answer did not come back in a form Mivo can read. This attempt cost {{cost}}; it is in the ledger.",
  stopped: "Stopped.",
  updateInstalling:
    "Mivo is restarting to install version {{version}}: nothing starts until it is back, and nothing was sent.",
  apple: {
    unavailable:
      "Apple Intelligence cannot run this on this Mac right now: choose another writers’ model.",
    context:
      "This task does not fit {{model}}: its prompt takes {{prompt}} of the {{window}} tokens the model reads and writes at once, and leaves too little for the answer. Nothing was spent. Pick a larger writers’ model for it.",
    guardrail:
      "Apple’s safety guardrails stopped this request. Nothing was spent; another writers’ model may take it.",
    refusal:
      "Apple Intelligence declined to answer. Nothing was spent; another writers’ model may take it.",
    language: "Apple Intelligence does not speak this prompt’s language.",
    busy: "Apple Intelligence is answering another request. Try again when it is done.",
    rateLimited: "macOS is holding Apple Intelligence back for a moment. Try again shortly.",
    helper: "Apple Intelligence stopped before its answer ended. Nothing was spent; try again.",
    network:
      "Private Cloud Compute could not be reached. Check the connection, or use Apple’s model on this Mac.",
    service:
      "Private Cloud Compute is not answering right now. Try again later, or use Apple’s model on this Mac.",
    quota:
      "Today’s Private Cloud Compute requests are used up. A larger iCloud+ plan raises the limit.",
    quotaUntil:
      "Today’s Private Cloud Compute requests are used up until {{time}}. A larger iCloud+ plan raises the limit.",
    failed: "Apple Intelligence could not answer: {{detail}}. Nothing was spent.",
  },
  notLanded: "Only a take that has landed can be kept or set aside.",
  draft:
    "The answer’s draft could not be written to the folder ({{reason}}), so there would be nowhere to keep it: nothing was sent.",
  keptUnreadable:
    "Mivo could not read this answer. It is kept in the show’s folder as it arrived. This attempt cost {{cost}}; it is in the ledger.",
  keptCapped:
    "The answer reached its length limit before it was complete, so Mivo could not read it. What arrived is kept in the show’s folder. This attempt cost {{cost}}; it is in the ledger.",
  answerWaits:
    "The answer arrived, but the show’s folder could not take it: it was moved, or its disk is full. Nothing was added to the show. Mivo keeps the answer, and offers it here, free, once the folder takes it.",
  unreadableAt: "Its reading stopped at “{{field}}”.",
  unknownDraft: "This answer is no longer in the folder.",
  draftArriving: "This answer is still arriving: stop it first, then keep or discard what arrived.",
  alreadySettled: "This answer was already kept or set aside: nothing more was written.",
  notUncertain: "This take has an outcome now: there is nothing left to settle.",
  declaredPerson_one:
    "You declared this reference a real person’s photo: it stays on this Mac, for every model. Nothing was sent.",
  declaredPerson_other:
    "You declared {{count}} of these references real people’s photos: they stay on this Mac, for every model. Nothing was sent.",
  likenessUnanswered_one:
    "Answer “Is this a real person?” for this reference first: nothing was sent.",
  likenessUnanswered_other:
    "Answer “Is this a real person?” for these {{count}} references first: nothing was sent.",
  missingReference_one:
    "A reference is no longer in the folder (moved, renamed or deleted): nothing was sent, and no take was made. Take it out of the references, or find it again.",
  missingReference_other:
    "{{count}} references are no longer in the folder (moved, renamed or deleted): nothing was sent, and no take was made. Take them out of the references, or find them again.",
  realPerson:
    "{{names}}: a real person’s photos stay on this Mac. Nothing was sent; Seedance 2.5 direct films them from their verified portraits.",
  unreadableLikeness_one:
    "{{files}} cannot be read. It may protect a real person’s face, so no reference image is sent until it is repaired. Nothing was sent.",
  unreadableLikeness_other:
    "{{count}} files that protect real people cannot be read ({{files}}): no reference image is sent until they are repaired. Nothing was sent.",
  likeness: {
    not_a_picture:
      "{{file}} is not a picture in this folder: only a PNG, JPEG or WebP image here can be answered for.",
    kept_real:
      "You declared {{file}} a real person’s picture: it stays protected. Mivo never takes that back; the answer is in likeness.json.",
    not_real:
      "Consent is recorded on a picture you declared a real person’s, and {{file}} is not one.",
    no_evidence: "{{file}} is not a file in this folder: keep the evidence in the folder first.",
  },
  stale: "This changed while you were writing: your text was not saved.",
  wrongFolder: "This was asked for another folder than the one open: nothing was saved.",
  folderInUse:
    "Another Mivo is writing to this folder, so this one only reads it: nothing was saved.",
  movedSince: "This moved since: nothing was undone.",
  notLatestCut: "Only the newest version of the cut can be approved.",
  cutChanged: "The cut’s file changed since it came in: bring it in again before approving it.",
  reasonRequired: "Say why in a line first.",
  notEarlier: "Reopening goes back to an earlier stage.",
  wrongTask: "This answer cannot be kept here.",
  unknownRecord: "{{file}} is no longer in the folder: nothing was saved.",
  unknownShot: "No take of this shot is in the folder: nothing was changed.",
  rewriteShotGone: "This shot is no longer in the script: nothing was sent.",
  productionPublished:
    "This production is published: its shot list stays as it went out. Nothing was changed.",
  heldElsewhere:
    "This folder has been open in another Mivo since {{time}}: only one Mivo writes to a folder at a time. To read it, open it from {{menu}}",
  exceptionsChanged: "What is open on the slip changed meanwhile: look at it again, then approve.",
  notApproved: "Approve the cut before marking it published.",
  noDestination: "Say where it is published first.",
  notFinished: "The next episode starts from one that is approved or published: nothing was made.",
  episodeStarted: "This series’ next episode has already been started: nothing was made.",
  export: {
    insideRead: "This folder is only read here: pick a place outside it. Nothing was exported.",
    noKept: "No take is kept in this folder yet: nothing was exported.",
  },
  batchTake: "Nothing was sent: {{model}} cannot go as asked. {{why}}",
  batchPrice:
    "Nothing was sent: {{model}} is now up to {{price}}, more than its line showed. Look at the prices, then press again.",
  batchOverBudget:
    "Over your budget: {{spent}} of {{budget}} used. Nothing was sent. Raise it from the spending figure at the top of the window.",
  batchWouldPassBudget_one:
    "This take (up to {{price}}) would pass your {{budget}} budget: {{spent}} spent so far. Nothing was sent: raise it from the spending figure at the top of the window.",
  batchWouldPassBudget_other:
    "These {{count}} takes (up to {{price}}) would pass your {{budget}} budget: {{spent}} spent so far. Nothing was sent: raise it from the spending figure at the top of the window, or make fewer takes.",
  batchBalance:
    "{{provider}} has {{left}} left (read at {{time}}): not enough for these {{count}} takes (up to {{price}}). Nothing was sent: add credit, or make fewer at a time.",
  batchBalanceHeld:
    "{{provider}} had {{left}} at {{time}}, and this Mac has used or holds {{held}} of it since: not enough for these {{count}} takes (up to {{price}}). Nothing was sent: add credit, or make fewer at a time.",
  batchBalanceUpTo:
    "{{provider}} can pay at most {{left}} (read at {{time}}; Mivo could not read all of your account): not enough for these {{count}} takes (up to {{price}}). Nothing was sent.",
  batchBalanceUpToHeld:
    "{{provider}} could pay at most {{left}} at {{time}} (Mivo could not read all of your account), and this Mac has used or holds {{held}} of it since: not enough for these {{count}} takes (up to {{price}}). Nothing was sent.",
  batchBalanceHidden:
    "What is left on {{provider}} is not enough for these {{count}} takes (up to {{price}}). Nothing was sent: add credit, or make fewer at a time.",
  episodeCeiling:
    "This would take episode {{n}} past its {{ceiling}} ceiling: nothing was sent. Change the ceiling on the episode to go on.",
  filmCeiling:
    "This would take the film past its {{ceiling}} ceiling: nothing was sent. Change the ceiling on the film to go on.",
  crewOfAnotherFormat: "That crew makes another kind of show: choose one of this show’s own.",
  checkFirst:
    "Check that the look, the cast and the places are your own before the board: nothing was sent.",
  checkFirstPick:
    "Check that the look, the cast and the places are your own before a picture goes on a shot.",
  tooManyPlaces: "A show holds at most {{most}} places: remove one first. Nothing was changed.",
  scenesPastLength:
    "The plan holds {{count}} scenes: more than this film’s length can hold, two seconds a scene at least. Nothing landed; the answer is kept as a draft.",
  noScenes: "This episode is not written in scenes: nothing was changed.",
  sceneStartsHere: "This shot starts its scene already: nothing was changed.",
  scenePlanned:
    "Only a scene you started at a shot joins the one before; the plan’s scenes stay as written. Nothing was changed.",
  unknownScene: "This scene is no longer in the script: nothing was changed.",
  showBeforeCrews: "This show was made before crews: its episodes keep how they were made.",
  noCrewUpdate: "This update is no longer the one offered: look at it again.",
  crewMoved:
    "This episode’s crew changed while it was being written: the answer is kept as a draft, not added to the episode.",
  crewChanged:
    "What this would be written with changed since its price was read — another writer or another crew: nothing was sent. Look at the price again, then press it again.",
  modelUnfit: "This model cannot do “{{role}}” in this show: choose one its menu offers.",
  rulesTooLong:
    "The writer’s rules are past their limit: 8 rules, 2,000 characters each, 4,000 in all.",
  writingRunning: "Mivo is writing for this show: its crew can change once the answer has landed.",
  notAdjustable:
    "This show’s crew comes from an earlier Mivo: bring it up to date first, then adjust it.",
  ownCrewGone: "This crew is no longer in your crews, or it makes another format.",
  crewStale: "This crew changed since you opened it: look at it again.",
  crewUnwritable: "Mivo could not save this crew on this Mac: nothing was changed.",
  crewNotACrew: "This file is not a Mivo crew, or it is damaged: nothing was imported.",
  crewUnknownBase: "This crew is based on a crew this Mivo does not have: nothing was imported.",
  crewNewer: "A newer Mivo saved this crew: update Mivo, then import it again.",
  crewImportModel:
    "It uses a model Mivo cannot use for “{{role}}” on this Mac: nothing was imported.",
} as const;

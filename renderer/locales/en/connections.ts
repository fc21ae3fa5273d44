/**
 * Supplies the English wording for app updates, the monthly counts and their consent sheet,
 * provider key errors and the ways a browser sign-in can end. Nothing here runs: a caller picks a
 * text by its path and fills the names in double braces, so renaming a path or a placeholder means
 * changing its callers too. With provider OpenRouter and status 401, error.refused reads
 * “OpenRouter refused this key (HTTP 401): check it, or paste a new one.” Many texts state what
 * was saved, sent or billed, so they must change together with the behaviour they describe. The
 * closing as const makes the tree readonly and keeps each text as a literal type.
 */
export const connections = {
  updates: {
    label: "Updates",
    version: "Version {{version}}",
    ringLatest: "stable ring",
    ringBeta: "beta ring",
    auto: "Check for updates automatically",
    checkNow: "Check now",
    checking: "Checking…",
    notChecked: "Not checked yet.",
    upToDate: "Up to date · checked {{ago}}.",
    downloading: "Downloading version {{version}} in the background…",
    ready:
      "Version {{version}} is ready: it installs the next time you quit Mivo, never while a take is being made or Mivo writes.",
    restart: "Restart to update",
    installing: "Restarting to update…",
    error: "Mivo could not reach its update server. It tries again later.",
    off: "Automatic checks are off: Mivo asks only when you press Check now.",
    development: "A development build never checks for updates.",
    local:
      "This build was packaged for this Mac only: it does not update itself. A Mivo installed from mivo.example does.",
    noFeed: "This build has no update server yet.",
    misplaced:
      "Mivo can’t update itself from where it is. Drag it to your Applications folder and open it from there, or download the latest version from mivo.example.",
    refusedJobs:
      "Not now: a take is still being made, or Mivo is still writing. Restart once that has finished — or quit Mivo with nothing running, and the update installs then.",
    refusedDevelopment: "A development build does not install updates.",
    refusedNothing: "No version is waiting to be installed.",
    privacy:
      "A check tells Mivo’s update server this version and the Mac’s chip — never an identifier, never your work.",
  },
  counts: {
    title: "Monthly counts",
    sheet: {
      offerTitle: "What Mivo would send",
      offerLead:
        "If you turn this on, Mivo sends one message like this at the start of each month, about the month before: exactly these bytes, with that month’s figures. Here, {{month}} so far.",
      onTitle: "What Mivo will send",
      onLead:
        "At the start of next month, Mivo sends one message like this about {{month}}: exactly these bytes, with the month’s final figures. Here, {{month}} so far.",
      where:
        "It goes to PostHog, in the EU, with your IP address dropped and no location looked up. The id is random: it is neither your name nor your Mac.",
      never:
        "Never sent: your prompts, pictures, videos and voices; the names of your channels, characters and files; your folders’ paths; your keys and balances.",
      deal: "No discount and no feature attached: Mivo works the same whether you say yes or no.",
      published:
        "Each month, the totals of everyone who shares will be published at {{page}}, each figure with how many people it comes from.",
      modeLegend: "When a month’s counts are ready",
      ask: "Show me before each send",
      askHint:
        "Each month’s counts wait under “Monthly counts” in your settings: nothing leaves until you press Send.",
      auto: "Send without asking",
      autoHint: "Each send is kept in Settings › Monthly counts › Receipts.",
      turnOn: "Turn on",
      no: "No",
      waitingTitle: "Counts · {{month}}",
      waitingLead: "Ready to send. These are the exact bytes: nothing leaves until you press Send.",
      waitingSkip: "Don’t send skips this month; next month asks again.",
      send: "Send",
      skip: "Don’t send",
      receiptTitle: "Sent · {{month}}",
      receiptLead: "The exact bytes Mivo sent on {{date}}, under the id {{id}}.",
      close: "Close",
      bytes: "The exact bytes",
      reading: "Reading…",
      none: "Nothing to show: this version of Mivo sends no counts.",
    },
    state: {
      notReady: "This version of Mivo sends no counts: they can’t be turned on yet.",
      off: "Off: nothing is sent.",
      ask: "On · shown to you before each send",
      auto: "On · sent without asking",
    },
    leaves: {
      title: "What leaves this Mac for the counts",
      body: "Nothing, unless you turn the monthly counts on. Then, once a month: the bytes on that month’s receipt, to PostHog in the EU, with your IP address — which PostHog is set to drop — and no location looked up.",
    },
    show: "Show what would be sent…",
    turnOff: "Turn off",
    turnOffHint: "Turning off withdraws: counts waiting here are deleted and nothing more leaves.",
    id: "Id on the counts",
    newId: "New id",
    newIdHint: "A new id starts over: what was sent stays under the old one.",
    retired: "Ids no longer used",
    erasure: "To have the counts sent under an id erased, write to {{address}} with that id.",
    receipts: "Receipts",
    noReceipts: "Nothing sent yet.",
    outcome: {
      sending: "sending",
      accepted: "received",
      refused: "refused by PostHog",
      unanswered: "no answer yet, Mivo tries again",
      dropped: "no answer, not tried again",
    },
    showBytes: "Show the bytes",
    turnedOn: "Monthly counts on. You can change this in Settings.",
    turnedOff: "Monthly counts off. You can change this in Settings.",
    sent: "Counts sent · {{month}}.",
    skipped: "Counts not sent · {{month}}.",
  },
  error: {
    refused: "{{provider}} refused this key (HTTP {{status}}): check it, or paste a new one.",
    refusedKey: "{{provider}} does not take this key: check it, or paste a new one.",
    noCredit: "{{provider}} takes this key, but the account has no credit left: add some there.",
    status: "{{provider}} answered HTTP {{status}}: try again in a moment.",
    timeout: "{{provider}} did not answer in time: check your connection, then try again.",
    network: "Mivo could not reach {{provider}}: check your connection, then try again.",
    other: "{{provider}} could not be read. Its own words: {{error}}",
    otherHidden:
      "{{provider}} could not be read. Its own words are hidden with your account details.",
  },
  signInEnd: {
    // Where the creator cancels it, nothing is told.
    cancelled: "No browser opened here: nothing was saved. Sign in again, or paste a key.",
    state_mismatch:
      "The browser came back from another sign-in: nothing was saved. Sign in again from here.",
    timeout: "No answer came back from the browser in time: nothing was saved. Sign in again.",
    no_code: "OpenRouter came back without a key: nothing was saved. Sign in again.",
    exchange_refused: "OpenRouter refused to make a key: nothing was created. Sign in again.",
    exchange_uncertain:
      "The answer was lost on its way back: OpenRouter may have made a key. Look at your keys on openrouter.ai, then sign in again.",
    local_only: "Mivo is set to local models only: nothing was exchanged.",
  },
} as const;

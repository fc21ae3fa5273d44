// biome-ignore-all lint/suspicious/noTemplateCurlyInString: a dollar sign stands before a placeholder.

import { QUESTIONS } from "../maker.ts";
import { enErrors } from "./en-errors.ts";

/**
 * Words in double braces are filled in by the caller, so renaming one means changing the code that
 * passes it. Where a dollar sign stands before the braces, as in `priceRose`, the value must come
 * without its own: `money(1.5, 2)` gives “1.50” and reads “$1.50”, while `amountText` would double
 * the sign. Keys ending in `_one` and `_other` are the singular and plural of one message and
 * change together; the singular may leave out the count, as `agents_one` does. In `quit`, `agents`
 * is for writing that stays counted at its highest cost, `drafts` for writing that costs nothing.
 * `as const` keeps each text as a literal type.
 */
export const enMain = {
  dialog: {
    openProject: "Open a Mivo folder",
    openProjectMessage: "Choose a show’s folder.",
    exportHere: "Export here",
    exportWork: {
      kept: "Export the kept takes",
    },
    exportWorkMessage:
      "Mivo makes a new folder of the files inside the one you choose. Nothing in the folder they come from changes.",
  },
  errors: enErrors,
  callback: {
    done: "Connected. You can return to Mivo.",
    already: "Already done. You can return to Mivo.",
    noAuth: "OpenRouter did not authorize the connection. You can close this tab.",
    unknown: "This sign-in link does not belong to the current attempt.",
    localOnly: "Mivo is set to local models only; nothing was exchanged.",
  },
  quit: {
    title: "Paid work is still running.",
    titleFree: "Work is still running.",
    developing_one:
      "{{count}} video take keeps developing at {{providers}}. Mivo picks it up when it opens again; nothing is sent twice.",
    developing_other:
      "{{count}} video takes keep developing at {{providers}}. Mivo picks them up when it opens again; nothing is sent twice.",
    withinADay: "Open it within a day: {{providers}} keeps a finished clip no longer.",
    unsaved_one:
      "{{count}} take was made (and billed) but could not be saved on this Mac yet. If Mivo quits now, it is lost: make room on the disk, and Mivo saves it by itself.",
    unsaved_other:
      "{{count}} takes were made (and billed) but could not be saved on this Mac yet. If Mivo quits now, they are lost: make room on the disk, and Mivo saves them by itself.",
    answers_one:
      "{{count}} answer of the writer arrived but could not be saved on this Mac yet. If Mivo quits now, it is lost: make room on the disk, and Mivo saves it by itself.",
    answers_other:
      "{{count}} answers of the writer arrived but could not be saved on this Mac yet. If Mivo quits now, they are lost: make room on the disk, and Mivo saves them by itself.",
    sending_one:
      "{{count}} take is being sent right now. If Mivo quits before its answer comes back, the take is kept as uncertain (it may be billed) and is never sent again.",
    sending_other:
      "{{count}} takes are being sent right now. If Mivo quits before their answers come back, they are kept as uncertain (they may be billed) and are never sent again.",
    agents_one:
      "Mivo’s writing, or its check, stops where it is: what it wrote is kept in the folder as a draft, all but its last few seconds, and it stays counted at the most it could cost.",
    agents_other:
      "{{count}} of Mivo’s texts and checks stop where they are: what is written of them is kept in the folder as drafts, all but the last few seconds, and they stay counted at the most they could cost.",
    drafts_one:
      "Mivo’s writing, or its check, stops where it is: what it wrote is kept in the folder as a draft, all but its last few seconds. It costs nothing.",
    drafts_other:
      "{{count}} of Mivo’s texts and checks stop where they are: what is written of them is kept in the folder as drafts, all but the last few seconds. They cost nothing.",
    keep: "Keep working",
    quit: "Quit anyway",
  },
  crash: {
    title: "The window stopped twice in a minute.",
    loop: "Mivo reloaded it once already. Your show is safe in its folder, and takes that are developing are still tracked. Reload the window again, or quit and open Mivo again.",
    reload: "Reload the window",
    quit: "Quit Mivo",
  },
  move: {
    title: "Move Mivo to your Applications folder?",
    detail:
      "Mivo is open from its disk image or from a download. From here it can’t update itself. The move takes a moment, then Mivo opens again from Applications.",
    move: "Move to Applications",
    notNow: "Not now",
  },
  menu: {
    view: "View",
    actualSize: "Actual Size",
    zoomIn: "Zoom In",
    zoomOut: "Zoom Out",
    fullScreen: "Toggle Full Screen",
    file: "File",
    openFolder: "Open Folder…",
    openRecent: "Open Recent",
    noRecent: "No recent show",
    close: "Close Window",
    about: "About {{name}}",
    services: "Services",
    hide: "Hide {{name}}",
    hideOthers: "Hide Others",
    showAll: "Show All",
    quit: "Quit {{name}}",
    edit: "Edit",
    undo: "Undo",
    redo: "Redo",
    cut: "Cut",
    copy: "Copy",
    paste: "Paste",
    pasteAndMatchStyle: "Paste and Match Style",
    delete: "Delete",
    selectAll: "Select All",
    window: "Window",
    minimize: "Minimize",
    zoom: "Zoom",
    front: "Bring All to Front",
    settings: "Settings…",
    help: "Help",
    feedback: "Send Feedback…",
    questions: "Mivo Questions",
    questionsUrl: QUESTIONS.en,
  },
  held: {
    title: "This show is open in another Mivo.",
    titleFolder: "This folder is open in another Mivo.",
    detail:
      "Since {{time}}. Only one Mivo writes to a folder at a time, so no work is lost. You can read it here; nothing is written.",
    openReadOnly: "Open read-only",
    cancel: "Cancel",
  },
  export: {
    kept: {
      heading: "Kept takes · {{channel}}",
      count_one: "{{count}} kept take",
      count_other: "{{count}} kept takes",
      spent: "Counted in this folder’s spending: {{amount}}",
      viaOpenRouter: "via OpenRouter",
      direct: "{{provider}} · direct key",
      cost: {
        billed: "billed",
        estimated: "estimated",
        billedByYou: "billed, as you said",
        mayBeBilled: "may be billed",
        notBilled: "not billed",
        copy: "counted in the folder it came from",
      },
      model: "Model",
      kept: "Kept",
      madeFor: "Made for",
      looseShot: "Shot",
      broughtIn: "Brought in from another folder: what it cost is that folder’s history.",
      prompt: "Prompt",
      provenance: "Provenance",
      missing: "Its file is no longer in the folder: its provenance is written, its file is not.",
      realPeople:
        "Some of these takes used a picture you declared a real person’s: each provenance file says which, as you declared it.",
      note: "Each take’s provenance file says which model made it and by which route, what it was asked, the pictures it was given (by their content), the real people you declared, whose spending it is and what it cost. It documents your declarations; it does not authenticate them.",
      noteStudio:
        "Each take’s provenance file says which model made it and by which route, what it was asked, the pictures it was given (by their content), the real people the studio declared, whose spending it is and what it cost. It documents the studio’s declarations; it does not authenticate them.",
      madeWithAi: "Every take here was made with AI: its section names the model.",
      labelTitle: "Before you post one, mark it as made with AI:",
      labelTiktok: "TikTok — in More options, turn on “AI-generated content”.",
      labelYoutube:
        "YouTube — in its details, answer Yes to “Altered or synthetic content” when it looks real.",
      labelInstagram: "Instagram — in Advanced settings, turn on the AI label.",
      name: "{{channel}} — kept takes",
    },
  },
  notify: {
    takeTitle: "{{model}} · take landed",
    takeBody: "{{channel}}: a take is ready.",
    takeBodyPastPrice: "{{channel}}: billed {{billed}} — over its {{price}} price.",
    runTitle: "{{task}} · answer arrived",
    runBody: "{{channel}}: the writing is ready.",
    feedbackTitle: "Your note has an answer",
    feedbackBody: "Read it in Mivo, under your note.",
    task: {
      show: "Show",
      episode: "Episode",
      rewrite: "Rewrite",
      recap: "Story so far",
    },
  },
  show: {
    untitledFolder: "Untitled show",
    untitled: "Untitled",
    connect: "Connect OpenRouter to write your show.",
    unreadable: "The answer could not be read. It is kept as a draft.",
    exportTitle: "Export episode",
    exportTitleFilm: "Export the film",
    exportMessage: "A new folder named “{{name}}” will be made here.",
    exportHere: "Export here",
    exportNone: "Nothing was exported. {{why}}",
    exportPart: "Only a part of the export is in {{folder}}. {{why}}",
    exportFull: "The disk is full: make room there, then export again.",
    exportMoved:
      "This show’s folder was moved, renamed or deleted meanwhile: open it where it is now, then export again.",
    exportUnwritten:
      "Mivo could not write there ({{code}}). Check that the disk is connected and not write-protected, or pick another place.",
    shotFileGone:
      "Nothing was made: shot {{n}} plays {{file}}, which is missing or can’t be read. Put the file back in the show’s folder, or choose another take.",
    musicFileGone:
      "Nothing was made: the music, {{file}}, is missing or can’t be read. Put the file back in the show’s folder, or choose other music.",
    importMusic: "Choose music",
    mediaElsewhere:
      "This show’s media folder leads into another show, or to a place that is not there: nothing was written. Connect its disk, or give this show a media folder of its own.",
    ownMusicDamaged: "This music is damaged or can’t be read: nothing was changed.",
    audioFiles: "Audio files",
    ownPictureTitle: "Use your own picture",
    ownLastTitle: "End on your own picture",
    ownPictureMessage: "Mivo films it as it is: use a picture you made or may use.",
    ownPictureChoose: "Use this picture",
    pictureFiles: "Pictures (PNG, JPEG, WebP)",
    ownPictureType: "Mivo takes a PNG, JPEG or WebP picture: nothing was copied.",
    ownPictureShape:
      "This picture is {{shape}}; this show is filmed in {{frame}}: crop it first. Nothing was copied.",
    ownPictureWide:
      "This picture is {{shape}}; this show is filmed in {{frame}}: add bars above and below it first. Nothing was copied.",
    ownPictureUnreadable: "This picture cannot be read where it is: nothing was copied.",
    ownPictureDamaged: "This picture is cut short or damaged: nothing was copied.",
    ownPictureTooLarge:
      "This picture is larger than 64 MB: keep a lighter copy. Nothing was copied.",
    ownPictureFolder:
      "Mivo keeps your pictures in media/own, and here it leads out of the folder: nothing was copied.",
    ownPictureShotGone: "This shot is no longer in the episode: nothing was copied.",
    crewExportTitle: "Export the crew",
    crewImportTitle: "Import crews",
    crewFiles: "Mivo crews",
    crewExportName: "Mivo crew",
    crewImported: "Imported crew",
    crewImportTooMany: "Mivo imports {{count}} crews at a time: import this one again.",
    crewExportFailed: "Mivo could not write the file there: nothing was exported.",
    textModel: "Choose an OpenRouter text model for this show.",
    priceUnread:
      "Mivo could not read the writer's price just now: nothing was sent. Try again in a moment.",
    priceRose:
      "This step now costs up to ${{price}}, more than the button counted for it: it was not sent. Press again to go on at the new price.",
    writerGoneLater: "{{model}} isn’t offered at the moment: try again later.",
    watcherGone:
      "{{model}} isn’t offered at the moment, and no other model looks at pictures here: try again later.",
    writerGoneNew:
      "{{model}} isn’t offered at the moment: adjust the crew above to choose another writers’ model.",
    writerGone:
      "{{model}} isn’t offered at the moment: choose another writers’ model on the show’s page, in Crew › Adjust this crew.",
    writerGoneEpisode:
      "{{model}} isn’t offered at the moment: choose another writers’ model on the show’s page, in Crew › Adjust this crew, then use the show’s crew for this episode.",
    watchMissing: "Draw every shot’s picture and choose readable clips and reads before watching.",
    originalityMissing: "Draw the look and the cast before checking they are your own.",
    designMissing:
      "The picture “{{design}}” is not in the show’s folder any more: draw it again, or put {{file}} back.",
    design: {
      look: "The look",
      portrait: "{{name}} · portrait",
      body: "{{name}} · full body",
      place: "{{name}}",
    },
    keptGone: "That kept answer is not waiting any more.",
    keptMoved:
      "The show has moved on since: that kept answer would replace newer work, so it stays kept.",
    keptWait: "A writing is running: try the kept answer once it ends.",
    keptUnreadable: "Mivo still cannot read that answer: it stays kept, and nothing was paid.",
    planWritten: "The show already has its plan: nothing was sent.",
    episodeWritten: "Episode {{n}} is already written: nothing was sent.",
  },
  card: {
    madeWith: "Made with AI",
    written: "Written with {{names}}",
    drawn: "Pictures made with {{names}}",
    filmed: "Filmed with {{names}}",
    voiced: "Voices made with {{names}}",
    music: "Music made with {{names}}",
    and: "{{first}} and {{last}}",
  },
  crewRoles: {
    text: "Writes the episodes",
    image: "Draws the shots",
    references: "Draws the cast and places",
    video: "Films the shots",
    lines: "Films the key lines, in sync",
    wides: "Films the wide shots",
  },
} as const;

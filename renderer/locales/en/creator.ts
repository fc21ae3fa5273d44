export const creator = {
  read: {
    finder: "Show in Finder",
  },
  sample: {
    copy: "Make a copy to work in",
    copying: "Copying…",
  },
  refused: {
    sample_read_only: "This is a sample: it is read, never written. Nothing was changed.",
    invalid_payload:
      "Mivo refused this request: it was not in the shape the desk sends. Nothing was written.",
    dev_only: "This opens only on a development desk.",
    folder_in_use:
      "Another Mivo is writing to this channel, so this one only reads it: nothing was saved.",
  },
  reading: {
    head: {
      sample: "Read-only. This is a sample: its costs are its own history, not yours.",
      lockedByAnotherDesk: "Read-only. Another Mivo is writing to this channel.",
      lockedFolder: "Read-only. Another Mivo is writing to this folder.",
      letGo: "Read-only. The other Mivo has let go of this channel.",
      letGoFolder: "Read-only. The other Mivo has let go of this folder.",
    },
    body: {
      sample: "Read it, play it, export it.",
      lockedByAnotherDesk:
        "Everything stays readable here: read it, play it, export it. Once the other Mivo lets go of this channel, you can write here again.",
      lockedFolder:
        "Everything stays readable here: read it, play it, export it. Once the other Mivo lets go of this folder, you can write here again.",
      letGo: "Nothing is written here until you choose “Edit here”: this Mivo then writes to it.",
    },
    dropped_one: "This folder is only read here: the file you dropped was not brought in.",
    dropped_other:
      "This folder is only read here: the {{count}} files you dropped were not brought in.",
  },
  exports: {
    production: "Export this production…",
    productionNamed: "Export “{{title}}”…",
    bible: "Export the bible…",
    cast: "Export the cast…",
    spending: "Export the spending as CSV…",
    done: "Exported: “{{name}}”.",
    doneMissing_one:
      "Exported: “{{name}}”. {{count}} chosen take’s file is missing; summary.md says which.",
    doneMissing_other:
      "Exported: “{{name}}”. {{count}} chosen takes’ files are missing; summary.md says which.",
    kept: "Export kept takes…",
  },
} as const;

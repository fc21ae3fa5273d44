/**
 * Supplies English wording for the Finder action, for refused requests and for the result of an
 * export. The refusals say that nothing was changed, written or saved where that matters to the
 * reader, so such a text fits a request stopped before its first write. The doneMissing pair is
 * chosen by count: 1 gives “1 chosen take’s file is missing”, 3 gives “3 chosen takes’ files are
 * missing”, while done is the text without a missing file. Both forms need name and count, and as
 * const keeps the texts readonly and literal.
 */
export const creator = {
  read: {
    finder: "Show in Finder",
  },
  refused: {
    sample_read_only: "This is a sample: it is read, never written. Nothing was changed.",
    invalid_payload:
      "Mivo refused this request: it was not in the shape the desk sends. Nothing was written.",
    dev_only: "This opens only on a development desk.",
    folder_in_use:
      "Another Mivo is writing to this channel, so this one only reads it: nothing was saved.",
  },
  exports: {
    done: "Exported: “{{name}}”.",
    doneMissing_one:
      "Exported: “{{name}}”. {{count}} chosen take’s file is missing; summary.md says which.",
    doneMissing_other:
      "Exported: “{{name}}”. {{count}} chosen takes’ files are missing; summary.md says which.",
  },
} as const;

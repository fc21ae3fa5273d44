import { EditableText, type EditableTextProps } from "../ui/EditableText.tsx";

/** A text of the show page. */
export const InlineField = ({
  edits = true,
  ...props
}: Omit<EditableTextProps, "writable" | "nothing" | "line"> & { edits?: boolean }) => (
  <EditableText writable={edits} nothing="—" {...props} />
);

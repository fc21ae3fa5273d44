import { type ComponentProps, type KeyboardEvent, type ReactNode, useId } from "react";
import type { inLine } from "../app/changeLine.ts";
import { joinClasses } from "./classes.ts";
import { onOneLine, type ShowText, useDraftField, useShowText } from "./draftField.ts";
import { Field, TextArea } from "./Field.tsx";
import { keyOf } from "./keys.ts";
import { StaleNotice } from "./StaleNotice.tsx";
import "./EditableText.css";

type Attributes = Omit<
  ComponentProps<"input"> & ComponentProps<"textarea">,
  "value" | "ref" | "wrap"
>;

export interface EditableTextProps extends Attributes {
  text: ShowText;
  /** The field's name. */
  label: string;
  writable: boolean;
  /** It reads as text until it is pointed at. */
  inPlace?: boolean;
  /** Enter makes a new line, and Command+Enter leaves the field. */
  multiline?: boolean;
  /** One line of text that may take several on the screen. */
  wrap?: boolean;
  /** Left empty, it has its text back. */
  required?: boolean;
  /** For a text that is only read and empty, where that is not the field's placeholder. */
  nothing?: ReactNode;
  /** Its notice also says how to keep what was written. */
  saysKeep?: boolean;
  /** In place of the folder's line: one that keeps how to undo what it changes. */
  line?: typeof inLine;
}

/** A text of the show that is edited where it stands, and saved when it is left. */
export const EditableText = ({ writable, nothing, ...props }: EditableTextProps) =>
  writable ? (
    <WrittenText {...props} />
  ) : (
    <ReadText
      text={props.text}
      nothing={nothing ?? props.placeholder}
      className={props.className}
    />
  );

function ReadText({
  text,
  nothing,
  className,
}: {
  text: ShowText;
  nothing: ReactNode;
  className: string | undefined;
}) {
  const words = useShowText(text).trim();
  const isShown = words !== "" || nothing !== undefined;
  return (
    isShown && (
      <span className={joinClasses("editableText", !words && "editableText-none", className)}>
        {words || nothing}
      </span>
    )
  );
}

function WrittenText({
  text,
  required = false,
  line,
  ...attributes
}: Omit<EditableTextProps, "writable" | "nothing">) {
  const isOneLine = attributes.wrap && !attributes.multiline;

  function tidy(written: string): string | undefined {
    const tidied = isOneLine ? onOneLine(written) : written.trim();
    return required && !tidied ? undefined : tidied;
  }
  return <DraftText {...attributes} written={useDraftField(text, tidy, line)} />;
}

/** The field of a text that is being written, and its notice. */
export function DraftText({
  written: { field, draft, setDraft, refusal, now, blur, drop },
  label,
  multiline = false,
  wrap = false,
  saysKeep = false,
  staysOnEscape = false,
  "aria-describedby": hintId,
  ...attributes
}: Attributes &
  Pick<EditableTextProps, "label" | "multiline" | "wrap" | "saysKeep" | "inPlace"> & {
    written: ReturnType<typeof useDraftField>;
    /** Escape puts its text back, and does not leave it. */
    staysOnEscape?: boolean;
  }) {
  const noticeId = useId();

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const key = keyOf(event);
    if (key === "Escape") drop();
    else if (key !== "Mod+Enter" && (key !== "Enter" || multiline)) return;
    event.preventDefault();
    event.stopPropagation();
    if (key !== "Escape" || !staysOnEscape) event.currentTarget.blur();
  }

  const Control = multiline || wrap ? TextArea : Field;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the focus leave its parts.
    <span
      className="editableText"
      onBlur={({ currentTarget, target, relatedTarget }) => {
        // Whoever goes to the notice, or looks into another application, has not decided about it.
        const isUndecided =
          document.activeElement === target || currentTarget.contains(relatedTarget);
        if (refusal === undefined || !isUndecided) blur();
      }}
    >
      <Control
        inPlace
        spellCheck
        {...attributes}
        ref={field}
        value={draft}
        aria-label={label}
        aria-describedby={refusal === undefined ? hintId : joinClasses(noticeId, hintId)}
        onChange={(event) => setDraft(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      {refusal !== undefined && (
        <StaleNotice
          id={noticeId}
          refusal={refusal}
          now={now}
          saysKeep={saysKeep}
          onTake={() => {
            drop();
            field.current?.focus();
          }}
        />
      )}
    </span>
  );
}

import type { ShowText } from "../ui/draftField.ts";
import { InlineField } from "./InlineField.tsx";

/** A row of the plan: a term, and the text that is edited beside it. */
export const PlanTermField = ({
  term,
  text,
  label,
  edits,
}: {
  term: string;
  text: ShowText;
  label: string;
  edits: boolean;
}) => (
  <>
    <dt>{term}</dt>
    <dd>
      <InlineField text={text} label={label} edits={edits} multiline />
    </dd>
  </>
);

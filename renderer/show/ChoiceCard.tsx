import type { ReactNode } from "react";
import "./ChoiceCard.css";

/** Of a `Choice` with the look "cards", of which three stand side by side. */
export const CHOICE_CARDS = "choiceCards";

/** What a sentence tells apart from the others: a format, a crew. */
export const ChoiceCard = ({
  name,
  aside,
  right,
  blurb,
  children,
}: {
  name: string;
  /** After the name. */
  aside?: ReactNode;
  /** At the other end of its line. */
  right?: ReactNode;
  blurb: string;
  /** Along its foot. */
  children?: ReactNode;
}) => (
  <>
    <span className="choiceCard-head">
      <b>{name}</b> {aside && <small>{aside}</small>}
      {right}
    </span>
    <p>{blurb}</p>
    {children}
  </>
);

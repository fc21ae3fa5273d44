import "./NewDot.css";

/** Beside what the creator has not seen yet, and beside what leads to it. */
export const NewDot = () => <i className="newDot" />;

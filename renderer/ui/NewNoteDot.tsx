import "./NewNoteDot.css";

/** Beside an answer of the maker's that was not read yet, and beside what leads to it. */
export const NewNoteDot = () => <i className="newNoteDot" />;
